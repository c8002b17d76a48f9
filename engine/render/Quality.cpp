#include "engine/render/Quality.h"

#include <algorithm>
#include <iterator>

#include "engine/core/PerRun.h"

Quality& Quality::Current() { return PerRun<Quality>(); }

void Quality::SetLevel(int newLevel) {
    constexpr struct { int shadowMapSize, samples; } kLevels[] = {{512, 1}, {1024, 1}, {1024, 2}, {2048, 2}, {2048, 4}};

    level = std::clamp<int>(newLevel, 0, std::size(kLevels) - 1);
    shadowMapSize = kLevels[level].shadowMapSize;
    samples = kLevels[level].samples;
}
