/*
 * Plays the object's tweener forward to show the notice, counts two seconds, plays it backward and
 * switches the object off once the tween is back at 0.
 */
#include "game/hud/HUDCheckpointNotification.h"

#include "engine/data/Fields.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"

void HUDCheckpointNotification::Describe(Fields<HUDCheckpointNotification>& f) { f.Base<Component>(); }

void HUDCheckpointNotification::OnLoaded() {
    m_Tweener = Object().Get<ZRTweener>();
    Object().SetActive(false);
}

void HUDCheckpointNotification::Show() {
    // Without a tweener the notice stays off, since OnFrame uses the tweener unchecked.
    if (!m_Tweener) return;
    m_fDeactivateTimer = 0;
    Object().SetActive(true);
    m_Tweener->Play(true);
}

// It does not come back after a cinematic that has cut it short.
void HUDCheckpointNotification::OnDisabled() {
    m_fDeactivateTimer = 0;
    Object().SetActive(false);
}

void HUDCheckpointNotification::OnFrame(float dt) {
    if (m_fDeactivateTimer < c_fDeactivateTime) {
        // The timer stops once it has passed the limit, so the backward play is started once for
        // each Show.
        if ((m_fDeactivateTimer += dt) >= c_fDeactivateTime) m_Tweener->Play(false);
    } else if (!m_Tweener->IsTweening() && m_Tweener->GetTweenValue() <= 0) {
        Object().SetActive(false);
    }
}
