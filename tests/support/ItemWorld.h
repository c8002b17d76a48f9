/*
 * Builds items and crates directly, without the item generator, and provides a world with an
 * emptied inventory to put them in. A made item is not in the inventory until Give adds it.
 */
#pragma once

#include "game/gamedata/hub/GameData.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "tests/support/TestWorld.h"

// Its gear score is the level times 3 (Common) to 8 (Mythical).
inline ItemPtr MakeItem(ItemSubType subType, const ItemStats& stats = {}, ItemQuality quality = ItemQuality::Superior) {
    // The slot comes from the subtype's definition, which must exist, and the level from the
    // stats.
    auto item = std::make_shared<InventoryItem>(WargearDatabase::GetItemDef(subType)->slot, quality, stats.m_iLevel);
    item->SetSubType(subType);
    item->GetStats()->Copy(stats);
    return item;
}

inline ItemPtr MakeItem(ItemSubType subType, int level, ItemQuality quality = ItemQuality::Superior) {
    return MakeItem(subType, ItemStats{.m_iLevel = level}, quality);
}

inline ItemPtr MakeCrate(ItemSlot slot, int level, ItemQuality quality = ItemQuality::Superior) {
    auto crate = std::make_shared<InventoryItem>(slot, quality, level);
    crate->SetAsCrate(ItemCrateType::Weapon);
    return crate;
}

// A new game whose player owns nothing.
struct ItemWorld : TestWorld {
    ItemWorld() {
        // Walks a copy of the list, because removing items changes the original.
        for (const ItemPtr& item : ItemList(inventory.GetAllItems())) inventory.RemoveItem(item);
        inventory.EquipItem(nullptr);
    }

    ItemPtr Give(ItemPtr item) {
        inventory.AddItem(item);
        return item;
    }

    // Has to stay above the two references below: members are initialised in the order of
    // declaration, and both are taken from it.
    GameData& data = GameData::GetInstance();
    Inventory& inventory = data.GetInventory();
    KnightState& knight = *data.GetMainKnightState();
};
