/*
 * Tilts and shakes a vehicle's body by the way it moves. Each frame takes speed and slide from the
 * movement handler, turns them into a wanted pitch and roll within limits, blends the kept angles
 * towards these and writes them to the body, with wobble and rumble laid on top.
 */
#include "game/enemies/BehaviourHandlerChasisMovement.h"

#include <cmath>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/enemies/BehaviourHandlerWaypointSlideMovement.h"

namespace chasis_movement {

constexpr float kLevelSpeed = 0.7f;         // the speed multiplier at which it has no pitch
constexpr float kWobbleRate = 12;           // radians per second
constexpr float kRumbleRates[] = {40, 27};  // radians per second

}  // namespace chasis_movement

void BehaviourHandlerChasisMovement::Describe(Fields<BehaviourHandlerChasisMovement>& f) {
    f.Base<BehaviourHandlerBase>();
    FIELD(m_chasisTransform);
    FIELD(m_movementBehaviour);
    FIELD(m_ChasisRollMovementFactor);
    FIELD(m_ChasisPitchMovementFactor);
    FIELD(m_RollLimit);
    FIELD(m_PitchLimit);
    FIELD(m_BlendRate);
    FIELD(m_RollWobble);
    FIELD(m_Rumble);
}

void BehaviourHandlerChasisMovement::OnCreated() {
    // The rest position is noted before any rumble, which is added to it afresh each time and so
    // does not build up.
    if (m_chasisTransform) m_chassisLocalPos = m_chasisTransform->LocalPosition();
}

void BehaviourHandlerChasisMovement::UnInit() {
    BehaviourHandlerBase::UnInit();
    m_pitch = m_roll = 0;
    if (!m_chasisTransform) return;
    m_chasisTransform->SetLocalRotation({});
    m_chasisTransform->SetLocalPosition(m_chassisLocalPos);
}

void BehaviourHandlerChasisMovement::OnFrame(float dt) {
    using namespace chasis_movement;
    BehaviourHandlerBase::OnFrame(dt);
    // A slide that is not a number would pass through the blend into m_roll and stay there.
    if (!m_chasisTransform || !m_movementBehaviour || std::isnan(m_movementBehaviour->SlideAmount())) return;

    const float speed = m_movementBehaviour->CurrentSpeedMultiplier();
    const float slide = m_movementBehaviour->SlideAmount() * m_movementBehaviour->SlideDirection();
    // With a factor of 10, standing still gives a pitch of 7 and full speed gives -3, before the
    // limits.
    const float pitch = Math::Clamp((kLevelSpeed - speed) * m_ChasisPitchMovementFactor, -m_PitchLimit, m_PitchLimit);
    const float roll = Math::Clamp(-speed * slide * m_ChasisRollMovementFactor, -m_RollLimit, m_RollLimit);
    // At a rate of 5 and a frame of 0.02 s, a tenth of the gap is closed.
    m_pitch = Math::Lerp(m_pitch, pitch, dt * m_BlendRate);
    m_roll = Math::Lerp(m_roll, roll, dt * m_BlendRate);

    const float time = Time::SinceSceneLoaded();
    // Runs between 0 and 1, so the body swings from upright to its full lean but not to the other
    // side. It scales the written angle alone and leaves the blended m_roll undisturbed.
    const float wobble = m_RollWobble ? 0.5f + 0.5f * std::sin(kWobbleRate * time) : 1;
    m_chasisTransform->SetLocalEuler({m_pitch, 0, wobble * m_roll});
    if (m_Rumble <= 0) return;
    // The product of two sines stays within -1 and 1, so m_Rumble is the furthest the body moves
    // up or down.
    const float rumble = std::sin(kRumbleRates[0] * time) * std::sin(kRumbleRates[1] * time);
    m_chasisTransform->SetLocalPosition(m_chassisLocalPos + Math::kUp * rumble * m_Rumble);
}
