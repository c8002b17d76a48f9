/*
 * Places its object anew each late frame from the target's position, the swing and the time since
 * the last shake. Nothing builds up from frame to frame, so a shake leaves no drift behind.
 */
#include "game/sample/FollowCamera.h"

#include <cmath>

#include "engine/data/Fields.h"

namespace {

constexpr float kShakeRate = 32;  // radians per second
constexpr float kShakeDecay = 7;  // per second

}  // namespace

void FollowCamera::Describe(Fields<FollowCamera>& f) {
    f.Base<Component>();
    FIELD(m_target);
    FIELD(m_offset);
    FIELD(m_lookAt);
    FIELD(m_swing);
    FIELD(m_swingPeriod);
    OPERATION(Shake);
}

void FollowCamera::Shake(float metres) {
    m_shake = metres;
    m_sinceShake = 0;
}

void FollowCamera::OnLateFrame(float dt) {
    if (!m_target) return;
    m_age += dt;
    m_sinceShake += dt;

    const float swung = m_swingPeriod > 0 ? m_swing * std::sin(2 * Math::kPi * m_age / m_swingPeriod) : 0;
    Object().SetPosition(m_target->PointToWorld(Math::AngleAxis(swung, Math::kUp) * m_offset));
    Object().LookAt(m_target->PointToWorld(m_lookAt));
    // Comes after LookAt, so the shake shifts the view without turning it. It dips first, and
    // after half a second about 3 percent of the swing is left.
    Object().Move(-Math::kUp * (m_shake * std::exp(-kShakeDecay * m_sinceShake) * std::sin(kShakeRate * m_sinceShake)));
}
