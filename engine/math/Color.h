#pragma once

#include <cstdint>

// A colour as it is shown, each channel 0 to 1; above 1 it glows. In files: "#ffb347", "#ffb34780" or "1 0.7 0.3 0.5".
struct Color {
    float r = 0, g = 0, b = 0, a = 1;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    static constexpr Color FromRgb(uint32_t rgb) {
        return {(rgb >> 16 & 255) / 255.f, (rgb >> 8 & 255) / 255.f, (rgb & 255) / 255.f, 1};
    }

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float k) const { return {r * k, g * k, b * k, a * k}; }
    constexpr bool operator==(const Color&) const = default;
};

// A colour in bytes, as pixels and vertices hold it.
struct Color32 {
    uint8_t r = 0, g = 0, b = 0, a = 255;

    static constexpr Color32 From(Color c) { return {ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a)}; }
    constexpr Color ToColor() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
    constexpr bool operator==(const Color32&) const = default;

private:
    static constexpr uint8_t ToByte(float v) { return v >= 1 ? 255 : v > 0 ? static_cast<uint8_t>(v * 255 + 0.5f) : 0; }
};
