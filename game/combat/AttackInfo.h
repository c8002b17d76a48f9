#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "engine/math/Math.h"
#include "game/combat/CombatEnums.h"
#include "game/items/ItemEnums.h"

class Collider;
struct RayHit;

// One attack on its way from the weapon to the hit points. Whoever fires owns the record, and everyone it passes
// changes it in place: fill it anew before it is used again.
struct AttackInfo {
    static constexpr int PlayerAttackTypeCount = 10;

    AttackInfo() = default;
    AttackInfo(AttackType type, AttackSource source, float damage, std::string unitID = {});

    void CopyFrom(const AttackInfo& src);         // what the attack is and where it struck, but not who made it
    void SetHit(const RayHit& hit, Vec3 muzzle);  // all four points, and the collider

    AttackDamageType DamageType = AttackDamageType::Single;
    AttackType Type = AttackType::Brennet;
    AttackSource Source = AttackSource::Player;
    int Level = 0;
    ItemSlot Slot{};
    bool Blockable = false;
    bool Blocked = false;  // by the walker's shield
    AttackHitFlash HitFlash = AttackHitFlash::Off;
    int NPCAttackID = 0;  // the enemy's burst that it belongs to; 0 for none
    float Damage = 0;
    float AoEPercentage = 0;      // the share of the damage that splashes
    float BlastRadius = 0;        // metres
    float FalloffPercentage = 0;  // see AttackDef
    bool Crit = false;
    bool DirectHit = false;  // false for those whom the splash reaches
    Vec3 HitPos;
    Vec3 HitNormal;
    Ref<Collider> HitCollider;
    Vec3 SourcePos;            // bodies and blocks are pushed away from it: the muzzle, or a blast's centre
    Vec3 OriginPos;            // where the shot started
    std::string SourceUnitID;  // empty for the walker
    FactionType SourceFaction = FactionType::Ulvek;  // units of this faction ignore it
};
