#pragma once

#include <vector>

#include "engine/math/Math.h"

class AttackableObject;

// The units on the field. A hostile is one that is not friendly and is being looked at.
class AttackableObjectManager {
public:
    static void Register(AttackableObject& unit);
    static void Unregister(AttackableObject& unit);

    static void GetEnemyObjects(std::vector<AttackableObject*>& enemies);  // appends all that are not friendly

    // These two append. Without a hostile `minY` is the largest float and `maxY` its negative.
    static void GetHostileObjects(std::vector<AttackableObject*>& hostiles);
    static void GetHostileObjectPositions(std::vector<Vec3>& points, float& minY, float& maxY);
};
