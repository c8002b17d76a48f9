#include "engine/canvas/Margins.h"

#include "engine/data/Values.h"

std::optional<Margins> Margins::FromNumbers(std::span<const float> n) {
    if (n.size() == 1) return Margins{n[0], n[0], n[0], n[0]};
    if (n.size() == 2) return Margins{n[0], n[1], n[0], n[1]};
    if (n.size() == 4) return Margins{n[0], n[1], n[2], n[3]};
    return std::nullopt;
}

bool ParseValue(std::string_view text, Margins& value) {
    float numbers[4];
    const int count = ParseFloats(text, numbers);
    const std::optional<Margins> margins = Margins::FromNumbers(std::span(numbers, std::max(count, 0)));
    if (margins) value = *margins;
    return margins.has_value();
}

std::string FormatValue(const Margins& value) {
    return FormatValue(Vec4(value.left, value.top, value.right, value.bottom));
}
