/*
 * Carries one running collider into Bullet's world and keeps it up to date. A move or change
 * queues it once with the PhysicsWorld, and Sync then either just places it anew or takes it out
 * and enters it again. Leave relies on the role and body that Enter remembered, as the collider
 * may have changed since.
 */
#include "engine/physics/ColliderProxy.h"

#include <btBulletDynamicsCommon.h>
#include <utility>

#include "engine/physics/BulletMath.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"

ColliderProxy::ColliderProxy(Collider& collider, PhysicsWorld& world)
    : m_collider(collider), m_world(world), m_object(std::make_unique<btCollisionObject>()) {
    m_object->setUserPointer(static_cast<PhysicsProxy*>(this));
    // The library multiplies both sides' values, so the body's own are what counts.
    m_object->setFriction(1);
    m_object->setRestitution(1);
    // Bullet works out no contacts between two sleeping objects, so bodies asleep on this one cost
    // little.
    m_object->setActivationState(ISLAND_SLEEPING);
    m_collider.Object().AddWatcher(*this);
    NoteChanged();
}

ColliderProxy::~ColliderProxy() {
    m_collider.Object().RemoveWatcher(*this);
    Leave();
}

void ColliderProxy::NoteChanged() {
    m_changed = true;
    OnMoved();
}

void ColliderProxy::OnMoved() {
    // The flag keeps the collider from being queued twice before Sync clears it.
    if (!std::exchange(m_queued, true)) m_world.Queue(m_collider);
}

void ColliderProxy::Sync() {
    if (!std::exchange(m_queued, false)) return;
    ColliderShape shape = m_collider.Shape();
    const bool usable = shape.IsUsable();
    // The exchange stands first so that the flag is cleared whichever condition holds. A new form,
    // such as after scaling, needs a new Bullet shape, while a mere move does not.
    if (std::exchange(m_changed, false) || !usable || !IsPresent() || !shape.HasFormOf(m_shape)) {
        Leave();
        m_shape = std::move(shape);
        if (usable) Enter();
        return;
    }
    if (shape.center == m_shape.center && shape.rotation == m_shape.rotation) return;
    // Wakes whatever rested at the old place; Place does the same at the new one.
    if (m_role == kObstacle) m_world.WakeBodiesAround(*m_object);
    m_shape.center = shape.center;
    m_shape.rotation = shape.rotation;
    Place();
}

std::optional<RayHit> ColliderProxy::Raycast(const Ray& ray, float length) const {
    std::optional<RayHit> hit = IsPresent() ? m_shape.Raycast(ray, length) : std::nullopt;
    if (hit) hit->collider = &m_collider;
    return hit;
}

void ColliderProxy::Enter() {
    m_layer = m_collider.Object().Layer();
    m_body = m_collider.Body();
    // A freely moving body bumps with its own compound shape, so its colliders serve only as
    // sensors here, as triggers do.
    m_role = m_collider.IsTrigger() || (m_body && m_body->MovesFreely()) ? kSensor : kObstacle;
    m_bulletShape = MakeShape(m_shape, m_role);
    m_object->setCollisionShape(m_bulletShape.get());
    // Bullet computes the object's bounds as it is added, so the transform has to be set by then.
    m_object->setWorldTransform(ToBullet(m_shape.center, m_shape.rotation));
    m_world.Bullet().addCollisionObject(m_object.get(), m_role, m_role == kObstacle ? kFreeBody : 0);
    if (m_collider.IsTrigger()) m_world.AddTrigger(*this);
    if (m_body) m_body->NoteChanged();
    Place();
}

void ColliderProxy::Leave() {
    if (!IsPresent()) return;
    if (m_role == kObstacle) m_world.WakeBodiesAround(*m_object);
    // Goes by the role, since the trigger flag may have been switched while it was in the world.
    if (m_role == kSensor) m_world.RemoveTrigger(*this);
    if (m_body) m_body->NoteChanged();
    // The object must leave the world before the shape it points to is freed.
    m_world.Bullet().removeCollisionObject(m_object.get());
    m_bulletShape.reset();
}

void ColliderProxy::Place() {
    m_object->setWorldTransform(ToBullet(m_shape.center, m_shape.rotation));
    m_world.Bullet().updateSingleAabb(m_object.get());
    if (m_role == kObstacle) m_world.WakeBodiesAround(*m_object);
    if (m_body && m_body->MovesFreely()) NoteOffsetFromBody();
}

// A part that was moved against its body changes that body's shape.
void ColliderProxy::NoteOffsetFromBody() {
    constexpr float kNoticed = 0.01f;  // metres
    const SceneObject& body = m_body->Object();
    const Vec3 offset = body.DirectionToLocal(m_shape.center - body.Position());
    // Rounding while the body moves must not rebuild it over and over. The stored offset stays
    // until the limit is reached, so slow creep adds up: of three shifts by 4 mm, the third is
    // noticed at 12 mm.
    if (glm::distance(offset, m_offsetFromBody) < kNoticed) return;
    m_offsetFromBody = offset;
    m_body->NoteChanged();
}
