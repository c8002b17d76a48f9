#pragma once

#include <memory>
#include <string>

#include "game/ui/screens/UIScreen.h"

class GameDataPeriodicChallengeBase;
class TextLabel;
class UIAdButton;
class UINavButton;

// What follows a mission of an event: another attempt, for gold or for a video, or the way back to the hangar.
class UIScreen_PeriodicChallengeBaseScreen : public UIScreen {
public:
    static void Describe(Fields<UIScreen_PeriodicChallengeBaseScreen>& f);

    void RestartButtonPressed();
    void DisplayAdvertDialog() { WatchAdForFreeAttempt(); }

    void Enter() override;
    void Process(float fTimeStep) override;

protected:
    virtual void WatchAdForFreeAttempt();
    virtual void FinishedWatchingAd(bool isAllowReward);
    virtual void ClosedVideoAd() {}

    void RefreshButtons();

    std::shared_ptr<GameDataPeriodicChallengeBase> m_activePeriodicChallenge;

private:
    Ref<TextLabel> m_replayButtonText;
    Ref<UIAdButton> m_adButton;  // may be none, as may the next
    Ref<UINavButton> m_replayButton;

    bool m_wasOpen = false;  // the event, when the buttons were refreshed
};
