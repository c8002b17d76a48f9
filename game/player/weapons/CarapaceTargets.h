#pragma once

#include <string>

#include "engine/math/Math.h"
#include "game/combat/AttackableObjectReference.h"

class HUDLockedTarget;

// One lock of a shoulder weapon. A unit may be locked several times; only its first lock has a marker.
struct PlayerLockedTarget {
    Vec3 GetPosition() const;  // zero once the unit is gone

    AttackableRef m_AttackableRef;
    Ref<HUDLockedTarget> m_HUDLockedTarget;
    bool m_bAdditionalAttack = false;
    double m_fTimeLocked = 0;  // unscaled seconds since start-up
};

// One target of a volley, and how many bursts it is to get.
struct PlayerAttackBurstTarget {
    PlayerAttackBurstTarget() = default;
    PlayerAttackBurstTarget(AttackableRef target, int numBursts);

    Vec3 GetPosition() const;  // zero once the unit is gone

    AttackableRef AttackRef;
    int NumBursts = 0;
    std::string RefID;  // the name of its object
};
