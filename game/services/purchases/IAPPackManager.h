#pragma once

#include <string_view>

#include "game/services/purchases/AS_IAPItem.h"

// The packs that are on offer for a while.
class IAPPackManager {
public:
    static void CheckForUnlockedDeals();
    static void UnlockMultiplayerPurchases();  // those that wait for a number of matches
    static void CheckForExpiredDeals();        // in every frame of the front end; warns the player in time
    static void CreateDealExpiryNotification(std::string_view message);

    static AS_IAPItem* GetLastChanceDeal();  // one that has run out unbought; none otherwise
    static void ClearLastChanceDeal();       // it was declined: no other comes in this run
    static AS_IAPItem* GetCurrentPackDeal();
    static AS_IAPItem* GetDefaultDeal(AS_IAPItem::IAPType type);
    static AS_IAPItem* GetRandomDefaultDeal();
};
