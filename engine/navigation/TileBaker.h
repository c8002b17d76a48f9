#pragma once

#include <span>
#include <vector>

#include "engine/math/Geometry.h"

// Works out where a soldier can stand in one square of the world's grid.
namespace TileBaker {

inline constexpr float kTileSize = 32;     // metres
inline constexpr float kBorder = 1.25f;    // metres around a tile whose ground still matters to it
inline constexpr float kWalkerHeight = 2;  // metres

// `box` is the tile's square, as high as the ground is to be looked for; `corners` are three a triangle. Gives the
// path finder's data for the tile, empty where nobody can stand.
std::vector<unsigned char> Bake(int x, int z, const Bounds& box, std::span<const Vec3> corners);

}  // namespace TileBaker
