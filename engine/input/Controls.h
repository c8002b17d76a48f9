#pragma once

#include "engine/core/EnumNames.h"

// clang-format off
#define KNIGHT_KEYS                                                                                           \
    None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,                       \
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,                           \
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,                                                        \
    Escape, Return, Space, Tab, Backspace, Delete, Insert, Home, End, PageUp, PageDown, Left, Right, Up, Down, \
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt
// clang-format on
#define KNIGHT_NAMES_OF_LIST(...) ENUM_NAMES(__VA_ARGS__)

// A key by what is printed on it. Escape is also a device's back key.
enum class Key { KNIGHT_KEYS };
KNIGHT_NAMES_OF_LIST(Key, KNIGHT_KEYS)

#undef KNIGHT_NAMES_OF_LIST
#undef KNIGHT_KEYS

enum class MouseButton { Left, Right, Middle };
ENUM_NAMES(MouseButton, Left, Right, Middle)

enum class PadButton {
    A,
    B,
    X,
    Y,
    Back,
    Start,
    LeftStick,
    RightStick,
    LeftShoulder,
    RightShoulder,
    Up,
    Down,
    Left,
    Right
};
ENUM_NAMES(PadButton, A, B, X, Y, Back, Start, LeftStick, RightStick, LeftShoulder, RightShoulder, Up, Down, Left,
           Right)

// Sticks go from -1 to 1 with y up, triggers from 0 to 1.
enum class PadAxis { LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger };
ENUM_NAMES(PadAxis, LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger)

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };
ENUM_NAMES(TouchPhase, Began, Moved, Stationary, Ended, Canceled)
