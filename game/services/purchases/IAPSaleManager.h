#pragma once

#include <optional>
#include <string>

#include "engine/core/PerRun.h"

struct IAPSale {
    bool IsThemed = false;
};

// The sales in the shop. Without a store there are none.
class IAPSaleManager {
public:
    static std::optional<IAPSale>& GetCurrentBroadSale() { return PerRun<IAPSaleManager>().m_broadSale; }
    static void RefreshLoadedSales() {}
    static void RemoveExpiredSales() {}
    static void KillAllSales() { GetCurrentBroadSale().reset(); }
    static void CreateMultiplayerSale() {}
    static std::string GetStateText() { return GetCurrentBroadSale() ? "A broad sale is on" : "No sales"; }

private:
    std::optional<IAPSale> m_broadSale;
};

// The packs that are on offer for a while.
class IAPPackManager {
public:
    static void CheckForExpiredDeals() {}
};
