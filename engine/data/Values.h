#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/core/Strings.h"
#include "engine/math/Math.h"

class Curve;
struct Color;
struct ColorGradient;
struct LayerMask;
struct Rect;

// The text forms of values in files. ParseValue leaves the value alone and says false when the text is not of its
// kind. Any type for which both functions are declared can be an authored field.
bool ParseValue(std::string_view text, bool& value);  // "true", "false", "1", "0"
bool ParseValue(std::string_view text, int& value);
bool ParseValue(std::string_view text, int64_t& value);
bool ParseValue(std::string_view text, float& value);  // finite ones only
bool ParseValue(std::string_view text, double& value);
bool ParseValue(std::string_view text, std::string& value);
bool ParseValue(std::string_view text, Vec2& value);  // "1 2"; one number stands for all
bool ParseValue(std::string_view text, Vec3& value);
bool ParseValue(std::string_view text, Vec4& value);
bool ParseValue(std::string_view text, Quat& value);  // Euler angles: "0 90 0"
bool ParseValue(std::string_view text, Color& value);
bool ParseValue(std::string_view text, Rect& value);
bool ParseValue(std::string_view text, Curve& value);
bool ParseValue(std::string_view text, ColorGradient& value);
bool ParseValue(std::string_view text, LayerMask& value);

std::string FormatValue(bool value);
std::string FormatValue(int value);
std::string FormatValue(int64_t value);
std::string FormatValue(float value);
std::string FormatValue(double value);
std::string FormatValue(const std::string& value);
std::string FormatValue(Vec2 value);
std::string FormatValue(Vec3 value);
std::string FormatValue(Vec4 value);
std::string FormatValue(Quat value);
std::string FormatValue(const Color& value);
std::string FormatValue(const Rect& value);
std::string FormatValue(const Curve& value);
std::string FormatValue(const ColorGradient& value);
std::string FormatValue(const LayerMask& value);

// Reads numbers parted by blanks or commas into `numbers`. Gives how many there were; -1 for too many, or for a word.
int ParseFloats(std::string_view text, std::span<float> numbers);

template <NamedEnum E>
bool ParseValue(std::string_view text, E& value) {
    const std::optional<E> member = EnumFromName<E>(Strings::Trim(text));
    if (member) value = *member;
    return member.has_value();
}

template <NamedEnum E>
std::string FormatValue(E value) {
    return std::string(EnumName(value));
}

template <NamedEnum E>
bool ParseValue(std::string_view text, Flags<E>& value) {
    Flags<E> flags;
    for (std::string_view name : Strings::Words(text, "|, ")) {
        const std::optional<E> member = EnumFromName<E>(name);
        if (!member) return false;
        flags.Set(*member);
    }
    value = flags;
    return true;
}

template <NamedEnum E>
std::string FormatValue(Flags<E> value) {
    std::string text;
    for (E member : EnumValues<E>()) {
        if (Flags<E>(member).bits == 0 || !value.Has(member)) continue;
        if (!text.empty()) text += '|';
        text += EnumName(member);
    }
    return text;
}
