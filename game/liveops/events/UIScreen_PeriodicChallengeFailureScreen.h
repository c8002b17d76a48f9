#pragma once

#include "game/liveops/events/UIScreen_PeriodicChallengeBaseScreen.h"

// A lost mission of an event, and why.
class UIScreen_PeriodicChallengeFailureScreen final : public UIScreen_PeriodicChallengeBaseScreen {
public:
    UIScreen_PeriodicChallengeFailureScreen()
        : UIScreen_PeriodicChallengeBaseScreen("DailyChallengeFailureScreen_FreeAttempt") {}
    static void Describe(Fields<UIScreen_PeriodicChallengeFailureScreen>& f);

    void ContinueButtonPressed();

    void Enter() override;
    void Process(float fTimeStep) override;

private:
    Ref<TextLabel> m_failReasonText;
    Ref<TextLabel> m_hintText;
};
