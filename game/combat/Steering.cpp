/*
 * Turns a body about the vertical by an angle that grows with the square of how far it is off
 * course, up to a limit.
 */
#include "game/combat/Steering.h"

#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/ZRMath.h"

void SteerTowards(SceneObject& body, Vec3 direction, float fullLock, float mostLock) {
    constexpr float kFullLockAngle = 45;  // degrees off course
    const float offCourse = ZRMath::XZAngleBetweenVectors(body.Forward(), direction);
    const float lock = Math::Clamp(offCourse / -kFullLockAngle, -mostLock, mostLock);
    // Multiplying by the absolute value squares the lock but keeps its sign: 22.5 degrees off
    // gives a lock of 0.5 in size and a quarter of `fullLock`.
    body.Turn(Math::AngleAxis(lock * std::abs(lock) * fullLock, Math::kUp));
}
