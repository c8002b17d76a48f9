/*
 * Keeps the store's items and the date of the last real-money purchase in one PerRun object that
 * the static methods share, so the lookups can hand out pointers into its list.
 */
#pragma once

#include <algorithm>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/PerRun.h"
#include "game/foundation/data/DateTime.h"
#include "game/services/purchases/AS_IAPItem.h"

// What the store sells, and what the player has bought for real money. Without a store there are no products.
class ZRIAPs {
public:
    // Replaces the whole list, so pointers from GetItem and GetCurrentIAPList must not be kept
    // across this call.
    static void SetStoreData(std::vector<AS_IAPItem> items) { PerRun<ZRIAPs>().m_items = std::move(items); }
    static bool IsStoreDataAvailable() { return !PerRun<ZRIAPs>().m_items.empty(); }
    static const AS_IAPItem* GetItem(std::string_view storeID, bool /*skipSuffixProcessing*/) {
        const auto& items = PerRun<ZRIAPs>().m_items;
        const auto found = std::ranges::find(items, storeID, &AS_IAPItem::StoreID);
        return found == items.end() ? nullptr : &*found;
    }

    // One shared bit is enough: types 6 takes an item of Type 2, types 5 does not, and types 0
    // finds nothing.
    static std::vector<const AS_IAPItem*> GetCurrentIAPList(int types) {  // of AS_IAPItem::IAPType
        std::vector<const AS_IAPItem*> found;
        for (const AS_IAPItem& item : PerRun<ZRIAPs>().m_items)
            if (item.Type & types) found.push_back(&item);
        return found;
    }

    static bool APurchaseHasBeenMade() { return PerRun<ZRIAPs>().m_lastPurchaseMadeDate.has_value(); }
    // Without a purchase this is a default DateTime; APurchaseHasBeenMade tells the two cases
    // apart.
    static DateTime GetLastPurchaseDate() {
        return PerRun<ZRIAPs>().m_lastPurchaseMadeDate.value_or(DateTime());
    }  // UTC
    static void SetLastPurchaseDate(DateTime date) { PerRun<ZRIAPs>().m_lastPurchaseMadeDate = date; }
    static void Update() {}
    static void GrantUnfulfilledProducts() {}
    static void RefreshCurrentIAPList(bool /*force*/) {}

private:
    std::vector<AS_IAPItem> m_items;
    std::optional<DateTime> m_lastPurchaseMadeDate;
};
