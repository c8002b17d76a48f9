/*
 * Keeps a Bullet rigid body and its scene object in step, in both directions. Sync takes over
 * moves of the object and rebuilds the body after a change; BeginStep and EndStep enclose a
 * simulation step, and PlaceObject then writes the outcome back to the object. Bullet places the
 * body by its centre of mass and the scene by the object's origin, so m_centerOfMass is used in
 * each conversion between them. The last noted object poses let FollowObject tell the game's moves
 * from those PlaceObject made.
 */
#include "engine/physics/BodyProxy.h"

#include <btBulletDynamicsCommon.h>
#include <algorithm>
#include <utility>

#include <cmath>

#include "engine/physics/BulletMath.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderShape.h"
#include "engine/physics/Physics.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/ForEachBelow.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr float kLightestBody = 0.001f;  // kilograms
constexpr float kHeaviestBody = 1e7f;
constexpr float kFastestBody = 300;        // metres per second
constexpr float kRestingSpeed = 0.15f;     // metres per second
constexpr float kRestingSpin = 0.3f;       // radians per second
constexpr float kRollingFriction = 0.02f;  // metres; without it, round things never come to rest

btVector3 Limited(const btVector3& vector, float length) {
    // One broken component would spread through the whole simulation, so such a vector becomes
    // zero. The same happens when the squared length overflows.
    if (!std::isfinite(vector.length2())) return {0, 0, 0};
    return ToBullet(Math::ClampLength(FromBullet(vector), length));
}

// The library takes the share that is lost in a whole second.
float DampingFor(float drag) { return 1 - std::exp(-std::max(drag, 0.f)); }

}  // namespace

// The mass of 1 only makes the body a dynamic one; the real values come with the first Rebuild.
// Until then it is not in Bullet's world, since m_changed starts out true and the first Sync adds
// it.
BodyProxy::BodyProxy(RigidBody& body, PhysicsWorld& world)
    : m_body(body),
      m_world(world),
      m_shape(std::make_unique<btCompoundShape>(/*enableDynamicAabbTree=*/false)),
      m_bulletBody(std::make_unique<btRigidBody>(1, nullptr, m_shape.get())) {
    m_bulletBody->setUserPointer(static_cast<PhysicsProxy*>(this));
    // Without this flag, adding the body to the world would overwrite the gravity that Rebuild has
    // set.
    m_bulletBody->setFlags(BT_DISABLE_WORLD_GRAVITY);
    m_bulletBody->setSleepingThresholds(kRestingSpeed, kRestingSpin);
    for (const SceneObject* above = body.Object().Parent(); above; above = above->Parent()) ++m_depth;
    NoteObjectPose();
    Teleport(m_shown);
    m_world.AddBody(*this);
}

BodyProxy::~BodyProxy() {
    m_world.RemoveBody(*this);
    if (!m_bulletBody->isInWorld()) return;
    // Sleeping bodies that rest on this one would otherwise stay hanging in the air once it is
    // gone.
    m_world.WakeBodiesAround(*m_bulletBody);
    m_world.Bullet().removeRigidBody(m_bulletBody.get());
}

void BodyProxy::Sync() {
    // The move comes first, so that a rebuild starts from the new pose. The flag is cleared before
    // rebuilding, so a change noted meanwhile is kept for the next Sync.
    FollowObject();
    if (std::exchange(m_changed, false)) Rebuild();
}

void BodyProxy::BeginStep() {
    btRigidBody& body = *m_bulletBody;
    const float maxSpin = Math::Clamp(m_body.m_maxSpin * Math::kRadiansPerDegree, 0.f, kFastestBody);
    body.setLinearVelocity(Limited(body.getLinearVelocity(), kFastestBody));
    body.setAngularVelocity(Limited(body.getAngularVelocity(), maxSpin));
    // Taken after the limits and before contacts change it, so that VelocityBeforeStep gives the
    // speed of the approach.
    m_velocityBeforeStep = FromBullet(body.getLinearVelocity());
    m_beforeStep = SimulatedPose();
}

// A small body can cross a thin floor within one step, and a flat one that has dipped into a large triangle is slowly
// pressed out on its far side. The library's own remedy swallows the bounce, so the body is put back to where its
// middle would have touched, and the next step finds the contact at full speed.
void BodyProxy::EndStep() {
    const Vec3 from = m_beforeStep.position + m_beforeStep.rotation * m_centerOfMass;
    btTransform& transform = m_bulletBody->getWorldTransform();
    const Vec3 travel = FromBullet(transform.getOrigin()) - from;
    const float distance = glm::length(travel);
    // Without parts there is nothing to hit, and a distance of zero would break the division
    // below.
    if (m_parts.empty() || distance == 0) return;

    const Ray ray{from, travel / distance};
    const std::optional<RayHit> hit = m_world.RaycastObstacles(ray, distance + m_innerRadius, *this);
    if (!hit) return;
    constexpr float kKeptOutside = 0.9f;  // of its inner radius: deep enough to count as touching
    // The lower bound keeps the division finite for a grazing ray or a normal that faces away.
    const float approach = std::max(-glm::dot(hit->normal, ray.direction), 0.01f);
    // With an inner radius of 0.1, a fall of 1 m and a floor 0.5 m below, the middle is put back
    // to 0.5 - 0.09 = 0.41 m, which leaves 0.01 m of overlap. At a slant where approach is 0.5, it
    // backs off 0.18 m along the ray, still 0.09 m from the surface.
    const float allowed = hit->distance - kKeptOutside * m_innerRadius / approach;
    if (allowed < distance) transform.setOrigin(ToBullet(ray.At(std::max(allowed, 0.f))));
}

void BodyProxy::PlaceObject(float shareOfNextStep) {
    Pose pose = SimulatedPose();
    // The object is shown between the last two simulated poses: going from x = 2 to x = 3 with a
    // share of 0.25, it stands at 2.25.
    if (m_body.m_interpolated && pose != m_beforeStep) {
        pose.position = Math::Lerp(m_beforeStep.position, pose.position, shareOfNextStep);
        pose.rotation = Math::Slerp(m_beforeStep.rotation, pose.rotation, shareOfNextStep);
    }
    SceneObject& object = m_body.Object();
    // A sleeping body is written only if its object no longer stands where it was last noted.
    if (!m_bulletBody->isActive() && m_shown == Pose{object.Position(), object.Rotation()}) return;
    object.SetPlace(pose.position, pose.rotation);
    // Read back from the object, since FollowObject compares exactly and would take any rounding
    // in the hierarchy for a move by the game.
    NoteObjectPose();
}

Collider* BodyProxy::PartAt(int index) const {
    if (m_parts.empty()) return nullptr;
    // Parts and the compound's children have the same order, so Bullet's child index fits. An
    // index of -1 gives the first part.
    return m_parts[Math::Clamp(index, 0, static_cast<int>(m_parts.size()) - 1)].collider;
}

void BodyProxy::Rebuild() {
    btRigidBody& body = *m_bulletBody;
    if (body.isInWorld()) m_world.Bullet().removeRigidBody(&body);
    // Read before BuildShape moves the centre of mass, as the body's transform still refers to the
    // old one. Teleport then applies the new centre, and the object stays where it was.
    const Pose pose = SimulatedPose();
    BuildShape();
    Teleport(pose);

    const float mass = Math::Clamp(m_body.m_mass, kLightestBody, kHeaviestBody);
    btVector3 inertia(mass, mass, mass);
    if (!m_parts.empty()) m_shape->calculateLocalInertia(mass, inertia);
    body.setMassProps(mass, inertia);
    // setMassProps sets only the inertia along the body's own axes; this turns it into the world's
    // with the current rotation.
    body.updateInertiaTensor();
    body.setGravity(ToBullet(m_body.m_gravity ? Physics::kGravity : Vec3()));
    // A drag of 1 gives a damping of about 0.63, while zero or less gives none.
    body.setDamping(DampingFor(m_body.m_drag), DampingFor(m_body.m_angularDrag));
    body.setFriction(Math::Clamp01(m_body.m_friction));
    body.setRestitution(Math::Clamp01(m_body.m_bounce));

    m_layer = m_body.Object().Layer();
    // A body without parts collides with nothing but still falls and moves.
    m_world.Bullet().addRigidBody(&body, kFreeBody, m_parts.empty() ? 0 : kFreeBody | kObstacle);
}

void BodyProxy::BuildShape() {
    m_shape = std::make_unique<btCompoundShape>(/*enableDynamicAabbTree=*/false);
    m_parts.clear();

    RecycledVector<ColliderShape> shapes;
    std::optional<Bounds> whole;  // in the object's own axes
    const SceneObject& object = m_body.Object();
    ForEachBelow<Collider>(object, Hidden::Skip, [&](Collider& collider) {
        // A collider below a nested running body belongs to that one and is left out here.
        if (!collider.IsRunning() || collider.IsTrigger() || collider.Body() != &m_body) return;
        ColliderShape shape = collider.Shape();
        if (!shape.IsUsable()) return;
        shape.center = object.DirectionToLocal(shape.center - object.Position());
        shape.rotation = glm::conjugate(object.Rotation()) * shape.rotation;
        // The shape has just been moved into the object's axes, so its "world" bounds are in those
        // axes too.
        if (!whole) whole = shape.WorldBounds();
        whole->Encapsulate(shape.WorldBounds());
        m_parts.push_back({&collider, MakeShape(shape, kFreeBody)});
        shapes.push_back(std::move(shape));
    });

    const Bounds bounds = whole.value_or(Bounds());
    // The middle of the common box, whatever the parts' volumes: unit boxes at x = 0 and x = 4
    // give 2, and become children at -2 and 2. The children need this centre, hence the second
    // pass.
    m_centerOfMass = bounds.center;
    for (size_t i = 0; i < shapes.size(); ++i)
        m_shape->addChildShape(ToBullet(shapes[i].center - m_centerOfMass, shapes[i].rotation), m_parts[i].shape.get());
    m_bulletBody->setCollisionShape(m_shape.get());

    const bool rolls = shapes.size() == 1 && shapes[0].kind != ColliderShape::Kind::Box;
    m_bulletBody->setRollingFriction(rolls ? kRollingFriction : 0);
    m_bulletBody->setSpinningFriction(rolls ? kRollingFriction : 0);
    // The thinnest half extent, which EndStep takes as the depth of a touch.
    m_innerRadius = std::min({bounds.extents.x, bounds.extents.y, bounds.extents.z});
}

void BodyProxy::FollowObject() {
    const Pose shown = m_shown;
    const Pose shownLocally = m_shownLocally;
    NoteObjectPose();
    if (m_shown == shown) return;
    // A changed local pose means the object itself was moved, so the body jumps to it.
    if (m_shownLocally != shownLocally) return Teleport(m_shown);

    // Its parent has carried it. What is shown may lag behind the simulation, and that lead must not be lost.
    const Pose simulated = SimulatedPose();
    // If the object is shown at x = 2.25 while the body is at 3, a parent moving by 10 takes them
    // to 12.25 and 13.
    Teleport({simulated.position + m_shown.position - shown.position,
              glm::normalize(m_shown.rotation * glm::conjugate(shown.rotation) * simulated.rotation)});
}

void BodyProxy::NoteObjectPose() {
    const SceneObject& object = m_body.Object();
    m_shown = {object.Position(), object.Rotation()};
    m_shownLocally = {object.LocalPosition(), object.LocalRotation()};
}

BodyProxy::Pose BodyProxy::SimulatedPose() const {
    const btTransform& transform = m_bulletBody->getWorldTransform();
    const Quat rotation = FromBullet(transform.getRotation());
    return {FromBullet(transform.getOrigin()) - rotation * m_centerOfMass, rotation};
}

void BodyProxy::Teleport(const Pose& pose) {
    // Written as a negated comparison so that a rotation with NaN is refused too. A refused pose
    // leaves the body where it is.
    if (!IsWithinReach(pose.position) || !(glm::length(pose.rotation) < 2)) return;
    m_bulletBody->setCenterOfMassTransform(ToBullet(pose.position + pose.rotation * m_centerOfMass, pose.rotation));
    m_bulletBody->activate();
    // Keeps PlaceObject from gliding the object over from its old place.
    m_beforeStep = pose;
}
