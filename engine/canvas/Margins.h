#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/math/Math.h"

// Widths at the four sides of a rectangle. In files: "all", "horizontal vertical" or "left top right bottom".
struct Margins {
    float left = 0, top = 0, right = 0, bottom = 0;

    static std::optional<Margins> FromNumbers(std::span<const float> numbers);

    Vec2 Total() const { return {left + right, top + bottom}; }
    bool operator==(const Margins&) const = default;
};

bool ParseValue(std::string_view text, Margins& value);
std::string FormatValue(const Margins& value);
