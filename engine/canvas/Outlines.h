#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/math/Geometry.h"

// The figures that sprites are drawn from, as runs of points. Here y points down; angles are clockwise from the top.
namespace Outlines {

using Contour = std::vector<Vec2>;

Contour Box(const Rect& rect, Vec4 round, Vec4 chamfer);  // for each corner, clockwise from the top left
Contour Arc(Vec2 center, Vec2 radius, float from, float to);
Contour Ellipse(Vec2 center, Vec2 radius);
Contour Star(Vec2 center, Vec2 radius, int corners, float innerRadius);  // a regular polygon when that is 0

struct Path {
    std::vector<Contour> contours;
    bool closed = false;
};
// Commands M, L, H, V, Q, C and Z, each followed by its numbers; in small letters they count from the last point.
// Numbers without a command are corners.
std::optional<Path> ParsePath(std::string_view text);

}  // namespace Outlines
