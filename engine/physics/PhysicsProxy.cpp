/*
 * Links Bullet's collision objects to the engine's proxies and builds the Bullet shape for a
 * ColliderShape. The role decides how a mesh is represented: a free body gets a convex hull,
 * anything else the triangles themselves.
 */
#include "engine/physics/PhysicsProxy.h"

#include <btBulletCollisionCommon.h>

#include "engine/core/Recycled.h"
#include "engine/physics/BulletMath.h"
#include "engine/physics/ColliderShape.h"
#include "engine/physics/TriangleTree.h"
#include "engine/scene/Layers.h"

namespace {

constexpr float kThinnest = 0.005f;  // metres; the solver needs some thickness to push against

std::unique_ptr<btCollisionShape> MakeHull(const ColliderShape& shape) {
    auto hull = std::make_unique<btConvexHullShape>();
    // The scale goes into the points themselves. Bounds are left until the margin is set, then
    // worked out once for all points.
    for (const Vec3& corner : shape.mesh->Corners())
        hull->addPoint(ToBullet(corner * shape.extents), /*recalculateLocalAabb=*/false);
    hull->optimizeConvexHull();
    hull->setMargin(kThinnest);
    hull->recalcLocalAabb();
    return hull;
}

}  // namespace

void* PhysicsProxy::operator new(size_t bytes) { return detail::TakeRecycled(bytes, alignof(std::max_align_t)); }

// The destructor is not virtual, so the size is that of the type named in the delete. It has to be
// the type that was created, or the block goes back under the wrong size.
void PhysicsProxy::operator delete(void* memory, size_t bytes) {
    detail::GiveBackRecycled(memory, bytes, alignof(std::max_align_t));
}

PhysicsProxy& PhysicsProxy::Of(const btCollisionObject& object) {
    return *static_cast<PhysicsProxy*>(object.getUserPointer());
}

std::unique_ptr<btCollisionShape> PhysicsProxy::MakeShape(const ColliderShape& shape, Role role) {
    const Vec3 extents = glm::max(shape.extents, kThinnest);
    switch (shape.kind) {
    case ColliderShape::Kind::Box: return std::make_unique<btBoxShape>(ToBullet(extents));
    case ColliderShape::Kind::Sphere: return std::make_unique<btSphereShape>(extents.x);
    case ColliderShape::Kind::Capsule: return std::make_unique<btCapsuleShape>(extents.x, 2 * (extents.y - extents.x));
    case ColliderShape::Kind::Mesh: break;
    }
    if (role == kFreeBody) return MakeHull(shape);
    // Bullet keeps a plain pointer to the shared triangle shape, so the mesh must outlive what is
    // returned here.
    return std::make_unique<btScaledBvhTriangleMeshShape>(&shape.mesh->BulletShape(), ToBullet(shape.extents));
}

bool PhysicsProxy::CollidesWith(const PhysicsProxy& other) const {
    return Layers::CollidingWith(m_layer).Has(other.m_layer);
}
