#pragma once

#include <limits>

#include "engine/core/Ref.h"
#include "engine/math/Math.h"

class Collider;

inline constexpr float kEndlessRay = std::numeric_limits<float>::infinity();

// Where a ray enters a collider. A ray that starts inside one does not hit it.
struct RayHit {
    Ref<Collider> collider;
    Vec3 point;
    Vec3 normal;
    float distance = 0;
};
