#pragma once

#include "engine/core/EnumNames.h"
#include "game/combat/AttackSource.h"

// What made a hit. Armour has one resistance for each, in this order.
enum class AttackType {
    // The walker's weapons.
    Brennet,
    ScorvaGun,
    ThermalCannon,
    BattleCannon,
    GatlingCannon,
    RocketLauncher,
    MissileLauncher,
    AutoCannon,
    Rendblade,
    PowerFist,
    // The enemies'.
    GroundTroops,
    GroundHeavy,
    APC,
    TankLight,
    TankHeavy,
    Aerial,
    Large,
    LargeBoss,
    VehicleExplosion,
    // More of the walker's.
    Stomp,
    LightningCannon,
    Rovededu,
    Count,
};
ENUM_NAMES(AttackType, Brennet, ScorvaGun, ThermalCannon, BattleCannon, GatlingCannon, RocketLauncher, MissileLauncher,
           AutoCannon, Rendblade, PowerFist, GroundTroops, GroundHeavy, APC, TankLight, TankHeavy, Aerial, Large,
           LargeBoss, VehicleExplosion, Stomp, LightningCannon, Rovededu);

enum class AttackDamageType { Single, AOE, Count };
ENUM_NAMES(AttackDamageType, Single, AOE);

// How the walker's health bar flashes when the attack strikes it.
enum class AttackHitFlash { Off, Standard, Small };
ENUM_NAMES(AttackHitFlash, Off, Standard, Small);

// Duskwarden is the player's side; DestructibleObject is scenery.
enum class FactionType { Zovov, Ulvek, Duskwarden, DestructibleObject, Count };
ENUM_NAMES(FactionType, Zovov, Ulvek, Duskwarden, DestructibleObject);

// What a unit is to the carapace weapons, which decide by it what they lock on to.
enum class AttackableLockType { Default, Flying, GroundTroop, LargeUnit, Projectile, Captain, GroundFastMover };
ENUM_NAMES(AttackableLockType, Default, Flying, GroundTroop, LargeUnit, Projectile, Captain, GroundFastMover);

enum class EUnitHighlightType { ImportantTarget, ImportantFriendly, BuffEnemy, BuffFriendly, None, MarkGenerator };
ENUM_NAMES(EUnitHighlightType, ImportantTarget, ImportantFriendly, BuffEnemy, BuffFriendly, None, MarkGenerator);
