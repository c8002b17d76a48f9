#include "game/gamedata/hub/GameDataLevelEntryConditions.h"

#include <algorithm>
#include <iterator>

#include "engine/math/Math.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/gamedata/hub/Saturate.h"
#include "game/items/InventoryItem.h" //@I
#include "game/items/knight/WargearDatabase.h" //@I

GameDataLevelEntryConditions::GameDataLevelEntryConditions(pugi::xml_node element)
    : m_requiredGearScore(XmlUtil::GetInt(element, "ArmourTotal")) {
    bool namesArmour = false; //@I
    for (const WargearItemDef& def : WargearDatabase::GetItemDefs()) { //@I
        const int gearScore = XmlUtil::GetInt(element, std::string(EnumName(def.subType)).c_str()); //@I
        if (gearScore <= 0) continue; //@I
        m_slotConditions.push_back({def.subType, def.slot, gearScore}); //@I
        namesArmour |= !InventoryItem::SlotIsWeapon(def.slot); //@I
    } //@I
 //@I
    int sum = 0; //@I
    for (ItemSlot slot : kWornSlots) //@I
        if (const ItemSlotCondition* lowest = GetLowestSlotCondition(slot)) sum = SaturatingAdd(sum, lowest->m_gearScore); //@I
 //@I
    if (namesArmour || sum >= m_requiredGearScore) //@I
        m_requiredGearScore = sum; //@I
    else //@I
        SpreadOverArmour(m_requiredGearScore - sum); //@I
}
 //@I
void GameDataLevelEntryConditions::SpreadOverArmour(int missing) { //@I
    int slotsLeft = 6; //@I
    for (const WargearItemDef& def : WargearDatabase::GetItemDefs()) { //@I
        if (InventoryItem::SlotIsWeapon(def.slot) || slotsLeft == 0) continue; //@I
        const int share = Math::TruncateToInt(static_cast<float>(missing) / static_cast<float>(slotsLeft--) + 0.5f); //@I
        m_slotConditions.push_back({def.subType, def.slot, share}); //@I
        missing -= share; //@I
    } //@I
} //@I

std::vector<ItemSlotCondition> GameDataLevelEntryConditions::GetSlotConditions(ItemSlot slot) const {
    std::vector<ItemSlotCondition> found;
    std::ranges::copy_if(m_slotConditions, std::back_inserter(found), [slot](const ItemSlotCondition& c) { return c.m_slot == slot; });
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
