/*
 * Draws a key with a chance in proportion to its weight, by walking a running total until it
 * passes the draw. The overload for plain weights pairs each with its index first.
 */
#include "game/foundation/runtime/ZRProbability.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"

int ZRProbability::Random(std::span<const float> weights) {
    std::vector<std::pair<int, float>> items;
    for (const float weight : weights) items.emplace_back(static_cast<int>(items.size()), weight);
    return Random(items);
}

int ZRProbability::Random(std::vector<std::pair<int, float>>& items) {
    std::ranges::stable_sort(items, {}, &std::pair<int, float>::second);
    float sum = 0;
    for (const auto& [key, weight] : items) sum += weight;
    if (!(sum > 0)) return -1;

    constexpr float kMargin = 1e-14f;
    const float drawn = SharedRandom::Range(kMargin, sum - kMargin);
    float total = 0;
    for (const auto& [key, weight] : items) {
        total += weight;
        // With weights 1 and 3, a draw of 0.5 gives the first and 2.5 the second. An entry without
        // a positive weight is passed over.
        if (drawn < total && weight > 0) return key;
    }
    return items.back().first;  // rounding carried the draw up to the sum
}
