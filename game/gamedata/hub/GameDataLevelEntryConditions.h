#pragma once

#include <vector>

#include "game/items/ItemEnums.h"

namespace pugi {
class xml_node;
}

struct ItemSlotCondition {
    ItemSubType m_subType;
    ItemSlot m_slot;
    int m_gearScore;
};

// The gear that a knight should bring to a challenge.
class GameDataLevelEntryConditions {
public:
    GameDataLevelEntryConditions() = default;
    explicit GameDataLevelEntryConditions(pugi::xml_node element);

    int GetRequiredGearScore() const { return m_requiredGearScore; }
    std::vector<ItemSlotCondition> GetSlotConditions(ItemSlot slot) const;
    const ItemSlotCondition* GetLowestSlotCondition(ItemSlot slot) const;
    const ItemSlotCondition* GetSubTypeCondition(ItemSubType subType) const;
    ItemSubType GetSubTypeForAutoLoadout(ItemSlot slot, ItemSubType fallback) const;

private:
    void SpreadOverArmour(int missing);

    int m_requiredGearScore = 0;
    std::vector<ItemSlotCondition> m_slotConditions;
};
