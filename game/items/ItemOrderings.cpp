/*
 * Turns each item into a sort key and lets CompareByKey reduce the comparison of two keys to -1, 0
 * or 1. Most keys are tuples, which compare member by member, so a later member counts only when
 * those before it tie. As false sorts before true, a flag is negated when the items that have it
 * should lead, and Descending negates numbers whose highest should lead.
 */
#include "game/items/ItemOrderings.h"

#include <cstdlib>
#include <tuple>

#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"

namespace {

// The item with the lower key goes first.
int CompareByKey(const InventoryItem& a, const InventoryItem& b, const auto& key) {
    const auto order = key(a) <=> key(b);
    // Keys 3 and 5 give 0 - 1 = -1, so the first item leads.
    return (order > 0) - (order < 0);
}

// Widening comes before the negation, so that even the lowest int has a valid opposite.
int64_t Descending(auto value) { return -static_cast<int64_t>(value); }

}  // namespace

int InventoryItemComparerForSave::Compare(const InventoryItem& a, const InventoryItem& b) const {
    return CompareByKey(a, b, [](const InventoryItem& item) {
        return std::tuple(!item.IsEquipped(), item.IsCrate(), Descending(item.GetLevel()),
                          Descending(item.GetQuality()));
    });
}

int GearScoreItemComparer::Compare(const InventoryItem& a, const InventoryItem& b) const {
    return CompareByKey(a, b, [](const InventoryItem& item) { return Descending(item.CalcGearScore()); });
}

int CrateOpeningOrderComparer::Compare(const InventoryItem& a, const InventoryItem& b) const {
    return CompareByKey(a, b, [](const InventoryItem& item) { return std::tuple(item.GetQuality(), item.GetLevel()); });
}

int UpgradingOrderComparer::Compare(const InventoryItem& a, const InventoryItem& b) const {
    return CompareByKey(a, b, [this](const InventoryItem& item) {
        // When missions are not asked about, this is false for each item, so the first member ties
        // and the worn flag decides.
        const bool opensMission = m_missionRequirements && item.CanBeUpgradedToSatisfyEntryConditions();
        return std::tuple(!opensMission, !item.IsEquipped(), Inventory::GetUpgradeSortOrder(item.GetSubType()),
                          Descending(item.CalcGearScore()));
    });
}

int CraftingOrderComparer::Compare(const InventoryItem& a, const InventoryItem& b) const {
    return CompareByKey(a, b, [](const InventoryItem& item) {
        return std::tuple(item.IsEquipped(), Inventory::GetUpgradeSortOrder(item.GetSubType()), item.CalcGearScore());
    });
}

int TargetGearScoreOrderComparer::Compare(const InventoryItem& a, const InventoryItem& b) const {
    // For a target of 100, scores 90 and 110 both give 10 and tie.
    return CompareByKey(
        a, b, [this](const InventoryItem& item) { return std::abs(int64_t{item.CalcGearScore()} - m_target); });
}
