#pragma once

#include <iosfwd>
#include <span>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"

enum class CopyFlags { All, FromCurrentPos };
enum class StringComparison { Ordinal, OrdinalIgnoreCase };

namespace ZRExtensionMethods {

inline Vec2 SetX(Vec2 v, float x) { return {x, v.y}; }
inline Vec2 SetY(Vec2 v, float y) { return {v.x, y}; }
inline Vec3 SetX(Vec3 v, float x) { return {x, v.y, v.z}; }
inline Vec3 SetY(Vec3 v, float y) { return {v.x, y, v.z}; }
inline Vec3 SetZ(Vec3 v, float z) { return {v.x, v.y, z}; }
inline Vec2 XY(Vec3 v) { return {v.x, v.y}; }

// Over a list of Refs or pointers to components.
template <class Kind, class Item>
Kind* FindFirstOfType(const std::vector<Item>& components) {
    for (const Item& component : components)
        if (Kind* match = component ? component->template As<Kind>() : nullptr) return match;
    return nullptr;
}

// The action may change the list.
template <class Kind, class Item, class Action>
void ForEachOfType(std::vector<Item> components, Action action) {
    for (const Item& component : components)
        if (Kind* match = component ? component->template As<Kind>() : nullptr) action(*match);
}

void CopyTo(std::istream& source, std::ostream& destination, CopyFlags flags);  // leaves the source where it was
// The whole stream. Throws std::length_error when it does not fit.
void CopyTo(std::istream& source, std::span<char> destination);

}  // namespace ZRExtensionMethods

namespace StringExtensionMethods {

bool Contains(std::string_view text, std::string_view part, StringComparison comparison);
std::string_view RemoveStart(std::string_view text, std::string_view prefix);
std::string_view RemoveEnd(std::string_view text, std::string_view suffix);

}  // namespace StringExtensionMethods
