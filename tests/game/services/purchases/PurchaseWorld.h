/*
 * The common ground for tests that buy something: a fixture whose store is ready to sell, and
 * helpers that order an outcome, buy and close the dialog that follows. `SetUp` waits for the
 * store's data, since `Pack` and `Buy` rely on it.
 */
#pragma once

#include "game/gamedata/records/GameDataConsumables.h"
#include "game/services/purchases/ZRIAPs.h"
#include "tests/game/ui/actions/ActionWorld.h"
#include "tests/support/Shop.h"

// A player on "Home", and a store that sells without asking.
struct PurchaseWorld : ActionWorld {
    void SetUp() override {
        ActionWorld::SetUp();
        PlayLines("service store succeed");
        ASSERT_TRUE(world.PlayUntil([] { return Purchases().IsStoreDataAvailable(); }));
    }
    static ZRIAPs& Purchases() { return ZRIAPs::GetInstance(); }
    // The id must be a known one, as the result is dereferenced; an item of another type makes the
    // cast throw.
    static AS_IAPItem& Pack(std::string_view id) { return dynamic_cast<AS_IAPItem&>(*Purchases().GetItem(id)); }
    static int Gold() { return Profile().GetCurrency(ECurrencyType::Hard); }
    static void Acknowledge() {
        PlayLines(
            "wait dialog Purchasing \n wait reachable DefaultDialog/Panel/Buttons/ButtonB \n tap ButtonB \n "
            "wait no dialog");
    }
    static void Buy(std::string_view id) {
        UIActions::ShopPurchase(id);
        Acknowledge();
    }
    static void Order(const std::string& outcome) { PlayLines("service store " + outcome); }
};
