/*
 * Tests which sale parameters are accepted, how a sale changes the id under which a product is
 * sold, and what ends it. Sales come in through `ProcessSaleParams` and take one of three slots:
 * broad, targeted or multiplayer. The tests read those slots and the packs' `StoreConnectID`,
 * which ends in "_base" when no sale applies. `OnLoadSuccess` brings in the saved state again and
 * so drops sales that were not saved.
 */
#include "game/services/purchases/IAPSaleManager.h"
#include "tests/game/services/purchases/PurchaseWorld.h"

namespace sales_test {

struct Sales : PurchaseWorld {
    static IAPSaleManager& Manager() { return IAPSaleManager::GetInstance(); }
};

TEST_F(Sales, WhatMakesNoSenseIsDropped) {
    // The clock of the test world must lie between these two, or the cases that use them would
    // turn round.
    const std::string later = "2026-06-03 12:00:00", past = "2026-05-01 12:00:00";
    using Params = IAPSaleManager::SaleParams;
    // Without a named slot, "bigsale" goes to the broad one and "sale" to the targeted one.
    // Exactly one of duration and end date has to be given, and the filter must fit some product.
    const struct {
        Params params;
        const char* slot;  // none: dropped
    } cases[] = {
        {{{"itemfilter", "gold"}, {"saletype", "bigsale"}, {"enddate", later}}, "B"},
        {{{"itemfilter", "gold"}, {"saletype", "sale"}, {"durationmins", "60"}}, "T"},
        {{{"itemfilter", "pack_valor"}, {"saletype", "sale"}, {"durationmins", "60"}, {"slot", "multiplayer"}}, "M"},
        {{{"itemfilter", "gold"}, {"saletype", "sale"}, {"durationmins", "60"}, {"slot", "broad"}}, ""},
        {{{"itemfilter", "gold"}, {"saletype", "sale"}, {"durationmins", "60"}, {"enddate", later}}, ""},
        {{{"itemfilter", "gold"}, {"saletype", "sale"}}, ""},
        {{{"itemfilter", "gold"}, {"saletype", "sale"}, {"durationmins", "an hour"}}, ""},
        {{{"itemfilter", "gold"}, {"saletype", "cheap"}, {"durationmins", "60"}}, ""},
        {{{"itemfilter", "gold"}, {"saletype", "sale"}, {"enddate", past}}, ""},
        {{{"itemfilter", "swans"}, {"saletype", "sale"}, {"enddate", later}}, ""},
        {{{"saletype", "sale"}, {"enddate", later}}, ""},
        {{}, ""}};
    for (const auto& [params, slot] : cases) {
        // Empties the slots; otherwise a sale from the case before could be mistaken for the one
        // under test.
        Hub().OnLoadSuccess();
        Manager().ProcessSaleParams(params);
        // Letters are collected rather than one slot checked, so a sale that landed in two would
        // show as "BT" and fail.
        std::string taken;
        if (Manager().GetCurrentBroadSale()) taken += "B";
        if (Manager().GetCurrentTargetedSale()) taken += "T";
        if (Manager().GetCurrentMultiplayerSale()) taken += "M";
        EXPECT_EQ(taken, slot) << testing::PrintToString(params);
    }
}

TEST_F(Sales, AProductOnSaleIsSoldUnderAnotherIdUntilTheSaleEnds) {
    AS_IAPItem& gold = Pack("gold_medium");
    EXPECT_EQ(gold.StoreConnectID(), "gold_medium_base");
    Manager().ProcessSaleParams({{"itemfilter", "gold"}, {"saletype", "bigsale"}, {"durationmins", "60"}});
    EXPECT_EQ(gold.StoreConnectID(), "gold_medium_bigsale");
    EXPECT_EQ(gold.GetSalePercentOff(), 50);
    // The word "gold" is in this id too, yet its price is not lowered.
    EXPECT_EQ(Pack("gold_small").GetSalePercentOff(), 0);
    const int before = Gold();
    Buy("gold_medium");
    // The sale changes the price and the id, not the contents: it is still 600 gold.
    EXPECT_EQ(Gold(), before + 600);

    SaveAndRestart();
    EXPECT_EQ(Pack("gold_medium").StoreConnectID(), "gold_medium_bigsale");
    // The sale was to last 60 minutes, and the restart must not have given it new time.
    Pass(TimeSpan::FromHours(1));
    Manager().RefreshLoadedSales();
    EXPECT_EQ(Pack("gold_medium").StoreConnectID(), "gold_medium_base");
    // The saved traces go as well, or a later load could find the sale that has ended.
    EXPECT_FALSE(Store().ContainsKey("SaleT_enddate"));
}

TEST_F(Sales, OnlyTheMultiplayerSaleOutlastsAnewAskingOfTheServer) {
    Manager().GenerateMultiplayerIAPSale();
    Manager().ProcessSaleParams({{"itemfilter", "ore"}, {"saletype", "sale"}, {"durationmins", "60"}});
    Manager().KillAllSales();
    EXPECT_FALSE(Manager().GetCurrentTargetedSale());
    EXPECT_EQ(Pack("ore_medium").StoreConnectID(), "ore_medium_base");
    // Of the two running sales only the targeted one was ended, so the valour packs keep their
    // sale id.
    EXPECT_EQ(Pack("pack_valor_small").StoreConnectID(), "pack_valor_small_sale");
    // By now the multiplayer sale has run out by itself, and then `KillAllSales` clears it too.
    Pass(TimeSpan::FromHours(49));
    Manager().KillAllSales();
    EXPECT_FALSE(Manager().GetCurrentMultiplayerSale());
}

TEST_F(Sales, AnotherSavedGameBringsItsOwnSales) {
    for (const char* filter : {"gold", "ore"})  // the second finds its slot taken: it lowers prices, and is not kept
        Manager().ProcessSaleParams({{"itemfilter", filter}, {"saletype", "sale"}, {"durationmins", "60"}});
    EXPECT_EQ(Manager().GetCurrentTargetedSale()->DEV_GetItemCode(), "gold");
    EXPECT_EQ(Pack("ore_medium").StoreConnectID(), "ore_medium_sale");
    Hub().OnLoadSuccess();  // neither was ever saved
    EXPECT_FALSE(Manager().GetCurrentTargetedSale());
    EXPECT_EQ(Pack("gold_medium").StoreConnectID(), "gold_medium_base");
    // The ore sale never held a slot, so its lowered price has to be undone without a sale to look
    // it up by.
    EXPECT_EQ(Pack("ore_medium").StoreConnectID(), "ore_medium_base");
}

}  // namespace sales_test
