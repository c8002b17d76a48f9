#include "game/gamedata/hub/GameDataLevelEntryConditions.h"

#include <algorithm>
#include <iterator>

#include "engine/math/Math.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/WargearDatabase.h"

GameDataLevelEntryConditions::GameDataLevelEntryConditions(pugi::xml_node element)
    : m_requiredGearScore(XmlUtil::GetInt(element, "ArmourTotal")) {
    bool namesArmour = false;
    for (const WargearItemDef& def : WargearDatabase::GetItemDefs()) {
        const int gearScore = XmlUtil::GetInt(element, std::string(EnumName(def.subType)).c_str());
        if (gearScore <= 0) continue;
        m_slotConditions.push_back({def.subType, def.slot, gearScore});
        namesArmour |= !InventoryItem::SlotIsWeapon(def.slot);
    }

    int sum = 0;
    for (ItemSlot slot : kWornSlots)
        if (const ItemSlotCondition* lowest = GetLowestSlotCondition(slot))
            sum = SaturatingAdd(sum, lowest->m_gearScore);

    if (namesArmour || sum >= m_requiredGearScore)
        m_requiredGearScore = sum;
    else
        SpreadOverArmour(m_requiredGearScore - sum);
}

void GameDataLevelEntryConditions::SpreadOverArmour(int missing) {
    int slotsLeft = 6;
    for (const WargearItemDef& def : WargearDatabase::GetItemDefs()) {
        if (InventoryItem::SlotIsWeapon(def.slot) || slotsLeft == 0) continue;
        const int share = Math::TruncateToInt(static_cast<float>(missing) / static_cast<float>(slotsLeft--) + 0.5f);
        m_slotConditions.push_back({def.subType, def.slot, share});
        missing -= share;
    }
}

std::vector<ItemSlotCondition> GameDataLevelEntryConditions::GetSlotConditions(ItemSlot slot) const {
    std::vector<ItemSlotCondition> found;
    std::ranges::copy_if(m_slotConditions, std::back_inserter(found),
                         [slot](const ItemSlotCondition& c) { return c.m_slot == slot; });
    return found;
}

const ItemSlotCondition* GameDataLevelEntryConditions::GetLowestSlotCondition(ItemSlot slot) const {
    const ItemSlotCondition* lowest = nullptr;
    for (const ItemSlotCondition& condition : m_slotConditions)
        if (condition.m_slot == slot && (!lowest || condition.m_gearScore < lowest->m_gearScore)) lowest = &condition;
    return lowest;
}

const ItemSlotCondition* GameDataLevelEntryConditions::GetSubTypeCondition(ItemSubType subType) const {
    const auto found = std::ranges::find(m_slotConditions, subType, &ItemSlotCondition::m_subType);
    return found == m_slotConditions.end() ? nullptr : &*found;
}

ItemSubType GameDataLevelEntryConditions::GetSubTypeForAutoLoadout(ItemSlot slot, ItemSubType fallback) const {
    const ItemSlotCondition* lowest = GetLowestSlotCondition(slot);
    return lowest ? lowest->m_subType : fallback;
}
