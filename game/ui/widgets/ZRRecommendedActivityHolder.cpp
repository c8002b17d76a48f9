#include "game/ui/widgets/ZRRecommendedActivityHolder.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/Mask.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "game/foundation/runtime/tweeners/ZRTweenerExtended.h"
#include "game/gamedata/hub/GameData.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UISafeZones.h"
#include "game/ui/widgets/ZRRecommendedActivityBase.h"

namespace {

constexpr float kOffscreenPadding = 70;  // canvas units

struct AllCarousels {
    bool m_ReEvaluationPending = false;
};

bool& ReEvaluationPending() { return PerRun<AllCarousels>().m_ReEvaluationPending; }

}  // namespace

void ZRRecommendedActivityHolder::Describe(Fields<ZRRecommendedActivityHolder>& f) {
    f.Base<Component>();
    FIELD(m_unlockPoint);
    FIELD(m_MaxActivitiesToShow);
    FIELD(m_TimePerActivity);
    FIELD(m_FirstTransitionDelay);
    FIELD(m_TransitionType);
    FIELD(m_TransitionTime);
    FIELD(m_TransitionCurve);
    FIELD(m_OnEnableBehaviour);
    FIELD(m_MustShowBehaviour);
    FIELD(m_InputReceivedDuringTransitionBehaviour);
    FIELD(m_InputReceivedPercentage);
    FIELD(m_attractTweener);
    FIELD(m_attractParticles);
    OPERATION(Refresh);
    OPERATION(Pause);
    OPERATION(ChangeActivityImmediately);
    OPERATION(ActivityPressed);
}

ZRRecommendedActivityBase* ZRRecommendedActivityHolder::SelectedAt(int index) const {
    return index >= 0 && index < SelectedActivityCount() ? m_SelectedActivities[index].Get() : nullptr;
}

void ZRRecommendedActivityHolder::Refresh(bool startPaused) {
    Pause(startPaused);
    SetState(eState::SETUP);
}

void ZRRecommendedActivityHolder::Pause(bool pause) {
    m_Paused = pause;
    if (pause)
        StopAttract();
    else
        StartAttractIfAskedFor();
}

void ZRRecommendedActivityHolder::ChangeActivityImmediately() {
    SetState(eState::START_TRANSITION);
    if (m_State == eState::TRANSITIONING) SetState(eState::END_TRANSITION);
}

void ZRRecommendedActivityHolder::ReEvaluateActivitiesOnTransition() { ReEvaluationPending() = true; }

void ZRRecommendedActivityHolder::ReEvaluateActivitiesAndTransitionNow() {
    ReEvaluateActivitiesOnTransition();
    m_BlockClicksOnCurrentActivity = true;
    SetState(eState::START_TRANSITION);
}

void ZRRecommendedActivityHolder::ReEvaluateAndTransitionOnDialogClose() {
    m_ReEvalAndTransitionOnDialogClose = true;
    m_BlockClicksOnCurrentActivity = true;
}

void ZRRecommendedActivityHolder::ActivityPressed() {
    if (m_Paused || m_BlockClicksOnCurrentActivity) return;
    ZRRecommendedActivityBase* card = TapMeansIncomingCard() ? TargetActivity() : CurrentActivity();
    if (!card) return;
    card->ActivitySelected();
    Analytics::GetCastedInstance().RecordEvent_RecommendedActivity(card->GetAnalyticsName());
}

bool ZRRecommendedActivityHolder::TapMeansIncomingCard() const {
    if (m_State != eState::TRANSITIONING) return false;
    switch (m_InputReceivedDuringTransitionBehaviour) {
    case ePressedDuringTransitionBehaviour::USE_PREVIOUS_ACTIVITY: break;
    case ePressedDuringTransitionBehaviour::USE_UPCOMING_ACTIVITY: return true;
    case ePressedDuringTransitionBehaviour::USE_PERCENTAGE:
        return m_TransitionTime > 0 && m_Timer / m_TransitionTime * 100 >= m_InputReceivedPercentage;
    }
    return false;
}

void ZRRecommendedActivityHolder::SetState(eState newState) {
    m_State = newState;
    m_Timer = 0;
    switch (m_State) {
    case eState::SETUP:
        Setup();
        if (CurrentActivity()) SetState(eState::SHOWING_ACTIVITY);
        break;
    case eState::SHOWING_ACTIVITY:
        if (std::exchange(m_justSetup, false)) m_Timer = -m_FirstTransitionDelay;
        StartAttractIfAskedFor();
        break;
    case eState::START_TRANSITION: StartTransition(); break;
    case eState::TRANSITIONING: break;
    case eState::END_TRANSITION: EndTransition(); break;
    }
}

void ZRRecommendedActivityHolder::OnFrame(float dt) {
    if (m_Paused) return;
    FollowDialogs();
    switch (m_State) {
    case eState::TRANSITIONING:
        m_Timer += dt;
        if (m_TransitionTime > 0) UpdateTransition(m_Timer / m_TransitionTime);
        if (m_Timer > m_TransitionTime) SetState(eState::END_TRANSITION);
        break;
    case eState::SHOWING_ACTIVITY:
        m_Timer += dt;
        if (CurrentActivity() && CurrentActivity()->GetIsBlocker()) break;
        if (m_Timer >= m_TimePerActivity - m_TransitionTime) SetState(eState::START_TRANSITION);
        break;
    case eState::SETUP:
    case eState::START_TRANSITION:
    case eState::END_TRANSITION: break;
    }
}

void ZRRecommendedActivityHolder::FollowDialogs() {
    if (ZRUIDialogManager::IsDialogActiveOrQueued()) {
        m_AttractPaused |= m_AttractEnabled;
        return StopAttract();
    }
    if (std::exchange(m_AttractPaused, false)) StartAttractIfAskedFor();
    if (std::exchange(m_ReEvalAndTransitionOnDialogClose, false)) ReEvaluateActivitiesAndTransitionNow();
}

void ZRRecommendedActivityHolder::InitIfRequired() {
    if (std::exchange(m_initialised, true)) return;
    m_MaskObject = Object().GetBelow<Mask>();
    for (auto* card : Object().GetAllBelow<ZRRecommendedActivityBase>(Hidden::Include)) {
        card->SetActivityHolder(this);
        m_Activities.push_back(card);
    }
}

void ZRRecommendedActivityHolder::Setup() {
    InitIfRequired();
    ReEvaluationPending() = m_ReEvalAndTransitionOnDialogClose = m_BlockClicksOnCurrentActivity = false;
    m_justSetup = true;
    ResetAttract();
    m_AttractPaused = false;
    HideAllBut(nullptr);
    m_SelectedActivities.clear();
    if (!GameData::GetInstance().IsFeatureUnlocked(m_unlockPoint)) return;

    for (ZRRecommendedActivityBase* card : m_Activities)
        if (card) card->InitIfRequired();
    DetermineActivitiesToShow();
    if (m_OnEnableBehaviour == eOnEnableBehaviour::RESET_TO_FIRST_ACTIVITY || !CurrentActivity())
        m_CurrentActivityIndex = 0;
    m_TargetActivityIndex = 0;
    if (ZRRecommendedActivityBase* card = CurrentActivity()) {
        ShowCard(*card);
        card->SetToPosition(ZRRecommendedActivityBase::eMoveToPosition::CENTRE);
    }
}

void ZRRecommendedActivityHolder::DetermineActivitiesToShow() {
    m_SelectedActivities.clear();
    m_RemoveActivity = nullptr;
    std::erase(m_Activities, nullptr);
    for (ZRRecommendedActivityBase* card : m_Activities) card->Refresh();
    for (ZRRecommendedActivityBase* card : m_Activities) card->CalculatePriority();
    std::ranges::stable_sort(m_Activities, ZRRecommendedActivityBase::SortByPriority());

    int counted = 0;
    for (ZRRecommendedActivityBase* card : m_Activities) {
        if (!card->ActivityWantsToBeShown()) continue;
        const bool counts =
            !card->GetMustShow() || m_MustShowBehaviour == eMustShowBehaviour::FIT_WITHIN_MAX_ACTIVITIES;
        if (counts && counted >= m_MaxActivitiesToShow) continue;
        counted += counts;
        m_SelectedActivities.push_back(card);
    }
}

// The outgoing card stays in the list until it has slid out, even when it no longer qualifies.
void ZRRecommendedActivityHolder::ReEvaluate() {
    ZRRecommendedActivityBase* outgoing = CurrentActivity();
    DetermineActivitiesToShow();
    const auto found = std::ranges::find(m_SelectedActivities, outgoing, &Ref<ZRRecommendedActivityBase>::Get);
    m_CurrentActivityIndex = static_cast<int>(found - m_SelectedActivities.begin());
    if (found != m_SelectedActivities.end()) return;
    m_SelectedActivities.push_back(outgoing);
    m_RemoveActivity = outgoing;
}

void ZRRecommendedActivityHolder::StartTransition() {
    StopAttract();
    if (!m_SelectedActivities.empty() && std::exchange(ReEvaluationPending(), false)) ReEvaluate();
    if (SelectedActivityCount() == 1 && m_RemoveActivity) m_SelectedActivities.clear();
    HideAllBut(CurrentActivity());  // a slide may have been cut short

    if (SelectedActivityCount() < 2) {
        m_BlockClicksOnCurrentActivity = false;
        if (!CurrentActivity()) {
            m_State = eState::SETUP;  // until the next Refresh
            return;
        }
        CurrentActivity()->SetToPosition(ZRRecommendedActivityBase::eMoveToPosition::CENTRE);
        return SetState(eState::SHOWING_ACTIVITY);
    }
    m_TargetActivityIndex = (m_CurrentActivityIndex + 1) % SelectedActivityCount();
    if (ZRRecommendedActivityBase* incoming = TargetActivity()) {
        incoming->BringToFront();
        ShowCard(*incoming);
    }
    UpdateTransition(0);
    SetState(eState::TRANSITIONING);
}

void ZRRecommendedActivityHolder::EndTransition() {
    UpdateTransition(1);
    if (CurrentActivity()) CurrentActivity()->HideActivity();
    m_BlockClicksOnCurrentActivity = false;
    m_CurrentActivityIndex = m_TargetActivityIndex;
    SetState(eState::SHOWING_ACTIVITY);
    if (m_RemoveActivity) std::erase(m_SelectedActivities, std::exchange(m_RemoveActivity, nullptr).Get());
}

void ZRRecommendedActivityHolder::HideAllBut(const ZRRecommendedActivityBase* kept) {
    for (ZRRecommendedActivityBase* card : m_Activities)
        if (card && card != kept) card->HideActivity();
}

void ZRRecommendedActivityHolder::ShowCard(ZRRecommendedActivityBase& card) {
    card.ShowActivity(true);
    if (!m_MaskObject) return;
    m_MaskObject->SetEnabled(false);
    m_MaskObject->SetEnabled(true);
}

void ZRRecommendedActivityHolder::UpdateTransition(float linearProgress) {
    using enum ZRRecommendedActivityBase::eMoveToPosition;
    const float progress = m_TransitionCurve.Evaluate(std::clamp(linearProgress, 0.f, 1.f));
    auto leavesTo = RIGHT, comesFrom = RIGHT;
    float leaving = progress, coming = progress, padding = 0;
    switch (m_TransitionType) {
    case eTransitionType::MASKED_SLIDE_TO_RIGHT: comesFrom = LEFT; break;
    case eTransitionType::MASKED_SLIDE_TO_LEFT: leavesTo = LEFT; break;
    case eTransitionType::OFFSCREEN_SLIDE_RIGHT:
        padding = kOffscreenPadding;
        if (UISafeZonesManager::SafeZonesActive()) padding += UISafeZonesManager::GetSafeZonesArray_LRTB()[1];
        leaving = 2 * progress;
        coming = 2 * progress - 1;
        break;
    }
    if (CurrentActivity()) CurrentActivity()->MoveToFraction(CENTRE, leavesTo, leaving, padding);
    if (TargetActivity()) TargetActivity()->MoveToFraction(comesFrom, CENTRE, coming, padding);
}

void ZRRecommendedActivityHolder::StartAttractIfAskedFor() {
    const ZRRecommendedActivityBase* card = CurrentActivity();
    if (m_AttractEnabled || m_Paused || m_State != eState::SHOWING_ACTIVITY || !card || !card->GetShouldHighlight())
        return;
    m_AttractEnabled = true;
    if (m_attractParticles) m_attractParticles->emitting = true;
    if (!m_attractTweener) return;
    m_attractTweener->Reset();
    m_attractTweener->SetEnabled(true);
    m_attractTweener->loop = ZRTweenerExtended::LoopType::Loop;
    m_attractTweener->Play(true);
}

// The round that is running is played to its end.
void ZRRecommendedActivityHolder::StopAttract() {
    if (!std::exchange(m_AttractEnabled, false)) return;
    if (m_attractParticles) m_attractParticles->emitting = false;
    if (m_attractTweener) m_attractTweener->loop = ZRTweenerExtended::LoopType::None;
}

void ZRRecommendedActivityHolder::ResetAttract() {
    if (!m_AttractEnabled) return;
    StopAttract();
    if (!m_attractTweener) return;
    m_attractTweener->SetEnabled(false);
    m_attractTweener->Reset();
}
