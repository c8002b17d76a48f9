#include "engine/math/Math.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Math {
namespace {

constexpr float kShortestLength = 1e-5f;  // below it a vector has no direction

template <class V>
V MoveVectorTowards(V from, V to, float maxStep) {
    const float distance = glm::length(to - from);
    return distance <= maxStep || distance == 0 ? to : from + (to - from) * (maxStep / distance);
}

template <class V>
V Damp(V from, V to, V& velocity, float smoothTime, float dt, float maxSpeed) {
    if (dt <= 0) return from;
    constexpr float kShortestSmoothTime = 1e-4f;
    smoothTime = std::max(smoothTime, kShortestSmoothTime);

    V offset = from - to;
    const float distance = glm::length(offset);
    if (distance > maxSpeed * smoothTime) offset *= maxSpeed * smoothTime / distance;

    // The exact solution of the critically damped spring over dt.
    const float omega = 2 / smoothTime;
    const float decay = std::exp(-omega * dt);
    const V drift = (velocity + offset * omega) * dt;
    velocity = (velocity - drift * omega) * decay;
    const V result = from - offset + (offset + drift) * decay;
    if (glm::dot(to - from, result - to) <= 0) return result;
    velocity = V(0);
    return to;
}

Vec3 AnyPerpendicular(Vec3 direction) {
    return glm::normalize(glm::cross(std::abs(direction.y) < 0.9f ? kUp : kRight, direction));
}

float WrappedDegrees(float radians) {
    constexpr float kRoundingNoise = 1e-3f;  // degrees; a hair below 0 must not read as 360
    const float degrees = radians * kDegreesPerRadian;
    return degrees < -kRoundingNoise ? degrees + 360 : std::max(0.f, degrees);
}

}  // namespace

float InverseLerp(float from, float to, float value) { return from == to ? 0 : Clamp01((value - from) / (to - from)); }

float SmoothStep(float from, float to, float t) {
    t = Clamp01(t);
    return LerpUnclamped(from, to, t * t * (3 - 2 * t));
}

float Repeat(float value, float length) {
    return length > 0 ? Clamp(value - std::floor(value / length) * length, 0.f, length) : 0;
}

float PingPong(float value, float length) { return length - std::abs(Repeat(value, 2 * length) - length); }

float Round(float value) { return std::nearbyint(value); }
int RoundToInt(float value) { return TruncateToInt(Round(value)); }
int FloorToInt(float value) { return TruncateToInt(std::floor(value)); }
int CeilToInt(float value) { return TruncateToInt(std::ceil(value)); }

int TruncateToInt(float value) {
    if (std::isnan(value)) return 0;
    if (value >= 0x1p31f) return std::numeric_limits<int>::max();
    return value <= -0x1p31f ? std::numeric_limits<int>::min() : static_cast<int>(value);
}

float MoveTowards(float from, float to, float maxStep) {
    return std::abs(to - from) <= maxStep ? to : from + (to > from ? maxStep : -maxStep);
}
Vec2 MoveTowards(Vec2 from, Vec2 to, float maxStep) { return MoveVectorTowards(from, to, maxStep); }
Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep) { return MoveVectorTowards(from, to, maxStep); }

float SmoothDamp(float from, float to, float& velocity, float smoothTime, float dt, float maxSpeed) {
    return Damp(from, to, velocity, smoothTime, dt, maxSpeed);
}
Vec3 SmoothDamp(Vec3 from, Vec3 to, Vec3& velocity, float smoothTime, float dt, float maxSpeed) {
    return Damp(from, to, velocity, smoothTime, dt, maxSpeed);
}

float DeltaAngle(float from, float to) {
    const float delta = Repeat(to - from, 360);
    return delta > 180 ? delta - 360 : delta;
}

float LerpAngle(float from, float to, float t) { return from + DeltaAngle(from, to) * Clamp01(t); }

Vec2 Normalized(Vec2 vector) { return Vec2(Normalized(Vec3(vector, 0))); }

Vec3 Normalized(Vec3 vector) {
    const float length = glm::length(vector);
    return length > kShortestLength ? vector / length : Vec3();
}

Vec3 ClampLength(Vec3 vector, float maxLength) {
    return LengthSquared(vector) > maxLength * maxLength ? Normalized(vector) * maxLength : vector;
}

Vec3 ProjectOnPlane(Vec3 vector, Vec3 normal) {
    normal = Normalized(normal);
    return vector - normal * glm::dot(vector, normal);
}

float Angle(Vec3 a, Vec3 b) {
    a = Normalized(a);
    b = Normalized(b);
    if (a == Vec3() || b == Vec3()) return 0;
    return std::atan2(glm::length(glm::cross(a, b)), glm::dot(a, b)) * kDegreesPerRadian;
}

Vec3 Slerp(Vec3 from, Vec3 to, float t) {
    if (Normalized(from) == Vec3() || Normalized(to) == Vec3()) return Lerp(from, to, t);
    return Slerp(Quat(), FromToRotation(from, to), t) * Normalized(from) * Lerp(glm::length(from), glm::length(to), t);
}

Quat FromEuler(Vec3 degrees) {
    const Vec3 radians = degrees * kRadiansPerDegree;
    return glm::angleAxis(radians.y, kUp) * glm::angleAxis(radians.x, kRight) * glm::angleAxis(radians.z, kForward);
}

Vec3 ToEuler(Quat rotation) {
    const glm::mat3 m = glm::mat3_cast(glm::normalize(rotation));
    const float level = std::hypot(m[2].x, m[2].z);
    const float pitch = WrappedDegrees(std::atan2(-m[2].y, level));
    // Looking straight up or down, yaw and roll turn about the same axis: yaw takes it all.
    if (level < 1e-4f) return {pitch, WrappedDegrees(std::atan2(-m[0].z, m[0].x)), 0};
    return {pitch, WrappedDegrees(std::atan2(m[2].x, m[2].z)), WrappedDegrees(std::atan2(m[0].y, m[1].y))};
}

Quat AngleAxis(float degrees, Vec3 axis) {
    axis = Normalized(axis);
    return axis == Vec3() ? Quat() : glm::angleAxis(degrees * kRadiansPerDegree, axis);
}

Quat LookRotation(Vec3 forward, Vec3 up) {
    forward = Normalized(forward);
    if (forward == Vec3()) return {};
    const Vec3 right = Normalized(glm::cross(Normalized(up), forward));
    if (right == Vec3()) return FromToRotation(kForward, forward);
    return glm::normalize(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

Quat FromToRotation(Vec3 from, Vec3 to) {
    from = Normalized(from);
    to = Normalized(to);
    if (from == Vec3() || to == Vec3()) return {};
    const float cosine = glm::dot(from, to);
    if (cosine < -0.999999f) return AngleAxis(180, AnyPerpendicular(from));
    return glm::normalize(Quat(1 + cosine, glm::cross(from, to)));
}

Quat Lerp(Quat from, Quat to, float t) { return LerpUnclamped(from, to, Clamp01(t)); }

Quat LerpUnclamped(Quat from, Quat to, float t) {
    return glm::normalize(from * (1 - t) + to * (glm::dot(from, to) < 0 ? -t : t));
}

Quat Slerp(Quat from, Quat to, float t) { return SlerpUnclamped(from, to, Clamp01(t)); }

Quat SlerpUnclamped(Quat from, Quat to, float t) { return glm::normalize(glm::slerp(from, to, t)); }

Quat RotateTowards(Quat from, Quat to, float maxDegrees) {
    const float angle = Angle(from, to);
    return angle <= maxDegrees || angle == 0 ? to : SlerpUnclamped(from, to, maxDegrees / angle);
}

float Angle(Quat a, Quat b) {
    const Quat turn = glm::conjugate(a) * b;
    return 2 * std::atan2(glm::length(Vec3(turn.x, turn.y, turn.z)), std::abs(turn.w)) * kDegreesPerRadian;
}

Mat4 Compose(Vec3 position, Quat rotation, Vec3 scale) {
    const glm::mat3 axes = glm::mat3_cast(rotation);
    return {Vec4(axes[0] * scale.x, 0), Vec4(axes[1] * scale.y, 0), Vec4(axes[2] * scale.z, 0), Vec4(position, 1)};
}

}  // namespace Math
