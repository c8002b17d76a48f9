#pragma once

#include <string>

// A pack that the store sells for real money.
struct AS_IAPItem {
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

    std::string StoreID;
};
