#include "engine/data/Values.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/math/Curve.h"
#include "engine/math/Geometry.h"
#include "engine/model/Palette.h"
#include "engine/scene/Layers.h"

namespace {

template <class Number>
bool ParseNumberText(std::string_view text, Number& value) {
    text = Strings::Trim(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    Number parsed{};
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), parsed);
    if (error != std::errc() || stop != text.data() + text.size()) return false;
    if constexpr (std::is_floating_point_v<Number>) {
        if (!std::isfinite(parsed)) return false;
    }
    value = parsed;
    return true;
}

template <class Vector>
bool ParseVectorText(std::string_view text, Vector& value) {
    Vector parsed;
    const int count = ParseFloats(text, {&parsed.x, Vector::length()});
    if (count != 1 && count != Vector::length()) return false;
    value = count == 1 ? Vector(parsed.x) : parsed;
    return true;
}

bool ParseHexColor(std::string_view digits, Color& value) {
    uint32_t bits = 0;
    const auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), bits, 16);
    if (error != std::errc() || stop != digits.data() + digits.size()) return false;
    if (digits.size() != 6 && digits.size() != 8) return false;
    value = digits.size() == 6 ? Color::FromRgb(bits) : Color::FromRgb(bits >> 8).WithAlpha((bits & 255) / 255.f);
    return true;
}

// "Accent", "Ember*0.8" for a darker one, "Accent/0.5" for half its alpha, or both in that order.
bool ParsePaletteColor(std::string_view text, Color& value) {
    const size_t slash = text.find('/');
    const std::string_view shaded = text.substr(0, slash);
    const size_t star = shaded.find('*');
    const std::optional<Swatch> swatch = Palette::Find(shaded.substr(0, star));
    float brightness = 1, alpha = 1;
    if (!swatch || (star != text.npos && !ParseNumberText(shaded.substr(star + 1), brightness))) return false;
    if (slash != text.npos && !ParseNumberText(text.substr(slash + 1), alpha)) return false;
    value = (swatch->color * brightness).WithAlpha(swatch->color.a * alpha);
    return true;
}

}  // namespace

int ParseFloats(std::string_view text, std::span<float> numbers) {
    const auto parts = [](char c) { return c == ' ' || c == ',' || c == '\n' || c == '\t' || c == '\r'; };
    size_t count = 0;
    for (auto begin = text.begin(); (begin = std::find_if_not(begin, text.end(), parts)) != text.end();) {
        const auto end = std::find_if(begin, text.end(), parts);
        if (count == numbers.size() || !ParseNumberText({begin, end}, numbers[count++])) return -1;
        begin = end;
    }
    return static_cast<int>(count);
}

bool ParseValue(std::string_view text, bool& value) {
    text = Strings::Trim(text);
    if (text != "true" && text != "false" && text != "1" && text != "0") return false;
    value = text == "true" || text == "1";
    return true;
}

bool ParseValue(std::string_view text, int& value) { return ParseNumberText(text, value); }
bool ParseValue(std::string_view text, int64_t& value) { return ParseNumberText(text, value); }
bool ParseValue(std::string_view text, float& value) { return ParseNumberText(text, value); }
bool ParseValue(std::string_view text, double& value) { return ParseNumberText(text, value); }
bool ParseValue(std::string_view text, Vec2& value) { return ParseVectorText(text, value); }
bool ParseValue(std::string_view text, Vec3& value) { return ParseVectorText(text, value); }
bool ParseValue(std::string_view text, Vec4& value) { return ParseVectorText(text, value); }

bool ParseValue(std::string_view text, std::string& value) {
    value = text;
    return true;
}

bool ParseValue(std::string_view text, Quat& value) {
    float n[3];
    if (ParseFloats(text, n) != 3) return false;
    value = Math::FromEuler({n[0], n[1], n[2]});
    return true;
}

bool ParseValue(std::string_view text, Color& value) {
    text = Strings::Trim(text);
    if (text.starts_with('#')) return ParseHexColor(text.substr(1), value);
    if (!text.empty() && text[0] >= 'A' && text[0] <= 'Z') return ParsePaletteColor(text, value);
    float n[4] = {0, 0, 0, 1};
    if (ParseFloats(text, n) < 3) return false;
    value = {n[0], n[1], n[2], n[3]};
    return true;
}

bool ParseValue(std::string_view text, Rect& value) {
    float n[4];
    if (ParseFloats(text, n) != 4) return false;
    value = {n[0], n[1], n[2], n[3]};
    return true;
}

bool ParseValue(std::string_view text, Curve& value) {
    constexpr std::string_view kSmooth = "smooth";
    text = Strings::Trim(text);
    const bool smooth = text.starts_with(kSmooth);
    if (smooth) text.remove_prefix(kSmooth.size());

    std::vector<Curve::Key> keys;
    bool hasSlopes = false;
    for (std::string_view key : Strings::Words(text, ",")) {
        float n[4] = {};
        const int count = ParseFloats(key, n);
        if (count != 2 && count != 4) return false;
        hasSlopes |= count == 4;
        keys.push_back({n[0], n[1], n[2], n[3]});
    }
    value = hasSlopes ? Curve(std::move(keys))
            : smooth  ? Curve::Smooth(std::move(keys))
                      : Curve::Straight(std::move(keys));
    return true;
}

bool ParseValue(std::string_view text, ColorGradient& value) {
    ColorGradient parsed;
    for (std::string_view stopText : Strings::Words(Strings::Trim(text), ",")) {
        stopText = Strings::Trim(stopText);
        const size_t blank = stopText.find(' ');
        auto& stop = parsed.stops.emplace_back();
        if (blank == stopText.npos || !ParseValue(stopText.substr(0, blank), stop.at)) return false;
        if (!ParseValue(stopText.substr(blank), stop.color)) return false;
    }
    std::ranges::stable_sort(parsed.stops, {}, &ColorGradient::Stop::at);
    value = std::move(parsed);
    return true;
}

bool ParseValue(std::string_view text, LayerMask& value) {
    LayerMask parsed;
    for (std::string_view name : Strings::Words(text, "|")) {
        name = Strings::Trim(name);
        if (name == "Nothing") continue;
        const std::optional<int> layer = Layers::Find(name);
        if (!layer && name != "Everything") return false;
        parsed = parsed | (layer ? LayerMask::Of(*layer) : LayerMask::Everything());
    }
    value = parsed;
    return true;
}

std::string FormatValue(bool value) { return value ? "true" : "false"; }
std::string FormatValue(int value) { return fmt::to_string(value); }
std::string FormatValue(int64_t value) { return fmt::to_string(value); }
std::string FormatValue(float value) { return fmt::to_string(value); }
std::string FormatValue(double value) { return fmt::to_string(value); }
std::string FormatValue(const std::string& value) { return value; }
std::string FormatValue(Vec2 value) { return fmt::format("{} {}", value.x, value.y); }
std::string FormatValue(Vec3 value) { return fmt::format("{} {} {}", value.x, value.y, value.z); }
std::string FormatValue(Vec4 value) { return fmt::format("{} {} {} {}", value.x, value.y, value.z, value.w); }
std::string FormatValue(Quat value) { return FormatValue(Math::ToEuler(value)); }
std::string FormatValue(const Color& value) { return FormatValue(Vec4(value.r, value.g, value.b, value.a)); }
std::string FormatValue(const Rect& value) { return FormatValue(Vec4(value.x, value.y, value.width, value.height)); }

std::string FormatValue(const Curve& value) {
    std::vector<std::string> keys;
    for (const Curve::Key& key : value.Keys())
        keys.push_back(FormatValue(Vec4(key.time, key.value, key.inSlope, key.outSlope)));
    return fmt::format("{}", fmt::join(keys, ", "));
}

std::string FormatValue(const ColorGradient& value) {
    std::vector<std::string> stops;
    for (const auto& stop : value.stops) stops.push_back(FormatValue(stop.at) + " " + FormatValue(stop.color));
    return fmt::format("{}", fmt::join(stops, ", "));
}

std::string FormatValue(const LayerMask& value) {
    if (value == LayerMask::Everything()) return "Everything";
    std::vector<std::string_view> names;
    for (int layer = 0; layer < Layers::kCount; ++layer)
        if (value.Has(layer) && !Layers::Name(layer).empty()) names.push_back(Layers::Name(layer));
    return names.empty() ? "Nothing" : fmt::format("{}", fmt::join(names, "|"));
}
