#pragma once

#include "game/liveops/events/UIScreen_PeriodicChallengeBaseScreen.h"

// A lost mission of an event, and why.
class UIScreen_PeriodicChallengeFailureScreen final : public UIScreen_PeriodicChallengeBaseScreen {
public:
    static void Describe(Fields<UIScreen_PeriodicChallengeFailureScreen>& f);

    void ContinueButtonPressed();

    void Enter() override;

private:
    void WatchAdForFreeAttempt() override;
    void FinishedWatchingAd(bool isAllowReward) override;
    void ClosedVideoAd() override;

    Ref<TextLabel> m_failReasonText;

    std::string m_activeMissionName;  // the event's leaderboard id
};
