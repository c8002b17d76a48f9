#pragma once

#include "game/items/InventoryItem.h"

// What the guidance of the front end is told. Without guidance nobody listens.
class Intervention {
public:
    static void SetWargearSlotSelected(ItemSlot) {}
    static void SetWargearItemSelected(const ItemPtr&) {}
};
