/*
 * Binds the life cycle of ZRTutorial to a running mission. Show, OnCompleted and OnAbort call the
 * base and then report to analytics, while Process decides on each call whether the base may
 * advance. HasStage is the common guard: the walker and the overlay are reached through the Game
 * instance, so it is asked before they are touched. The melee tutorial adds its own clean-up of
 * the overlay to an abort.
 */
#include "game/hud/tutorials/AS_BaseTutorial.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/hud/TutorialBackgroundWithHole.h"
#include "game/hud/TutorialHUD.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/tutorial/ZRTutorialStage.h"

void AS_BaseTutorial::Describe(Fields<AS_BaseTutorial>& f) {
    f.Base<ZRTutorial>();
    FIELD(GameFeaturesAvailableBeforeTutorial);
}

bool AS_BaseTutorial::HasStage() {
    const Game* game = Game::GetInstance();
    return game && game->GetPlayer() && game->GetHUD() && game->GetTutorialHUD();
}

void AS_BaseTutorial::Show() {
    // Returns before the base call, so a refused tutorial is neither started nor counted.
    if (!HasStage()) return Log::Slip(Object().AuthoredAt(), "a tutorial needs a running mission");
    ZRTutorial::Show();
    Analytics::GetStatsTracker().OnTutorialStarted();
    Analytics::GetCastedInstance().RecordEvent_TutorialStarted(Object().Name());
}

void AS_BaseTutorial::OnCompleted() {
    ZRTutorial::OnCompleted();
    Analytics::GetStatsTracker().OnTutorialCompleted();
    Analytics::GetCastedInstance().RecordEvent_Tutorial(Object().Name());
}

void AS_BaseTutorial::OnAbort() {
    // Names the base's OnCompleted, so the override above is passed over: the tutorial closes, but
    // neither a completion nor an abort is reported.
    if (!HasStage()) return ZRTutorial::OnCompleted();
    ZRTutorial::OnAbort();
    Analytics::GetCastedInstance().RecordEvent_TutorialAborted(Object().Name(), "");
}

void AS_BaseTutorial::Process(float fTimestep) {
    if (!HasStage()) return;
    // An abort under way skips the checks below. It goes on behind a menu, and a knight who is
    // still dead does not set off OnAbort again on each call.
    if (m_abortFlowActive) return ZRTutorial::Process(fTimestep);
    // Behind the pause menu a step would give back the time that it had stopped, and resuming would stop it for good.
    if (!Game::GetInstance()->IsInActiveState()) return;
    // A fallen knight cannot do what he is asked, and needs time to fall in.
    if (IsActive() && Game::GetWalker()->IsDead()) return OnAbort();
    ZRTutorial::Process(fTimestep);
}

void Shield_Tutorial::Describe(Fields<Shield_Tutorial>& f) { f.Base<AS_BaseTutorial>(); }

void WeaponTutorial::Describe(Fields<WeaponTutorial>& f) { f.Base<AS_BaseTutorial>(); }

void ArtilleryShellTutorial::Describe(Fields<ArtilleryShellTutorial>& f) { f.Base<AS_BaseTutorial>(); }

void MeleeTutorial::Describe(Fields<MeleeTutorial>& f) { f.Base<AS_BaseTutorial>(); }

void MeleeTutorial::OnAbort() {
    AS_BaseTutorial::OnAbort();
    // The base call comes back here even when it found no stage, so the test is repeated before
    // the overlay is dereferenced.
    if (!HasStage()) return;
    TutorialHUD& overlay = *Game::GetInstance()->GetTutorialHUD();
    overlay.ToggleBackgroundWithHole(false, {}, ETutorialBackgroundHoleScale::Big);
    overlay.ToggleTapOnMeleeIndicator(false);
    overlay.ToggleMeleeKnightImg(false);
}

void ControlsTutorial::Describe(Fields<ControlsTutorial>& f) {
    f.Base<AS_BaseTutorial>();
    FIELD(m_showIfBothApplePencilAndTouchAvailable);
    FIELD(m_showIfPressureDetectionActive);
    FIELD(m_abortIfPressureControlsUnavailable);
    FIELD(m_abortIfPlayerIsNotUsingApplePencil);
    FIELD(m_showIfBothMouseAndTouchAreAvailable);
    FIELD(m_showIfPlayerIsUsingTheMouse);
}
