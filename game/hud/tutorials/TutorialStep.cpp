#include "game/hud/tutorials/TutorialStep.h"

#include <fmt/format.h>

#include <glm/ext/matrix_transform.hpp>

#include <utility>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/gamedata/hub/GameData.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/hud/TutorialBackgroundWithHole.h"
#include "game/hud/TutorialHUD.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/player/Player.h"
#include "game/shell/Global.h"

namespace {

// What the main camera sees, in the HUD's units, which follow the window a frame later than the camera does.
Mat4 PictureOfTheWorld() {
    const Vec2 size = Game::GetInstance()->GetHUD()->ScreenCoordsToCanvasCoords(Screen::Size());
    const Camera* camera = Global::GetMainCamera();
    return glm::scale(Mat4(), Vec3(size, 1)) * (camera ? camera->WorldToClip() : Mat4());
}

}  // namespace

void TutorialStep::Describe(Fields<TutorialStep>& f) { f.Base<ZRTutorialStage>(); }

void TutorialStep::OnEnter() {
    ZRTutorialStage::OnEnter();
    m_subscriptions.clear();
    m_lackReported = false;
    m_secondsShown = 0;
    m_picture = PictureOfTheWorld();
    Begin();
}

bool TutorialStep::Process(float fTimeStep) {
    m_secondsShown += Time::UnscaledDelta();
    const Mat4 picture = PictureOfTheWorld();
    if (std::exchange(m_picture, picture) != picture) PointOut();
    Update(fTimeStep);
    return m_stageCompleted;
}

void TutorialStep::OnExit() {
    m_subscriptions.clear();
    End();
}

void TutorialStep::Finish(bool succeeded) {
    if (succeeded) return OnSucceeded();
    OnFailed();
}

AttackableObject* TutorialStep::Unit() const {
    const AS_BaseTutorial* tutorial = Tutorial();
    return tutorial ? tutorial->AttackableObject.Get() : nullptr;
}

HUDThreatIndicator* TutorialStep::Indicator() const {
    const AS_BaseTutorial* tutorial = Tutorial();
    return tutorial ? Needed(tutorial->ThreatIndicator.Get(), "an indicator, from a step that finds one") : nullptr;
}

Player& TutorialStep::Walker() { return *Game::GetWalker(); }
HUD& TutorialStep::Hud() { return *Game::GetInstance()->GetHUD(); }
TutorialHUD& TutorialStep::Overlay() { return *Game::GetInstance()->GetTutorialHUD(); }
GameDataTutorials& TutorialStep::ShowCounts() { return GameData::GetInstance().GetTutorials(); }
void TutorialStep::CountShowing(int& counter) { counter = SaturatingAdd(counter, 1); }
MeleePlayer* TutorialStep::Duel() const { return Needed(Walker().GetMeleePlayer(), "a walker that can duel"); }

bool TutorialStep::IsShootingOver() {
    return Walker().IsInMeleeMode() || HUD::IsCinematicViewActive() || Game::GetLevelOutcome() != LevelOutcome::None;
}

Vec2 TutorialStep::OnScreen(Vec3 worldPoint) {
    const Camera* camera = Global::GetMainCamera();
    return camera ? Vec2(camera->WorldToScreen(worldPoint)) : Vec2();
}

Vec2 TutorialStep::ScreenCentre() { return glm::floor(Screen::Size() / 2.f); }

void TutorialStep::ShowHole(Vec2 at) {
    Overlay().ToggleBackgroundWithHole(true, at, ETutorialBackgroundHoleScale::Big);
}

void TutorialStep::HideHole() { Overlay().ToggleBackgroundWithHole(false, {}, ETutorialBackgroundHoleScale::Big); }

void TutorialStep::ReportLack(std::string_view what) const {
    if (!std::exchange(m_lackReported, true))
        Log::Slip(Object().AuthoredAt(), fmt::format("{} needs {}", Class().name, what));
}
