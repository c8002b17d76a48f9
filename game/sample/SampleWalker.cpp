#include "game/sample/SampleWalker.h"

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"

namespace {

constexpr float kLookAhead = 20;    // degrees of the circuit
constexpr float kAcceleration = 2;  // full paces per second

}  // namespace

void SampleWalker::Describe(Fields<SampleWalker>& f) {
    f.Base<Component>();
    FIELD(m_center);
    FIELD(m_radius);
    FIELD(m_turnRate);
    FIELD(m_marchTime);
    FIELD(m_haltTime);
    FIELD(m_onLeftStep);
    FIELD(m_onRightStep);
    FIELD(m_onFire);
    FIELD(m_onStomp);
    FIELD(m_onRecoil);
    OPERATION(Fire);
    OPERATION(Footstep);
}

void SampleWalker::Fire() {
    if (Animator* animator = Object().Get<Animator>()) animator->SetTrigger("Fire");
    m_onFire.Emit();
    m_onRecoil.Emit();
}

void SampleWalker::Footstep(int foot) {
    (foot == 0 ? m_onLeftStep : m_onRightStep).Emit();
    m_onStomp.Emit();
}

void SampleWalker::OnFrame(float dt) {
    Animator* animator = Object().Get<Animator>();
    if (!animator || !m_center) return;
    m_age += dt;
    const bool marching = Math::Repeat(m_age, m_marchTime + m_haltTime) < m_marchTime;
    const float pace = Math::MoveTowards(animator->GetFloat("WalkSpeed"), marching ? 1 : 0, kAcceleration * dt);
    animator->SetFloat("WalkSpeed", pace);

    const Vec3 fromCenter = Math::ProjectOnPlane(Object().Position() - m_center->Position(), Math::kUp);
    const Vec3 ahead = Math::AngleAxis(kLookAhead, Math::kUp) * Math::Normalized(fromCenter) * m_radius;
    Object().SetRotation(
        Math::RotateTowards(Object().Rotation(), Math::LookRotation(ahead - fromCenter), m_turnRate * pace * dt));
}
