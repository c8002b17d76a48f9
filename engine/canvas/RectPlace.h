#pragma once

#include <optional>
#include <string_view>

#include "engine/math/Math.h"

// What the text of a `rect` attribute comes to. docs/canvas.md has its grammar.
struct RectPlace {
    static std::optional<RectPlace> Parse(std::string_view text);

    Vec2 anchorMin;
    Vec2 anchorMax;
    Vec2 pivot;
    Vec2 position;
    Vec2 size;
};
