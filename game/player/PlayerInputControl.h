#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/input/Controls.h"
#include "engine/math/Math.h"

struct Touch;

enum class TouchState { Idle, SingleTouchHeld, DualTouchHeld, SingleTapActive, DoubleTapActive };
ENUM_NAMES(TouchState, Idle, SingleTouchHeld, DualTouchHeld, SingleTapActive, DoubleTapActive);

// A finger that has pressed the weapons. There is one for each finger id, so a second tap brings the same one back.
struct TouchRecord {
    Vec2 position;  // pixels; once released, where it was lifted
    bool released = true;
    int64_t pressedInFrame = 0;
    bool isBack = false;  // it came down where it had been lifted
};

// Reads the presses that reach the weapons as one finger tapped, tapped twice or held, or two fingers held. A firm
// press counts as a second finger, and the right mouse button as two. A mouse button that is held for longer than a
// click reaches them even if its press was for something else, but for a button of the HUD. What each state fires is up
// to PlayerWeaponControl.
class PlayerInputControl {
public:
    using OnTouchStateChanged = std::function<void(TouchState fromState, TouchState toState)>;

    static constexpr float DOUBLE_TAP_TIME_THRESHOLD = 0.5f;  // unscaled seconds

    static PlayerInputControl& GetInstance();

    void Init(OnTouchStateChanged touchStateCallback);
    void FollowTouches();  // in every frame, paused ones too, so that no lifting goes unnoticed
    // A late press was meant for a ring or a crate that is gone. It is never worth a shell, nor half of a double tap.
    void OnPress(const Touch& touch, bool isLate = false);
    void Process(bool isActive);  // false: shooting is not allowed
    void ProcessGamepadInput();   // the same step for a controller

    void EngageSecondary_DualTouch();
    void EngageSecondary_ForceTouch();
    void EngageSecondary_RightMouse();

    const TouchRecord* PrimaryTouch() const { return m_primaryTouch; }
    const TouchRecord* SecondaryTouch() const { return m_secondaryTouch; }
    TouchState CurrentTouchState() const { return m_currentState; }
    bool AllTouchesLost() const;
    bool HasFingerLifted() const;                              // any of those that the state needs
    static void LogIfEnabled(std::string_view /*message*/) {}  // for a trace of the gestures, which none keeps yet

private:
    // The latest press of a mouse button, whoever has answered it.
    struct ButtonPress {
        MouseButton button;
        std::optional<double> heldSince;  // unscaled seconds
        bool isForWeapons = false;        // not on a button of the HUD, nor once its shot has been fired

        void Follow();
        bool IsHeld() const;  // for the weapons, and for longer than a click
    };

    void SwitchState(TouchState newState);
    bool HasHeldTouch() const;  // for longer than a click, or to aim
    const TouchRecord& PutDown(const Touch& touch);
    bool FollowsTap() const;  // the current touch, at once and in the same place
    void LeaveOutRestingFinger();
    void FireRightButtonsShot();
    void TakeHeldLeftButton();
    void CheckSecondaryInputs();
    void UpdateDualTouch();
    void UpdateTapTimer();
    void EndWhenLifted();

    std::map<int, TouchRecord> m_fingers;  // by finger id
    TouchRecord m_rightButton;             // both touches, while it aims
    ButtonPress m_leftPress{MouseButton::Left}, m_rightPress{MouseButton::Right};
    const TouchRecord* m_primaryTouch = nullptr;
    const TouchRecord* m_currentTouch = nullptr;  // of the latest press
    const TouchRecord* m_secondaryTouch = nullptr;
    float m_touchTimer = 0;  // unscaled seconds since the latest tap
    float m_tapTime = 0;     // unscaled seconds for which that was held
    float m_longestTap = 0;  // seconds; what is held longer is no tap
    int m_tapsInARow = 0;
    TouchState m_prevState = TouchState::Idle;
    TouchState m_currentState = TouchState::Idle;
    OnTouchStateChanged m_touchStateChangedCallback;
};
