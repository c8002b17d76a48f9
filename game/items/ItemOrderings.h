#pragma once

#include <algorithm>

#include "game/items/Forward.h"

// The orders in which items are saved and listed. `Compare` is negative when `a` goes first, 0 for a tie.

// Worn items, other items, crates; in each group by level, then quality, highest first.
struct InventoryItemComparerForSave {
    int Compare(const InventoryItem& a, const InventoryItem& b) const;
};

// Highest first.
struct GearScoreItemComparer {
    int Compare(const InventoryItem& a, const InventoryItem& b) const;
};

// By quality, then level, lowest first: the best is opened last.
struct CrateOpeningOrderComparer {
    int Compare(const InventoryItem& a, const InventoryItem& b) const;
};

// What would get the knight into the mission, if that is asked; then worn items, weapons before armour, the strongest.
struct UpgradingOrderComparer {
    int Compare(const InventoryItem& a, const InventoryItem& b) const;

    bool m_missionRequirements = false;
};

// Spare items before worn ones, then weapons before armour, the weakest first.
struct CraftingOrderComparer {
    int Compare(const InventoryItem& a, const InventoryItem& b) const;
};

// The nearest to a gear score first.
struct TargetGearScoreOrderComparer {
    int Compare(const InventoryItem& a, const InventoryItem& b) const;

    int m_target = 0;
};

// Ties keep their order, so that a list does not shuffle before the player's eyes.
void SortItems(ItemList& items, const auto& comparer) {
    std::ranges::stable_sort(items, [&](const ItemPtr& a, const ItemPtr& b) { return comparer.Compare(*a, *b) < 0; });
}
