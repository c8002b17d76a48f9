#pragma once

#include "engine/assets/Asset.h"
#include "game/combat/CombatEnums.h"
#include "game/items/ItemEnums.h"

struct AttackInfo;

// What one weapon does to whatever it hits. See assets/data/attacks/ and docs/combat.md.
class AttackDef final : public DataAsset {
public:
    static void Describe(Fields<AttackDef>& f);

    // Fills in what the definition knows; who fired and where it struck stay as they are.
    void GetAttackInfo(AttackInfo& info, int level) const;
    void CalcRealPlayerDamage(AttackInfo& info) const;  // from the worn items, with chance
    // For enemy shots that ask for it: NPCDamageModifier, and that of the selected mission.
    void ApplyNPCDamageModifier(AttackInfo& info) const;

    AttackSource Source = AttackSource::Player;
    AttackType Type = AttackType::Brennet;
    AttackDamageType DamageType = AttackDamageType::Single;
    ItemSlot PlayerSlot{};  // a weapon slot's item gives the damage; any other keeps `Damage`
    bool Blockable = false;
    AttackHitFlash HitFlash = AttackHitFlash::Off;
    bool MultiLockOn = false;     // as many lock-ons on one target as it takes to destroy it
    float Damage = 0;             // at level 1
    float NPCDamageModifier = 1;  // counts for nothing on the walker's own weapons
    float AoEPercentage = 0;      // the share of the damage that splashes
    float BlastRadius = 0;        // metres
    // The share of the radius with full splash. 0.5 falls evenly from there to nothing at the rim, less is stronger
    // than full on the way out, and 0 does not fall off.
    float FalloffPercentage = 0;
    float PlayerDamageScale = 1;

private:
    bool IsWalkersWeapon() const;
};
