#pragma once

#include <string>
#include <vector>

#include "game/items/generation/LootData.h"

class ItemGenerator;
struct ItemDatabaseItem;

// A family of names for one slot.
struct ArmorItemGeneratorSlotName {
    ItemSlot eSlot;
    std::string strID;  // a text id in which "{0}" stands for "01", "02" and so on
    int iNameCount;
};

struct ArmorItemGeneratorPrefix {
    int iMinLevel;
    int iMaxLevel;
    std::string strTextID;
    std::string strAllowedQualities;
};

// Makes helms, carapaces, pauldrons, chests and legs, from the words of "LootSystem/ArmorItemGenerator".
class ArmorItemGenerator {
public:
    explicit ArmorItemGenerator(const ItemGenerator& parent);

    ItemPtr GenerateItem(ItemSlot slot, ItemQuality quality, int level, ZRRandom& seededRNG, bool itemIsPVP,
                         char statBias) const;
    ItemPtr GenerateNamedItem(const ItemDatabaseItem& entry, int level, ItemQuality quality, ZRRandom& seededRNG) const;
    void UpgradeItem(InventoryItem& item, int numLevels) const;

private:
    void ChooseName(InventoryItem& item, ZRRandom& seededRNG) const;
    void ChoosePrefix(InventoryItem& item, ZRRandom& seededRNG) const;

    const ItemGenerator& m_ItemGenerator;
    std::vector<ArmorItemGeneratorSlotName> m_SlotNames;
    std::vector<ArmorItemGeneratorPrefix> m_Prefixes;
    ItemGeneratorSuffixes m_Suffixes;
};
