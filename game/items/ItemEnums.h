#pragma once

#include <array>

#include "engine/core/EnumNames.h"

// What items are told apart by. Saves and other players' knights carry the names of the members, never their numbers.
// A `Count` has no name, so that no text can produce one.

enum class ItemSlot {
    None,
    Helm,
    Carapace,
    Pauldrons,
    Chest,
    Legs,
    Shield,
    Weapon_Gun,
    Weapon_Cannon,
    Weapon_Carapace,
    Weapon_Melee,
};
ENUM_NAMES(ItemSlot, None, Helm, Carapace, Pauldrons, Chest, Legs, Shield, Weapon_Gun, Weapon_Cannon, Weapon_Carapace,
           Weapon_Melee);

inline constexpr int kNumItemSlots = 11;  // with None

// The slots in which something can be worn, in slot order.
inline constexpr std::array kWornSlots = {
    ItemSlot::Helm,   ItemSlot::Carapace,   ItemSlot::Pauldrons,     ItemSlot::Chest,           ItemSlot::Legs,
    ItemSlot::Shield, ItemSlot::Weapon_Gun, ItemSlot::Weapon_Cannon, ItemSlot::Weapon_Carapace, ItemSlot::Weapon_Melee};

enum class ItemQuality { Common, Reinforced, Superior, Masterwork, Artifact, Mythical, Count };
ENUM_NAMES(ItemQuality, Common, Reinforced, Superior, Masterwork, Artifact, Mythical);

enum class ItemSubType {
    None = -1,
    Rendblade,
    PowerFist,
    Brennet,
    Scorva,
    BattleCannon,
    ThermalCannon,
    GatlingCannon,
    RocketLauncher,
    MissileLauncher,
    AutoCannon,
    Helm,
    Shield,
    Carapace,
    Pauldrons,
    Chest,
    Legs,
    LightningCannon,
    Rovededu,
    Count,
};
ENUM_NAMES(ItemSubType, None, Rendblade, PowerFist, Brennet, Scorva, BattleCannon, ThermalCannon, GatlingCannon,
           RocketLauncher, MissileLauncher, AutoCannon, Helm, Shield, Carapace, Pauldrons, Chest, Legs, LightningCannon,
           Rovededu);

// How an item came by its colours.
enum class ItemPaintState { Unpainted, Painted, SpecialLivery, ItemSetLivery };
ENUM_NAMES(ItemPaintState, Unpainted, Painted, SpecialLivery, ItemSetLivery);

enum class ItemCrateType {
    Weapon,
    Armor,
    Bonus,
    Crafted,
    QuestReward,
    Supply,
    SalvagedOre,
    Invalid,
    DailyReward,
    ValourChest,
};
ENUM_NAMES(ItemCrateType, Weapon, Armor, Bonus, Crafted, QuestReward, Supply, SalvagedOre, Invalid, DailyReward,
           ValourChest);

enum class EItemEffectType {
    IncreaseItemDropRate,
    IncreaseResourceDropRate,
    IncreaseShieldRechargeRate,
    BonusDamageVsUlveks,
    BonusDamageVsZovov,
    HealthGainOnKill,
    DamageReduction,
    DamageIncrease,
    OstrevanDamageIncrease,
    Count,
    None,
};
ENUM_NAMES(EItemEffectType, IncreaseItemDropRate, IncreaseResourceDropRate, IncreaseShieldRechargeRate,
           BonusDamageVsUlveks, BonusDamageVsZovov, HealthGainOnKill, DamageReduction, DamageIncrease,
           OstrevanDamageIncrease, None);

enum class EItemEffectTrigger { AlwaysOn, OnKill, OnHit, OnBlock };
ENUM_NAMES(EItemEffectTrigger, AlwaysOn, OnKill, OnHit, OnBlock);
