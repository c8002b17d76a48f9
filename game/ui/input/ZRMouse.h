#pragma once

#include "engine/input/Input.h"

// The pointer, as game code reads it; so far just as the engine has it.
class ZRMouse {
public:
    static bool GetButtonDown(int button) { return Input::WentDown(static_cast<MouseButton>(button)); }
    static Vec3 Position() { return Vec3(Input::MousePosition(), 0); }  // pixels
};
