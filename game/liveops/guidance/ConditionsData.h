#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/liveops/guidance/ZRUIIIntervention.h"

template <class T>
class Fields;

// What a condition of the guidance looks at. Its Data names a level, a chapter, a slot, a number and so on.
enum class InterventionTriggerType {
    MissionCompleted,
    MissionUnlocked,
    MissionSelected,
    ChapterCompleted,
    ChapterUnlocked,
    ChapterSelected,
    ChapterNotSelected,
    ChapterGateLocked,
    LevelTooLow,
    NotVIP,
    NotOnFacebook,
    NotOnTwitter,
    NotReceivingUpdates,
    CraftingItemsAvailable,
    ItemSlotSelected,
    ItemSlotNotSelected,
    ItemSelected,
    ItemNotSelected,
    ItemEquipped,
    CraftingSlotsFilled,
    CraftingLevelBelowThreshold,
    StructuralIntegrityBelowThreshold,
    SupplyRunNotSeen,
    SupplyRunFirstTime,
    SupplyRunMode_Regular,
    SupplyRunMode_Valor,
    NameNotEntered,
    GearScoreOKForMission,
    GearScoreNotOKForMission,
    CanAutoEquipFullyForMission,
    CannotAutoEquipFullyForMission,
    SalvageTeamNotAvailable,
    IsInterventionDone,
    IsInterventionNotDone,
    LowItems,
    LowOre,
    LowXP,
    ReviveAvailable,
    InventoryNotFull,
    CraftedItemReady,
    CraftedItemNotReady,
    CraftPipelineInProgress,
    CraftPipelineNotInProgress,
    CraftItemTypeIsSelected,
    DealActive,
    DealExpired,
    UpgradesUnlocked,
    UpgradeRequiredForMission,
    ForgeIsInUpgradesMode,
    ForgeIsInForgingMode,
    ScrappingUnlocked,
    EventsAvailable,
    SupplyDropClaimed,
    InterventionFlagActive,
    InterventionFlagNotActive,
    Always,
    ExistingCustomer,
    NotExistingCustomer,
    CurrentEventIsMultiplayer,
    IAPUnlocked,
    MultiplayerUnlocked,
    MultiplayerAvailable,
    MultiplayerBattlesEntered,
    MultiplayerBattlesWon,
    MultiplayerBattlesLost,
    MultiplayerTutorialCompleted,
    ValorChestClaimed,
    ValorChestDataAvailable,
    HoldLCtrl,
    PlatformNotFacebookCloud,
    PlatformNotTVOS
};
ENUM_NAMES(InterventionTriggerType, MissionCompleted, MissionUnlocked, MissionSelected, ChapterCompleted,
           ChapterUnlocked, ChapterSelected, ChapterNotSelected, ChapterGateLocked, LevelTooLow, NotVIP, NotOnFacebook,
           NotOnTwitter, NotReceivingUpdates, CraftingItemsAvailable, ItemSlotSelected, ItemSlotNotSelected,
           ItemSelected, ItemNotSelected, ItemEquipped, CraftingSlotsFilled, CraftingLevelBelowThreshold,
           StructuralIntegrityBelowThreshold, SupplyRunNotSeen, SupplyRunFirstTime, SupplyRunMode_Regular,
           SupplyRunMode_Valor, NameNotEntered, GearScoreOKForMission, GearScoreNotOKForMission,
           CanAutoEquipFullyForMission, CannotAutoEquipFullyForMission, SalvageTeamNotAvailable, IsInterventionDone,
           IsInterventionNotDone, LowItems, LowOre, LowXP, ReviveAvailable, InventoryNotFull, CraftedItemReady,
           CraftedItemNotReady, CraftPipelineInProgress, CraftPipelineNotInProgress, CraftItemTypeIsSelected,
           DealActive, DealExpired, UpgradesUnlocked, UpgradeRequiredForMission, ForgeIsInUpgradesMode,
           ForgeIsInForgingMode, ScrappingUnlocked, EventsAvailable, SupplyDropClaimed, InterventionFlagActive,
           InterventionFlagNotActive, Always, ExistingCustomer, NotExistingCustomer, CurrentEventIsMultiplayer,
           IAPUnlocked, MultiplayerUnlocked, MultiplayerAvailable, MultiplayerBattlesEntered, MultiplayerBattlesWon,
           MultiplayerBattlesLost, MultiplayerTutorialCompleted, ValorChestClaimed, ValorChestDataAvailable, HoldLCtrl,
           PlatformNotFacebookCloud, PlatformNotTVOS);

struct InterventionTrigger {
    static void Describe(Fields<InterventionTrigger>& f);

    InterventionTriggerType TriggerType = InterventionTriggerType::MissionCompleted;
    std::string Data;
};

struct InterventionTriggerList {
    static void Describe(Fields<InterventionTriggerList>& f);

    std::vector<InterventionTrigger> m_triggers;
};

// When and on what conditions a step of the guidance starts, or is done.
struct ConditionsData {
    static void Describe(Fields<ConditionsData>& f);

    bool AsAbove = false, AsBelow = false;  // done together with that neighbour; an own start is still needed
    std::string Screen;                     // "Any" for all
    ZRUIInterventionTriggerPoint When = ZRUIInterventionTriggerPoint::ScreenActivation;
    std::optional<InterventionTriggerList> Triggers;  // without the list it never passes, with an empty one "all" does
    std::string AnyOrAll = "All";
    std::string DisableOnPlatforms;  // names with bare commas between them
};
