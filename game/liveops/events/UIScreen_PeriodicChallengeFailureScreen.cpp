#include "game/liveops/events/UIScreen_PeriodicChallengeFailureScreen.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/liveops/events/EventAttempt.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/shell/widgets/UICurrencyBar.h"

void UIScreen_PeriodicChallengeFailureScreen::Describe(Fields<UIScreen_PeriodicChallengeFailureScreen>& f) {
    f.Base<UIScreen_PeriodicChallengeBaseScreen>();
    FIELD(m_failReasonText).Required();
    FIELD(m_hintText).Required();
    OPERATION(ContinueButtonPressed);
}

void UIScreen_PeriodicChallengeFailureScreen::Enter() {
    UIScreen_PeriodicChallengeBaseScreen::Enter();
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->LockDisplay(false, false, false);  // after a new level
    const Game* game = Game::GetInstance();
    const LevelManager* level = game ? game->GetLevelManager() : nullptr;
    const std::string reason = level ? level->GetFailureMessageID() : "";
    m_failReasonText->SetText(GameText::Get(reason.empty() ? "STR_FAILURE_DEATH" : reason));
}

void UIScreen_PeriodicChallengeFailureScreen::Process(float fTimeStep) {
    UIScreen_PeriodicChallengeBaseScreen::Process(fTimeStep);
    const bool mayTryAgain = EventAttempt::IsOpen(m_activePeriodicChallenge.get());
    m_hintText->SetText(GameText::Get(mayTryAgain ? "STR_EVENT_LOST_HINT" : "STR_EVENT_IS_OVER"));
}

void UIScreen_PeriodicChallengeFailureScreen::ContinueButtonPressed() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
    OnExitScreen();
}
