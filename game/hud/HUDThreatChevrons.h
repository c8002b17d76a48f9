#pragma once

#include <span>

#include "engine/core/Ref.h"
#include "engine/math/Color.h"

class Image;
class SceneObject;

// The four chevrons that close in round a threat's ring, and kick when its time is up.
struct HUDThreatChevrons {
    static constexpr float kKickRate = 6;  // share of a kick, per second

    float timer = 1;  // from 1 down to 0
    float scale = 1;
    Color color;
    bool shown = true;

    void Apply(std::span<const Ref<Image>> chevrons, std::span<const Ref<SceneObject>> pivots) const;
};
