#pragma once

#include <algorithm>

#include "engine/input/Input.h"

// The fingers on the screen, as game code reads them; so far just as the engine has them.
class ZRTouchUtil {
public:
    static constexpr int c_MaxTouches = 4;

    struct Touch {
        Vec3 vScreenPos;  // pixels
        bool bPressed = false;
        bool bReleased = false;
        int iFingerID = 0;
    };

    static void Update() {}
    static int GetNumTouches() { return std::min(static_cast<int>(Input::Touches().size()), c_MaxTouches); }
    static Touch GetTouch(int index) {
        const ::Touch& touch = Input::Touches()[index];
        return {Vec3(touch.position, 0), touch.phase == TouchPhase::Began, touch.IsOver(), touch.fingerId};
    }
};
