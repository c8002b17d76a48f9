#pragma once

#include "game/foundation/runtime/ZRRandom.h"

// Draws once, also from a list of one. The list must not be empty.
const auto& PickOne(const auto& candidates, ZRRandom& seededRNG) {
    return candidates[seededRNG.Range(0, static_cast<int>(candidates.size()))];
}
