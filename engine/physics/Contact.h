#pragma once

#include "engine/math/Math.h"

class Collider;

// The beginning of a touch between a freely moving body and something else. Both sides hear of it.
struct Contact {
    Collider& other;
    Vec3 point;
    Vec3 normal;            // from the other towards the one who hears
    Vec3 relativeVelocity;  // of the other against the one who hears, just before they met

    float RelativeSpeed() const { return glm::length(relativeVelocity); }
};
