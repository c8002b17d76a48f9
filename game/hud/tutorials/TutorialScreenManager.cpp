#include "game/hud/tutorials/TutorialScreenManager.h"

#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/render/Screen.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDPause.h"
#include "game/hud/tutorials/UIScreen_Tutorial_Weapon.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/player/Player.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace tutorial_screen_manager {
namespace {

constexpr std::array tutorialScreens{"Tutorial_WeaponDefault", "Tutorial_WeaponCannon", "Tutorial_WeaponCarapace"};
constexpr std::array tutorialAmmoHints{"Tutorial_WeaponDefault_AmmoHint", "Tutorial_WeaponCannon_AmmoHint",
                                       "Tutorial_WeaponCarapace_AmmoHint"};
constexpr std::string_view c_RS01_LevelID = "RS01", c_RS01_ChallengeID = "Story";

constexpr float kBigHoleRadius = 0.15f, kSmallHoleRadius = 0.07f;  // shares of the screen's width
constexpr float kHoleMargin = 0.2f;      // share of the screen's height; a finger lies 0.16 below what it aims at
constexpr float kCannonVerdictTime = 2;  // unscaled seconds from the start of the aim, by which the shell has landed
constexpr int kHighlightedHints = 2;     // of each weapon
constexpr int kHintsPerTryOthers = 3;

const char* NameOf(TutorialScreen screen) { return tutorialScreens.at(static_cast<size_t>(screen)); }

bool NeedsTeaching(TutorialScreen screen, const Player* walker) {
    const GameDataTutorials& shown = GameData::GetInstance().GetTutorials();
    switch (screen) {
    case TutorialScreen::DefaultWeapon:
        return shown.WeaponTutorial_BrennetTutorialShowCount <= 0 && (!walker || walker->m_SmallGun);
    case TutorialScreen::CannonWeapon:
        return shown.WeaponTutorial_BattleCannonTutorialShowCount <= 0 && (!walker || walker->m_PrimaryCannon);
    case TutorialScreen::CarapaceWeapon:
        return shown.WeaponTutorial_CarapaceTutorialShowCount <= 0 && (!walker || walker->m_CarapaceWeapon);
    }
    return false;
}

void SetAvailable(SelectedWeaponType weapon, bool available) {
    GameFeatures::GetInstance().SetWeaponAvailability(weapon, available);
}

// The lesson's own weapon, and those of the lessons before it.
void HandOutWeapons(TutorialScreen screen) {
    if (screen >= TutorialScreen::CarapaceWeapon) SetAvailable(SelectedWeaponType::CarapaceWeapon, true);
    if (screen >= TutorialScreen::CannonWeapon) SetAvailable(SelectedWeaponType::PrimaryCannon, true);
    SetAvailable(SelectedWeaponType::Default, true);
}

void AllowPause(bool allowed) {
    if (const HUD* hud = HUD::GetInstance()) hud->GetPauseButton()->ToggleButton(allowed);
}

void FadeOutHole() {
    if (TutorialBackgroundWithHole* hole = TutorialBackgroundWithHole::GetInstance()) hole->FadeOut();
}

bool IsDefaultLessonCurrent() {
    return ZRUIScreenManager::GetInstance().GetCurrentScreenName() == NameOf(TutorialScreen::DefaultWeapon);
}

}  // namespace
}  // namespace tutorial_screen_manager

TutorialScreenManager& TutorialScreenManager::GetInstance() { return PerRun<TutorialScreenManager>(); }

TutorialScreenManager::TutorialScreenManager()
    : m_allowedToShowOutOfAmmoHint(
          !GameDataUnlocking::GetLevelUnlocked(CoreValues::Get().Tutorials.StopShowingAmmoHintLevel)),
      m_bBrennetOutOfAmmoDuring_RS01_Triggered(GameData::GetInstance().GetSettings().BrennetOverheatDialogShown) {}

void TutorialScreenManager::Update() {
    BreakOffForAFallenKnight();
    UpdateWaitingLessons();
    UpdateOverheatHint();
    UpdateDefaultLesson();
    UpdateCannonLesson();
    if (TutorialCarapaceWeaponScrnActive()) UpdateBlurHolePosition();
    UpdateAmmoHint(SelectedWeaponType::Default);
    UpdateAmmoHint(SelectedWeaponType::PrimaryCannon);
    UpdateAmmoHint(SelectedWeaponType::CarapaceWeapon);
}

SelectedWeaponType TutorialScreenManager::GetWeaponTypeFromScreenType(TutorialScreen screen) {
    switch (screen) {
    case TutorialScreen::DefaultWeapon: break;
    case TutorialScreen::CannonWeapon: return SelectedWeaponType::PrimaryCannon;
    case TutorialScreen::CarapaceWeapon: return SelectedWeaponType::CarapaceWeapon;
    }
    return SelectedWeaponType::Default;
}

// Opening and closing

void TutorialScreenManager::ShowTutorialScreen(TutorialScreen screen, std::string targetID) {
    using namespace tutorial_screen_manager;
    const Player* walker = Game::GetWalker();
    if (!NeedsTeaching(screen, walker)) return HandOutWeapons(screen);
    if (!walker || walker->IsDead()) return;
    if (screen == TutorialScreen::DefaultWeapon &&
        PlayerWeaponControl::GetInstance().HasPlayerShotLongEnoughDefaultTutorial())
        return;
    m_LastTargetID = std::move(targetID);
    const AttackableRef target = AttackableObjectManager::GetFirstActiveObjectRefWithID(m_LastTargetID);
    if (const AttackableObject* unit = UnitOf(target)) Open(screen, *unit);
}

void TutorialScreenManager::Open(TutorialScreen screen, const AttackableObject& target) {
    using namespace tutorial_screen_manager;
    ForgetLesson();
    AllowPause(false);
    const bool stillUp = ZRUIScreenManager::GetInstance().GetCurrentScreenName() == NameOf(screen);
    ZRUIScreenManager::ActivateScreen(NameOf(screen), ZRUIScreenActivate::Normal, stillUp);
    PlayerWeaponControl::GetInstance().OnTutorialScreenEnabled();
    m_lesson.screen = screen;
    m_lesson.cannonInPressureMode = ZR::ControlsManager::State().TouchPressureActive();

    if (screen == TutorialScreen::CarapaceWeapon) {
        SetAvailable(SelectedWeaponType::CarapaceWeapon, true);
        SetAvailable(SelectedWeaponType::Default, false);
        SetAvailable(SelectedWeaponType::PrimaryCannon, false);
    } else {
        HandOutWeapons(screen);
    }
    Time::SetScale(0);
    if (UIScreen_Tutorial_Weapon* lesson = UIScreen_Tutorial_Weapon::Upcoming()) lesson->ResetCrosshairPosition();
    m_tutorialTargetPosition = target.GetCentre();
    m_LastTargetRef = target.GetRef();
    UpdateBlurHolePosition();
}

void TutorialScreenManager::Close() {
    // The pause menu may have taken the place of a cannon's lesson that waited to close.
    if (UIScreen_Tutorial_Weapon::Upcoming()) ZRUIScreenManager::ActivateScreen("", ZRUIScreenActivate::ExitUI);
    m_lesson.screen.reset();
    m_lesson.cannonClosePending = false;
}

void TutorialScreenManager::HideTutorialScreen(TutorialScreen screen) {
    using namespace tutorial_screen_manager;
    if (m_lesson.screen == screen) {
        if (screen == TutorialScreen::CannonWeapon) {
            HideCannonLesson();
        } else {
            Close();
            HandOutWeapons(screen);
        }
        Time::SetScale(1);
    }
    AllowPause(true);
}

void TutorialScreenManager::DelayedShowTutorialScreen(TutorialScreen screen, std::string targetID) {
    m_lesson.delayedShow = screen;
    m_LastTargetID = std::move(targetID);
}

void TutorialScreenManager::RestartTutorialScreen(TutorialScreen screen, float delay) {
    Time::SetScale(1);
    if (delay > 0) {
        m_lesson.delayedRestart = screen;
        m_lesson.restartDelay = delay;
        return;
    }
    HideTutorialScreen(screen);
    DelayedShowTutorialScreen(screen, m_LastTargetID);
    Analytics::GetStatsTracker().OnTutorialStarted();
    Analytics::GetCastedInstance().RecordEvent_TutorialStarted(EnumName(screen));
}

// A shot can land in the frame in which a lesson opens. He could not pass it, and needs time to fall in.
void TutorialScreenManager::BreakOffForAFallenKnight() {
    const Player* walker = Game::GetWalker();
    if (!IsATutorialActive() || !walker || !walker->IsDead()) return;
    Close();
    ForgetLesson();
    tutorial_screen_manager::AllowPause(true);
    Time::SetScale(1);
}

void TutorialScreenManager::UpdateWaitingLessons() {
    float& delay = m_lesson.restartDelay;
    delay = std::max(delay - RealTime::deltaTime(), 0.f);
    // A lesson stops time. Whoever misses and tries again before it comes back sees that shot land first.
    if (m_lesson.delayedShow && Player::WeaponController().State() == WeaponControlState::CannonShooting)
        delay = tutorial_screen_manager::kCannonVerdictTime;
    if (delay > 0) return;
    if (m_lesson.delayedRestart) RestartTutorialScreen(*std::exchange(m_lesson.delayedRestart, std::nullopt));
    if (m_lesson.delayedShow && !ZRUIScreenManager::GetInstance().GetCurrentScreen())
        ShowTutorialScreen(*std::exchange(m_lesson.delayedShow, std::nullopt), m_LastTargetID);
}

// The hole

void TutorialScreenManager::UpdateBlurHolePosition() {
    UIScreen_Tutorial_Weapon* lesson = UIScreen_Tutorial_Weapon::Upcoming();
    if (!lesson) return;
    // Time stands still until the hole is touched, so it must be within reach wherever the target has gone.
    const Vec2 margin(tutorial_screen_manager::kHoleMargin * Screen::Height());
    m_TargetHoleScreenPos =
        glm::clamp(Vec2(HUD::WorldToScreen(m_tutorialTargetPosition)), margin, Screen::Size() - margin);
    lesson->SetTargetScreenPos(m_TargetHoleScreenPos, ETutorialBackgroundHoleScale::Big, false);
}

bool TutorialScreenManager::CheckInputIsInsideFocusCircle(Vec2 screenPos, ETutorialBackgroundHoleScale scale) const {
    using namespace tutorial_screen_manager;
    const float radius = scale == ETutorialBackgroundHoleScale::Big ? kBigHoleRadius : kSmallHoleRadius;
    return glm::distance(screenPos, m_TargetHoleScreenPos) < radius * Screen::Width();
}

// The gun's lesson

void TutorialScreenManager::OnDefaultTutorialSecondStageStarted() {
    UIScreen_Tutorial_Weapon* lesson = UIScreen_Tutorial_Weapon::Current();
    if (m_lesson.secondStageTimer || !lesson || !tutorial_screen_manager::IsDefaultLessonCurrent()) return;
    lesson->ShowInfoText(1);
    lesson->HideFingers();
    lesson->HideWeaponKnightImage();
    tutorial_screen_manager::FadeOutHole();
    Time::SetScale(1);
    m_lesson.secondStageTimer = 0;
}

void TutorialScreenManager::UpdateDefaultLesson() {
    std::optional<float>& timer = m_lesson.secondStageTimer;
    // Time stands still, but the window may change, and the hole is the only way on.
    if (TutorialDefaultWeaponScrnActive() && !timer) UpdateBlurHolePosition();
    if (!timer || (*timer += RealTime::deltaTime()) < c_timeShowingTutorialTexts) return;
    timer.reset();
    if (!tutorial_screen_manager::IsDefaultLessonCurrent()) return;
    Analytics::GetStatsTracker().OnTutorialCompleted();
    Analytics::GetCastedInstance().RecordEvent_Tutorial(EnumName(TutorialScreen::DefaultWeapon));
    HideTutorialScreen(TutorialScreen::DefaultWeapon);
}

// The cannon's lesson

void TutorialScreenManager::OnCannonTutorialSecondStageStarted() {
    m_lesson.cannonTimer = 0;
    m_lesson.crosshairFollowsAim = true;
    UIScreen_Tutorial_Weapon* lesson = UIScreen_Tutorial_Weapon::Current();
    if (!lesson) return;
    lesson->ShowInfoText(1);
    lesson->HideFingers();
}

void TutorialScreenManager::OnCannonTutorialFirstStageStarted() {
    m_lesson.crosshairFollowsAim = false;
    UIScreen_Tutorial_Weapon* lesson = UIScreen_Tutorial_Weapon::Current();
    if (!lesson) return;
    lesson->ShowInfoText(0);
    lesson->ShowFingers();
    lesson->ResetCrosshairPosition();
}

void TutorialScreenManager::SetCrosshairPosition(Vec2 screenPos) {
    if (const HUD* hud = HUD::GetInstance()) m_CrossHairCanvasPosition = hud->ScreenCoordsToCanvasCoords(screenPos);
}

void TutorialScreenManager::SetCrosshairColor(bool valid) {
    if (UIScreen_Tutorial_Weapon* lesson = UIScreen_Tutorial_Weapon::Current())
        lesson->SetCrossHairColor(valid ? ECrossHairColor::Original : ECrossHairColor::GrayedOut);
}

void TutorialScreenManager::HideCannonLesson() {
    if (UIScreen_Tutorial_Weapon* lesson = UIScreen_Tutorial_Weapon::Current()) {
        lesson->HideWeaponKnightImage();
        lesson->HideFingers();
    }
    if (m_lesson.cannonTimer < tutorial_screen_manager::kCannonVerdictTime)
        m_lesson.cannonClosePending = true;
    else
        Close();
    m_lesson.crosshairFollowsAim = false;
    tutorial_screen_manager::FadeOutHole();
}

void TutorialScreenManager::UpdateCannonLesson() {
    if (!TutorialCannonWeaponScrnActive()) return;
    m_lesson.cannonTimer += RealTime::deltaTime();
    const bool byPressure = ZR::ControlsManager::State().TouchPressureActive();
    UpdateBlurHolePosition();  // first, since it moves the sight along
    if (UIScreen_Tutorial_Weapon* lesson = UIScreen_Tutorial_Weapon::Current()) {
        if (m_lesson.crosshairFollowsAim) lesson->SetCrossHairPosition(m_CrossHairCanvasPosition);
        if (std::exchange(m_lesson.cannonInPressureMode, byPressure) != byPressure) lesson->RefreshScreen();
    }
    if (m_lesson.cannonClosePending && m_lesson.cannonTimer >= tutorial_screen_manager::kCannonVerdictTime)
        FinishPendingCannonClose();
}

void TutorialScreenManager::FinishPendingCannonClose() {
    if (const AttackableObject* target = UnitOf(m_LastTargetRef); target && !target->IsDead())
        return RestartTutorialScreen(TutorialScreen::CannonWeapon);
    if (UIScreen_Tutorial_Weapon* lesson = UIScreen_Tutorial_Weapon::Current()) lesson->ResetCrosshairPosition();
    Close();

    GameDataSettings& settings = GameData::GetInstance().GetSettings();
    if (!m_lesson.cannonInPressureMode)
        settings.SeenTutorial_Cannon_TwoFingers = true;
    else if (ZR::ControlsManager::State().StylusInUse())
        settings.SeenTutorial_Cannon_Pencil = true;
    else
        settings.SeenTutorial_Cannon_3DTouch = true;
}

// Hints for an empty weapon

void TutorialScreenManager::ShowTutorialAmmoHint(TutorialAmmoHint hint) {
    ZRUIScreenManager::ActivateScreen(tutorial_screen_manager::tutorialAmmoHints.at(static_cast<size_t>(hint)));
}

void TutorialScreenManager::OnWeaponOutOfAmmo(SelectedWeaponType weapon) {
    using namespace tutorial_screen_manager;
    HUD* hud = HUD::GetInstance();
    if (!hud || IsATutorialActive() || !m_allowedToShowOutOfAmmoHint) return;
    AmmoHint& hint = m_ammoHints.at(static_cast<size_t>(weapon));
    if (weapon == SelectedWeaponType::Default)
        ShowOverheatHintOnce(*hud);
    else if (hint.IsUp())
        return;
    ++hint.emptyShots;
    if (!hint.IsUp()) return;

    hint.timer = 0;
    hud->ToggleCooldownSetOutOfAmmo(weapon, true, ++hint.shownCount <= kHighlightedHints);
    m_TryOtherWeaponCounter = (m_TryOtherWeaponCounter + 1) % kHintsPerTryOthers;
    if (m_TryOtherWeaponCounter == 0) hud->ToggleTryAlternativeWeapons(true);
}

void TutorialScreenManager::UpdateAmmoHint(SelectedWeaponType weapon) {
    AmmoHint& hint = m_ammoHints.at(static_cast<size_t>(weapon));
    if (!hint.IsUp() || (hint.timer += RealTime::deltaTime()) < c_timeShowingAmmoHint) return;
    hint.emptyShots = 0;
    HUD* hud = HUD::GetInstance();
    if (!hud) return;
    hud->ToggleCooldownSetOutOfAmmo(weapon, false, false);
    hud->ToggleTryAlternativeWeapons(false);
}

void TutorialScreenManager::ShowOverheatHintOnce(HUD& hud) {
    using namespace tutorial_screen_manager;
    const GameData& data = GameData::GetInstance();
    const GameDataLevel* level = data.GetSelectedLevel();
    const GameDataChallenge* challenge = data.GetSelectedChallenge();
    if (m_bBrennetOutOfAmmoDuring_RS01_Triggered || !level || !challenge) return;
    if (level->GetID() != c_RS01_LevelID || challenge->GetID() != c_RS01_ChallengeID) return;
    m_bBrennetOutOfAmmoDuring_RS01_Triggered = data.GetSettings().BrennetOverheatDialogShown = true;
    m_fBrennetOutOfAmmoHintTimer = c_timeShowingAmmoHint;
    hud.ToggleWeaponOverheating(true);
}

void TutorialScreenManager::UpdateOverheatHint() {
    float& timer = m_fBrennetOutOfAmmoHintTimer;
    if (timer <= 0 || (timer -= RealTime::deltaTime()) > 0) return;
    if (HUD* hud = HUD::GetInstance()) hud->ToggleWeaponOverheating(false);
}
