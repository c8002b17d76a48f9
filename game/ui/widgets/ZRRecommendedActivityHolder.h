#pragma once

#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "game/gamedata/hub/GameDataEnums.h"

class Mask;
class ParticleEmitter;
class ZRRecommendedActivityBase;
class ZRTweenerExtended;

// The home screen's carousel. Of the cards below it, it picks the most urgent that want to be shown, slides from one to
// the next, and hands a tap to the one that is there. It shows nothing before its first Refresh.
class ZRRecommendedActivityHolder final : public Component {
public:
    enum class eState { SETUP, SHOWING_ACTIVITY, START_TRANSITION, TRANSITIONING, END_TRANSITION };
    enum class eTransitionType { MASKED_SLIDE_TO_RIGHT, MASKED_SLIDE_TO_LEFT, OFFSCREEN_SLIDE_RIGHT };
    friend ENUM_NAMES(eTransitionType, MASKED_SLIDE_TO_RIGHT, MASKED_SLIDE_TO_LEFT, OFFSCREEN_SLIDE_RIGHT);
    enum class eOnEnableBehaviour { RESET_TO_FIRST_ACTIVITY, ATTEMPT_TO_CONTINUE_FROM_LAST_INDEX };
    friend ENUM_NAMES(eOnEnableBehaviour, RESET_TO_FIRST_ACTIVITY, ATTEMPT_TO_CONTINUE_FROM_LAST_INDEX);
    enum class eMustShowBehaviour { INCREASE_MAX_ACTIVITIES, FIT_WITHIN_MAX_ACTIVITIES };
    friend ENUM_NAMES(eMustShowBehaviour, INCREASE_MAX_ACTIVITIES, FIT_WITHIN_MAX_ACTIVITIES);
    enum class ePressedDuringTransitionBehaviour { USE_PREVIOUS_ACTIVITY, USE_UPCOMING_ACTIVITY, USE_PERCENTAGE };
    friend ENUM_NAMES(ePressedDuringTransitionBehaviour, USE_PREVIOUS_ACTIVITY, USE_UPCOMING_ACTIVITY, USE_PERCENTAGE);

    static void Describe(Fields<ZRRecommendedActivityHolder>& f);

    ZRRecommendedActivityBase* CurrentActivity() const { return SelectedAt(m_CurrentActivityIndex); }
    ZRRecommendedActivityBase* TargetActivity() const { return SelectedAt(m_TargetActivityIndex); }
    int SelectedActivityCount() const { return static_cast<int>(m_SelectedActivities.size()); }
    eState GetState() const { return m_State; }

    void Refresh(bool startPaused);
    void Pause(bool pause);
    void ChangeActivityImmediately();  // without a slide
    void ActivityPressed();

    static void ReEvaluateActivitiesOnTransition();  // at the next slide of any carousel
    // Both ignore taps until the slide has ended.
    void ReEvaluateActivitiesAndTransitionNow();
    void ReEvaluateAndTransitionOnDialogClose();

    void OnFrame(float dt) override;

private:
    using Cards = std::vector<Ref<ZRRecommendedActivityBase>>;

    void SetState(eState newState);
    void InitIfRequired();
    void Setup();
    void StartTransition();
    void EndTransition();
    void DetermineActivitiesToShow();
    void ReEvaluate();
    void HideAllBut(const ZRRecommendedActivityBase* kept);
    void ShowCard(ZRRecommendedActivityBase& card);
    void UpdateTransition(float linearProgress);
    bool TapMeansIncomingCard() const;
    ZRRecommendedActivityBase* SelectedAt(int index) const;

    void StartAttractIfAskedFor();
    void StopAttract();
    void ResetAttract();
    void FollowDialogs();

    FeatureAccess m_unlockPoint = FeatureAccess::RecommendedUpper;
    int m_MaxActivitiesToShow = 3;
    float m_TimePerActivity = 3;          // seconds from one card's arrival to the next one's
    float m_FirstTransitionDelay = 1.5f;  // seconds that the first card stays longer
    eTransitionType m_TransitionType = eTransitionType::MASKED_SLIDE_TO_RIGHT;
    float m_TransitionTime = 0.4f;  // seconds
    Curve m_TransitionCurve;
    eOnEnableBehaviour m_OnEnableBehaviour = eOnEnableBehaviour::RESET_TO_FIRST_ACTIVITY;
    eMustShowBehaviour m_MustShowBehaviour = eMustShowBehaviour::INCREASE_MAX_ACTIVITIES;
    ePressedDuringTransitionBehaviour m_InputReceivedDuringTransitionBehaviour =
        ePressedDuringTransitionBehaviour::USE_PREVIOUS_ACTIVITY;
    float m_InputReceivedPercentage = 90;  // of the slide, from which a tap means the incoming card
    Ref<ZRTweenerExtended> m_attractTweener;
    Ref<ParticleEmitter> m_attractParticles;

    Ref<Mask> m_MaskObject;
    Cards m_Activities;
    Cards m_SelectedActivities;
    Ref<ZRRecommendedActivityBase> m_RemoveActivity;  // selected only until it has slid out
    eState m_State = eState::SETUP;
    float m_Timer = 0;  // seconds in this state
    int m_CurrentActivityIndex = 0;
    int m_TargetActivityIndex = 0;
    bool m_initialised = false;
    bool m_justSetup = true;
    bool m_Paused = false;
    bool m_AttractEnabled = false;
    bool m_AttractPaused = false;  // for a dialog
    bool m_ReEvalAndTransitionOnDialogClose = false;
    bool m_BlockClicksOnCurrentActivity = false;
};
