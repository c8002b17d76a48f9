#pragma once

#include <optional>
#include <vector>

#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

class GameDataChallenge;
class LootDef;

// One kind of item that loot can be.
class LootDroppable {
public:
    LootDroppable(ItemSlot slot, ItemSubType subtype, float baseWeight, bool isWeapon, ItemQuality minQuality)
        : m_slot(slot), m_subtype(subtype), m_baseweight(baseWeight), m_isWeapon(isWeapon), m_minQuality(minQuality) {}

    void FindCurrentBestItem();
    void RecalcWeight(ItemQuality quality, float averageBestGearScore);

    float GetWeight() const { return m_currweight; }
    ItemSlot GetSlot() const { return m_slot; }
    ItemSubType GetSubType() const { return m_subtype; }
    bool IsWeapon() const { return m_isWeapon; }
    bool IsArmor() const { return !m_isWeapon; }
    int GetCurrentBestItemGearScore() const;  // 0 when the player has none

private:
    ItemSlot m_slot;
    ItemSubType m_subtype;
    float m_baseweight;
    bool m_isWeapon;
    ItemQuality m_minQuality;
    float m_currweight = 0;
    ItemPtr m_currentBestItem;
};

// Decides what destroyed enemies drop: whether, how good, and of which kind, favouring what the player lacks.
// After a dry spell a pity timer gives a Masterwork crate. No roll can be repeated from a seed.
class LootDrops {
public:
    static constexpr float k_fMaxWeightBoostForLowOrEmptySlot = 2;

    LootDrops();
    static LootDrops& GetInstance();

    void OnLevelStart(const GameDataChallenge& chal);
    float GetGlobalItemDropScale() const { return m_globalItemDropRateScale; }
    ItemPtr DoLootRoll(const LootDef& def, int iLevel);  // an unopened crate, or none

    // `firstTime` searches the inventory anew, which is too slow for every kill.
    void RecalcWeights(bool firstTime, ItemQuality qual);
    const std::vector<LootDroppable>& GetDroppables() const { return m_Droppables; }
    const LootDroppable* PickWeightedRandomDroppable() const;
    const LootDroppable* PickWeightedRandomDroppable_Weapon() const;
    const LootDroppable* PickWeightedRandomDroppable_Armor() const;
    static ItemPtr GenerateItemCrate(const LootDroppable& drp, int iLevel, ItemQuality eQual, bool isPVPCrate);

private:
    const LootDroppable* Pick(bool (*takesPart)(const LootDroppable&)) const;
    std::optional<ItemQuality> RollQuality(const LootDef& def, int itemLevel) const;

    std::vector<LootDroppable> m_Droppables;
    float m_globalItemDropRateScale = 1;
};
