/*
 * Describes colliders to the physics world and answers rays against a single one. While a collider
 * runs it owns a ColliderProxy, which asks the virtual Shape for its form in world space whenever
 * it syncs. Setters and scene events only call NoteChanged, so a change reaches Bullet with the
 * next Sync.
 */
#include "engine/physics/Collider.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/physics/ColliderProxy.h"
#include "engine/physics/Physics.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/TriangleTree.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"

// Defined here because the proxy's type is incomplete in the header, and its unique_ptr needs the
// full type to delete it.
Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::Describe(Fields<Collider>& f) {
    f.Base<Component>();
    f.Field("trigger", &Collider::m_trigger);
}

std::optional<RayHit> Collider::Raycast(const Ray& ray, float length) const {
    const Ray unit{ray.origin, Math::Normalized(ray.direction)};
    if (!m_proxy || unit.direction == Vec3()) return std::nullopt;
    // The proxy answers from the shape it last synced, so pending moves have to be carried over
    // first.
    Physics::Simulation().Sync();
    return m_proxy->Raycast(unit, length);
}

RigidBody* Collider::Body() const {
    // A body that is not running is passed over, and the search goes on above it.
    for (const SceneObject* object = &Object(); object; object = object->Parent())
        if (RigidBody* body = object->Get<RigidBody>(); body && body->IsRunning()) return body;
    return nullptr;
}

void Collider::OnEnabled() { m_proxy = std::make_unique<ColliderProxy>(*this, Physics::Simulation()); }

void Collider::OnDisabled() { m_proxy.reset(); }

void Collider::NoteChanged() {
    // Without a proxy nothing is lost, as the next one reads the collider afresh.
    if (m_proxy) m_proxy->NoteChanged();
}

void BoxCollider::Describe(Fields<BoxCollider>& f) {
    f.Base<Collider>();
    f.Field("center", &BoxCollider::m_center);
    f.Field("size", &BoxCollider::m_size);
}

ColliderShape BoxCollider::Shape() const {
    return {ColliderShape::Kind::Box, Object().PointToWorld(m_center), Object().Rotation(),
            glm::abs(m_size * Object().WorldScale()) / 2.f};
}

void SphereCollider::Describe(Fields<SphereCollider>& f) {
    f.Base<Collider>();
    f.Field("center", &SphereCollider::m_center);
    f.Field("radius", &SphereCollider::m_radius);
}

ColliderShape SphereCollider::Shape() const {
    const Vec3 radii = glm::abs(Object().WorldScale() * m_radius);
    return {ColliderShape::Kind::Sphere, Object().PointToWorld(m_center), Object().Rotation(),
            Vec3(std::max({radii.x, radii.y, radii.z}))};
}

void CapsuleCollider::Describe(Fields<CapsuleCollider>& f) {
    f.Base<Collider>();
    f.Field("center", &CapsuleCollider::m_center);
    f.Field("radius", &CapsuleCollider::m_radius);
    f.Field("height", &CapsuleCollider::m_height);
    f.Field("axis", &CapsuleCollider::m_axis);
}

ColliderShape CapsuleCollider::Shape() const {
    const int axis = static_cast<int>(m_axis);
    const Vec3 scale = glm::abs(Object().WorldScale());
    // The larger scale across the axis counts. For Z, which is 2, the remainders pick 0 and 1, so
    // x and y.
    const float radius = std::abs(m_radius) * std::max(scale[(axis + 1) % 3], scale[(axis + 2) % 3]);
    Vec3 along;
    along[axis] = 1;
    // Given upright and then turned from up onto the axis. Half the height never drops below the
    // radius: radius 0.5 and height 2 along X at scale (1, 2, 3) give 1.5 for both, a ball.
    return {ColliderShape::Kind::Capsule, Object().PointToWorld(m_center),
            Object().Rotation() * Math::FromToRotation(Math::kUp, along),
            Vec3(radius, std::max(radius, m_height * scale[axis] / 2), radius)};
}

void MeshCollider::Describe(Fields<MeshCollider>& f) {
    f.Base<Collider>();
    f.Field("mesh", &MeshCollider::m_mesh);
}

std::shared_ptr<Mesh> MeshCollider::GetMesh() const {
    if (m_mesh) return m_mesh;
    const MeshRenderer* renderer = Object().Get<MeshRenderer>();
    return renderer ? renderer->GetMesh() : nullptr;
}

ColliderShape MeshCollider::Shape() const {
    // The scale keeps its signs here, unlike in the other shapes.
    return {ColliderShape::Kind::Mesh, Object().Position(), Object().Rotation(), Object().WorldScale(),
            TriangleTree::Of(GetMesh())};
}
