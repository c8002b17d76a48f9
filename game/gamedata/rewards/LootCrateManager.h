#pragma once

#include "engine/math/Math.h"

class LootCrate;

// The loot crates that lie about in the mission, so that a tap can find them.
class LootCrateManager {
public:
    static void Add(LootCrate& crate);
    static void Remove(const LootCrate& crate);
    static void Reset();

    // Collects the oldest crate near the touch, in pixels. A press that collects one does not shoot.
    static bool CheckForTaps(Vec2 touchPos);
    static bool WasCrateJustCollectedAt(Vec2 touchPos);  // a press there may still be meant for it
};
