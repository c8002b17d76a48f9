#include "game/player/PlayerInputControl.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/hud/HUD.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/player/Player.h"
#include "game/player/PlayerCooldown.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/presentation/input/ForceTouchProcessor.h"
#include "game/presentation/input/Haptics.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/input/ControlsManager.h"

namespace player_input_control {

// Presses and lifts reach the game one to a frame. Counted in full, two slow frames would part the quickest double tap.
constexpr float kLongestCountedFrame = 0.15f;  // seconds

// What is held longer is a burst, and a press elsewhere is meant for the next target: neither is half a double tap.
constexpr float kLongestClick = 0.2f;          // seconds
constexpr float kLongestTap = 0.3f;            // seconds, of a finger
constexpr int kQuickClicks = 3;                // in a row are the gun's, and so is whatever follows them
constexpr float kDoubleClickReach = 1 / 16.f;  // of the screen's height
constexpr float kDoubleTapReach = 1 / 8.f;     // the same, with a finger

// Both mouse buttons that go down within this time are pressed together.
constexpr float kTogether = 0.04f;  // seconds

bool IsHeld(const TouchRecord* touch) { return touch && !touch->released; }

bool CannonIsAvailable() { return GameFeatures::GetInstance().IsWeaponAvailable(SelectedWeaponType::PrimaryCannon); }

// By all lessons but the cannon's. Any other finger only rests on the screen.
bool OneFingerIsTaught() {
    const TutorialScreenManager& lessons = TutorialScreenManager::GetInstance();
    return lessons.AwaitsShot() && !lessons.AwaitsCannonShot();
}

// Never in the cannon's lesson, which gives it a charge.
bool CannonIsEmpty() {
    if (TutorialScreenManager::GetInstance().AwaitsCannonShot()) return false;
    const Player* knight = Game::GetWalker();
    const PlayerCooldown* cannon = knight ? knight->GetPrimaryWeaponCooldown() : nullptr;
    return cannon && cannon->GetNumCharges() <= 0;
}

bool PressesFirmly() { return ForceTouchProcessor::GetNormForce() >= 1 && CannonIsAvailable(); }

}  // namespace player_input_control

PlayerInputControl& PlayerInputControl::GetInstance() { return PerRun<PlayerInputControl>(); }

void PlayerInputControl::Init(OnTouchStateChanged touchStateCallback) {
    *this = {};
    m_touchStateChangedCallback = std::move(touchStateCallback);
}

void PlayerInputControl::FollowTouches() {
    m_leftPress.Follow();
    m_rightPress.Follow();
    for (auto& [fingerId, record] : m_fingers) {
        if (record.released) continue;
        const Touch* touch = Input::FindTouch(fingerId);
        if (touch && touch->phase == TouchPhase::Began && record.pressedInFrame != Time::Frame())
            touch = nullptr;  // another finger has taken over the id
        if (touch) record.position = touch->position;
        record.released = !touch || touch->IsOver();
    }
    if (m_rightButton.released) return;
    m_rightButton.position = Input::MousePosition();
    m_rightButton.released = !Input::IsHeld(MouseButton::Right);
}

void PlayerInputControl::ButtonPress::Follow() {
    if (!Input::IsHeld(button)) return heldSince.reset();
    if (heldSince) return;
    const HUD* hud = HUD::GetInstance();
    heldSince = Time::UnscaledNow();
    isForWeapons = !hud || !hud->IsTouchOverHUDButton(Input::MousePosition());
}

bool PlayerInputControl::ButtonPress::IsHeld() const {
    return heldSince && isForWeapons && Time::UnscaledNow() - *heldSince > player_input_control::kLongestClick;
}

bool PlayerInputControl::AllTouchesLost() const {
    using player_input_control::IsHeld;
    return !IsHeld(m_primaryTouch) && !IsHeld(m_secondaryTouch);
}

bool PlayerInputControl::HasHeldTouch() const {
    // Two fingers that come down together are meant to aim.
    const bool hasJustComeDown =
        m_currentState == TouchState::SingleTapActive && m_touchTimer < player_input_control::kLongestClick;
    return m_currentState != TouchState::Idle && !hasJustComeDown && !AllTouchesLost();
}

bool PlayerInputControl::HasFingerLifted() const {
    using player_input_control::IsHeld;
    return !IsHeld(m_primaryTouch) || (m_currentState == TouchState::DualTouchHeld && !IsHeld(m_secondaryTouch));
}

void PlayerInputControl::SwitchState(TouchState newState) {
    m_currentState = newState;
    if (newState == m_prevState) return;
    if (m_touchStateChangedCallback) m_touchStateChangedCallback(m_prevState, newState);
    m_prevState = m_currentState;  // the callback may have switched again
}

void PlayerInputControl::OnPress(const Touch& touch, bool isLate) {
    FollowTouches();
    if (isLate && HasHeldTouch()) return;
    if (player_input_control::CannonIsEmpty()) m_rightButton.released = true;  // this press is the gun's
    if (!AllTouchesLost() && player_input_control::OneFingerIsTaught()) {
        if (Player::WeaponController().IsOnLessonsTarget()) return;
        m_primaryTouch = m_secondaryTouch = nullptr;
    }
    const bool fingersWereLifted = AllTouchesLost();
    m_currentTouch = &PutDown(touch);
    const bool followsTap = FollowsTap();

    // Process ends a gesture a frame or two late. Taken for part of it, this press would do nothing while it is held.
    if (fingersWereLifted) SwitchState(TouchState::Idle);

    switch (m_currentState) {
    case TouchState::Idle:
        m_touchTimer = m_tapTime = 0;
        m_longestTap = touch.fromMouse ? player_input_control::kLongestClick : player_input_control::kLongestTap;
        m_tapsInARow = isLate ? player_input_control::kQuickClicks : followsTap ? m_tapsInARow + 1 : 1;
        m_primaryTouch = m_currentTouch;
        m_secondaryTouch = nullptr;  // it may rest on the screen since a duel cut off its aim
        return SwitchState(TouchState::SingleTapActive);
    case TouchState::SingleTapActive:
    case TouchState::SingleTouchHeld:
    case TouchState::DoubleTapActive: return EngageSecondary_DualTouch();
    case TouchState::DualTouchHeld:
        if (m_primaryTouch == &m_rightButton) return FireRightButtonsShot();
        if (TutorialScreenManager::GetInstance().AwaitsCannonShot()) LeaveOutRestingFinger();
    }
}

const TouchRecord& PlayerInputControl::PutDown(const Touch& touch) {
    using namespace player_input_control;
    TouchRecord& finger = m_fingers[touch.fingerId];
    const float reach = (touch.fromMouse ? kDoubleClickReach : kDoubleTapReach) * Screen::Height();
    const bool isBack = glm::distance(finger.position, touch.position) < reach;
    return finger = {touch.position, false, Time::Frame(), isBack};
}

bool PlayerInputControl::FollowsTap() const {
    return m_currentTouch == m_primaryTouch && m_currentTouch->isBack &&
           m_currentState == TouchState::SingleTapActive && m_touchTimer < DOUBLE_TAP_TIME_THRESHOLD &&
           m_tapTime < m_longestTap;
}

// The cannon's lesson waits for two fingers that aim at its target. Of three, one only rests on the screen.
void PlayerInputControl::LeaveOutRestingFinger() {
    const auto missOf = [](const TouchRecord* one, const TouchRecord* other) {
        const Vec2 aim = Player::WeaponController().GetAimPosition((one->position + other->position) / 2.f, 1);
        return glm::distance(aim, TutorialScreenManager::GetInstance().GetTargetHolePos());
    };
    const float withPrimary = missOf(m_currentTouch, m_primaryTouch);
    const float withSecondary = missOf(m_currentTouch, m_secondaryTouch);
    if (missOf(m_primaryTouch, m_secondaryTouch) <= std::min(withPrimary, withSecondary)) return;
    (withPrimary < withSecondary ? m_secondaryTouch : m_primaryTouch) = m_currentTouch;
}

void PlayerInputControl::EngageSecondary_DualTouch() {
    m_secondaryTouch = m_currentTouch;
    SwitchState(TouchState::DualTouchHeld);
    Analytics::GetStatsTracker().Count(AnalyticsStatsTracker::ECount::CannonUsesDualTouch);
}

void PlayerInputControl::EngageSecondary_ForceTouch() {
    m_secondaryTouch = m_primaryTouch;
    SwitchState(TouchState::DualTouchHeld);
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerImpact(Haptics::ImpactTypes::Medium);
    Analytics::GetStatsTracker().Count(AnalyticsStatsTracker::ECount::CannonUsesForceTouch);
}

// The button stands for both touches, so the aim goes on when the left one is lifted.
void PlayerInputControl::EngageSecondary_RightMouse() {
    m_rightButton = {Input::MousePosition(), false, Time::Frame()};
    m_primaryTouch = m_secondaryTouch = &m_rightButton;
    SwitchState(TouchState::DualTouchHeld);
    Analytics::GetStatsTracker().Count(AnalyticsStatsTracker::ECount::CannonUsesDualTouch);
}

// Who aims with the right button may also fire with the left one, unless both were pressed together. After that shot
// the right one does nothing until pressed anew.
void PlayerInputControl::FireRightButtonsShot() {
    if (!m_rightPress.heldSince) return;
    // Presses reach the game one to a frame, so the second may come a frame late.
    const float between = Time::UnscaledNow() - *m_rightPress.heldSince;
    if (between < player_input_control::kTogether + Time::UnscaledDelta()) return;
    m_rightButton.released = true;
    m_rightPress.isForWeapons = false;
}

void PlayerInputControl::Process(bool isActive) {
    if (!isActive) return SwitchState(TouchState::Idle);

    CheckSecondaryInputs();
    switch (m_currentState) {
    case TouchState::Idle: return TakeHeldLeftButton();
    case TouchState::SingleTouchHeld:
    case TouchState::DoubleTapActive: return EndWhenLifted();
    case TouchState::DualTouchHeld: return UpdateDualTouch();
    case TouchState::SingleTapActive:
        if (ForceTouchProcessor::ForceTouchActive() && player_input_control::PressesFirmly())
            return EngageSecondary_ForceTouch();
        return UpdateTapTimer();
    }
}

// A press that came before shooting was allowed, or that a ring or a crate took, is not lost on who goes on holding.
// That is only so with the mouse: a finger may just rest on the screen.
void PlayerInputControl::TakeHeldLeftButton() {
    const Touch* touch = m_leftPress.IsHeld() ? Input::FindTouch(0) : nullptr;
    if (!touch || !touch->fromMouse) return;
    m_primaryTouch = m_currentTouch = &PutDown(*touch);
    SwitchState(TouchState::SingleTouchHeld);
}

void PlayerInputControl::ProcessGamepadInput() {
    const bool secondaryLifted = m_secondaryTouch && m_secondaryTouch->released;
    switch (m_currentState) {
    case TouchState::Idle: return;
    case TouchState::SingleTouchHeld:
    case TouchState::DoubleTapActive: return secondaryLifted ? SwitchState(TouchState::Idle) : EndWhenLifted();
    case TouchState::DualTouchHeld:
        if (secondaryLifted) SwitchState(TouchState::SingleTouchHeld);
        return;
    case TouchState::SingleTapActive: return UpdateTapTimer();
    }
}

void PlayerInputControl::CheckSecondaryInputs() {
    using namespace player_input_control;
    const bool feelsPressure = ZR::ControlsManager::State().TouchPressureActive();
    if (m_currentState == TouchState::SingleTouchHeld && feelsPressure && PressesFirmly()) EngageSecondary_ForceTouch();
    if (m_currentState == TouchState::DualTouchHeld) return;
    const bool wentDown = m_rightPress.isForWeapons && Input::WentDown(MouseButton::Right);
    // Held since before, it waits for an end of the clicks: the next one would be a shell, and a lock would be lost.
    const bool isBusy = m_currentState == TouchState::SingleTapActive ||
                        Player::WeaponController().State() == WeaponControlState::TargetLocking;
    if (!wentDown && (isBusy || !m_rightPress.IsHeld())) return;
    // The sight of an empty cannon would come in the gun's way, also between two bursts.
    const bool mayAim = !CannonIsEmpty() || (wentDown && !m_leftPress.heldSince);
    if (CannonIsAvailable() && mayAim) return EngageSecondary_RightMouse();
    if (HUD* hud = HUD::GetInstance()) hud->OnPressWithoutWeapon();
}

void PlayerInputControl::EndWhenLifted() {
    if (player_input_control::IsHeld(m_primaryTouch)) return;
    m_primaryTouch = nullptr;
    SwitchState(TouchState::Idle);
}

void PlayerInputControl::UpdateDualTouch() {
    using namespace player_input_control;
    const bool byRightButton = m_primaryTouch == &m_rightButton;
    const bool isForTheGun = m_leftPress.IsHeld() && CannonIsEmpty();
    const bool isTakenAway = byRightButton && (isForTheGun || !CannonIsAvailable());
    if (IsHeld(m_primaryTouch) && IsHeld(m_secondaryTouch) && !isTakenAway) return;

    if (byRightButton) {
        // Whoever holds the left button, too, goes on with the gun.
        m_primaryTouch = IsHeld(m_currentTouch) ? m_currentTouch : nullptr;
    } else if (!IsHeld(m_primaryTouch)) {
        m_primaryTouch = m_secondaryTouch ? m_secondaryTouch : m_currentTouch;
    }
    m_secondaryTouch = nullptr;
    SwitchState(m_primaryTouch ? TouchState::SingleTouchHeld : TouchState::Idle);
}

void PlayerInputControl::UpdateTapTimer() {
    using namespace player_input_control;
    const bool held = IsHeld(m_primaryTouch);
    if (!held && m_touchTimer > DOUBLE_TAP_TIME_THRESHOLD) SwitchState(TouchState::Idle);
    m_touchTimer += std::min(RealTime::deltaTime(), kLongestCountedFrame);
    if (!held) return;
    m_tapTime = m_touchTimer;
    if (m_tapsInARow == 2 && m_tapTime > m_longestTap)
        SwitchState(TouchState::DoubleTapActive);
    else if (m_touchTimer > DOUBLE_TAP_TIME_THRESHOLD)
        SwitchState(TouchState::SingleTouchHeld);
}
