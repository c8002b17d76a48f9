#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/items/generation/LootData.h"

class ItemGenerator;

// How a named weapon departs from its template in one value: "+5", "-5", "*2" or "x2", or a number that replaces it.
struct ItemDatabaseStatModifier {
    enum class ModifierOp { Replace, Add, Sub, Mul };

    // None for an attribute that is missing or empty, and, with an error, for one that holds no number.
    static std::optional<ItemDatabaseStatModifier> CreateFromXml(pugi::xml_node element, const char* name);
    float Modify(float stat) const;

    ModifierOp m_eOp;
    float m_value;
};

// A hand-made item.
struct ItemDatabaseItem {
    bool IsPVP() const { return HasPVPStat(m_statDistribution); }
    ItemQuality GetDefaultQuality() const;  // the first of its qualities; Mythical counts as Common here
    bool IsWeapon() const;                  // a shield is none

    std::string m_id;
    ItemSlot m_slot = ItemSlot::None;
    std::string m_qualities;  // digits, from 0 for Common
    std::string m_name;       // a text id
    bool m_randomDrop = true;
    int m_minLevel = 1;  // of a random drop
    int m_maxLevel = 50;
    std::string m_statDistribution;
    std::string m_setId = "t1";
    std::string m_primaryColor;
    std::string m_secondaryColor;
    std::string m_template;  // of a weapon or shield
    std::optional<ItemDatabaseStatModifier> m_damageModifier, m_speedModifier, m_capacityModifier, m_reloadTimeModifier,
        m_statBudgetModifier, m_blockModifier, m_blastRadiusModifier;
};

// The named items of "LootSystem/ItemDatabase". An entry that cannot be used is reported and left out.
class ItemDatabase {
public:
    explicit ItemDatabase(const ItemGenerator& parent);

    const std::vector<ItemDatabaseItem>& GetItems() const { return m_items; }  // in the order of the file
    const ItemDatabaseItem* FindItem(std::string_view itemID) const;
    // One that is fit to drop, or null. With a seeded source the pick follows from its state, and does not advance it.
    const ItemDatabaseItem* PickItem(ItemSlot slot, ItemSubType subType, ItemQuality quality, int level, bool isPVP,
                                     const ZRRandom* seededRNG = nullptr) const;

private:
    void AddItem(pugi::xml_node element);
    bool IsOfSubType(const ItemDatabaseItem& entry, ItemSubType subType) const;

    const ItemGenerator& m_itemGenerator;
    std::vector<ItemDatabaseItem> m_items;
};
