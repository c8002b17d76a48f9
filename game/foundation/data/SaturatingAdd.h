#pragma once

#include <algorithm>
#include <climits>
#include <cstdint>

// For balances and counts: the sum stops at 0 and at the largest int instead of wrapping.
constexpr int SaturatingAdd(int count, int64_t change) {
    return static_cast<int>(std::clamp<int64_t>(count + change, 0, INT_MAX));
}
