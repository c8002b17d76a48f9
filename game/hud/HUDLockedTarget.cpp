/*
 * Fades a pooled mark in while it shrinks onto its unit, and swells it again at each further lock.
 * Init clears what the last use left behind, the late frame then does the fading and the
 * following, and Release hands the object back to the pool.
 */
#include "game/hud/HUDLockedTarget.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/combat/AttackableObject.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/hud/HUD.h"

void HUDLockedTarget::Describe(Fields<HUDLockedTarget>& f) {
    f.Base<ZRPoolable>();
    FIELD(ScaleNode).Required();
    FIELD(Group).Required();
    FIELD(LockCounter).Required();
}

void HUDLockedTarget::Init(AttackableRef target) {
    m_AtkRef = std::move(target);
    m_fFade = m_fPulse = 0;
    LockCounter->SetEnabled(false);
}

void HUDLockedTarget::Pulse(int numLocks) {
    m_fPulse = 1;
    LockCounter->SetText(std::to_string(numLocks));
    LockCounter->SetEnabled(true);
}

void HUDLockedTarget::Release() { ZRPoolManager::ReturnToPool(Object()); }

void HUDLockedTarget::OnLateFrame(float) {
    constexpr float kRate = 4;  // share of the fade and of a pulse, per second
    const float step = kRate * RealTime::deltaTime();
    m_fFade = std::min(m_fFade + step, 1.f);
    m_fPulse = std::max(m_fPulse - step, 0.f);
    // Over the quarter second of the fade the scale falls from 2 to 1. A pulse after that starts
    // again from 2.
    ScaleNode->SetLocalScale(Vec3(2 + m_fPulse - m_fFade));
    Group->SetAlpha(m_fFade);
    if (const AttackableObject* unit = UnitOf(m_AtkRef))
        Object().SetLocalPosition(Vec3(HUD::WorldToCanvas(unit->GetWorldTargetingCenterPos(0.5f)), 0));
    else
        m_AtkRef = nullptr;  // its unit may come back as another
}
