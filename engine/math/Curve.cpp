#include "engine/math/Curve.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"

namespace {
float SlopeBetween(const Curve::Key& a, const Curve::Key& b) {
    return b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0;
}
}  // namespace

Curve::Curve(std::vector<Key> keys) : m_keys(std::move(keys)) {
    if (!std::ranges::is_sorted(m_keys, {}, &Key::time)) std::ranges::stable_sort(m_keys, {}, &Key::time);
}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
    return Straight({{startTime, startValue}, {endTime, endValue}});
}

Curve Curve::EaseInOut(float startTime, float startValue, float endTime, float endValue) {
    return Smooth({{startTime, startValue}, {endTime, endValue}});
}

Curve Curve::Straight(std::vector<Key> keys) {
    Curve curve(std::move(keys));
    auto& sorted = curve.m_keys;
    for (size_t i = 1; i < sorted.size(); ++i)
        sorted[i - 1].outSlope = sorted[i].inSlope = SlopeBetween(sorted[i - 1], sorted[i]);
    return curve;
}

Curve Curve::Smooth(std::vector<Key> keys) {
    Curve curve = Straight(std::move(keys));
    for (Key& key : curve.m_keys) {
        // The harmonic mean of the two slopes never swings past a neighbouring key.
        const float product = key.inSlope * key.outSlope;
        key.inSlope = key.outSlope = product > 0 ? 2 * product / (key.inSlope + key.outSlope) : 0;
    }
    return curve;
}

float Curve::Evaluate(float time) const {
    if (m_keys.empty()) return 0;
    if (!(time > m_keys.front().time)) return m_keys.front().value;
    if (time >= m_keys.back().time) return m_keys.back().value;

    const auto next = std::ranges::upper_bound(m_keys, time, {}, &Key::time);
    const Key& a = next[-1];
    const Key& b = *next;
    if (std::isinf(a.outSlope) || std::isinf(b.inSlope)) return a.value;

    const float span = b.time - a.time;
    const float t = (time - a.time) / span;
    const float rise = b.value - a.value;
    // The straight line and the cubic's departure from it, which is exactly 0 where the slopes are the line's own.
    return a.value + rise * t + t * (1 - t) * ((a.outSlope * span - rise) * (1 - t) - (b.inSlope * span - rise) * t);
}

Color ColorGradient::Evaluate(float at) const {
    if (stops.empty()) return Color::White();
    const auto next = std::ranges::upper_bound(stops, at, {}, &Stop::at);
    if (next == stops.begin()) return stops.front().color;
    if (next == stops.end()) return stops.back().color;
    return Math::Lerp(next[-1].color, next->color, Math::InverseLerp(next[-1].at, next->at, at));
}
