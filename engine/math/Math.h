#pragma once

#include <glm/common.hpp>
#include <glm/ext/quaternion_float.hpp>
#include <glm/ext/quaternion_geometric.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Space is left-handed: +x right, +y up, +z forward, in metres. Angles are in degrees. A new vector is zero, a new
// rotation or matrix the identity.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

namespace Math {

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kRadiansPerDegree = kPi / 180;
inline constexpr float kDegreesPerRadian = 180 / kPi;
inline constexpr Vec3 kRight{1, 0, 0};
inline constexpr Vec3 kUp{0, 1, 0};
inline constexpr Vec3 kForward{0, 0, 1};

// Unlike std::clamp it bears `low` above `high`: the lower bound is tried first.
template <class T>
constexpr T Clamp(T value, T low, T high) {
    return value < low ? low : value > high ? high : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0.f, 1.f); }

template <class T>
constexpr T LerpUnclamped(const T& from, const T& to, float t) {
    return from + (to - from) * t;
}
template <class T>
constexpr T Lerp(const T& from, const T& to, float t) {
    return LerpUnclamped(from, to, Clamp01(t));
}
float InverseLerp(float from, float to, float value);  // clamped; 0 when the ends are equal
float SmoothStep(float from, float to, float t);
float Repeat(float value, float length);  // wrapped into 0 to `length`
float PingPong(float value, float length);

// Halves go to the even neighbour. What does not fit an int saturates; not-a-number gives 0.
float Round(float value);
int RoundToInt(float value);
int FloorToInt(float value);
int CeilToInt(float value);
int TruncateToInt(float value);

float MoveTowards(float from, float to, float maxStep);
Vec2 MoveTowards(Vec2 from, Vec2 to, float maxStep);
Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep);

// Critically damped: arrives in about `smoothTime` seconds and never overshoots. The caller keeps `velocity`.
inline constexpr float kNoSpeedLimit = 1e30f;
float SmoothDamp(float from, float to, float& velocity, float smoothTime, float dt, float maxSpeed = kNoSpeedLimit);
Vec3 SmoothDamp(Vec3 from, Vec3 to, Vec3& velocity, float smoothTime, float dt, float maxSpeed = kNoSpeedLimit);

float DeltaAngle(float from, float to);  // the shortest way, above -180 and up to 180
float LerpAngle(float from, float to, float t);

// A vector too short to have a direction gives zero.
Vec2 Normalized(Vec2 vector);
Vec3 Normalized(Vec3 vector);
inline float LengthSquared(Vec2 vector) { return glm::dot(vector, vector); }
inline float LengthSquared(Vec3 vector) { return glm::dot(vector, vector); }
inline Vec3 Horizontal(Vec3 vector) { return {vector.x, 0, vector.z}; }
Vec3 ClampLength(Vec3 vector, float maxLength);
Vec3 ProjectOnPlane(Vec3 vector, Vec3 normal);
float Angle(Vec3 a, Vec3 b);
Vec3 Slerp(Vec3 from, Vec3 to, float t);  // turns the direction, blends the length

// Euler angles turn about z, then x, then y, and read back in 0 to 360.
Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(Quat rotation);
Quat AngleAxis(float degrees, Vec3 axis);
Quat LookRotation(Vec3 forward, Vec3 up = kUp);  // the identity for a zero `forward`
Quat FromToRotation(Vec3 from, Vec3 to);
Quat Lerp(Quat from, Quat to, float t);  // these four go the short way round
Quat LerpUnclamped(Quat from, Quat to, float t);
Quat Slerp(Quat from, Quat to, float t);
Quat SlerpUnclamped(Quat from, Quat to, float t);
Quat RotateTowards(Quat from, Quat to, float maxDegrees);
float Angle(Quat a, Quat b);

Mat4 Compose(Vec3 position, Quat rotation, Vec3 scale);
inline Vec3 TransformPoint(const Mat4& matrix, Vec3 point) { return Vec3(matrix * Vec4(point, 1)); }
inline Vec3 TransformVector(const Mat4& matrix, Vec3 vector) { return Vec3(matrix * Vec4(vector, 0)); }

}  // namespace Math
