#pragma once

#include <string_view>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/items/Forward.h"

class UnlockDef;

// One side of an exchange.
struct AnalyticsProducts {
    void AddVirtualCurrency(ECurrencyType, int /*amount*/) {}
    void AddConsumable(EConsumable, int /*count*/) {}
};
struct AnalyticsTransaction {};  // what the player gave, and what for

// Puts the game's things into the form in which Analytics records them.
class AnalyticsHelper {
public:
    static AnalyticsProducts CreateProducts(const RewardList&, const RewardPtr& /*token*/) { return {}; }
    static AnalyticsProducts CreateIndexedProducts(const RewardList&) { return {}; }
    static AnalyticsProducts CreateProducts(const ItemList&) { return {}; }
    static AnalyticsProducts CreateCustomisationItem(const UnlockDef&) { return {}; }
    static AnalyticsTransaction CreateReceiveTransaction(std::string_view /*name*/, std::string_view /*missionName*/,
                                                         const AnalyticsProducts& /*received*/) {
        return {};
    }
    static AnalyticsTransaction CreateSaleTransaction(std::string_view /*name*/, std::string_view /*productID*/,
                                                      const AnalyticsProducts& /*spent*/, ECurrencyType,
                                                      int /*amount*/) {
        return {};
    }
    static AnalyticsTransaction CreatePurchaseTransaction(std::string_view /*name*/, std::string_view /*productID*/,
                                                          std::string_view /*transactorID*/,
                                                          const AnalyticsProducts& /*spent*/,
                                                          const AnalyticsProducts& /*received*/) {
        return {};
    }
    static AnalyticsTransaction CreatePurchaseTransaction(std::string_view /*name*/, std::string_view /*productID*/,
                                                          ECurrencyType, int /*amount*/,
                                                          const AnalyticsProducts& /*received*/) {
        return {};
    }
};
