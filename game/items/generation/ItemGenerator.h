#pragma once

#include <string>
#include <string_view>

#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

class ZRRandom;

// A named item, as the item database lists it.
struct ItemDatabaseItem {
    std::string m_name;  // a text id
    ItemSlot m_slot = ItemSlot::None;
};

// One shape of weapon that can be generated.
struct WeaponTemplate {
    ItemSlot m_slot = ItemSlot::None;
    ItemSubType m_subType = ItemSubType::None;
};

// Makes every new item: random ones, named ones and the contents of crates. Each is null when nothing can be made.
// Without a seeded source it draws from its own. Sub-type None is any; a `statBias` of 0 is none.
class ItemGenerator {
public:
    virtual ~ItemGenerator() = default;

    virtual ItemPtr GenerateItem(ItemSlot, ItemQuality, int /*level*/, ItemSubType, ZRRandom* /*seededRNG*/,
                                 char /*statBias*/, bool /*allowNamedItems*/, float /*pvpItemChance*/) {
        return nullptr;
    }
    virtual ItemPtr GenerateItemFromCrate(const ItemPtr& /*crate*/, ZRRandom* /*seededRNG*/) { return nullptr; }
    virtual ItemPtr GenerateNamedItem(std::string_view /*id*/, int /*level*/, bool /*assertOnFailure*/,
                                      ZRRandom* /*seededRNG*/) {
        return nullptr;
    }
    virtual ItemPtr GenerateNamedItem(std::string_view /*id*/, int /*level*/, ItemQuality, bool /*assertOnFailure*/,
                                      ZRRandom* /*seededRNG*/) {
        return nullptr;
    }
    virtual const ItemDatabaseItem* GetNamedItemTemplate(std::string_view /*id*/) const { return nullptr; }
    virtual const WeaponTemplate* GetWeaponTemplate(std::string_view /*id*/) const { return nullptr; }
    virtual void UpgradeItem(InventoryItem&, int /*numLevels*/) {}
};
