/*
 * Follows purchases from the shop's buttons or a bare store answer to what the player owns in the
 * end. The tests cover refusals, late and repeated answers, restoring, the monthly pass and offers
 * that run out. Many order an outcome from the store, buy, and compare the goods with those
 * counted before; some call `PurchaseResult` themselves to send answers that the store would not
 * give at that moment. Clearing `PreviouslyPurchased` stands for a saved game that does not know
 * of a purchase.
 */
#include <gmock/gmock.h>

#include "engine/platform/Preferences.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/services/purchases/IAPPackManager.h"
#include "tests/game/services/purchases/PurchaseWorld.h"
#include "tests/support/RecordedEvents.h"

namespace purchases_test {

using Purchasing = PurchaseWorld;
using testing::ElementsAre;

constexpr std::string_view kStarter = "Vx9qAshreaver_Pack_Starter";

TEST_F(Purchasing, EveryProductGivesWhatIsInItAndARefusedOneNothing) {
    for (AS_IAPItem& pack : Hub().IAPCollection()->IAPList) {
        SCOPED_TRACE(pack.StoreID);
        // A locked pack could not be bought, and the test is meant to reach all of them.
        pack.LockedByGame = false;
        // The order of these counts must match `inPack` below, since the two are added up by
        // index.
        const auto owned = [&] {
            std::vector<int> counts{Profile().GetCurrency(ECurrencyType::Soft), Gold(),
                                    Profile().GetCurrency(ECurrencyType::ValourMedal)};
            for (EConsumable kind : {EConsumable::Revive, EConsumable::BoostXP, EConsumable::BoostLoot,
                                     EConsumable::BoostCurrency, EConsumable::BoostKnight})
                counts.push_back(Hub().GetConsumables().Get(kind)->GetCount());
            counts.push_back(Hub().GetInventory().GetNumNonCrates());
            return counts;
        };
        const std::vector<int> before = owned();
        if (!pack.InGamePurchase)
            for (const char* refusal : {"cancel", "PaymentDeclined"}) {
                Order(refusal);
                Buy(pack.GetUnSuffixedStoreID());
                EXPECT_EQ(owned(), before);
                EXPECT_FALSE(pack.PreviouslyPurchased);
            }
        Order("succeed");
        // A subscription is only tested for refusals here; what it pays out has its own tests
        // further down.
        if (pack.Subscription) continue;
        Buy(pack.GetUnSuffixedStoreID());
        std::vector<int> wanted = before;
        // The same nine places as in `owned`: three currencies, revives, four boosts, and wargear
        // by the number of items.
        const int inPack[] = {pack.SoftCurrency,  pack.HardCurrency, pack.ValorCurrency,
                              pack.Revives,       pack.BoostXP,      pack.BoostLoot,
                              pack.BoostCurrency, pack.BoostKnight,  static_cast<int>(pack.Items.size())};
        for (size_t i = 0; i < wanted.size(); ++i) wanted[i] += inPack[i];
        EXPECT_EQ(owned(), wanted);
        for (const AS_IAPItem::IAPUnlock& unlock : pack.Unlocks)
            EXPECT_TRUE(Hub().GetUnlockDefs().IsDefUnlocked(unlock.ID)) << unlock.ID;
        // Once bought, a pack stays on sale only if it can be used up.
        EXPECT_EQ(pack.IsAvailable(), pack.Consumable);
        pack.PreviouslyPurchased = false;  // or what takes an offer's place would not be sold
        EXPECT_TRUE(Purchases().IsStoreDataAvailable()) << "a refusal closed the shop";
    }
}

TEST_F(Purchasing, WhoBuysForGoldIsNoNewCustomerEither) {
    EXPECT_FALSE(Purchases().APurchaseHasBeenMade());
    Buy("revive_3");
    EXPECT_TRUE(Purchases().APurchaseHasBeenMade());
}

TEST_F(Purchasing, AnAnswerThatIsNotForThisPurchaseNeitherTakesNorStopsIt) {
    Order("pay-later");  // which leaves the purchase running for half a second
    int ended = 0;
    const auto buy = [&] {
        ASSERT_TRUE(Purchases().PurchaseProduct(Pack("gold_small"), [&](const PurchaseResponse&) { ++ended; }, {}));
    };
    const auto answer = [](std::string transaction, std::string product) {
        Purchases().PurchaseResult(
            {EPurchaseResult::Succeeded, "", std::move(transaction), "", "", std::move(product)});
    };
    const int gold = Gold();
    buy();
    // An unknown product gives nothing, although the answer reports a success.
    answer("1", "no_such_thing");
    EXPECT_EQ(Gold(), gold);
    // This product exists but is not the one being bought. It is paid for, so its 600 gold are
    // given, while the running purchase goes on waiting for its own answer.
    answer("2", "gold_medium_sale");
    EXPECT_EQ(Gold(), gold + 600);
    EXPECT_FALSE(Purchases().CanPurchase());
    EXPECT_EQ(ended, 0);
    // The product is recognised whatever the case of its letters.
    answer("3", "GOLD_SMALL");
    answer("3", "gold_small");  // handed over once more
    // 600 + 250 = 850: the second answer with transaction 3 adds no gold.
    EXPECT_EQ(Gold(), gold + 850);
    EXPECT_EQ(ended, 2);
    EXPECT_TRUE(Purchases().CanPurchase());

    buy();
    // An old transaction must not pass for the new purchase, though the product is the same. Only
    // transaction 4 brings the next 250, which makes 1100.
    answer("3", "gold_small");  // and again, while the same is bought a second time
    EXPECT_EQ(ended, 2);
    answer("4", "gold_small");
    EXPECT_EQ(Gold(), gold + 1100);
    EXPECT_EQ(ended, 3);
}

// After a pause the cloud's saved game counts as unread until the player is back on Home. Up to then the store goes on
// handing over the first one.
TEST_F(Purchasing, APackCanBeBoughtTwiceAfterAPause) {
    Visit({"Shop"});
    PlayLines("pause \n resume");
    const int gold = Gold();
    for (int i = 1; i <= 2; ++i) {
        // Each round must add its own 250. If the first transaction were taken for the second
        // purchase, the gold would stay at 250.
        Buy("gold_small");
        EXPECT_EQ(Gold(), gold + 250 * i);
    }
}

TEST_F(Purchasing, WhatThePlayerHasIsNotSoldAgainAtTheLowerPriceOfASale) {
    Buy("pack_cos_frost");
    PlayLines("call sale pack_cos_ xj_customisation");
    EXPECT_TRUE(Pack("pack_cos_frost").IsCurrentlyOnSale());
    // The refusal comes at once, as the return value, and the next check shows that it leaves no
    // purchase running.
    EXPECT_FALSE(Purchases().PurchaseProduct(
        Pack("pack_cos_frost"), [](const PurchaseResponse&) {}, [] {}));
    EXPECT_TRUE(Purchases().CanPurchase());
    // By way of the shop's button the same refusal has to reach the player as a message.
    UIActions::ShopPurchase("pack_cos_frost");
    PlayLines("wait text \"You own this already\"");
}

TEST_F(Purchasing, ASuccessAfterAFailureCountsAndALatePaymentArrives) {
    const int gold = Gold();
    Order("fail-then-succeed");
    std::vector<std::string> calls;
    // The failure that comes first must not use up these callbacks: they run once, in this order,
    // after the success.
    UIPurchaseHelper::PushPostPurchaseAction([&] { calls.emplace_back("completed"); },
                                             [&] { calls.emplace_back("read"); });
    Buy("gold_small");
    EXPECT_EQ(Gold(), gold + 250);
    EXPECT_THAT(calls, ElementsAre("completed", "read"));

    Order("pay-later");
    UIPurchaseHelper::PushPostPurchaseAction([&] { calls.emplace_back("never"); },
                                             [&] { calls.emplace_back("never"); });
    // The purchase ends without goods for now, so the gold stays at 250 above the start.
    Buy("gold_medium");
    EXPECT_EQ(Gold(), gold + 250);
    Order("pay");
    world.Play(1);
    // The late payment brings the 600 of the medium pack, 250 + 600 = 850, but does not run the
    // callbacks of the purchase that ended long before.
    EXPECT_EQ(Gold(), gold + 850);
    EXPECT_EQ(calls.size(), 2u);
}

TEST_F(Purchasing, ALatePaymentArrivesThoughTheSameWasBoughtForLessMeanwhile) {
    Order("pay-later");
    Buy("pack_recruit");
    Order("succeed");
    Buy(kStarter);
    // Counted after the cheaper pack has arrived, so that the difference below comes from the late
    // one alone.
    const int gold = Gold();
    Order("pay");
    world.Play(1);
    EXPECT_EQ(Gold(), gold + Pack("pack_recruit").HardCurrency);

    // Also into a new game.
    Pack("pack_recruit").PreviouslyPurchased = Pack(kStarter).PreviouslyPurchased = false;
    // With both flags cleared, restoring has to bring back the late pack as well as the one paid
    // for at once.
    UIActions::RestorePurchases();
    world.Play(3);
    EXPECT_TRUE(Pack("pack_recruit").PreviouslyPurchased && Pack(kStarter).PreviouslyPurchased);
}

TEST_F(Purchasing, AfterARefusedPurchaseTheWayLeadsHomeOnlyThisOnce) {
    Visit({"Profile"});
    Order("cancel");
    Buy("gold_small");
    PlayLines("wait screen Home");
    Visit({"Profile"});
    Order("succeed");
    Buy("gold_small");
    // A dialog that has nothing to do with the purchase is closed here. If the way home from the
    // refusal were still remembered, this would leave Profile.
    PlayLines(
        "open dialog DialogDef_NoConnectionGeneric \n wait dialog \n wait 1 \n tap ButtonA \n wait 1 \n expect screen "
        "Profile");
}

TEST_F(Purchasing, OfTwoThatWereRefusedBehindAnotherDialogOnlyTheLastIsToldOf) {
    Order("cancel");
    PlayLines("open dialog DialogDef_InventoryLimits \n wait dialog DialogDef_InventoryLimits");
    for (int purchase = 0; purchase < 2; ++purchase) {
        UIActions::ShopPurchase("gold_small");
        // The second purchase can only begin when the first has ended, though its dialog is still
        // held back by the open one.
        ASSERT_TRUE(world.PlayUntil([] { return Purchases().CanPurchase(); }));
    }
    ZRUIDialogManager::CloseCurrentDialogWrapper();
    // One dialog is closed, and for half a second no other may follow. A queue of both refusals
    // would show the second here.
    Acknowledge();
    PlayLines("wait 0.5 \n expect no dialog");
}

// Restoring

TEST_F(Purchasing, TheStoreIsAskedForWhatTheSavedGameLacks) {
    Buy("pack_cos_selvane");
    Pack("pack_cos_selvane").PreviouslyPurchased = false;  // as in a new game
    Visit({"Settings"});
    PlayLines("pause \n resume");  // from when on the cloud's saved game counts as unread
    const int gold = Gold();
    RecordedEvents events;
    UIActions::RestorePurchases();
    PlayLines(
        "wait dialog Restoring \n wait toast UISimpleNotification \n wait text Selvane \n "
        "wait reachable DefaultDialog/Panel/Buttons/ButtonB \n tap ButtonB \n wait no dialog");
    // The 500 gold of the pack come a second time because the flag was cleared, which makes the
    // game look as if it had never received them.
    EXPECT_EQ(Gold(), gold + 500);
    EXPECT_THAT(events.Take("transactionType"), ElementsAre("transaction RESTORE"));
    EXPECT_TRUE(world.PlayUntil([] { return !UIActions::IsRestorePurchasesInProgress(); }, 20));
    // Now the saved game knows the pack again, so the same request finds nothing and the gold
    // stays as it is.
    UIActions::RestorePurchases();
    PlayLines("wait toast UISimpleNotification \n wait text \"nothing to restore\"");
    EXPECT_EQ(Gold(), gold + 500);
}

TEST_F(Purchasing, APackThatIsPaidForAsARestoreEndsIsGivenWithIt) {
    ASSERT_TRUE(Purchases().RestoreCompletedTransactions());
    world.Play(1);  // the store has said that it is done
    AS_IAPItem& pack = Pack("pack_cos_selvane");
    // This success arrives between the store's last word and the reading of the restore events, so
    // it has to be taken in with them.
    Purchases().PurchaseResult({.Result = EPurchaseResult::Succeeded, .ProductID = pack.GetCurrentStoreID()});
    // Events are fetched until the restore is over. The assertion ends the loop if none is left
    // while the restore still claims to run.
    ZRIAPs::ERestoreEvent event;
    ZRIAPItem* item = nullptr;
    while (Purchases().IsRestoring()) ASSERT_TRUE(Purchases().GetNextRestoreEvent(event, item));
    EXPECT_TRUE(pack.HasBeenPurchased());
}

TEST_F(Purchasing, AnAutomaticRestoreThatFailsLeavesThePlayersOwnItsDialogs) {
    Order("unreachable");
    // The player did not ask for this one, so its failure stays silent. The same failure after the
    // player's own request must show its dialogs.
    UIPurchaseHelper::GetInstance()->StartAutomaticRestorePurchases();
    world.Play(1);
    ExpectNoDialog();
    UIActions::RestorePurchases();
    PlayLines(
        "wait dialog Restoring \n wait reachable DefaultDialog/Panel/Buttons/ButtonB \n expect text answering "
        "\n tap ButtonB \n "
        "wait dialog RestoreProcessFail");
}

// The monthly pass

TEST_F(Purchasing, ThePassPaysItsBonusOnceHoweverOftenItIsRestored) {
    ZRStoreManager& store = ZRStoreManager::GetInstance();
    const int tokens = Profile().GetVIPTokens();
    store.purchaseProduct("monthly_pass", 1);
    world.Play(1);
    EXPECT_TRUE(ZRStoreManager::IsSubscriptionValid());
    EXPECT_EQ(Profile().GetVIPTokens(), tokens + 10);
    EXPECT_THAT(store.PendingLocalRewards(),
                ElementsAre("PurpleCrateRandomItems", "VIPCrateRandomItems", "Monthly_Pass_Blessings"));
    // One reward is taken out by hand. If a restore filled the list again, there would be three
    // instead of two at the end.
    store.PendingLocalRewards().pop_back();
    for (int mission = 0; mission < 10; ++mission) {
        UIPurchaseHelper::GetInstance()->StartAutomaticRestorePurchases();
        // Each restore must be over before the next begins, or the ten would not be ten.
        ASSERT_TRUE(world.PlayUntil([] { return !UIActions::IsRestorePurchasesInProgress(); }));
    }
    EXPECT_EQ(Profile().GetVIPTokens(), tokens + 10);
    EXPECT_EQ(store.PendingLocalRewards().size(), 2u);

    Order("end-pass");
    // The store now reports that the pass has been ended, but the time already paid for still
    // counts.
    store.RefreshSubscriptionInfo();
    EXPECT_TRUE(ZRStoreManager::IsSubscriptionValid());  // paid until its end
    Pass(TimeSpan::FromDays(30));                        // while the game is open
    EXPECT_FALSE(ZRStoreManager::IsSubscriptionValid());
    // Asking the store again after the end must not bring the pass back to life.
    store.RefreshSubscriptionInfo();
    EXPECT_FALSE(ZRStoreManager::IsSubscriptionValid());
}

TEST_F(Purchasing, DamagedRewardsOfThePassAreGivenUp) {
    HoldMonthlyPass();
    ZRStoreManager& store = ZRStoreManager::GetInstance();
    // Text that breaks off, a list in place of the object, and a number in place of the list. Each
    // time the stored text is cleared too, so the damage is not read again.
    for (const char* text : {"{", "[]", R"({"localPendingRewards":7})"}) {
        Preferences::SetString("pending_local_rewards", text);
        store.LoadRewardsData();
        EXPECT_TRUE(store.PendingLocalRewards().empty());
        EXPECT_EQ(Preferences::GetString("pending_local_rewards"), "");
    }
    // A single wrong entry costs only itself: the number is passed over and the strings around it
    // stay.
    Preferences::SetString("pending_local_rewards", R"({"localPendingRewards":["a",1,"b"]})");
    store.LoadRewardsData();
    EXPECT_THAT(store.PendingLocalRewards(), ElementsAre("a", "b"));
}

TEST_F(Purchasing, ASetOfThePassThatIsInTheSavedGameIsNotGivenAgain) {
    ZRStoreManager& store = ZRStoreManager::GetInstance();
    store.purchaseProduct("monthly_pass", 1);
    world.Play(1);
    // Kept as it was before the first set is accepted, to be put back later as the outdated list.
    const std::string listed = Preferences::GetString("pending_local_rewards");
    PlayLines("wait dialog UIDialog_GenericRewardsPending \n wait 0.6 \n tap Accept \n step 1");
    EXPECT_NE(Preferences::GetString("pending_local_rewards"), listed);

    Preferences::SetString("pending_local_rewards", listed);  // as if the game had been closed before that
    Hub().OnLoadSuccess();
    store.LoadRewardsData();
    // The old list still names all three sets, but the first one has already reached the saved
    // game and is therefore left out on loading.
    EXPECT_THAT(store.PendingLocalRewards(), ElementsAre("VIPCrateRandomItems", "Monthly_Pass_Blessings"));
    store.AddMonthlyPassRewards();  // the next month
    store.LoadRewardsData();
    // The check that drops a set already given must not swallow the same set of a later month.
    EXPECT_EQ(store.PendingLocalRewards().size(), 3u);
}

// Timed offers

TEST_F(Purchasing, ANewPlayersOfferRunsForTwoDaysAndThenCostsItsFullPrice) {
    EXPECT_EQ(IAPPackManager::GetCurrentPackDeal(), &Pack(kStarter));
    EXPECT_EQ(Pack(kStarter).GetSavePercentage(), 50);
    // The pack at full price is held back as long as the cheaper offer runs.
    EXPECT_FALSE(Pack("pack_recruit").IsAvailable());
    Pack(kStarter).ApplyItemLevelScaling();
    // The level is remembered because the successor must carry wargear of the same level as the
    // offer it replaces.
    const int level = Pack(kStarter).Items[0].GetLevel();
    Pass(TimeSpan::FromHours(44));
    PlayLines("wait toast UISimpleNotification \n wait text \"a few hours\"");
    // 44 + 4 = 48 hours, the whole two days. The frames after it let the game notice the end.
    Pass(TimeSpan::FromHours(4));
    world.Step(2);
    EXPECT_EQ(IAPPackManager::GetLastChanceDeal(), &Pack(kStarter));
    EXPECT_TRUE(Pack("pack_recruit").IsAvailable());
    EXPECT_EQ(Pack("pack_recruit").Items[0].GetLevel(), level);

    SaveAndRestart();  // before anyone has looked at what took its place
    Pack("pack_recruit").ApplyItemLevelScaling();
    EXPECT_EQ(Pack("pack_recruit").Items[0].GetLevel(), level);
}

TEST_F(Purchasing, WhoHasPaidTheFullPriceIsNotOfferedTheSameForLess) {
    Visit({"Profile"});
    Pass(Pack(kStarter).GetLeftExpiryTime());
    world.Step(2);
    Buy("pack_recruit");
    // The last chance for the cheaper pack would otherwise open up right here, as its time has
    // just run out.
    EXPECT_NE(IAPPackManager::GetLastChanceDeal(), &Pack(kStarter));
}

TEST_F(Purchasing, WithoutAFullPriceThereIsNoSaving) {
    AS_IAPItem offer = PackForGold("offer", 5), successor = PackForGold("successor", 10);
    offer.Expires = true;
    offer.StoreConnectIDExpired = successor.StoreID;
    // Each call stocks the shop anew from the two local packs, so changes made to them in between
    // take effect.
    const auto saving = [&] {
        Stock({offer, successor});
        return Pack("offer").GetSavePercentage();
    };
    // 5 in place of 10 gold saves 50 percent.
    EXPECT_EQ(saving(), 50);
    // Without a price to compare with there is nothing to divide by, and the saving has to be 0.
    successor.InGameCurrencyCost = 0;
    EXPECT_EQ(saving(), 0);
    successor.InGamePurchase = false;  // and the store does not list it
    EXPECT_EQ(saving(), 0);
    EXPECT_EQ(Pack("successor").GetSalePercentOff(), 0);
}

TEST_F(Purchasing, WargearInAnOfferFitsTheKnightThatFirstSawIt) {
    AS_IAPItem& pack = Pack(kStarter);
    Profile().SetCurrentLevel(20);
    Buy(kStarter);  // without a look at its details
    // Buying fixes the level as a first look would: a knight of level 20 gets wargear of level 21.
    EXPECT_EQ(Hub().GetInventory().GetNumNonCrates() > 0 ? pack.Items[0].GetLevel() : 0, 21);
    Profile().SetCurrentLevel(40);
    pack.ApplyItemLevelScaling();
    // The level was settled by the purchase and does not grow when the knight does.
    EXPECT_EQ(pack.Items[0].GetLevel(), 21);
    Hub().SaveGameNow();
    Store().Remove("IAP.Vx9qAshreaver_Pack_Starter.Seen");
    Hub().OnLoadSuccess();  // another saved game
    // Without the stored mark, loading sets the item back to level 3 instead of keeping 21 from
    // the game before.
    EXPECT_EQ(pack.Items[0].GetLevel(), 3);
}

}  // namespace purchases_test
