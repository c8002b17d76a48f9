#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// A set of layers. In files: "Everything", "Nothing", or names parted by "|".
struct LayerMask {
    uint32_t bits = 0;

    static constexpr LayerMask Everything() { return {~0u}; }
    static constexpr LayerMask Of(int layer) { return {1u << layer}; }

    constexpr bool Has(int layer) const { return (bits >> layer & 1) != 0; }
    constexpr LayerMask operator|(LayerMask other) const { return {bits | other.bits}; }
    constexpr LayerMask operator&(LayerMask other) const { return {bits & other.bits}; }
    constexpr LayerMask operator~() const { return {~bits}; }
    constexpr bool operator==(const LayerMask&) const = default;
};

// The project's named layers and which of them collide, from assets/data/Layers.xml. Layer 0 is "Default".
class Layers {
public:
    static constexpr int kCount = 32;

    static std::optional<int> Find(std::string_view name);
    static std::string_view Name(int layer);  // empty for one that is not in use
    static LayerMask CollidingWith(int layer);
};
