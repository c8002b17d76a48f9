#pragma once

#include <vector>

#include "engine/math/Color.h"

// A value over time through keys with tangents, held at both ends. In files, keys are parted by commas:
//     "0 0, 0.3 1, 1 0"          time and value: straight lines between them
//     "0 0 0 2, 1 1 0 0"         with the slopes coming in and going out
//     "smooth 0 0, 0.3 1, 1 0"   rounded, and level at the ends and at peaks
class Curve {
public:
    struct Key {
        float time = 0, value = 0;
        float inSlope = 0, outSlope = 0;  // an infinite one holds the value until the next key
        bool operator==(const Key&) const = default;
    };

    Curve() : Curve(Linear(0, 0, 1, 1)) {}
    explicit Curve(std::vector<Key> keys);  // sorts them by time

    static Curve Empty() { return Curve(std::vector<Key>()); }
    static Curve Constant(float value) { return Curve(std::vector<Key>{{0, value}}); }
    static Curve Linear(float startTime, float startValue, float endTime, float endValue);
    static Curve EaseInOut(float startTime, float startValue, float endTime, float endValue);
    static Curve Straight(std::vector<Key> keys);  // these two work out the slopes themselves
    static Curve Smooth(std::vector<Key> keys);

    float Evaluate(float time) const;  // 0 without keys
    const std::vector<Key>& Keys() const { return m_keys; }
    bool operator==(const Curve&) const = default;

private:
    std::vector<Key> m_keys;
};

// A colour over 0 to 1, held at both ends; white without stops. In files: "0 #ffffff, 1 #ff800000".
struct ColorGradient {
    struct Stop {
        float at = 0;
        Color color;
    };
    std::vector<Stop> stops;  // in rising order

    Color Evaluate(float at) const;
};
