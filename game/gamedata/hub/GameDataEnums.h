#pragma once

#include "engine/core/EnumNames.h"

// The enumerations that the saved game, the missions and the screens share.

enum class ECurrencyType { Soft, Hard, ValourMedal, Count };  // ore, gold and valour medals
ENUM_NAMES(ECurrencyType, Soft, Hard, ValourMedal, Count);

enum class EConsumable { Revive, BoostXP, BoostLoot, BoostCurrency, BoostKnight, Count, Random, Invalid };
ENUM_NAMES(EConsumable, Revive, BoostXP, BoostLoot, BoostCurrency, BoostKnight, Count, Random, Invalid);

enum class EChallengeType { Story, Challenge, Patrol, Periodic };
ENUM_NAMES(EChallengeType, Story, Challenge, Patrol, Periodic);

enum class SpecialMissionType { None, Overkill, Prologue };
ENUM_NAMES(SpecialMissionType, None, Overkill, Prologue);

// What the campaign opens to the player as it goes on.
enum class FeatureAccess {
    Customisation,
    Wargear,
    BackOutOfMissionDetails,
    DetailedEquip,
    Crafting,
    FullCrafting,
    OtherWargearButtons,
    CraftingUpgrade,
    SupplyRun,
    Scrapping,
    Quests,
    DailyChallenge,
    Patrols,
    Codex,
    Consumables,
    IntegrityDegradation,
    News,
    SubMissionsSlot1,
    SubMissionsSlot2,
    SubMissionsSlot3,
    SubMissionsSlot4,
    Multiplayer,
    SpecialOfferPanel,
    Leaderboards,
    LootDrops,
    HomeFacebookButton,
    DailyRewards,
    RecommendedUpper,
    RecommendedLower,
    NumOf
};
ENUM_NAMES(FeatureAccess, Customisation, Wargear, BackOutOfMissionDetails, DetailedEquip, Crafting, FullCrafting,
           OtherWargearButtons, CraftingUpgrade, SupplyRun, Scrapping, Quests, DailyChallenge, Patrols, Codex,
           Consumables, IntegrityDegradation, News, SubMissionsSlot1, SubMissionsSlot2, SubMissionsSlot3,
           SubMissionsSlot4, Multiplayer, SpecialOfferPanel, Leaderboards, LootDrops, HomeFacebookButton, DailyRewards,
           RecommendedUpper, RecommendedLower);
