/*
 * Converts vectors, rotations and placements between the engine's types and Bullet's, whose
 * quaternion constructor takes w last instead of first.
 */
#pragma once

#include <LinearMath/btTransform.h>

#include "engine/math/Math.h"

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline btTransform ToBullet(Vec3 position, Quat q) {
    return btTransform(btQuaternion(q.x, q.y, q.z, q.w), ToBullet(position));
}
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quat FromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }
