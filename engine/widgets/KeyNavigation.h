#pragma once

#include "engine/core/Service.h"
#include "engine/math/Math.h"

// Moves the selection among the widgets by the arrow keys, a pad's cross or its left stick, and submits by Return or A.
// Only what a finger could reach takes part, so a dialog that covers the screen keeps the selection to itself.
class KeyNavigation : public Service<KeyNavigation> {
public:
    // Off, for a while in which the game itself has a use for these keys.
    static void SetEnabled(bool enabled) { Instance().m_enabled = enabled; }

    void Process();

private:
    Vec2 DueDirection();

    bool m_enabled = true;
    bool m_wasEnteringText = false;
    Vec2 m_heldDirection;
    float m_untilRepeat = 0;  // unscaled seconds
};
