#include "game/combat/Steering.h"

#include "game/foundation/runtime/ZRMath.h"

float SteeringShare(Vec3 forward, Vec3 direction, float mostLock) {
    constexpr float kFullLockAngle = 45;  // degrees off course
    const float lock =
        Math::Clamp(ZRMath::XZAngleBetweenVectors(forward, direction) / -kFullLockAngle, -mostLock, mostLock);
    return lock * std::abs(lock);
}
