#pragma once

#include <span>
#include <utility>
#include <vector>

// Weighted choice from the shared, unseeded source. -1 when no weight is above 0.
namespace ZRProbability {

int Random(std::span<const float> weights);             // the index
int Random(std::vector<std::pair<int, float>>& items);  // the key; leaves the list sorted by weight

}  // namespace ZRProbability
