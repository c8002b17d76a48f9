#pragma once

#include <optional>

#include "engine/math/Geometry.h"
#include "engine/physics/RayHit.h"
#include "game/combat/AttackInfo.h"

class AttackDef;
class AttackableObject;

// Finds what an instant shot of the walker hits, and keeps the record of that attack.
class PlayerShotRaycaster {
public:
    static constexpr float kRange = 1000;  // metres

    struct Shot {
        Vec3 end;                   // the hit, or the end of the range
        std::optional<RayHit> hit;  // the nearest, be it a unit or the land
        AttackableObject* attackable = nullptr;
    };

    Shot FireShot(const AttackDef& definition, const Ray& ray, int level);  // it does no damage yet
    void Damage(AttackableObject& target, float factor = 1);                // with the attack of the last shot

private:
    AttackInfo m_AttackInfo;
};
