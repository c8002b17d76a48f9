#include "game/sample/SampleWalker.h"

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"

namespace {

constexpr float kLookAhead = 20;  // degrees of the circuit

}  // namespace

void SampleWalker::Describe(Fields<SampleWalker>& f) {
    f.Base<Component>();
    FIELD(m_center);
    FIELD(m_radius);
    FIELD(m_turnRate);
    FIELD(m_onLeftStep);
    FIELD(m_onRightStep);
    FIELD(m_onFire);
    OPERATION(Fire);
    OPERATION(Footstep);
}

void SampleWalker::Fire() {
    if (Animator* animator = Object().Get<Animator>()) animator->SetTrigger("Fire");
    m_onFire.Emit();
}

void SampleWalker::Footstep(int foot) { (foot == 0 ? m_onLeftStep : m_onRightStep).Emit(); }

void SampleWalker::OnFrame(float dt) {
    Animator* animator = Object().Get<Animator>();
    if (!animator || !m_center) return;
    animator->SetFloat("WalkSpeed", 1);

    const Vec3 fromCenter = Math::ProjectOnPlane(Object().Position() - m_center->Position(), Math::kUp);
    const Vec3 ahead = Math::AngleAxis(kLookAhead, Math::kUp) * Math::Normalized(fromCenter) * m_radius;
    Object().SetRotation(
        Math::RotateTowards(Object().Rotation(), Math::LookRotation(ahead - fromCenter), m_turnRate * dt));
}
