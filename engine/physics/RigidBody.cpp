#include "engine/physics/RigidBody.h"

#include <btBulletDynamicsCommon.h>
#include <utility>

#include "engine/data/Fields.h"
#include "engine/physics/BodyProxy.h"
#include "engine/physics/BulletMath.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/ForEachBelow.h"

RigidBody::RigidBody() = default;
RigidBody::~RigidBody() = default;

void RigidBody::Describe(Fields<RigidBody>& f) {
    f.Base<Component>();
    f.Field("mass", &RigidBody::m_mass);
    f.Field("drag", &RigidBody::m_drag);
    f.Field("angularDrag", &RigidBody::m_angularDrag);
    f.Field("maxSpin", &RigidBody::m_maxSpin);
    f.Field("friction", &RigidBody::m_friction);
    f.Field("bounce", &RigidBody::m_bounce);
    f.Field("gravity", &RigidBody::m_gravity);
    f.Field("kinematic", &RigidBody::m_kinematic);
    f.Field("interpolated", &RigidBody::m_interpolated);
    OPERATION(SetKinematic);
}

void RigidBody::SetKinematic(bool kinematic) {
    if (std::exchange(m_kinematic, kinematic) != kinematic) SetFree(MovesFreely());
}

bool RigidBody::IsAsleep() const { return !m_proxy || !m_proxy->BulletBody().isActive(); }

Vec3 RigidBody::Velocity() const { return m_proxy ? FromBullet(m_proxy->BulletBody().getLinearVelocity()) : Vec3(); }

void RigidBody::SetVelocity(Vec3 velocity) {
    if (btRigidBody* body = Woken()) body->setLinearVelocity(ToBullet(velocity));
}

void RigidBody::SetAngularVelocity(Vec3 degrees) {
    if (btRigidBody* body = Woken()) body->setAngularVelocity(ToBullet(degrees * Math::kRadiansPerDegree));
}

void RigidBody::AddImpulse(Vec3 impulse) {
    if (btRigidBody* body = Woken()) body->applyCentralImpulse(ToBullet(impulse));
}

void RigidBody::AddTorqueImpulse(Vec3 impulse) {
    if (btRigidBody* body = Woken()) body->applyTorqueImpulse(ToBullet(impulse));
}

void RigidBody::AddForce(Vec3 force) { AddImpulse(force * Physics::FixedStep()); }

void RigidBody::OnEnabled() { SetFree(!m_kinematic); }

void RigidBody::OnDisabled() { SetFree(false); }

void RigidBody::OnFieldsWritten() {
    if (MovesFreely() != (m_proxy != nullptr)) SetFree(MovesFreely());
    NoteChanged();
}

void RigidBody::NoteChanged() {
    if (m_proxy) m_proxy->NoteChanged();
}

void RigidBody::SetFree(bool free) {
    m_proxy = free ? std::make_unique<BodyProxy>(*this, Physics::Simulation()) : nullptr;
    ForEachBelow<Collider>(Object(), Hidden::Skip, [](Collider& collider) { collider.NoteChanged(); });
}

// Up to date with its colliders and mass, on which the effect of a push depends.
btRigidBody* RigidBody::Woken() {
    if (!m_proxy) return nullptr;
    Physics::Simulation().Sync();
    m_proxy->Sync();
    m_proxy->BulletBody().activate();
    return &m_proxy->BulletBody();
}
