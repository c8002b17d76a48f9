#pragma once

#include <optional>
#include <string_view>

#include "engine/core/EnumNames.h"

enum class Blend {
    Off,
    Alpha,
    Premultiplied,
    Additive,  // weighted by alpha
    Add,       // whatever the alpha
    Multiply,
    Screen,
};
ENUM_NAMES(Blend, Off, Alpha, Premultiplied, Additive, Add, Multiply, Screen)
enum class Compare { Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always };
ENUM_NAMES(Compare, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always)
enum class Cull { Off, Back, Front };
ENUM_NAMES(Cull, Off, Back, Front)
enum class ColorWrite { None, Rgb, Alpha, All };
ENUM_NAMES(ColorWrite, None, Rgb, Alpha, All)

// Lower queues are drawn first. Up to kLastOpaque near things come first, and cast shadows; after it, far ones.
struct RenderQueue {
    static constexpr int kBackground = 1000;
    static constexpr int kOpaque = 2000;
    static constexpr int kLastOpaque = 2500;
    static constexpr int kTransparent = 3000;
    static constexpr int kOverlay = 4000;

    static std::optional<int> Parse(std::string_view text);  // "Transparent", "Opaque+10", "2450"
};

// How a pass meets what is already in the picture. What a material leaves open is its shader's to say.
struct RenderState {
    std::optional<Blend> blend;            // Off, if neither says
    std::optional<Compare> depthTest;      // LessEqual
    std::optional<bool> depthWrite;        // true
    std::optional<Cull> cull;              // Back
    std::optional<ColorWrite> colorWrite;  // All
    std::optional<float> depthOffset;      // 0; -1 lifts a decal off its surface

    bool Parse(std::string_view field, std::string_view text);  // false for no such field, or an unreadable text
    RenderState Over(const RenderState& below) const;
    bool operator==(const RenderState&) const = default;
};
