#pragma once

#include <memory>

#include "game/screens/mission/UIScreen_PauseMenu.h"

class GameDataPeriodicChallengeBase;
class UIAdButton;
struct AdvertPoint;

// The pause of an event's mission, where another attempt has its price.
class UIScreen_PeriodicChallengePauseMenu final : public UIScreen_PauseMenu {
public:
    static void Describe(Fields<UIScreen_PeriodicChallengePauseMenu>& f);

    void OnRestartButtonPressed();
    void RestartButtonPressed() override { OnRestartButtonPressed(); }
    void ExitButtonPressed() override;  // asks first
    void OnExitConfirmed();
    void DisplayAdvertDialog();

    void Enter() override;
    void Process(float fTimeStep) override;

private:
    void RefreshButtons();
    void Restart();
    void FinishedWatchingAd(bool isAllowReward);
    AdvertPoint AdPoint() const;

    Ref<TextLabel> m_randomTipText;
    Ref<TextLabel> m_replayButtonText;
    Ref<UINavButton> m_replayButton;
    Ref<ZRUIDialogDefinition> m_abandonEventDialogDef;
    Ref<UIAdButton> m_adButton;
    Ref<SceneObject> m_multiplayerOnlyObject;  // may be none

    std::shared_ptr<GameDataPeriodicChallengeBase> m_activePeriodicChallenge;
    std::string m_activeMissionName;  // the event's leaderboard id
    bool m_wasOpen = false;           // the event, when the buttons were refreshed
};
