#pragma once

#include "engine/math/Math.h"

// The first fingers on the screen as they were at this frame's first Update; without any, the pressed pointer.
class ZRTouchUtil {
public:
    static constexpr int c_MaxTouches = 4;

    struct Touch {
        Vec3 vScreenPos;  // pixels
        Vec3 vInitialScreenPos;
        bool bPressed = false;   // went down in this frame
        bool bReleased = false;  // came up in this frame
        int iFingerID = 0;
    };

    static void Init();
    static void Update();
    static int GetNumTouches();
    static Touch GetTouch(int iTouch);
    static void SetInitialTouchPositionToCurrent(int iTouch);
};
