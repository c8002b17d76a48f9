#pragma once

#include <cstdint>

#include "engine/math/Math.h"

// The one unseeded source of chance, for whatever need not come out the same twice. Tests and sessions seed it.
class SharedRandom {
public:
    static void Seed(uint64_t seed);

    static uint32_t Bits();
    static float Value();  // 0 to 1
    static float Range(float low, float high);
    static int Range(int low, int pastHigh);  // `low` when there is nothing between
    static Vec2 InsideCircle();               // radius 1, here and below
    static Vec3 InsideSphere();
    static Vec3 OnSphere();
    static Quat Rotation();
};
