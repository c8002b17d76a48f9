#include "game/liveops/events/UIScreen_PeriodicChallengePauseMenu.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/EventAttempt.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/services/adverts/UIAdButton.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/screens/UINavButton.h"

namespace event_pause {
constexpr std::string_view kAdPlacement = "DailyChallengePauseMenu_FreeAttempt";
}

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
    const bool open = m_activePeriodicChallenge && m_activePeriodicChallenge->TimeRemaining() > TimeSpan::Zero();
    if (open != m_wasOpen) RefreshButtons();
}

void UIScreen_PeriodicChallengePauseMenu::RefreshButtons() {
    const GameDataPeriodicChallengeBase* event = m_activePeriodicChallenge.get();
    m_wasOpen = event && event->TimeRemaining() > TimeSpan::Zero();
    m_replayButton->SetInteractable(m_wasOpen);
    if (event) m_replayButtonText->SetText(EventAttempt::PriceText(*event, "STR_DAILY_PAY_TO_RESTART"));
    const bool offered = m_wasOpen && event->HardCurrencyAttemptCount > 0 && EventAttempt::IsVideoOffered(*event);
    m_adButton->SetText(GameText::Get("STR_RESTART"));
    m_adButton->Object().SetActive(offered);
    if (offered) m_adButton->SetAdActive(true);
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

void UIScreen_PeriodicChallengePauseMenu::DisplayAdvertDialog() {
    EventAttempt::RecordVideoStarted(event_pause::kAdPlacement, m_activeMissionName);
    ZRAdvertisingRewardedVideo::DisplayVideoAdvert(
        [menu = Ref(this)](bool isAllowReward) {
            if (menu) menu->FinishedWatchingAd(isAllowReward);
        },
        [menu = Ref(this)] {
            if (menu) menu->ClosedVideoAd();
        });
}

void UIScreen_PeriodicChallengePauseMenu::FinishedWatchingAd(bool isAllowReward) {
    if (isAllowReward && m_activePeriodicChallenge)
        EventAttempt::AnnounceFreeAttempt(*m_activePeriodicChallenge, [menu = Ref(this)] {
            if (menu) menu->Restart();
        });
    EventAttempt::RecordVideoFinished(event_pause::kAdPlacement, isAllowReward, m_activeMissionName);
}

void UIScreen_PeriodicChallengePauseMenu::ClosedVideoAd() const {
    EventAttempt::RecordVideoClosed(event_pause::kAdPlacement, m_activeMissionName);
}

void UIScreen_PeriodicChallengePauseMenu::ExitButtonPressed() { UIActions::RequestDialog(m_abandonEventDialogDef); }

void UIScreen_PeriodicChallengePauseMenu::OnExitConfirmed() {
    const Player* knight = Game::GetWalker();
    ZRMusic* music = ZRMusic::GetInstance();
    if (knight && knight->IsInMeleeMode() && music) music->IncreaseVolume(1, 1);
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
    OnLeavePauseMenu();
}
