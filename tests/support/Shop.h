#pragma once

#include <vector>

#include "game/gamedata/hub/GameData.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/services/purchases/ZRStoreManager.h"

// Puts these packs on sale in place of the game's own.
inline void Stock(std::vector<AS_IAPItem> packs) {
    AshreaverIAPs& catalogue = *GameData::GetInstance().IAPCollection();
    catalogue.IAPList = std::move(packs);
    catalogue.Initialise();
}

// A pack that costs gold, so that it needs no store.
inline AS_IAPItem PackForGold(std::string id, int price) {
    AS_IAPItem pack;
    pack.StoreID = std::move(id);
    pack.Type = AS_IAPItem::IAPType::Boost;
    pack.PackName = "STR_SCREEN_SHOP";
    pack.Consumable = pack.InGamePurchase = true;
    pack.InGameCurrencyCostType = ECurrencyType::Hard;
    pack.InGameCurrencyCost = price;
    return pack;
}

inline void HoldMonthlyPass(bool isHeld = true) {
    using enum StoreSubscription::Answer;
    ZRStoreManager::GetInstance().SetMonthlyPassInfo(
        StoreSubscription{.isSubscribed = True, .isExpired = isHeld ? False : True, .isCancelled = False});
}
