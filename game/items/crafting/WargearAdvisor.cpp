// What the WargearAdvisor finds wanting.

#include "game/items/crafting/WargearAdvisor.h"

#include <algorithm>

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/ui/actions/UIActions_Missions.h"

const WargearAdvisor::Conditions* WargearAdvisor::GetSelectedConditions() {
    const GameDataChallenge* challenge = GameDataUnlocking::GetChallenge(
        UIActions_Missions::GetSelectedMissionIndex(), UIActions_Missions::GetSelectedChallengeIndex());
    return challenge ? &challenge->GetEntryConditions() : nullptr;
}

void WargearAdvisor::Activate() {
    UpdateSubTypeConditions(GetSelectedConditions());
    m_active = true;
    m_craftingCostHighAdvised = false;
}

void WargearAdvisor::Deactivate() {
    UpdateSubTypeConditions(nullptr);
    m_active = false;
    m_preSelectedPipelineIndex = -1;
}

void WargearAdvisor::UpdateSubTypeConditions(const Conditions* conditions) {
    m_subTypeConditions = {};
    m_conditionsExist = conditions != nullptr;
    if (!conditions) return;
    for (size_t i = 0; i < m_subTypeConditions.size(); ++i)
        if (const ItemSlotCondition* condition = conditions->GetSubTypeCondition(static_cast<ItemSubType>(i)))
            m_subTypeConditions[i] = *condition;
}

const ItemSlotCondition* WargearAdvisor::GetCondition(ItemSubType subType) const {
    const auto index = static_cast<size_t>(subType);
    return index < m_subTypeConditions.size() && m_subTypeConditions[index] ? &*m_subTypeConditions[index] : nullptr;
}

std::vector<ItemSlotCondition> WargearAdvisor::GetConditions(ItemSlot slot) const {
    std::vector<ItemSlotCondition> conditions;
    for (const auto& condition : m_subTypeConditions)
        if (condition && condition->m_slot == slot) conditions.push_back(*condition);
    return conditions;
}

void WargearAdvisor::Refresh(bool evaluateActions) {
    if (m_conditionsExist) {
        AssessAllItems();
        UpdateEntryCheck();
        RebuildRequirements();
    } else {
        m_evaluations.clear();
    }
    m_lowestGearScoreEquippedItem = GameData::GetInstance().GetInventory().GetWorstEquippedItem();
    if (evaluateActions) EvaluateActions();
}

void WargearAdvisor::AssessItemForMissionEntry(InventoryItem& item) {
    bool satisfies = false, upgradable = false;
    if (const Conditions* conditions = GetSelectedConditions()) {
        const ItemSlotCondition* own = conditions->GetSubTypeCondition(item.GetSubType());
        satisfies =
            own ? item.CalcGearScore() >= own->m_gearScore : !conditions->GetLowestSlotCondition(item.GetSlot());
        upgradable = own && !satisfies && item.CanBeUpgradedToGearScore(own->m_gearScore);
    }
    item.SetSatisfiesMissionEntryConditions(satisfies);
    item.SetCanBeUpgradedToSatisfyEntryConditions(upgradable);
}

void WargearAdvisor::AssessAllItems() {
    m_slotWhichCanBeUpgradedToUnlockMission = ItemSlot::None;
    if (!GetSelectedConditions()) return;

    const Inventory& inventory = GameData::GetInstance().GetInventory();
    for (const ItemPtr& item : inventory.GetAllItems()) AssessItemForMissionEntry(*item);

    const auto onlyAnUpgradeHelps = [&](ItemSlot slot) {
        const ItemList items = inventory.GetItemListForSlot(slot, /*includeEquipped*/ true, /*sort*/ false);
        return std::ranges::none_of(items, &InventoryItem::GetSatisfiesMissionEntryConditions) &&
               std::ranges::any_of(items, &InventoryItem::CanBeUpgradedToSatisfyEntryConditions);
    };
    const auto found = std::ranges::find_if(kWornSlots, onlyAnUpgradeHelps);
    if (found != kWornSlots.end()) m_slotWhichCanBeUpgradedToUnlockMission = *found;
}

void WargearAdvisor::UpdateEntryCheck() {
    const GameData& data = GameData::GetInstance();
    const Conditions* conditions = GetSelectedConditions();
    m_playerCanEnterMission =
        conditions && data.GetPlayerData().GetGearScore() >= conditions->GetRequiredGearScore() &&
        std::ranges::all_of(data.GetInventory().GetEquippedItems(), &InventoryItem::GetSatisfiesMissionEntryConditions);
}

void WargearAdvisor::RebuildRequirements() {
    const ItemPtr selected = GetCurrentRequirementItem();
    m_evaluations.clear();
    m_currentEvaluation = -1;
    for (const ItemPtr& item : GameData::GetInstance().GetInventory().GetEquippedItems()) {
        const ItemSlotCondition* easiest = GetLowestSlotCondition(item->GetSlot());
        if (!easiest || DoesItemPassSlotRequirement(*item)) continue;
        if (item == selected) m_currentEvaluation = GetNumRequirementsRemaining();
        m_evaluations.push_back({item, *easiest, item->CalcGearScore()});
    }
}

const WargearAdvisorEvaluation* WargearAdvisor::GetCurrentRequirement() const {
    const bool exists = m_currentEvaluation >= 0 && m_currentEvaluation < GetNumRequirementsRemaining();
    return exists ? &m_evaluations[m_currentEvaluation] : nullptr;
}

ItemPtr WargearAdvisor::GetCurrentRequirementItem() const {
    const WargearAdvisorEvaluation* requirement = GetCurrentRequirement();
    return requirement ? requirement->m_item : nullptr;
}

int WargearAdvisor::FindRequirement(ItemSlot slot) const {
    for (int i = 0; i < GetNumRequirementsRemaining(); ++i)
        if (m_evaluations[i].m_item->GetSlot() == slot) return i;
    return -1;
}

void WargearAdvisor::ChangeCurrentRequirement(int requirementIndex, bool evaluateActions) {
    const ItemSlotCondition& condition = m_evaluations.at(requirementIndex).m_condition;
    m_currentEvaluation = requirementIndex;
    m_templateSubType = condition.m_subType;
    m_templateSlotFilter = condition.m_slot;
    if (evaluateActions) EvaluateActions();
}

void WargearAdvisor::ChangeCurrentRequirement(ItemSlot slot, bool evaluateActions) {
    if (const int index = FindRequirement(slot); index >= 0) return ChangeCurrentRequirement(index, evaluateActions);

    const ItemPtr worn =
        slot == ItemSlot::None ? nullptr : GameData::GetInstance().GetInventory().GetEquippedItem(slot);
    m_currentEvaluation = -1;
    m_templateSubType = worn ? worn->GetSubType() : ItemSubType::None;
    m_templateSlotFilter = ItemSlot::None;
    if (evaluateActions) EvaluateActions();
}

void WargearAdvisor::SetUpForQuest(ItemSubType subType) {
    m_templateSubType = subType;
    m_templateSlotFilter = ItemSlot::None;
    m_preSelectedPipelineIndex = -1;
}

bool WargearAdvisor::DoesItemPassSlotRequirement(const InventoryItem& item) const {
    const ItemSlotCondition* condition = GetCondition(item.GetSubType());
    return !condition || item.CalcGearScore() >= condition->m_gearScore;
}

const ItemSlotCondition* WargearAdvisor::GetLowestSlotCondition(ItemSlot slot) {
    const Conditions* conditions = GetSelectedConditions();
    return conditions ? conditions->GetLowestSlotCondition(slot) : nullptr;
}

ItemSubType WargearAdvisor::GetMostSuitableSubTypeForSlot(ItemSlot slot) {
    const ItemSlotCondition* easiest = GetLowestSlotCondition(slot);
    return easiest ? easiest->m_subType : ItemSubType::None;
}

int WargearAdvisor::GetTargetGearScore(ItemSubType subType) const {
    const ItemSlotCondition* own = GetCondition(subType);
    return own && DoesRequirementExistForSlot(own->m_slot) ? own->m_gearScore : 0;
}
