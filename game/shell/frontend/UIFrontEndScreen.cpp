#include "game/shell/frontend/UIFrontEndScreen.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/gamedata/hub/GameData.h"
#include "game/services/platform/AchievementManager.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/input/ZRMouse.h"

void UIFrontEndScreen::Describe(Fields<UIFrontEndScreen>& f) {
    f.Base<UIScreen>();
    FIELD(m_SceneCamera);
    FIELD(m_interventionToolTips);
}

void UIFrontEndScreen::BeginEnter() {
    if (FrontEnd* frontEnd = FrontEnd::GetInstance(); frontEnd && !m_SceneCamera.empty())
        frontEnd->ChangeCamera(m_SceneCamera, false);
    if (GameData::GetInstance().IsPrologueDone()) AchievementManager::GetInstance().OnPrologueCompleted();
}

void UIFrontEndScreen::TriggerInterventionToolTips() {
    if (!m_interventionToolTips) return;
    m_interventionToolTips->SetActive(true);
    if (ZRTweener* tweener = m_interventionToolTips->Get<ZRTweener>()) tweener->Play(true);
}

void UIFrontEndScreen::Process(float fTimeStep) {
    UIScreen::Process(fTimeStep);
    const bool shown = m_interventionToolTips && m_interventionToolTips->IsActive();
    ZRTweener* tweener = shown ? m_interventionToolTips->Get<ZRTweener>() : nullptr;
    if (!tweener) return;
    if (tweener->GetTweenValue() >= 1 && ZRMouse::GetButtonDown(0)) tweener->Play(false);
    if (tweener->GetTweenValue() > 0 || tweener->GetRate() != 0) return;
    m_interventionToolTips->SetActive(false);
    ProcessEndToolTips();
}
