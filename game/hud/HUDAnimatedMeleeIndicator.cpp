/*
 * Runs a one-second countdown on a ring's chevrons, kicks them when it ends, rests and starts
 * over. The countdown is drawn before it is moved on, so a restart shows its full second.
 */
#include "game/hud/HUDAnimatedMeleeIndicator.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/hud/HUDThreatChevrons.h"

void HUDAnimatedMeleeIndicator::Describe(Fields<HUDAnimatedMeleeIndicator>& f) {
    f.Base<Component>();
    FIELD(m_CanvasGroup).Required();
    FIELD(m_Ring).Required();
    FIELD(m_IconParent).Required();
    FIELD(m_aChevrons).Required();
    FIELD(m_aChevronRotations).Required();
}

void HUDAnimatedMeleeIndicator::OnFrame(float) {
    constexpr float kFadeInRate = 4;  // alpha per second
    constexpr float kRest = 0.5f;     // seconds between two countdowns
    const float dt = RealTime::deltaTime();
    m_fFade = Math::Clamp01(m_fFade + kFadeInRate * dt);
    if (m_fTimer <= 0) m_fFirePulseTimer = std::max(m_fFirePulseTimer - HUDThreatChevrons::kKickRate * dt, 0.f);

    m_Ring->Object().SetLocalScale({m_fFade, m_fFade, 1});
    m_IconParent->SetLocalScale(Vec3(1));
    m_CanvasGroup->SetAlpha(m_fFade);
    // The sine is 0 at both ends of the pulse, so the scale rests at 0.5, swells to 1 halfway and
    // sinks back.
    const HUDThreatChevrons chevrons{
        .timer = m_fTimer, .scale = 0.5f + 0.5f * std::sin(Math::kPi * m_fFirePulseTimer), .color = m_Ring->GetColor()};
    chevrons.Apply(m_aChevrons, m_aChevronRotations);

    m_fTimer -= dt;
    // A round goes from 1 down to -0.5, about 1.5 seconds. The fade is not reset, so later rounds
    // start at full alpha.
    if (m_fTimer <= -kRest) RestartAnim();
}
