#include "game/hud/tutorials/MultiplayerTutorialSteps.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/hud/HUD.h"
#include "game/hud/TutorialHUD.h"

void MultiplayerTutorial_SetEnemyFuryConstraint::Describe(Fields<MultiplayerTutorial_SetEnemyFuryConstraint>& f) {
    f.Base<TutorialStep>();
    FIELD(m_constraint);
    FIELD(m_fraction);
    FIELD(m_deltaPercent);
}

void MultiplayerTutorial_SetEnemyFuryConstraint::Begin() {
    if (ShowCounts().PlayerHasCompletedMultiplayerTutorial()) return OnFailed();
    if (HUDFuryMeter* opponent = Hud().GetOpponentFuryMeter())
        opponent->SetConstraints(m_constraint, Hud().GetPlayerFuryMeter(), m_fraction, m_deltaPercent / 100);
    OnSucceeded();
}

void MultiplayerTutorial_PresentFuryBarHint::Describe(Fields<MultiplayerTutorial_PresentFuryBarHint>& f) {
    f.Base<BaseTutorial_WaitForTap>();
    FIELD(stringID);
    FIELD(m_timeout);
}

void MultiplayerTutorial_PresentFuryBarHint::Begin() { Present(true); }

void MultiplayerTutorial_PresentFuryBarHint::Update(float dt) {
    if (SecondsShown() >= m_timeout) return OnSucceeded();
    BaseTutorial_WaitForTap::Update(dt);
}

void MultiplayerTutorial_PresentFuryBarHint::End() { Present(false); }

void MultiplayerTutorial_PresentFuryBarHint::Present(bool shown) const {
    constexpr Vec2 kOffScreen{-200};  // pixels
    Overlay().ToggleFuryMeterTextBox(shown, stringID);
    Overlay().ToggleBackgroundWithHole(shown, kOffScreen, ETutorialBackgroundHoleScale::Small);
}

void MultiplayerTutorial_WaitForMeleeWarning::Describe(Fields<MultiplayerTutorial_WaitForMeleeWarning>& f) {
    f.Base<TutorialStep>();
    FIELD(m_delayAfterMeleeWarning);
}

void MultiplayerTutorial_WaitForMeleeWarning::Begin() { m_meleeWarningStartTime.reset(); }

void MultiplayerTutorial_WaitForMeleeWarning::Update(float) {
    if (!Hud().IsMultiplayerMeleeWarningVisible()) return Log::Info("Waiting for HUD...");
    if (!m_meleeWarningStartTime) m_meleeWarningStartTime = Time::UnscaledNow();
    if (Time::UnscaledNow() - *m_meleeWarningStartTime < m_delayAfterMeleeWarning)
        return Log::Info("Waiting for delay...");
    OnSucceeded();
}
