#include "game/player/PlayerInputControl.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/hud/HUD.h"
#include "game/mission/host/GameFeatures.h"
#include "game/presentation/input/ForceTouchProcessor.h"
#include "game/presentation/input/Haptics.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/input/ControlsManager.h"

namespace player_input_control {

// Presses and lifts reach the game one to a frame. Counted in full, two slow frames would part the quickest double tap.
constexpr float kLongestCountedFrame = 0.15f;  // seconds

bool IsHeld(const TouchRecord* touch) { return touch && !touch->released; }

bool CannonIsAvailable() { return GameFeatures::GetInstance().IsWeaponAvailable(SelectedWeaponType::PrimaryCannon); }

bool PressesFirmly() { return ForceTouchProcessor::GetNormForce() >= 1 && CannonIsAvailable(); }

}  // namespace player_input_control

PlayerInputControl& PlayerInputControl::GetInstance() { return PerRun<PlayerInputControl>(); }

void PlayerInputControl::Init(OnTouchStateChanged touchStateCallback) {
    *this = {};
    m_touchStateChangedCallback = std::move(touchStateCallback);
}

void PlayerInputControl::FollowTouches() {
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

bool PlayerInputControl::AllTouchesLost() const {
    using player_input_control::IsHeld;
    return !IsHeld(m_primaryTouch) && !IsHeld(m_secondaryTouch);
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

void PlayerInputControl::OnPress(const Touch& touch) {
    FollowTouches();
    const bool fingersWereLifted = AllTouchesLost();
    m_currentTouch = &(m_fingers[touch.fingerId] = {touch.position, false, Time::Frame()});
    const bool sameFinger = m_currentTouch == m_primaryTouch;
    const bool inTime = m_currentState == TouchState::SingleTapActive && m_touchTimer < DOUBLE_TAP_TIME_THRESHOLD;
    if (sameFinger && inTime) return SwitchState(TouchState::DoubleTapActive);

    // Process ends a gesture a frame or two late. Taken for part of it, this press would do nothing while it is held.
    if (fingersWereLifted) SwitchState(TouchState::Idle);

    switch (m_currentState) {
    case TouchState::Idle:
        m_touchTimer = 0;
        m_primaryTouch = m_currentTouch;
        return SwitchState(TouchState::SingleTapActive);
    case TouchState::SingleTapActive:
    case TouchState::SingleTouchHeld:
    case TouchState::DoubleTapActive:
        if (!sameFinger && player_input_control::IsHeld(m_primaryTouch)) EngageSecondary_DualTouch();
        return;
    case TouchState::DualTouchHeld: return;
    }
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

void PlayerInputControl::EngageSecondary_RightMouse() {
    if (AllTouchesLost()) return PressRightButtonAlone();
    EngageSecondary_DualTouch();
}

void PlayerInputControl::PressRightButtonAlone() {
    if (const HUD* hud = HUD::GetInstance(); hud && hud->IsTouchOverHUDButton(Input::MousePosition())) return;
    m_rightButton = {Input::MousePosition(), false, Time::Frame()};
    m_primaryTouch = m_currentTouch = &m_rightButton;
    EngageSecondary_DualTouch();
}

void PlayerInputControl::Process(bool isActive) {
    if (!isActive) return SwitchState(TouchState::Idle);

    CheckSecondaryInputs();
    switch (m_currentState) {
    case TouchState::Idle: return;
    case TouchState::SingleTouchHeld:
    case TouchState::DoubleTapActive: return EndWhenLifted();
    case TouchState::DualTouchHeld: return UpdateDualTouch();
    case TouchState::SingleTapActive:
        if (ForceTouchProcessor::ForceTouchActive() && player_input_control::PressesFirmly())
            return EngageSecondary_ForceTouch();
        return UpdateTapTimer();
    }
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
    if (Input::WentDown(MouseButton::Right) && CannonIsAvailable()) EngageSecondary_RightMouse();
}

void PlayerInputControl::EndWhenLifted() {
    if (player_input_control::IsHeld(m_primaryTouch)) return;
    m_primaryTouch = nullptr;
    SwitchState(TouchState::Idle);
}

void PlayerInputControl::UpdateDualTouch() {
    using player_input_control::IsHeld;
    if (IsHeld(m_primaryTouch) && IsHeld(m_secondaryTouch)) return;

    if (m_primaryTouch == &m_rightButton) {
        // The gun takes over only from a finger that has come down meanwhile.
        m_primaryTouch = IsHeld(m_currentTouch) ? m_currentTouch : nullptr;
    } else if (!IsHeld(m_primaryTouch)) {
        m_primaryTouch = m_secondaryTouch ? m_secondaryTouch : m_currentTouch;
    }
    m_secondaryTouch = nullptr;
    SwitchState(m_primaryTouch ? TouchState::SingleTouchHeld : TouchState::Idle);
}

void PlayerInputControl::UpdateTapTimer() {
    const bool held = player_input_control::IsHeld(m_primaryTouch);
    if (!held && m_touchTimer > DOUBLE_TAP_TIME_THRESHOLD) SwitchState(TouchState::Idle);
    m_touchTimer += std::min(RealTime::deltaTime(), player_input_control::kLongestCountedFrame);
    if (held && m_touchTimer > DOUBLE_TAP_TIME_THRESHOLD) SwitchState(TouchState::SingleTouchHeld);
}
