#pragma once

#include "engine/input/Controls.h"
#include "engine/math/Math.h"

// The hand on the mouse of a session and of the automatic player. It feeds Input by itself. With the real pointer it
// moves and presses the machine's own mouse instead, and the game hears of that through its window, as from a player.
class MouseHand {
public:
    static void TakeRealPointer();    // over the game's window, until the game is restarted; needs xdotool
    static void Move(Vec2 position);  // pixels from the window's lower left
    static void Set(MouseButton button, bool down);
};
