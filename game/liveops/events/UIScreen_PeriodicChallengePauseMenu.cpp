#include "game/liveops/events/UIScreen_PeriodicChallengePauseMenu.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/EventAttempt.h"
#include "game/mission/host/Game.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/screens/UINavButton.h"

void UIScreen_PeriodicChallengePauseMenu::Describe(Fields<UIScreen_PeriodicChallengePauseMenu>& f) {
    f.Base<UIScreen_PauseMenu>();
    FIELD(m_randomTipText).Required();
    FIELD(m_replayButtonText).Required();
    FIELD(m_replayButton).Required();
    FIELD(m_abandonEventDialogDef).Required();
    FIELD(m_adButton).Required();
    FIELD(m_multiplayerOnlyObject);
    OPERATION(OnRestartButtonPressed);
    OPERATION(DisplayAdvertDialog);
    OPERATION(OnExitConfirmed);
}

void UIScreen_PeriodicChallengePauseMenu::Enter() {
    UIScreen_PauseMenu::Enter();
    GameData& data = GameData::GetInstance();
    m_randomTipText->SetText(data.GetRandomLoadingTip());
    m_activePeriodicChallenge = GameDataPeriodicChallengeBase::GetActive();
    m_activeMissionName = m_activePeriodicChallenge ? m_activePeriodicChallenge->LeaderboardID() : "";
    SceneUtil::SetActive(m_multiplayerOnlyObject, data.IsMultiplayerActive());
    RefreshButtons();
}

void UIScreen_PeriodicChallengePauseMenu::Process(float fTimeStep) {
    UIScreen_PauseMenu::Process(fTimeStep);
    if (EventAttempt::IsOpen(m_activePeriodicChallenge.get()) != m_wasOpen) RefreshButtons();
}

void UIScreen_PeriodicChallengePauseMenu::RefreshButtons() {
    const GameDataPeriodicChallengeBase* event = m_activePeriodicChallenge.get();
    m_wasOpen = EventAttempt::IsOpen(event);
    m_replayButton->SetInteractable(m_wasOpen);
    if (event) m_replayButtonText->SetText(EventAttempt::RestartText(*event));
    if (event && !m_wasOpen) m_randomTipText->SetText(GameText::Get("STR_EVENT_IS_OVER"));
    EventAttempt::OfferVideo(*m_adButton, "STR_RESTART",
                             m_wasOpen && event->HardCurrencyAttemptCount > 0 && EventAttempt::IsVideoOffered(*event));
}

void UIScreen_PeriodicChallengePauseMenu::OnRestartButtonPressed() {
    if (!m_wasOpen) return;
    EventAttempt::Pay(*m_activePeriodicChallenge, [menu = Ref(this)] {
        if (menu) menu->Restart();
    });
}

void UIScreen_PeriodicChallengePauseMenu::Restart() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Restart);
    OnLeavePauseMenu();
}

AdvertPoint UIScreen_PeriodicChallengePauseMenu::AdPoint() const {
    return {.name = "DailyChallengePauseMenu_FreeAttempt", .mission = m_activeMissionName};
}

void UIScreen_PeriodicChallengePauseMenu::DisplayAdvertDialog() {
    AdPoint().ShowVideo(
        [menu = Ref(this)](bool isAllowReward) {
            if (menu) menu->FinishedWatchingAd(isAllowReward);
        },
        [menu = Ref(this)] {
            if (menu) menu->AdPoint().RecordClosed();
        });
}

void UIScreen_PeriodicChallengePauseMenu::FinishedWatchingAd(bool isAllowReward) {
    if (isAllowReward && m_activePeriodicChallenge)
        EventAttempt::AnnounceFreeAttempt(*m_activePeriodicChallenge, [menu = Ref(this)] {
            if (menu) menu->Restart();
        });
    AdPoint().RecordFinished(isAllowReward);
}

void UIScreen_PeriodicChallengePauseMenu::ExitButtonPressed() { UIActions::RequestDialog(m_abandonEventDialogDef); }

void UIScreen_PeriodicChallengePauseMenu::OnExitConfirmed() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
    OnLeavePauseMenu();
}
