/*
 * Holds the steps that teach shooting and zooming. Most of them do their work in Begin and report
 * success at once, leaving what they put up on the screen for the steps that follow. The waiting
 * steps instead stay until a signal from PlayerWeaponControl, a zoom or a timer in Update ends
 * them. Hints go up and come down through one pair of helpers, so the text and the finger stay
 * together. Hide takes them down when the tutorial is broken off.
 */
#include "game/hud/tutorials/WeaponTutorialSteps.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Screen.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/hud/TutorialBackgroundWithHole.h"
#include "game/hud/TutorialHUD.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/PlayerCooldown.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/presentation/input/ForceTouchProcessor.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/input/PlatformControls.h"

namespace {

constexpr Vec2 kZoomHole{0.35f, 0.8f};  // shares of the screen

// Chooses the text: the 3DTouch wording needs touch as the current input and pressure in use, and
// everything else gets the ordinary one.
bool PressureCounts() {
    const auto& controls = ZR::ControlsManager::State();
    return controls.CurrentInputMethod() == InputMethod::Touch && controls.TouchPressureActive();
}

// 0 to 1, on the platforms that have a zoom of their own.
float ZoomAmount() {
    if (ZR::ControlsManager::OnOrEmulatingIOS()) return ForceTouchProcessor::GetNormForce();
    const auto* keyboard = ZR::WindowsControlsManager::Instance();
    // Without a keyboard control, or on another platform, the amount is 0.
    return keyboard && ZR::ControlsManager::OnOrEmulatingWindowsStore() ? keyboard->NormalisedZoomAmount() : 0;
}

void ShowWeaponHint(TutorialHUD& overlay, TutorialWeaponType weapon, Vec2 at, const std::string& textID) {
    overlay.ToggleInfoDialogOverTarget(true, at, textID);
    overlay.ToggleWeaponFingerAnim(true, at, weapon);
}

// Takes down both parts of ShowWeaponHint. The weapon is passed again because the finger animation
// is switched by weapon.
void HideWeaponHint(TutorialHUD& overlay, TutorialWeaponType weapon) {
    overlay.ToggleInfoDialogOverTarget(false, {}, "");
    overlay.ToggleWeaponFingerAnim(false, {}, weapon);
}

}  // namespace

void WeaponTutorial_ShowWeaponInfoOverEnemy::Describe(Fields<WeaponTutorial_ShowWeaponInfoOverEnemy>& f) {
    f.Base<TutorialStep>();
    FIELD(m_tutorialWeapon);
    FIELD(m_InfoStringID);
    FIELD(m_InfoStringID_3DTouch);
    FIELD(m_useBackgroundWithHole);
}

void WeaponTutorial_ShowWeaponInfoOverEnemy::Begin() {
    // Unit gives null without a word in the log when none was found. This step cannot do without
    // one, so Needed reports it.
    const AttackableObject* unit = Needed(Unit(), "a unit");
    if (!unit) return;
    // Taken once: the hole, text and finger share this point and do not follow the unit
    // afterwards.
    const Vec2 centre = OnScreen(unit->GetCentre());
    Overlay().ToggleBackgroundWithHole(m_useBackgroundWithHole, centre, ETutorialBackgroundHoleScale::Big);
    ShowWeaponHint(Overlay(), m_tutorialWeapon, centre, PressureCounts() ? m_InfoStringID_3DTouch : m_InfoStringID);
    OnSucceeded();
}

void WeaponTutorial_ShowWeaponInfoOverEnemy::Hide() { HideWeaponHint(Overlay(), m_tutorialWeapon); }

void WeaponTutorial_ToggleWeaponInteraction::Describe(Fields<WeaponTutorial_ToggleWeaponInteraction>& f) {
    f.Base<TutorialStep>();
    FIELD(m_tutorialWeapon);
    FIELD(m_InfoStringID);
    FIELD(m_InfoStringID_3DTouch);
    FIELD(m_toggle);
}

void WeaponTutorial_ToggleWeaponInteraction::Begin() {
    // One class serves to show and to remove the hint, as m_toggle says. It points at the middle
    // of the screen and needs no unit.
    if (m_toggle) {
        ShowWeaponHint(Overlay(), m_tutorialWeapon, ScreenCentre(),
                       PressureCounts() ? m_InfoStringID_3DTouch : m_InfoStringID);
    } else {
        Hide();
    }
    OnSucceeded();
}

void WeaponTutorial_ToggleWeaponInteraction::Hide() { HideWeaponHint(Overlay(), m_tutorialWeapon); }

void WeaponTutorial_HideWeaponInfoOverEnemy::Describe(Fields<WeaponTutorial_HideWeaponInfoOverEnemy>& f) {
    f.Base<TutorialStep>();
    FIELD(m_tutorialWeapon);
}

void WeaponTutorial_HideWeaponInfoOverEnemy::Begin() {
    using enum TutorialWeaponType;
    // Three of the weapons have a counter. For the others nothing is counted, though the save is
    // requested all the same.
    if (m_tutorialWeapon == ScorvaGun) CountShowing(ShowCounts().WeaponTutorial_ScorvaGunHintShowCount);
    if (m_tutorialWeapon == ThermalCannon) CountShowing(ShowCounts().WeaponTutorial_ThermalCannonHintShowCount);
    if (m_tutorialWeapon == GatlingCannon) CountShowing(ShowCounts().WeaponTutorial_GatlingCannonHintShowCount);
    GameData::GetInstance().RequestSaveGame();
    OnSucceeded();
}

// The hint comes down here and not in Begin, so it goes whichever way the step is left. A second
// call only switches off what is off already.
void WeaponTutorial_HideWeaponInfoOverEnemy::End() {
    HideHole();
    HideWeaponHint(Overlay(), m_tutorialWeapon);
}

void WeaponTutorial_WaitForWeaponInput::Describe(Fields<WeaponTutorial_WaitForWeaponInput>& f) {
    f.Base<TutorialStep>();
    FIELD(m_tutorialWeapon);
    FIELD(m_timeOut);
}

void WeaponTutorial_WaitForWeaponInput::Begin() {
    // A step can be begun more than once, so the timer starts over each time.
    m_timeOutTimer = 0;
    PlayerWeaponControl& control = PlayerWeaponControl::GetInstance();
    const auto onInput = [this] { OnSucceeded(); };
    // The three cannons share one signal, so firing any of them satisfies a step about another.
    // The last two weapons have no signal here, which leaves the time-out as their end.
    switch (m_tutorialWeapon) {
    case TutorialWeaponType::ScorvaGun: return Listen(control.OnDefaultWeaponBegin, onInput);
    case TutorialWeaponType::GatlingCannon:
    case TutorialWeaponType::ThermalCannon:
    case TutorialWeaponType::BattleCannon: return Listen(control.OnCannonWeaponBegin, onInput);
    case TutorialWeaponType::CarapaceWeapon:
    case TutorialWeaponType::Brennet: return;
    }
}

void WeaponTutorial_WaitForWeaponInput::Update(float dt) {
    m_timeOutTimer += dt;
    // The timer runs on scaled seconds: at a tenth of normal speed, a time-out of 5 takes 50 real
    // seconds. The test of m_stageCompleted keeps a stage that the player has just completed from
    // failing as well.
    if (!m_stageCompleted && m_timeOutTimer >= m_timeOut) OnFailed();
}

void WeaponTutorial_WaitForWeaponInput::Hide() { HideWeaponHint(Overlay(), m_tutorialWeapon); }

void WeaponTutorial_UpdateCarapaceWeaponAnim::Describe(Fields<WeaponTutorial_UpdateCarapaceWeaponAnim>& f) {
    f.Base<TutorialStep>();
    FIELD(m_TimeBeforeFinish);
}

void WeaponTutorial_UpdateCarapaceWeaponAnim::Begin() {
    m_timer = 0;
    // Firing moves the timer to its limit instead of finishing on the spot, so the next Update
    // outside a pause ends the step through the same line as the time-out.
    Listen(PlayerWeaponControl::GetInstance().OnCarapaceWeaponBegin, [this] { m_timer = m_TimeBeforeFinish; });
}

void WeaponTutorial_UpdateCarapaceWeaponAnim::Update(float) {
    if (Game::GetInstance()->IsPaused()) return;
    // Real seconds keep the lesson moving while game time is slowed or stopped. They would run on
    // in the pause menu too, hence the return above.
    m_timer += Time::UnscaledDelta();
    const PlayerCooldown* charges = Walker().GetSpecialWeaponCooldown();
    // Charges that are missing or not full, or a screen taken over by something else, also end the
    // step. Each of these counts as success, so the tutorial goes on.
    if (m_timer >= m_TimeBeforeFinish || !charges || !charges->IsFull() || IsShootingOver()) return OnSucceeded();
    Overlay().UpdateCarapaceWeaponInteractionAnim(Time::UnscaledDelta());
}

void WeaponTutorial_ToggleBasicAvailability::Describe(Fields<WeaponTutorial_ToggleBasicAvailability>& f) {
    f.Base<TutorialStep>();
    FIELD(m_available);
}

void WeaponTutorial_ToggleBasicAvailability::Begin() {
    GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::Default, m_available);
    OnSucceeded();
}

void WeaponTutorial_ToggleCarapaceAvailability::Describe(Fields<WeaponTutorial_ToggleCarapaceAvailability>& f) {
    f.Base<TutorialStep>();
    FIELD(m_available);
}

void WeaponTutorial_ToggleCarapaceAvailability::Begin() {
    GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::CarapaceWeapon, m_available);
    OnSucceeded();
}

void WeaponTutorial_ToggleForceTouchZoomingAbility::Describe(Fields<WeaponTutorial_ToggleForceTouchZoomingAbility>& f) {
    f.Base<TutorialStep>();
    FIELD(m_forceTouchZoomingAllowed);
}

void WeaponTutorial_ToggleForceTouchZoomingAbility::Begin() {
    // This switch lies on the weapon control, apart from the zoom availability in GameFeatures
    // that ZoomTutorial_TogglePlayerZoomAbility sets.
    PlayerWeaponControl::GetInstance().m_playerZoomingAllowed = m_forceTouchZoomingAllowed;
    OnSucceeded();
}

void ZoomTutorial_TogglePlayerZoomAbility::Describe(Fields<ZoomTutorial_TogglePlayerZoomAbility>& f) {
    f.Base<TutorialStep>();
    FIELD(toggle);
}

void ZoomTutorial_TogglePlayerZoomAbility::Begin() {
    GameFeatures::GetInstance().SetZoomAvailability(toggle);
    OnSucceeded();
}

void ZoomTutorial_ToggleZoomTutorialUI::Describe(Fields<ZoomTutorial_ToggleZoomTutorialUI>& f) {
    f.Base<TutorialStep>();
    FIELD(ToggleOnOrOff);
    FIELD(InputMode);
}

void ZoomTutorial_ToggleZoomTutorialUI::Begin() {
    switch (InputMode) {
    case ZoomTutMode::PressureZoom:
        // The picture is loaded before the elements that go with it are switched.
        Overlay().LoadZoomKnightImg();
        Overlay().TogglePressureZoomTutorialElements(ToggleOnOrOff);
        break;
    case ZoomTutMode::KeyboardZoom: Overlay().ToggleKeyboardZoomTutorialElements(ToggleOnOrOff); break;
    }
    if (ToggleOnOrOff) {
        // Shares become pixels here: on 1920 by 1080 the hole is centred at (672, 864), left of
        // the middle and high up.
        Overlay().ToggleBackgroundWithHole(true, kZoomHole * Screen::Size(), ETutorialBackgroundHoleScale::Giant);
    } else {
        HideHole();
    }
    OnSucceeded();
}

// Takes down the elements of both modes without asking InputMode.
void ZoomTutorial_ToggleZoomTutorialUI::Hide() {
    HideHole();
    Overlay().TogglePressureZoomTutorialElements(false);
    Overlay().ToggleKeyboardZoomTutorialElements(false);
}

void ZoomTutorial_WaitForZoom::Describe(Fields<ZoomTutorial_WaitForZoom>& f) {
    f.Base<TutorialStep>();
    FIELD(m_highZoomFraction);
    FIELD(m_lowZoomFraction);
    FIELD(m_lowZoomHoldDuration);
    FIELD(m_useTimeOut);
    FIELD(m_timeOut);
}

void ZoomTutorial_WaitForZoom::Begin() {
    m_timeVisible = 0;
    // A start time left from an earlier run would make the hold look long enough at once.
    m_lowZoomStartTime.reset();
}

// Tells whether a light press is under way and keeps the moment it began. Falling below the
// fraction forgets that moment, so presses do not add up. With a fraction of 0.3 and a hold of 1
// second, a press at 0.4 from second 10.0 to 10.6 counts for nothing; one from 11.0 on is enough
// at 12.0.
bool ZoomTutorial_WaitForZoom::ProcessLowZoomTimer() {
    if (ForceTouchProcessor::GetNormForce() < m_lowZoomFraction) {
        m_lowZoomStartTime.reset();
    } else if (!m_lowZoomStartTime) {
        m_lowZoomStartTime = RealTime::time();
    }
    return m_lowZoomStartTime.has_value();
}

void ZoomTutorial_WaitForZoom::Update(float dt) {
    m_timeVisible += dt;
    // The start time is read only after ProcessLowZoomTimer has returned true, which means that it
    // is set. The hold is measured in real time, while m_timeVisible below adds up scaled seconds.
    const bool heldLongEnough =
        ProcessLowZoomTimer() && RealTime::time() - *m_lowZoomStartTime >= m_lowZoomHoldDuration;
    // A strong zoom, a long light press or the time-out ends the step, and all three as success.
    // Without m_useTimeOut it waits for the player however long that takes.
    if (ZoomAmount() > m_highZoomFraction || heldLongEnough || (m_useTimeOut && m_timeVisible > m_timeOut))
        OnSucceeded();
}

// Each way of finishing in Update comes through here, so a lesson that timed out is marked as seen
// too. Pencil and finger have separate marks, and the one in use at this moment decides which is
// set. The base call comes last, once the mark is in place.
void ZoomTutorial_WaitForZoom::OnSucceeded() {
    if (ZR::ControlsManager::OnOrEmulatingIOS()) {
        GameDataSettings& settings = GameData::GetInstance().GetSettings();
        (ForceTouchProcessor::IsPencilInUse() ? settings.SeenTutorial_Zoom_Pencil
                                              : settings.SeenTutorial_Zoom_3DTouch) = true;
    }
    TutorialStep::OnSucceeded();
}
