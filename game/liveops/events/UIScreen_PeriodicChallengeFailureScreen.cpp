#include "game/liveops/events/UIScreen_PeriodicChallengeFailureScreen.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/EventAttempt.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"

namespace event_failure {
constexpr std::string_view kAdPlacement = "DailyChallengeFailureScreen_FreeAttempt";
}

void UIScreen_PeriodicChallengeFailureScreen::Describe(Fields<UIScreen_PeriodicChallengeFailureScreen>& f) {
    f.Base<UIScreen_PeriodicChallengeBaseScreen>();
    FIELD(m_failReasonText).Required();
    OPERATION(ContinueButtonPressed);
}

void UIScreen_PeriodicChallengeFailureScreen::Enter() {
    UIScreen_PeriodicChallengeBaseScreen::Enter();
    m_activeMissionName = m_activePeriodicChallenge ? m_activePeriodicChallenge->LeaderboardID() : "";
    const Game* game = Game::GetInstance();
    const LevelManager* level = game ? game->GetLevelManager() : nullptr;
    const std::string reason = level ? level->GetFailureMessageID() : "";
    m_failReasonText->SetText(GameText::Get(reason.empty() ? "STR_FAILURE_DEATH" : reason));
}

void UIScreen_PeriodicChallengeFailureScreen::ContinueButtonPressed() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
    if (ZRMusic* music = ZRMusic::GetInstance()) music->DisableLowPassFilter();
    if (ZRAudio* audio = ZRAudio::GetInstance()) audio->DisableLowPassFilter();
}

void UIScreen_PeriodicChallengeFailureScreen::WatchAdForFreeAttempt() {
    EventAttempt::RecordVideoStarted(event_failure::kAdPlacement, m_activeMissionName);
    UIScreen_PeriodicChallengeBaseScreen::WatchAdForFreeAttempt();
}

void UIScreen_PeriodicChallengeFailureScreen::FinishedWatchingAd(bool isAllowReward) {
    UIScreen_PeriodicChallengeBaseScreen::FinishedWatchingAd(isAllowReward);
    EventAttempt::RecordVideoFinished(event_failure::kAdPlacement, isAllowReward, m_activeMissionName);
}

void UIScreen_PeriodicChallengeFailureScreen::ClosedVideoAd() {
    EventAttempt::RecordVideoClosed(event_failure::kAdPlacement, m_activeMissionName);
}
