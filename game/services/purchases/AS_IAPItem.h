/*
 * Holds what one pack contains and costs, with a lookup that turns a kind of consumable into the
 * pack's count of it.
 */
#pragma once

#include <string>

#include "game/gamedata/hub/GameDataEnums.h"

// A pack that the shop sells, for real money or for one of the game's currencies.
struct AS_IAPItem {
    // Each single type has a bit of its own, so a mask can stand for several: AllCurrencies is 1 +
    // 2 + 8 = 11, AllBundles is 16 + 32 + 64 + 128 = 240. Boost is in neither.
    enum IAPType : int {  // flags
        Unset = 0,
        SoftCurrency = 1,
        HardCurrency = 2,
        Boost = 4,
        ValorCurrency = 8,
        WargearBundle = 16,
        BoostBundle = 32,
        CosmeticBundle = 64,
        ValorBundle = 128,
        AllBundles = WargearBundle | BoostBundle | CosmeticBundle | ValorBundle,
        AllCurrencies = SoftCurrency | HardCurrency | ValorCurrency,
    };

    int GetConsumableCount(EConsumable kind) const {
        // Without a default case the compiler can warn when a new kind is missing here; the three
        // kinds that have no field give 0.
        switch (kind) {
        case EConsumable::Revive: return Revives;
        case EConsumable::BoostXP: return BoostXP;
        case EConsumable::BoostLoot: return BoostLoot;
        case EConsumable::BoostCurrency: return BoostCurrency;
        case EConsumable::BoostKnight: return BoostKnight;
        case EConsumable::Count:
        case EConsumable::Random:
        case EConsumable::Invalid: break;
        }
        return 0;
    }

    std::string StoreID;
    IAPType Type = Unset;
    std::string PackName;  // a text id
    int Revives = 0, BoostXP = 0, BoostLoot = 0, BoostCurrency = 0, BoostKnight = 0;
    // IAPSale passes over packs that have this set.
    bool InGamePurchase = false;
    ECurrencyType InGameCurrencyCostType = ECurrencyType::Hard;
    int InGameCurrencyCost = 0;
};
