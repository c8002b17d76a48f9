#include "game/ui/screens/ZRUIScreen.h"

#include "engine/data/Fields.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void ZRUIScreen::Describe(Fields<ZRUIScreen>& f) {
    f.Base<Component>();
    FIELD(ScreenName);
}

void ZRUIScreen::InternalInit() {
    Object().SetActive(false);
    m_Tweeners.clear();
    CollectTweeners(Object());
}

void ZRUIScreen::CollectTweeners(const SceneObject& object) {
    if (object.Tag() == k_strTweenerTag)
        for (ZRTweener* tweener : object.GetAll<ZRTweener>()) m_Tweeners.push_back(tweener);
    for (const SceneObject* child : object.Children()) CollectTweeners(*child);
}

void ZRUIScreen::InternalEnter(ZRUIScreenActivate eScreenActivate) {
    const bool atOnce = eScreenActivate == ZRUIScreenActivate::SkipFadeIn;
    Object().SetActive(true);
    m_eScreenState = atOnce ? ZRUIScreenState::Active : ZRUIScreenState::FadingIn;
    Enter();
    for (ZRTweener* tweener : m_Tweeners) {
        if (!tweener) continue;
        if (atOnce)
            tweener->Skip();
        else
            tweener->Play(true);
        tweener->SetEnabled(true);
    }
}

void ZRUIScreen::InternalProcess(float fTimeStep) {
    if (m_eScreenState == ZRUIScreenState::FadingIn && !IsFading()) {
        // Whoever is already on the way to another one would be talked to there.
        if (ZRUIScreenManager::GetInstance().GetNextScreen() == this)
            ZRInterventionSystem::CheckTriggers(ScreenName, ZRUIInterventionTriggerPoint::ScreenEntered);
        m_eScreenState = ZRUIScreenState::Active;
    }
    Process(fTimeStep);
}

void ZRUIScreen::InternalBeginExit(ZRUIScreenActivate eScreenActivate, ZRUIScreen*) {
    m_eScreenState = ZRUIScreenState::FadingOut;
    BeginExit(eScreenActivate);
    for (ZRTweener* tweener : m_Tweeners) {
        if (!tweener) continue;
        if (eScreenActivate == ZRUIScreenActivate::SkipFadeOut)
            tweener->Reset();
        else
            tweener->Play(false);
    }
}

void ZRUIScreen::InternalExit(ZRUIScreenActivate) {
    Object().SetActive(false);
    Exit();
    m_eScreenState = ZRUIScreenState::Inactive;
}

bool ZRUIScreen::IsFading() {
    bool fading = false;
    for (const ZRTweener* tweener : m_Tweeners) {
        if (!tweener || !tweener->Object().IsActiveInHierarchy() || !tweener->IsTweening()) continue;
        m_fadeValue = tweener->GetTweenValue();
        fading = true;
    }
    if (!fading && m_eScreenState != ZRUIScreenState::Inactive)
        m_fadeValue = m_eScreenState == ZRUIScreenState::FadingOut ? 0 : 1;
    return fading;
}

float ZRUIScreen::GetFadeValue() {
    IsFading();
    return m_fadeValue;
}
