// How the WargearAdvisor chooses what to wear.

#include <algorithm>

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/items/look/WargearManager.h"
#include "game/services/AchievementManager.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"

namespace {

// AutoEquip fills the slots in this order. CanAutoEquip looks only at these ten, so a condition on
// a slot that is not listed here has no effect on its answer.
constexpr std::array s_slotsToCheck = {
    ItemSlot::Weapon_Cannon, ItemSlot::Weapon_Gun, ItemSlot::Weapon_Carapace, ItemSlot::Weapon_Melee, ItemSlot::Helm,
    ItemSlot::Carapace,      ItemSlot::Pauldrons,  ItemSlot::Chest,           ItemSlot::Legs,         ItemSlot::Shield};

Inventory& PlayersInventory() { return GameData::GetInstance().GetInventory(); }

bool IsDressingForDuels() { return UIActions::GetWargearScreenMode() == WargearScreenMode::Multiplayer; }

bool IsSpare(const ItemPtr& item) { return item && !item->IsEquipped(); }

// An old save may mark a crate as worn. Any item is better than that.
ItemPtr WornIn(ItemSlot slot) {
    ItemPtr worn = PlayersInventory().GetEquippedItem(slot);
    return worn && !worn->IsCrate() ? worn : nullptr;
}

ItemPtr StrongestOfSlot(ItemSlot slot) { return PlayersInventory().FindBestWearableItem(slot, ItemSubType::None); }

}  // namespace

// The conditions on one slot are alternatives, so an item needs to meet only one of them. The
// result is null when the slot has conditions and no item found meets any; without conditions the
// strongest item of the slot will do.
ItemPtr WargearAdvisor::GetBestEquippableItemForCondition(ItemSlot slot, const Conditions& conditions) {
    const std::vector<ItemSlotCondition> ofSlot = conditions.GetSlotConditions(slot);
    if (ofSlot.empty()) return StrongestOfSlot(slot);

    ItemPtr best;
    for (const ItemSlotCondition& condition : ofSlot) {
        const ItemPtr item = PlayersInventory().FindBestWearableItem(slot, condition.m_subType,
                                                                     static_cast<float>(condition.m_gearScore));
        // If one condition finds an item of 120 and the next one of 150, the second wins. On equal
        // scores the item found first stays.
        if (item && item->CalcGearScore() > (best ? best->CalcGearScore() : 0)) best = item;
    }
    return best;
}

ItemPtr WargearAdvisor::GetBestEquippableItemThatMeetsRequirements(ItemSlot slot) {
    const Conditions* conditions = GetSelectedConditions();
    return conditions ? GetBestEquippableItemForCondition(slot, *conditions) : StrongestOfSlot(slot);
}

// When no item meets a condition this falls back to the strongest of the slot, so a result does
// not prove that the slot's conditions are met.
ItemPtr WargearAdvisor::GetBestEquippableItem(ItemSlot slot, const Conditions& conditions) {
    ItemPtr best = GetBestEquippableItemForCondition(slot, conditions);
    if (!best) best = StrongestOfSlot(slot);

    const ItemPtr worn = WornIn(slot);
    // The sub-types must match because a stronger worn item of another sub-type may not meet the
    // condition that best was chosen for. Equal scores favour the worn item: 150 worn against 150
    // in store changes nothing.
    const bool wornIsAsGood =
        best && worn && worn->GetSubType() == best->GetSubType() && worn->CalcGearScore() >= best->CalcGearScore();
    return wornIsAsGood ? worn : best;
}

ItemPtr WargearAdvisor::GetBestEquippableItem_Multiplayer(ItemSlot slot) {
    ItemPtr best = PlayersInventory().FindCurrentBestItem_Valor(slot);
    if (!best) best = StrongestOfSlot(slot);

    const ItemPtr worn = WornIn(slot);
    // Gear score overrules the duel choice only when the lead is greater than the worth of the PVP
    // stats. If that worth were 50, a worn 260 would stay against a 200, but a worn 250 would give
    // way.
    const bool wornIsFarBetter =
        best && worn && worn->CalcGearScore() - best->CalcGearScore() > Inventory::GearValueOfPVPStats();
    return wornIsFarBetter ? worn : best;
}

bool WargearAdvisor::AutoEquip() {
    const Conditions none;
    const Conditions* selected = GetSelectedConditions();
    bool changed = false;
    for (const ItemSlot slot : s_slotsToCheck) {
        const ItemPtr item = IsDressingForDuels() ? GetBestEquippableItem_Multiplayer(slot)
                                                  : GetBestEquippableItem(slot, selected ? *selected : none);
        // Passes over slots with no item at all and those where the worn item is already the
        // choice; neither counts as a change.
        if (!IsSpare(item)) continue;
        PlayersInventory().EquipItem(item);
        if (AchievementManager* achievements = AchievementManager::GetInstance()) achievements->OnItemEquipped(*item);
        changed = true;
    }
    // Once after the loop, so that the knight is refreshed with the whole new outfit; it also runs
    // when nothing has changed.
    WargearManagers::Get(KnightInstance::Player).RefreshKnight();
    return !changed;
}

// Answers two different questions. For duels it tells whether some slot would change; otherwise it
// tells whether each listed slot with conditions can meet at least one of them, even if the right
// items are already worn. The parameter matters only when a challenge is selected and none of
// these slots has a condition; with no challenge the answer is false.
bool WargearAdvisor::CanAutoEquip(bool returnTrueIfNoConditions) {
    if (IsDressingForDuels())
        return std::ranges::any_of(s_slotsToCheck,
                                   [](ItemSlot slot) { return IsSpare(GetBestEquippableItem_Multiplayer(slot)); });

    const Conditions* conditions = GetSelectedConditions();
    if (!conditions) return false;
    const auto canBeMet = [](const ItemSlotCondition& condition) {
        return PlayersInventory().CanEquipBestItemOfGearScore(condition.m_slot, condition.m_subType,
                                                              static_cast<float>(condition.m_gearScore));
    };
    bool anyConditions = false;
    for (const ItemSlot slot : s_slotsToCheck) {
        const std::vector<ItemSlotCondition> ofSlot = conditions->GetSlotConditions(slot);
        if (ofSlot.empty()) continue;
        if (std::ranges::none_of(ofSlot, canBeMet)) return false;
        anyConditions = true;
    }
    return anyConditions || returnTrueIfNoConditions;
}

bool WargearAdvisor::CanAutoEquipBetterItems() {
    const GameDataLevel* level = GameData::GetInstance().GetLevel(UIActions_Missions::GetSelectedMissionIndex());
    if (!level) return false;
    // The selected index may lie beyond this level's challenges, so it is held to the last one:
    // index 5 on a level with 3 challenges picks 2.
    const GameDataChallenge* challenge =
        level->GetChallenge(std::min(UIActions_Missions::GetSelectedChallengeIndex(), level->GetNumChallenges() - 1));
    return challenge && CanAutoEquipBetterItems(challenge->GetEntryConditions());
}

bool WargearAdvisor::CanAutoEquipBetterItems(const Conditions& conditions) {
    // Makes the same choice per slot as AutoEquip does outside duels, so for the selected
    // conditions a true here means that AutoEquip would change something.
    return std::ranges::any_of(s_slotsToCheck,
                               [&](ItemSlot slot) { return IsSpare(GetBestEquippableItem(slot, conditions)); });
}
