#pragma once

#include "engine/math/Math.h"

// The pointer, as all game code reads it: the mouse or first finger, or the virtual cursor while that is in use.
// Button 0 is the primary one.
class ZRMouse {
public:
    static Vec3 Position();  // pixels from the lower left
    static bool GetButtonDown(int button);
    static bool GetButton(int button);  // the virtual cursor's only counts once it drags
    static bool GetButtonUp(int button);
};
