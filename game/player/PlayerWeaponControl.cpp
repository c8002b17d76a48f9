#include "game/player/PlayerWeaponControl.h"

#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "engine/render/Screen.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/hud/HUD.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#include "game/mission/host/Game.h"
#include "game/player/FootstepAudio.h"
#include "game/player/Player.h"
#include "game/player/weapons/PlayerCannon.h"
#include "game/player/weapons/PlayerCarapaceWeapon.h"
#include "game/player/weapons/PlayerGun.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/input/ForceTouchProcessor.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/input/PlatformControls.h"
#include "game/ui/input/ZRMouse.h"
#include "game/ui/input/ZRVirtualCursor.h"

namespace player_weapon_control {

// The share of its way that the zoom timer goes per second.
constexpr float BASIC_SHOOTING_CROSSHAIR_ZOOM_SPEED = 2;
constexpr float PRIMARY_WEAPON_CROSSHAIR_ZOOM_SPEED = 1.25f;
constexpr float TARGETING_CROSSHAIR_ZOOM_SPEED = 4;

// Seconds.
constexpr float MIN_TIME_SHOOTING_DEFAULT_WEAPON_TUTORIAL = 0.5f;
constexpr float MIN_TIME_BEFORE_SHOOTING_DURING_TUTORIAL = 0.5f;
constexpr float MIN_TIME_BEFORE_RELEASING_CANNON_SHOT_TUTORIAL = 0.3f;
constexpr float kTutorialRestartDelay = 1;
constexpr float kQuietBeforeLoudSteps = 0.5f;
// Two fingers that have aimed seldom lift at once, and a click that sends off the shell lasts a moment, too.
constexpr float kLiftingTime = 0.15f;

constexpr float kShootingZoom = 1.25f, kCannonZoom = 1.8f;
constexpr float kPencilLift = 0.008f;  // share of the screen's height
// A finger hides less of a larger screen: between these heights, in inches, the lift falls to a half.
constexpr float kSmallScreen = 2, kLargeScreen = 7.76f;

bool IsAvailable(SelectedWeaponType weapon) { return GameFeatures::GetInstance().IsWeaponAvailable(weapon); }

TutorialScreenManager& Tutorials() { return TutorialScreenManager::GetInstance(); }

void ReportOutOfAmmo(SelectedWeaponType weapon) {
    if (Game* game = Game::GetInstance()) game->OnWeaponOutOfAmmo(weapon);
}

void ReportWeaponAway() {
    if (HUD* hud = HUD::GetInstance()) hud->OnPressWithoutWeapon();
}

void SetCrosshair(const HUD::CrosshairState& state) {
    if (HUD* hud = HUD::GetInstance()) hud->SetCrosshairState(state);
}

void CompleteTutorial(TutorialScreen screen, std::string_view name) {
    Analytics::GetStatsTracker().OnTutorialCompleted();
    Analytics::GetCastedInstance().RecordEvent_Tutorial(name);
    Tutorials().HideTutorialScreen(screen);
}

bool PointerIsExact() {
    const bool virtualMouse = ZR::ControlsManager::State().VirtualMouseRequired() && ZRVirtualCursor::IsAvailable();
    return ZR::WindowsControlsManager::Seen().m_mouseInUse || virtualMouse || ZR::ControlsManager::OnOrEmulatingTVOS();
}

}  // namespace player_weapon_control

PlayerWeaponControl& PlayerWeaponControl::GetInstance() { return PerRun<PlayerWeaponControl>(); }

void PlayerWeaponControl::Init(Player& player) {
    using namespace player_weapon_control;
    m_player = &player;
    m_mission = {};
    m_playerZoomingAllowed = true;
    m_defaultWeaponInputOnlyAllowedInsideLargeFocusCircle = false;
    InputController().Init([this](TouchState from, TouchState to) { OnInputStateChanged(from, to); });
    m_featuresChanged =
        GameFeatures::GetInstance().OnGameFeaturesDataChanged.Listen([this] { OnGameFeaturesStateChange(); });

    if (const float dpi = Device::Facts().dotsPerInch; dpi != 0)
        m_mission.aimedShotYOffset *= 1 - Math::InverseLerp(kSmallScreen, kLargeScreen, Screen::Height() / dpi) / 2;
}

Vec2 PlayerWeaponControl::GetAimPosition(Vec2 touchPos, float zoomTimer) const {
    using namespace player_weapon_control;
    if (PointerIsExact()) return touchPos;
    const float lift = ForceTouchProcessor::IsPencilInUse() ? kPencilLift : m_mission.aimedShotYOffset;
    return {touchPos.x, touchPos.y + lift * ZRMath::EaseIn(zoomTimer) * Screen::Height()};
}

// Takes the point in the world that the touch aims at, and gives the one on the screen.
Vec2 PlayerWeaponControl::AimAt(Vec2 touchPos) {
    m_mission.zoomPosition = GetAimPosition(touchPos, 1);
    const Vec2 screenPos = GetAimPosition(touchPos, m_mission.aimingZoomTimer);
    const CameraManager* cameras = CameraManager::GetInstance();
    if (cameras && cameras->RaycastAimPos(screenPos, m_mission.aimingTarget)) m_mission.aimingHasTarget = true;
    return screenPos;
}

void PlayerWeaponControl::Process(float timeStep, bool isShootingAllowed) {
    if (!m_player) return;
    if (m_player->IsInMeleeMode()) ForceStopShooting();

    switch (m_mission.inputState) {
    case WeaponControlState::Idle:
        m_mission.zoomPosition = GetAimPosition(Vec2(ZRMouse::Position()), 1);
        if (isShootingAllowed) BeginHeldWeapon();
        break;
    case WeaponControlState::BasicShooting: UpdateBasicShooting(); break;
    case WeaponControlState::CannonShooting: UpdateCannonShooting(timeStep); break;
    case WeaponControlState::TargetLocking: UpdateTargetLocking(timeStep); break;
    }
    UpdateZoom(isShootingAllowed);

    if (m_mission.tutorialScreenActive || player_weapon_control::Tutorials().AwaitsCannonShot()) {
        m_mission.timeSinceTutorialScreenActive += RealTime::deltaTime();
        m_mission.timeSinceTutorialWeaponBegan += RealTime::deltaTime();
    }
    InputController().Process(isShootingAllowed);
    UpdateIdleTimer();
}

void PlayerWeaponControl::UpdateIdleTimer() {
    using player_weapon_control::kQuietBeforeLoudSteps;
    float& timer = m_mission.idleTimer;
    if (m_mission.inputState != WeaponControlState::Idle) {
        timer = 0;
    } else if (timer < kQuietBeforeLoudSteps) {
        timer += RealTime::deltaTime();
        FootstepAudio* steps = m_player->GetFootStepAudio();
        if (steps && timer >= kQuietBeforeLoudSteps) steps->ResetAudioToMax();
    }
}

float PlayerWeaponControl::RequestedZoom() const {
    using ZR::ControlsManager;
    const WeaponControlState mode = m_mission.inputState;
    const bool gun = mode == WeaponControlState::BasicShooting, idle = mode == WeaponControlState::Idle;
    float wish = 0;  // 0 to 1
    if (ControlsManager::OnOrEmulatingIOS() && ControlsManager::State().TouchPressureActive()) {
        wish = gun ? ForceTouchProcessor::GetNormZoom() : 0;
    } else if (ControlsManager::OnOrEmulatingWindowsStore() || ControlsManager::OnOrEmulatingWindowsFBCloud()) {
        const auto* keyboard = ZR::WindowsControlsManager::Instance();
        wish = keyboard && (gun || idle) ? keyboard->NormalisedZoomAmount() : 0;
    }
    const float zoom = m_playerZoomingAllowed ? wish * ControlsManager::ZoomAttributes().m_maxZoom : 0;
    if (idle) return zoom;
    const bool cannon = mode == WeaponControlState::CannonShooting;
    return std::max(zoom, cannon ? player_weapon_control::kCannonZoom : player_weapon_control::kShootingZoom);
}

void PlayerWeaponControl::UpdateZoom(bool isShootingAllowed) {
    const float zoom = isShootingAllowed ? RequestedZoom() : 0;
    if (zoom == 0 && m_mission.zoomedOut) return;
    m_mission.zoomedOut = zoom == 0;
    if (CameraManager* cameras = CameraManager::GetInstance())
        cameras->ZoomInOn(isShootingAllowed ? m_mission.zoomPosition : Vec2(), zoom, false);
}

bool PlayerWeaponControl::TrySelectWeapon(SelectedWeaponType weapon) {
    if (!m_player || m_mission.inputState != WeaponControlState::Idle) return false;
    const bool carried = weapon == SelectedWeaponType::Default ||
                         (weapon == SelectedWeaponType::PrimaryCannon && m_player->m_PrimaryCannon) ||
                         (weapon == SelectedWeaponType::CarapaceWeapon && m_player->m_CarapaceWeapon);
    if (carried) m_mission.selectedWeapon = weapon;
    return carried;
}

void PlayerWeaponControl::ToggleSelection(SelectedWeaponType weapon) {
    TrySelectWeapon(m_mission.selectedWeapon == weapon ? SelectedWeaponType::Default : weapon);
}

void PlayerWeaponControl::OnInputStateChanged(TouchState, TouchState toState) {
    const Game* game = Game::GetInstance();
    if (!m_player || !game || !game->IsInActiveState()) return;

    switch (toState) {
    case TouchState::Idle:
        if (m_mission.inputState == WeaponControlState::Idle) m_mission.waitingForReleaseFinger = false;
        return EndSelectedWeapon();
    case TouchState::SingleTapActive:
        m_mission.tutorialTaps = InputController().PrimaryTouch()->isBack ? m_mission.tutorialTaps + 1 : 1;
        return OnFirstPress();
    case TouchState::SingleTouchHeld:
        if (m_mission.selectedWeapon != SelectedWeaponType::PrimaryCannon) return;
        if (!player_weapon_control::IsAvailable(SelectedWeaponType::Default)) return;
        EndCannonShooting();
        return BeginBasicShooting(player_weapon_control::kLiftingTime);
    case TouchState::DualTouchHeld: return OnSecondFinger();
    case TouchState::DoubleTapActive: return OnDoubleTap();
    }
}

void PlayerWeaponControl::EndSelectedWeapon() {
    switch (m_mission.selectedWeapon) {
    case SelectedWeaponType::Default: return EndBasicShooting();
    case SelectedWeaponType::PrimaryCannon: return EndCannonShooting();
    case SelectedWeaponType::CarapaceWeapon: return EndTargetLocking();
    }
}

void PlayerWeaponControl::OnFirstPress() {
    if (m_mission.tutorialScreenActive && !TutorialHasSettled()) return;
    if (player_weapon_control::IsAvailable(SelectedWeaponType::Default)) return BeginBasicShooting();
    player_weapon_control::ReportWeaponAway();
}

void PlayerWeaponControl::OnSecondFinger() {
    using namespace player_weapon_control;
    if (Tutorials().TutorialCarapaceWeaponScrnActive()) return;
    if (!IsAvailable(SelectedWeaponType::PrimaryCannon)) return ReportWeaponAway();
    if (m_mission.selectedWeapon == SelectedWeaponType::PrimaryCannon || !m_player->m_PrimaryCannon) return;
    if (Tutorials().AwaitsCannonShot()) {
        m_mission.timeSinceTutorialWeaponBegan = 0;
        return;  // once that lesson has settled, BeginHeldWeapon takes the aim up
    }
    EndSelectedWeapon();
    BeginCannonShooting();
}

void PlayerWeaponControl::OnDoubleTap() {
    using namespace player_weapon_control;
    if (Tutorials().AwaitsCannonShot() || m_mission.selectedWeapon != SelectedWeaponType::Default) return;
    if (!m_player->m_CarapaceWeapon || !IsAvailable(SelectedWeaponType::CarapaceWeapon)) return;
    // While it reloads the gun goes on. Its lesson has no gun, and ends only when a lock is let go.
    if (State() == WeaponControlState::BasicShooting && !m_player->m_CarapaceWeapon->GetCooldown().IsFull())
        return ReportOutOfAmmo(SelectedWeaponType::CarapaceWeapon);
    EndBasicShooting();
    BeginTargetLocking();
}

// What is held need not be pressed anew when its weapon comes back, or when the sight has come on to a lesson's target.
void PlayerWeaponControl::BeginHeldWeapon() {
    using namespace player_weapon_control;
    const TouchState touches = InputController().CurrentTouchState();
    // The shoulder weapon's lesson has time for the slowest double tap.
    const bool isDoubleTap = touches == TouchState::DoubleTapActive || m_mission.tutorialTaps > 1;
    switch (touches) {
    case TouchState::Idle:
    case TouchState::SingleTapActive: return;  // the finger may be gone already
    case TouchState::DoubleTapActive:
    case TouchState::SingleTouchHeld:
        if (isDoubleTap && Tutorials().TutorialCarapaceWeaponScrnActive() && TutorialHasSettled()) return OnDoubleTap();
        if (IsAvailable(SelectedWeaponType::Default)) m_mission.waitingForReleaseFinger = false;
        return OnFirstPress();
    case TouchState::DualTouchHeld:
        if (Tutorials().AwaitsCannonShot() && TutorialHasSettled()) BeginCannonShooting();
    }
}

// An aim whose weapon is taken away is dropped: nobody has let go of it.
void PlayerWeaponControl::OnGameFeaturesStateChange() {
    using player_weapon_control::IsAvailable;
    if (!m_player) return;
    if (State() == WeaponControlState::BasicShooting && !IsAvailable(SelectedWeaponType::Default)) {
        EndBasicShooting();
        m_mission.waitingForReleaseFinger = true;
    }
    if (State() == WeaponControlState::CannonShooting && !IsAvailable(SelectedWeaponType::PrimaryCannon)) {
        CancelShooting();
        m_mission.waitingForReleaseFinger = true;
    }
    if (State() == WeaponControlState::TargetLocking && !IsAvailable(SelectedWeaponType::CarapaceWeapon))
        CancelShooting();
}

void PlayerWeaponControl::ForceStopShooting() {
    if (!m_player) return;
    EndBasicShooting();
    EndCannonShooting();
    EndTargetLocking();
}

void PlayerWeaponControl::ForceHideCrosshairs() {
    if (HUD* hud = HUD::GetInstance()) hud->DespawnAllCrosshairs();
}

void PlayerWeaponControl::CancelShooting() {
    if (!m_player) return;
    const bool enabled = std::exchange(m_player->m_bEnableShooting, false);  // so that ending a mode fires nothing
    ForceHideCrosshairs();
    ForceStopShooting();
    m_player->m_bEnableShooting = enabled;
}

// Whoever lets go during a pause has given up the aim, and would be surprised by a shot once play goes on. A lesson
// waits for that very shot.
void PlayerWeaponControl::DropLiftedAim() {
    if (State() == WeaponControlState::Idle || player_weapon_control::Tutorials().AwaitsShot()) return;
    if (InputController().HasFingerLifted()) CancelShooting();
}

void PlayerWeaponControl::OnTutorialScreenEnabled() {
    m_mission.tutorialScreenActive = false;
    CancelShooting();
    m_mission.timeSinceTutorialScreenActive = 0;
    m_mission.tutorialTaps = 0;
    m_mission.tutorialScreenActive = true;
    m_mission.hasShotLongEnough = false;
}

// A tutorial that has only just come up takes no notice of the fingers: they were busy with the fight.
bool PlayerWeaponControl::TutorialHasSettled() const {
    return m_mission.timeSinceTutorialScreenActive >= player_weapon_control::MIN_TIME_BEFORE_SHOOTING_DURING_TUTORIAL;
}

bool PlayerWeaponControl::AimsInsideFocusCircle(Vec2 touchPos) const {
    const TutorialScreenManager& tutorials = player_weapon_control::Tutorials();
    return tutorials.CheckInputIsInsideFocusCircle(GetAimPosition(touchPos, 1), ETutorialBackgroundHoleScale::Big);
}

bool PlayerWeaponControl::IsOnLessonsTarget() const {
    const TouchRecord* touch = InputController().PrimaryTouch();
    return touch && State() != WeaponControlState::Idle && AimsInsideFocusCircle(touch->position);
}

bool PlayerWeaponControl::IsAimedIntoFocusCircle() const {
    if (State() == WeaponControlState::Idle) return false;
    const TutorialScreenManager& tutorials = player_weapon_control::Tutorials();
    return tutorials.CheckInputIsInsideFocusCircle(m_mission.zoomPosition, ETutorialBackgroundHoleScale::Small);
}

void PlayerWeaponControl::BeginBasicShooting(float delay) {
    using player_weapon_control::Tutorials;
    const TouchRecord* touch = InputController().PrimaryTouch();
    if (!touch || !m_player->m_SmallGun || Tutorials().AwaitsCannonShot()) return;
    if (m_defaultWeaponInputOnlyAllowedInsideLargeFocusCircle && !AimsInsideFocusCircle(touch->position)) return;
    if (m_mission.waitingForReleaseFinger) return;
    const bool inTutorial = Tutorials().TutorialDefaultWeaponScrnActive();
    if (inTutorial && !AimsInsideFocusCircle(touch->position)) return;

    OnDefaultWeaponBegin.Emit();
    if (inTutorial && m_mission.tutorialScreenActive && TutorialHasSettled()) {
        Tutorials().OnDefaultTutorialSecondStageStarted();
        m_mission.timeSinceTutorialWeaponBegan = 0;
    }
    m_mission.aimingZoomTimer = 0;
    m_mission.gunDelay = delay;
    m_mission.inputState = WeaponControlState::BasicShooting;
    UpdateBasicShooting();
}

void PlayerWeaponControl::UpdateBasicShooting() {
    using namespace player_weapon_control;
    float& zoomTimer = m_mission.aimingZoomTimer;
    zoomTimer = std::min(zoomTimer + BASIC_SHOOTING_CROSSHAIR_ZOOM_SPEED * RealTime::deltaTime(), 1.f);
    const TouchRecord* touch = InputController().PrimaryTouch();
    PlayerGun* gun = m_player->m_SmallGun;
    if (!touch || !gun) return;

    const Vec2 screenPos = AimAt(touch->position);
    const bool mayFire = m_mission.gunDelay <= 0;
    m_mission.gunDelay -= RealTime::deltaTime();
    if (m_mission.aimingHasTarget && mayFire) {
        const bool overheated = gun->IsOverheated();
        if (std::exchange(m_mission.firstTimeOverHeating, !overheated) && overheated)
            ReportOutOfAmmo(SelectedWeaponType::Default);
        gun->UpdateFiring(!overheated, m_mission.aimingTarget);
    }
    const bool rests = gun->IsOverheated() || (mayFire && gun->IsRecharging());
    const float colorLerp = rests && !gun->IsFiring() ? 1 : 0;
    SetCrosshair({.type = HUD::ECrosshairType::MachineGun,
                  .active = true,
                  .screenPos = screenPos,
                  .colorLerp = colorLerp,
                  .overheatFactor = 1 - (1 - colorLerp) * gun->GetAmmoPercentage(),
                  .zoomTimer = zoomTimer});

    if (m_mission.tutorialScreenActive && Tutorials().TutorialDefaultWeaponScrnActive() &&
        m_mission.timeSinceTutorialWeaponBegan >= MIN_TIME_SHOOTING_DEFAULT_WEAPON_TUTORIAL)
        m_mission.hasShotLongEnough = true;
    if (touch->released && !gun->OwesFirstShot()) EndBasicShooting();
}

void PlayerWeaponControl::EndBasicShooting() {
    using namespace player_weapon_control;
    PlayerGun* gun = m_player->m_SmallGun;
    if (!gun) return;
    const bool wasShooting = LeaveMode(WeaponControlState::BasicShooting);
    if (wasShooting && m_mission.tutorialScreenActive && Tutorials().TutorialDefaultWeaponScrnActive() &&
        m_mission.timeSinceTutorialWeaponBegan < MIN_TIME_SHOOTING_DEFAULT_WEAPON_TUTORIAL)
        Tutorials().RestartTutorialScreen(TutorialScreen::DefaultWeapon, kTutorialRestartDelay);

    gun->UpdateFiring(false, {});
    SetCrosshair({.type = HUD::ECrosshairType::MachineGun, .colorLerp = gun->IsOverheated() ? 1.f : 0.f});
    Analytics::GetStatsTracker().OnEndBasicShooting();
}

// Says whether that was the mode that was on.
bool PlayerWeaponControl::LeaveMode(WeaponControlState mode) {
    m_mission.aimingHasTarget = false;
    return std::exchange(m_mission.inputState, WeaponControlState::Idle) == mode;
}

void PlayerWeaponControl::EnterAimedMode(WeaponControlState mode, SelectedWeaponType weapon, Vec2 touchPos) {
    m_mission.inputState = mode;
    m_mission.selectedWeapon = weapon;
    m_mission.aimingZoomTimer = 0;
    m_mission.aimingTarget = {};
    m_mission.aimingTouchOffset = {};
    m_mission.aimingTouchPos = touchPos;
}

void PlayerWeaponControl::BeginCannonShooting() {
    using namespace player_weapon_control;
    PlayerCannon* cannon = m_player->m_PrimaryCannon;
    const TouchRecord *primary = InputController().PrimaryTouch(), *secondary = InputController().SecondaryTouch();
    const TouchRecord* touch = primary ? primary : secondary;
    if (!cannon || !touch || m_mission.waitingForReleaseFinger) return;
    const bool inTutorial = Tutorials().AwaitsCannonShot() && primary && secondary;
    if (inTutorial && !AimsInsideFocusCircle((primary->position + secondary->position) / 2.f)) return;

    OnCannonWeaponBegin.Emit();
    if (inTutorial) Tutorials().OnCannonTutorialSecondStageStarted();
    EnterAimedMode(WeaponControlState::CannonShooting, SelectedWeaponType::PrimaryCannon, touch->position);
    cannon->SetCrosshairState(true, touch->position, 0, 0, -1);
    cannon->BeginAiming();
    if (cannon->GetCooldown().GetNumCharges() <= 0) ReportOutOfAmmo(SelectedWeaponType::PrimaryCannon);
    UpdateCannonShooting(Time::Delta());
}

// The cannon is aimed from half way between the fingers. When one is lifted, the other carries the aim on from there.
void PlayerWeaponControl::FollowCannonFingers() {
    const TouchRecord *primary = InputController().PrimaryTouch(), *secondary = InputController().SecondaryTouch();
    Vec2& aim = m_mission.aimingTouchPos;
    if (!primary || !secondary) {
        const TouchRecord* touch = primary ? primary : secondary;
        if (touch) aim = touch->position + m_mission.aimingTouchOffset;
        return;
    }
    aim = (primary->position + secondary->position) / 2.f;
    m_mission.aimingTouchOffset = aim - (primary->released ? secondary : primary)->position;
}

void PlayerWeaponControl::UpdateCannonShooting(float timeStep) {
    using namespace player_weapon_control;
    const bool inTutorial = Tutorials().AwaitsCannonShot();
    float& zoomTimer = m_mission.aimingZoomTimer;
    zoomTimer = inTutorial ? 1 : std::min(zoomTimer + PRIMARY_WEAPON_CROSSHAIR_ZOOM_SPEED * timeStep, 1.f);
    FollowCannonFingers();
    const Vec2 screenPos = AimAt(m_mission.aimingTouchPos);
    PlayerCannon* cannon = m_player->m_PrimaryCannon;
    if (!cannon || !m_mission.aimingHasTarget) return;

    cannon->UpdateAiming(true, m_mission.aimingTarget);
    if (inTutorial) {
        Tutorials().SetCrosshairPosition(screenPos);
        Tutorials().SetCrosshairColor(AimsInsideFocusCircle(m_mission.aimingTouchPos));
    }
    cannon->SetCrosshairState(!inTutorial, screenPos, cannon->GetCooldown().GetNumCharges() <= 0 ? 1 : 0, 0, zoomTimer);
}

void PlayerWeaponControl::EndCannonShooting() {
    PlayerCannon* cannon = m_player->m_PrimaryCannon;
    if (!cannon) return;
    const bool wasAimed = LeaveMode(WeaponControlState::CannonShooting);
    const bool inTutorial = player_weapon_control::Tutorials().AwaitsCannonShot();
    if (inTutorial && TutorialHasSettled() && !PassesCannonTutorial()) {
        cannon->CancelFiring();
        return PutCannonAway(0);
    }

    float colorLerp = 0;
    if (inTutorial && m_mission.tutorialScreenActive && m_player->IsShootingAllowed())
        cannon->GetCooldown().SetAtLeastOneCharge();
    if (!wasAimed || !m_player->IsShootingAllowed()) {
        cannon->CancelFiring();
    } else if (cannon->GetCooldown().GetNumCharges() > 0) {
        cannon->UpdateFiring(true);
    } else {
        cannon->DryFire();
        colorLerp = 1;
    }
    // Another weapon's lesson goes on, or it could never be passed.
    if (inTutorial || !player_weapon_control::Tutorials().IsATutorialActive()) m_mission.tutorialScreenActive = false;
    PutCannonAway(colorLerp);
}

bool PlayerWeaponControl::PassesCannonTutorial() {
    using namespace player_weapon_control;
    const bool passes = m_mission.timeSinceTutorialWeaponBegan >= MIN_TIME_BEFORE_RELEASING_CANNON_SHOT_TUTORIAL &&
                        AimsInsideFocusCircle(m_mission.aimingTouchPos);
    if (passes)
        CompleteTutorial(TutorialScreen::CannonWeapon, "CannonWeapon");
    else
        Tutorials().OnCannonTutorialFirstStageStarted();
    return passes;
}

void PlayerWeaponControl::PutCannonAway(float colorLerp) {
    PlayerCannon& cannon = *m_player->m_PrimaryCannon;
    if (!cannon.AllowSingleTouch()) cannon.UpdateAiming(false, {});
    cannon.SetCrosshairState(false, {}, colorLerp, 0, -1);
    m_mission.selectedWeapon = SelectedWeaponType::Default;
}

void PlayerWeaponControl::BeginTargetLocking() {
    const TouchRecord* touch = InputController().PrimaryTouch();
    if (!touch || !m_player->m_CarapaceWeapon) return;
    OnCarapaceWeaponBegin.Emit();
    EnterAimedMode(WeaponControlState::TargetLocking, SelectedWeaponType::CarapaceWeapon, touch->position);
    player_weapon_control::SetCrosshair(
        {.type = HUD::ECrosshairType::LockOn, .active = true, .screenPos = touch->position});
    m_player->m_CarapaceWeapon->BeginTargetLocking(touch->position);
}

void PlayerWeaponControl::UpdateTargetLocking(float timeStep) {
    float& zoomTimer = m_mission.aimingZoomTimer;
    zoomTimer = std::min(zoomTimer + player_weapon_control::TARGETING_CROSSHAIR_ZOOM_SPEED * timeStep, 1.f);
    const TouchRecord* touch = InputController().PrimaryTouch();
    if (!touch || !m_player->m_CarapaceWeapon) return;
    m_player->m_CarapaceWeapon->RefreshCrosshair(AimAt(touch->position), zoomTimer);
    m_player->m_CarapaceWeapon->UpdateTargetLocking();
}

void PlayerWeaponControl::EndTargetLocking() {
    using namespace player_weapon_control;
    if (!m_player->m_CarapaceWeapon) return;
    LeaveMode(WeaponControlState::TargetLocking);
    SetCrosshair({.type = HUD::ECrosshairType::LockOn});
    m_player->m_CarapaceWeapon->EndTargetLocking(m_player->IsShootingAllowed());
    m_mission.selectedWeapon = SelectedWeaponType::Default;
    if (m_mission.tutorialScreenActive && Tutorials().TutorialCarapaceWeaponScrnActive() && TutorialHasSettled())
        CompleteTutorial(TutorialScreen::CarapaceWeapon, "CarapaceWeapon");
}
