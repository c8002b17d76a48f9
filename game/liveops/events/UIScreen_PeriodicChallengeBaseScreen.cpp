#include "game/liveops/events/UIScreen_PeriodicChallengeBaseScreen.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/EventAttempt.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/services/adverts/UIAdButton.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/ui/screens/UINavButton.h"

void UIScreen_PeriodicChallengeBaseScreen::Describe(Fields<UIScreen_PeriodicChallengeBaseScreen>& f) {
    f.Base<UIScreen>();
    FIELD(m_replayButtonText);
    FIELD(m_adButton);
    FIELD(m_replayButton);
    OPERATION(RestartButtonPressed);
    OPERATION(DisplayAdvertDialog);
}

void UIScreen_PeriodicChallengeBaseScreen::Enter() {
    UIScreen::Enter();
    m_activePeriodicChallenge = GameDataPeriodicChallengeBase::GetActive();
    RefreshButtons();
}

// The base's own, which the results leave out.
void UIScreen_PeriodicChallengeBaseScreen::Process(float fTimeStep) {
    UIScreen::Process(fTimeStep);
    const bool open = m_activePeriodicChallenge && m_activePeriodicChallenge->TimeRemaining() > TimeSpan::Zero();
    if (open != m_wasOpen) RefreshButtons();
}

void UIScreen_PeriodicChallengeBaseScreen::RefreshButtons() {
    const GameDataPeriodicChallengeBase* event = m_activePeriodicChallenge.get();
    m_wasOpen = event && event->TimeRemaining() > TimeSpan::Zero();
    if (m_replayButton) m_replayButton->SetInteractable(m_wasOpen);
    if (m_replayButtonText && event)
        m_replayButtonText->SetText(EventAttempt::PriceText(*event, "STR_DAILY_PAY_TO_RESTART"));
    if (!m_adButton) return;
    const bool offered = m_wasOpen && EventAttempt::IsVideoOffered(*event);
    m_adButton->SetText(GameText::Get("STR_RESTART"));
    m_adButton->Object().SetActive(offered);
    if (offered) m_adButton->SetAdActive(true);
}

void UIScreen_PeriodicChallengeBaseScreen::RestartButtonPressed() {
    if (!m_activePeriodicChallenge || !m_wasOpen) return;
    EventAttempt::Pay(*m_activePeriodicChallenge, [] {
        Game* game = Game::GetInstance();
        if (!game) return;
        game->ExitUI(EExitUIType::Restart);
        const Player* knight = Game::GetWalker();
        ZRMusic* music = ZRMusic::GetInstance();
        if (knight && knight->IsInMeleeMode() && music) music->IncreaseVolume(1, 1);
    });
}

void UIScreen_PeriodicChallengeBaseScreen::WatchAdForFreeAttempt() {
    ZRAdvertisingRewardedVideo::DisplayVideoAdvert(
        [screen = Ref(this)](bool isAllowReward) {
            if (screen) screen->FinishedWatchingAd(isAllowReward);
        },
        [screen = Ref(this)] {
            if (screen) screen->ClosedVideoAd();
        });
}

void UIScreen_PeriodicChallengeBaseScreen::FinishedWatchingAd(bool isAllowReward) {
    if (!isAllowReward || !m_activePeriodicChallenge) return;
    EventAttempt::AnnounceFreeAttempt(*m_activePeriodicChallenge, [] {
        if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Restart);
    });
}
