/*
 * Computes angles, easing curves, rounded counts and an enclosing sphere from its arguments alone,
 * with no shared state. The angle functions share one helper that turns a difference of two
 * directions into the shorter turn.
 */
#include "game/foundation/runtime/ZRMath.h"

#include <cmath>

namespace {
float ShortTurnInDegrees(float radians) {
    const float degrees = radians * Math::kDegreesPerRadian;
    // Two atan2 results can differ by up to 360 degrees. From 170 to -170 the difference is -340,
    // which becomes a turn of 20.
    return degrees > 180 ? degrees - 360 : degrees < -180 ? degrees + 360 : degrees;
}
}  // namespace

float ZRMath::XZAngleBetweenVectors(Vec3 a, Vec3 b) {
    return ShortTurnInDegrees(std::atan2(b.z, b.x) - std::atan2(a.z, a.x));
}

float ZRMath::ZYAngleBetweenVectors(Vec3 a, Vec3 b) {
    return ShortTurnInDegrees(std::atan2(b.y, b.z) - std::atan2(a.y, a.z));
}

float ZRMath::LerpUnclamped(float from, float to, float value) { return to * value + (1 - value) * from; }

float ZRMath::UnLerp(float min, float max, float cur) {
    if (min == max) return cur < min ? 0 : 1;
    return (cur - min) / (max - min);
}

float ZRMath::EaseIn(float fIn) { return std::sin(Math::Clamp01(fIn) * 0.5f * Math::kPi); }

float ZRMath::BounceIn(float fIn) {
    constexpr float kSweep = 2.042035f;  // radians: 117 degrees
    // Dividing by the sine of the full sweep makes the end exactly 1. The peak comes where the
    // sweep passes 90 degrees, at about 0.77, with a height of about 1.12.
    return std::sin(Math::Clamp01(fIn) * kSweep) / std::sin(kSweep);
}

float ZRMath::SinStep(float fT) { return (std::cos(fT * Math::kPi - Math::kPi) + 1) * 0.5f; }

float ZRMath::HorizFOVfromVertFOV(float fVerticalFOV, float fAspect) {
    // The aspect scales the tangent of the half angle, not the angle: 60 degrees at an aspect of
    // 1.778 give about 91.5.
    return 2 * std::atan(std::tan(fVerticalFOV * Math::kRadiansPerDegree * 0.5f) * fAspect) * Math::kDegreesPerRadian;
}

int ZRMath::ScaleCount(int count, float factor) {
    constexpr float kRoundingSlack = 1e-3f;
    const float scaled = static_cast<float>(count) * factor;
    // The slack takes the sign of the product, so negative counts are also pushed away from zero
    // before the cut.
    return Math::TruncateToInt(scaled + std::copysign(kRoundingSlack, scaled));
}

int ZRMath::RoundToNiceFriendlyInt(float count) {
    const float step = count < 10 ? 1 : count < 50 ? 2 : count < 200 ? 5 : count < 250 ? 10 : count < 5000 ? 50 : 250;
    // 137 has a step of 5 and becomes 27 steps, or 135. Near the limits of int the multiplication
    // can leave its range, hence the 64 bits and the clamp.
    const int64_t rounded = int64_t{Math::RoundToInt(count / step)} * static_cast<int>(step);
    return static_cast<int>(Math::Clamp<int64_t>(rounded, INT32_MIN, INT32_MAX));
}

Vec4 ZRMath::ComputeBoundingSphere(std::span<const Vec3> points) {
    if (points.empty()) return {};
    Vec3 center = points.front();
    float radius = 0.0001f;

    constexpr int kRefiningPasses = 2;
    for (int pass = 0; pass < kRefiningPasses; ++pass) {
        for (const Vec3& point : points) {
            const float distance = glm::distance(point, center);
            if (distance <= radius) continue;
            const float excess = distance / radius;
            const float pull = 1 / (excess * excess);
            // Puts the point on the new surface. With radius 1 and a point at distance 2, the
            // centre moves 0.75 towards it and the radius becomes 1.25. The far side shrinks, so
            // points met earlier may fall outside.
            center = (center * (1 + pull) + point * (1 - pull)) * 0.5f;
            radius = radius * (excess + 1 / excess) * 0.5f;
        }
    }
    for (const Vec3& point : points) {
        const float distance = glm::distance(point, center);
        if (distance <= radius) continue;
        // Unlike the passes above, this step keeps the whole old sphere inside the new one: radius
        // 1 and distance 2 give radius 1.5 and a move of 0.5. One pass is therefore enough to hold
        // all points.
        radius = (radius + distance) * 0.5f;
        center += (distance - radius) / distance * (point - center);
    }
    return {center, radius};
}

float MathUtil::ConvertRangeFloat(float value, float oldMin, float oldMax, float newMin, float newMax) {
    if (oldMin == oldMax) return newMin;
    return (newMax - newMin) / (oldMax - oldMin) * (Math::Clamp(value, oldMin, oldMax) - oldMin) + newMin;
}
