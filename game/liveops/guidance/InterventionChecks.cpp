/*
 * Holds the tests behind the guidance's conditions. SetUpChecks enters them in s_checks by trigger
 * type, and CheckConditionList calls them with the trigger's text. The conditions on the selected
 * slot and item read what the static setters have put into Selection; others ask the game's data,
 * screens and store at the time of the call. Asking can change state: ItemEquipped clears its
 * flag, and DealExpired uses up the current visit when it passes. Helpers that return an optional
 * keep "no" apart from "cannot tell", so that a condition and its opposite can both fail.
 */
#include <algorithm>
#include <limits>
#include <optional>

#include "engine/core/PerRun.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/text/Culture.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/liveops/events/UIScreen_EventDetails.h"
#include "game/liveops/guidance/HackyInterventionHelper.h"
#include "game/liveops/guidance/Intervention.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/screens/knight/loot/UIScreen_SupplyRun.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/services/purchases/AS_IAPItem.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/shop/UIScreen_Deal.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/frontend/UIScreen_Home.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"

// What each condition of the guidance tests. One whose data name nothing fails.
namespace intervention_checks {
namespace {

using Text = std::string_view;

// What the wargear screen has told last.
struct Wargear {
    ItemSlot s_wargearSlotSelected = ItemSlot::None;
    ItemPtr s_wargearItemSelected;
    // Stays set until an ItemEquipped condition reads it or the selection is forgotten, so one
    // equipping answers one such condition.
    bool s_wargearItemEquipped = false;
};

// Setters and conditions share this one object. It is returned by reference, so assigning to it,
// as ForgetWargearSelection does, resets all its fields at once.
Wargear& Selection() { return PerRun<Wargear>(); }
GameData& Data() { return GameData::GetInstance(); }

bool IsChapter(Text id, bool (*passes)(int chapterIndex)) {
    const int index = Data().GetChapterIndexByID(id);
    // A negative index marks an unknown ID. It is stopped here, so passes can rely on an index of
    // 0 or more.
    return index >= 0 && passes(index);
}

// None for a text that names no page of the map, and while there is no map.
std::optional<bool> IsChapterShown(Text id) {
    const UIScreen_CampaignMap* map = UIScreen_CampaignMap::GetInstance();
    if (!map) return std::nullopt;
    // The patrols have a page of their own, so their ID is compared before the text is looked up
    // among the chapters.
    if (id == Data().GetPatrols().GetID()) return map->DisplayedChapterIsPatrols();
    const int index = Data().GetChapterIndexByID(id);
    // DisplayedChapter() runs one behind the chapter index: when it gives 2, the chapter with
    // index 3 is the one shown.
    return index < 0 ? std::nullopt : std::optional(index == map->DisplayedChapter() + 1);
}

std::optional<bool> IsSlotSelected(Text name) {
    const std::optional<ItemSlot> slot = EnumFromName<ItemSlot>(name);
    // A known slot that is not selected gives false, an unknown name gives none. A misspelt slot
    // therefore fails both ItemSlotSelected and ItemSlotNotSelected.
    return slot ? std::optional(*slot == Selection().s_wargearSlotSelected) : std::nullopt;
}

std::optional<bool> IsItemSelected(Text subTypeName) {
    const std::optional<ItemSubType> subType = EnumFromName<ItemSubType>(subTypeName);
    if (!subType) return std::nullopt;
    const ItemPtr& item = Selection().s_wargearItemSelected;
    // With no item selected this is a plain false and not none, so ItemNotSelected passes then.
    return item && item->GetSubType() == *subType;
}

std::optional<bool> IsStepBehind(Text actionData) {
    ZRUIIInterventionData* data = ZRInterventionSystem::GetInterventionData();
    const auto* step = data ? dynamic_cast<const Intervention*>(data->GetIntervention(actionData)) : nullptr;
    // A step is behind once it is done or has been shown in this run. Completion never marks a
    // repeating step done, so for such a step it is the showing that counts. None means that there
    // is no such step to ask.
    return step ? std::optional(step->Done || step->PreviouslyShownThisSession) : std::nullopt;
}

// Many can run out while the player is away. Each return to the hangar brings one of them, or nobody would get through.
bool HasMissedDeal() {
    // A type of its own gives this function its own PerRun entry, which remembers the front end
    // that was last given a deal.
    struct LastOffer {
        Ref<FrontEnd> visit;
    };
    Ref<FrontEnd>& visit = PerRun<LastOffer>().visit;
    FrontEnd* const hangar = FrontEnd::GetInstance();
    // The same front end object means the same visit, and that has had its deal. Without a front
    // end there is nothing to compare, and the test goes on.
    if (hangar && visit.Get() == hangar) return false;
    // Returns before the visit is noted, so the deal can still come during this visit once no
    // reward is pending.
    if (ServerRewardManager::GetInstance().GetPendingRewardDataCount() > 0) return false;  // what was won comes first
    AS_IAPItem* deal = IAPPackManager::GetLastChanceDeal();
    if (!deal) return false;
    // Noted only once a deal is found, so a visit that finds none stays open for a deal that runs
    // out later.
    visit = hangar;
    // Hands over the very deal that was found, since the guidance itself learns no more than true
    // or false from a condition.
    UIScreen_Deal::SetLastChanceDeal(deal, /*testMode*/ false);
    return true;
}

// The member function is the question and wanted the answer that passes. A text that is not a
// number from 0 to NumPipelines - 1 fails with either answer, so the "not" conditions do not pass
// on bad data.
bool IsPipeline(Text index, bool (GameDataCrafting::*is)(int) const, bool wanted) {
    const std::optional<int> i = Invariant::ParseInt(index);
    return i && *i >= 0 && *i < GameDataCrafting::NumPipelines && (Data().GetCraftingData().*is)(*i) == wanted;
}

bool IsStatistic(Text name, Text data) {
    const std::optional<int> number = Invariant::ParseInt(data);
    // Asks for the exact number, not for at least that many: "3" passes at 3 and no longer at 4.
    // The cast drops a fraction, so 3.9 would count as 3.
    return number && *number == static_cast<int>(Data().GetStatTracker().GetValue(name));
}

// Null outside the front end, so a caller has to test it before use, directly or through
// IsDeploying.
const WargearAdvisor* Advisor() {
    return FrontEnd::GetInstance() ? &FrontEnd::GetInstance()->GetWargearAdvisor() : nullptr;
}

// Tests the advisor along with the mode, which lets the gear score conditions call Advisor()
// behind it without a test of their own. Outside deployment both the "OK" and the "not OK" form
// fail.
bool IsDeploying() { return UIActions::GetWargearScreenMode() == WargearScreenMode::Deploy && Advisor(); }

bool IsUpgradeRequired() {
    // The call needs a place to write the slot, but here the answer alone counts. The popup action
    // makes the same call to find the button.
    ItemSlot slot = ItemSlot::None;
    return Data().IsFeatureUnlocked(FeatureAccess::CraftingUpgrade) && Advisor() &&
           Advisor()->WillAnUpgradeHelpUnblockThisMission(slot);
}

// The trigger's data name the limit status to test for; a name that is no LimitStatus fails.
bool HasRoom(Text status) {
    const auto limit = EnumFromName<Inventory::LimitStatus>(status);
    return limit && Data().GetInventory().UpdateAndCheckLimitStatus(*limit);
}

// Inside SetUpChecks an enum value of the same name hides this function, so the table writes both
// with their scope.
bool Always(Text) { return true; }
bool Never(Text) { return false; }

}  // namespace
}  // namespace intervention_checks

void Intervention::SetWargearSlotSelected(ItemSlot slot) {
    // Written before Refresh, so that conditions looked at because of it find the new slot. The
    // other setters keep the same order.
    intervention_checks::Selection().s_wargearSlotSelected = slot;
    ZRInterventionSystem::Refresh();
}

void Intervention::SetWargearItemSelected(const ItemPtr& item) {
    intervention_checks::Selection().s_wargearItemSelected = item;
    // Losing the selection is stored as well, but does not ask for a refresh.
    if (item) ZRInterventionSystem::Refresh();
}

void Intervention::SetWargearItemEquipped() {
    intervention_checks::Selection().s_wargearItemEquipped = true;
    ZRInterventionSystem::Refresh();
}

// Also drops an equipped flag that nobody has read; otherwise an item equipped on an earlier visit
// could satisfy ItemEquipped on the next.
void Intervention::ForgetWargearSelection() { intervention_checks::Selection() = {}; }

// CheckConditionList indexes s_checks without testing the entry, so this has to run before
// conditions are first checked. Running it again just writes the same functions.
void Intervention::SetUpChecks() {
    using namespace intervention_checks;
    using enum InterventionTriggerType;
    using Unlocking = GameDataUnlocking;
    struct Check {
        InterventionTriggerType type;
        ZRInterventionSystem::CheckIntervention passes;
    };
    // Each row names its type, so the order of rows is free. Opposites built on an optional use
    // value_or(false) in the plain form and value_or(true) under the negation: none becomes false
    // in the first and !true, again false, in the second.
    static constexpr Check kChecks[] = {
        // The campaign
        {MissionCompleted, [](Text id) { return Unlocking::GetLevelCompleted(id, 0, 0); }},
        {MissionUnlocked, [](Text id) { return Unlocking::GetLevelUnlocked(id); }},
        {MissionSelected,
         [](Text id) {
             const int index = Data().GetLevelIndexByID(id);
             // Without the first test, an unknown ID could equal a selected index that is negative
             // too.
             return index >= 0 && index == UIActions_Missions::GetSelectedMissionIndex();
         }},
        {ChapterCompleted,
         [](Text id) { return IsChapter(id, [](int i) { return Unlocking::GetAllChapterLevelsCompleted(i, 0); }); }},
        {ChapterUnlocked,
         [](Text id) { return IsChapter(id, [](int i) { return Unlocking::GetChapterUnlocked(i); }); }},
        {ChapterSelected, [](Text id) { return IsChapterShown(id).value_or(false); }},
        {ChapterNotSelected, [](Text id) { return !IsChapterShown(id).value_or(true); }},
        {ChapterGateLocked, [](Text) { return HackyInterventionHelper::PlayerIsBlockedAtChapterGate(); }},
        {StructuralIntegrityBelowThreshold,
         [](Text) { return Data().GetPlayerData().IsStructuralIntegrityBelowPenaltyThreshold(); }},
        {ReviveAvailable, [](Text) { return Data().IsReviveAllowed(); }},

        // The player
        {LevelTooLow,
         [](Text data) { return Data().GetPlayerData().GetCurrentLevel() < Invariant::ParseInt(data).value_or(0); }},
        {NotVIP, [](Text) { return Data().GetPlayerData().GetVIPLevel() == 0; }},
        {NotOnFacebook, [](Text) { return !Data().GetSettings().FacebookLoginRewarded; }},
        {NotOnTwitter, [](Text) { return !Data().GetSettings().TwitterLoginDone; }},
        {NotReceivingUpdates, [](Text) { return !Data().GetSettings().ReceiveUpdates; }},
        {NameNotEntered, [](Text) { return !Data().GetPlayerData().GetDoneNameEntry(); }},
        {LowItems, Never},
        {LowOre, Never},
        {LowXP, Never},

        // Wargear
        {ItemSlotSelected, [](Text slot) { return IsSlotSelected(slot).value_or(false); }},
        {ItemSlotNotSelected, [](Text slot) { return !IsSlotSelected(slot).value_or(true); }},
        {ItemSelected, [](Text subType) { return IsItemSelected(subType).value_or(false); }},
        {ItemNotSelected, [](Text subType) { return !IsItemSelected(subType).value_or(true); }},
        {ItemEquipped, [](Text) { return std::exchange(Selection().s_wargearItemEquipped, false); }},
        {GearScoreOKForMission, [](Text) { return IsDeploying() && Advisor()->CanPlayerEnterMission(); }},
        {GearScoreNotOKForMission, [](Text) { return IsDeploying() && !Advisor()->CanPlayerEnterMission(); }},
        {CanAutoEquipFullyForMission, [](Text) { return IsDeploying() && WargearAdvisor::CanAutoEquip(true); }},
        {CannotAutoEquipFullyForMission, [](Text) { return IsDeploying() && !WargearAdvisor::CanAutoEquip(true); }},
        {InventoryNotFull, HasRoom},

        // The forge
        {CraftingItemsAvailable,
         [](Text) {
             constexpr int kAnyGearScore = std::numeric_limits<int>::max();
             return !Data().GetInventory().GetItemListForCrafting(false, kAnyGearScore).empty();
         }},
        {CraftingSlotsFilled,
         [](Text data) {
             const int selected = Data().GetCraftingData().GetCurrentlySelectedPipelineIndex();
             // A text that is no number parses to an empty optional, which equals no count, so it
             // fails. The count is that of the selected pipeline and has to match exactly.
             return selected >= 0 &&
                    Invariant::ParseInt(data) == Data().GetCraftingData().GetNumFilledCraftingSlots(selected);
         }},
        {CraftingLevelBelowThreshold,
         [](Text data) {
             const std::optional<int> margin = Invariant::ParseInt(data);
             // The data give the margin by which crafting may lag. With a margin of 3 and crafting
             // level 5, this fails at player level 8, as 3 + 5 is not below 8, and passes from 9
             // on.
             return margin &&
                    *margin + Data().GetCraftingData().GetCraftingLevel() < Data().GetPlayerData().GetCurrentLevel();
         }},
        {CraftedItemReady, [](Text i) { return IsPipeline(i, &GameDataCrafting::GetPipelineCompleted, true); }},
        {CraftedItemNotReady, [](Text i) { return IsPipeline(i, &GameDataCrafting::GetPipelineCompleted, false); }},
        {CraftPipelineInProgress,
         [](Text i) { return IsPipeline(i, &GameDataCrafting::GetPipelineIsInProgress, true); }},
        {CraftPipelineNotInProgress,
         [](Text i) { return IsPipeline(i, &GameDataCrafting::GetPipelineIsInProgress, false); }},
        {CraftItemTypeIsSelected,
         [](Text) {
             const GameDataCraftingPipeline* selected = Data().GetCraftingData().GetCurrentlySelectedPipeline();
             // A pipeline can be selected before it has a target, so both are tested.
             return selected && selected->GetTargetSubType() != ItemSubType::None;
         }},
        {UpgradesUnlocked, [](Text) { return Data().IsFeatureUnlocked(FeatureAccess::CraftingUpgrade); }},
        {UpgradeRequiredForMission, [](Text) { return IsUpgradeRequired(); }},
        {ForgeIsInUpgradesMode, [](Text) { return UIScreen_Crafting::GetMode() == CraftingScreenMode::Upgrading; }},
        {ForgeIsInForgingMode, [](Text) { return UIScreen_Crafting::GetMode() != CraftingScreenMode::Upgrading; }},
        {ScrappingUnlocked, [](Text) { return Data().IsFeatureUnlocked(FeatureAccess::Scrapping); }},

        // Supplies
        {SupplyRunNotSeen, [](Text) { return !UIScreen_SupplyRun::HasBeenSeen(); }},
        {SupplyRunFirstTime,
         [](Text) { return !UIScreen_SupplyRun::HasBeenSeen() && !Data().GetPlayerData().HasUsedSupplyRunBefore(); }},
        {SupplyRunMode_Regular,
         [](Text) { return UIScreen_SupplyRun::GetCurrentMode() == SingleCrateScreen::SupplyRun; }},
        {SupplyRunMode_Valor,
         [](Text) { return UIScreen_SupplyRun::GetCurrentMode() == SingleCrateScreen::ValourCrates; }},
        {SalvageTeamNotAvailable, [](Text) { return !SupplyRun::IsFreeSalvageAvailable(); }},
        {SupplyDropClaimed, [](Text) { return SupplyDrop::IsFTUECompleted(); }},
        {ValorChestClaimed, [](Text) { return Data().GetPlayerData().HasClaimedAValorChest(); }},
        {ValorChestDataAvailable, [](Text) { return Data().GetMultiplayerData().IsValourCrateDataAvailable(); }},

        // The guidance itself
        {IsInterventionDone, [](Text step) { return IsStepBehind(step).value_or(false); }},
        {IsInterventionNotDone, [](Text step) { return !IsStepBehind(step).value_or(true); }},
        {InterventionFlagActive, [](Text flag) { return WargearTutorialsChecker::IsTutorialFlagActive(flag); }},
        {InterventionFlagNotActive, [](Text flag) { return !WargearTutorialsChecker::IsTutorialFlagActive(flag); }},
        {InterventionTriggerType::Always, intervention_checks::Always},
        {HoldLCtrl, Never},
        {PlatformNotFacebookCloud, intervention_checks::Always},
        {PlatformNotTVOS, intervention_checks::Always},

        // Events and matches
        {EventsAvailable, [](Text) { return UIScreen_Home::EventsButtonIsActive(); }},
        {CurrentEventIsMultiplayer, [](Text) { return UIScreen_EventDetails::IsInMultiplayerMode(); }},
        {MultiplayerUnlocked, [](Text) { return Data().IsFeatureUnlocked(FeatureAccess::Multiplayer); }},
        {MultiplayerAvailable, [](Text) { return UIScreen_Home::MultiplayerButtonIsActive(); }},
        {MultiplayerBattlesEntered, [](Text data) { return IsStatistic("MultiplayerBattlesEntered", data); }},
        {MultiplayerBattlesWon, [](Text data) { return IsStatistic("MultiplayerBattlesWon", data); }},
        {MultiplayerBattlesLost, [](Text data) { return IsStatistic("MultiplayerBattlesLost", data); }},
        {MultiplayerTutorialCompleted,
         [](Text) { return Data().GetTutorials().PlayerHasCompletedMultiplayerTutorial(); }},

        // The store
        {DealActive,
         [](Text data) {
             const AS_IAPItem* deal = IAPPackManager::GetCurrentPackDeal();
             // The data are the beginning of a store ID, in upper or lower case: "starter" fits
             // "Starter_Large". One condition can so cover a group of deals.
             return deal && Culture::ToLower(deal->StoreConnectID()).starts_with(Culture::ToLower(data));
         }},
        {DealExpired, [](Text) { return HasMissedDeal(); }},
        {ExistingCustomer, [](Text) { return ZRIAPs::GetInstance().APurchaseHasBeenMade(); }},
        {NotExistingCustomer, [](Text) { return !ZRIAPs::GetInstance().APurchaseHasBeenMade(); }},
        {IAPUnlocked,
         [](Text storeID) {
             const ZRIAPItem* product = ZRIAPs::GetInstance().GetItem(storeID);
             // A store ID without a product fails, just as a locked one does.
             return product && !product->IsLocked();
         }},
    };
    // Compares the counts alone. A type listed twice would get past it and leave another type's
    // place empty, so a new trigger type needs its own row and a larger s_checks.
    static_assert(std::size(kChecks) == std::tuple_size_v<decltype(s_checks)>);
    for (const Check& check : kChecks) s_checks[static_cast<size_t>(check.type)] = check.passes;
}
