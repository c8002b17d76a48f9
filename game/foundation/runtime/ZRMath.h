#pragma once

#include <span>

#include "engine/math/Math.h"

// Small numeric helpers of gameplay and screens. Angles are in degrees.
namespace ZRMath {

// The turn from `a` to `b` as seen in one plane, from -180 to 180.
float XZAngleBetweenVectors(Vec3 a, Vec3 b);
float ZYAngleBetweenVectors(Vec3 a, Vec3 b);

float LerpUnclamped(float from, float to, float value);
float UnLerp(float min, float max, float cur);  // not clamped; equal bounds give 0 below them and 1 from them on

float EaseIn(float fIn);    // rises fast, then flattens
float BounceIn(float fIn);  // overshoots by an eighth, and ends at 1
float SinStep(float fT);    // smooth at both ends; not clamped

float HorizFOVfromVertFOV(float fVerticalFOV, float fAspect);

// A count with a bonus, cut to a whole one. 100 with 5 % more are 105, although 1.05f is a little less than that.
int ScaleCount(int count, float factor);

// For counts that the player reads: the larger, the rounder.
int RoundToNiceFriendlyInt(float count);

// The centre, and the radius as w. It holds all points, but need not be the smallest that does.
Vec4 ComputeBoundingSphere(std::span<const Vec3> points);

}  // namespace ZRMath

namespace MathUtil {
float ConvertRangeFloat(float value, float oldMin, float oldMax, float newMin, float newMax);  // clamped
}
