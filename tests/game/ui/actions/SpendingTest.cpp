/*
 * Follows a spend through its stages: paid at once, held for a confirming answer, or held while a
 * top-up is offered, then completed and acknowledged. UIActions keeps the waiting spend in static
 * state, so a new one displaces it and late purchase calls may find nothing to act on. The fixture
 * appends each callback to one string, which lets a test compare both their order and their
 * number. Prices and balances are triples in the order gold, ore, medals.
 */
#include "game/foundation/text/GameText.h"
#include "game/services/shop/UIShopPanel.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "tests/game/ui/actions/ActionWorld.h"
#include "tests/support/Shop.h"

namespace spending_test {

using enum ECurrencyType;
using Purse = std::array<int, 3>;  // gold, ore, medals

struct Spending : ActionWorld {
    static Purse Balance() {
        return {Profile().GetCurrency(Hard), Profile().GetCurrency(Soft), Profile().GetCurrency(ValourMedal)};
    }
    static void Own(Purse purse) {
        const Purse now = Balance();
        constexpr ECurrencyType kTypes[] = {Hard, Soft, ValourMedal};
        // Adds the difference, which may be negative: going from 5 gold to 0 adds -5. The types
        // must stand in the order of the purse.
        for (size_t i = 0; i < purse.size(); ++i) Profile().AddCurrency(purse[i] - now[i], kTypes[i]);
    }
    // An empty optional as the message means that no question is asked, which leads straight to
    // payment or a top-up. The acknowledged callback given in options is overwritten.
    void Spend(std::optional<std::string_view> message, Purse cost, UIActions::SpendCurrencyOptions options = {}) {
        options.purchaseAcknowledgedFunc = [this] { calls += "acknowledged;"; };
        UIActions::SpendCurrency(
            message, false, cost[0], cost[1], cost[2], [this] { calls += "completed;"; }, options);
    }
    static void Answer(const std::string& button) {
        PlayLines("wait dialog DialogDef_ConfirmSpendDialogDef \n wait 0.5 \n tap " + button);
    }
    static std::string Question() {
        return ZRUIDialogManager::GetListedDialogDef("DialogDef_ConfirmSpendDialogDef")->GetExtendedMessage();
    }
    // Closes the top-up, and gives the currency that it offered.
    ECurrencyType TakeTopUp() {
        PlayLines("wait dialog UIDialog_InsufficientCurrency");
        // The offered pack is read while the dialog is still open. Count stands for no pack at
        // all, and a pack without ore is taken to be one of gold.
        const AS_IAPItem* pack = world.Get<UIShopPanel>("Packs/Enough").GetIAPItem();
        ExpectAndClose("UIDialog_InsufficientCurrency");
        ExpectNoDialog();
        return !pack ? Count : pack->SoftCurrency > 0 ? Soft : Hard;
    }

    std::string calls;
};

// Even with a message, a price of 0 gold raises no question: 100 - 40 leaves 60 ore and 10 - 3
// leaves 7 medals. The three calls afterwards find no waiting spend, so nothing is paid or
// reported twice.
TEST_F(Spending, APriceWithoutGoldIsPaidAtOnceAndOnlyOnce) {
    Own({5, 100, 10});
    Spend("Buy?", {0, 40, 3});
    ExpectNoDialog();
    UIActions::PurchaseConfirmed();
    UIActions::PurchaseCompleted();
    UIActions::PurchaseAcknowledged();
    EXPECT_EQ(Balance(), (Purse{5, 60, 7}));
    EXPECT_EQ(calls, "completed;acknowledged;");
}

// Reads the text from the definition, not from the screen, so no waits are needed and each spend
// may simply replace the last. The first question names the gold but not the 9 medals.
TEST_F(Spending, TheQuestionShowsThePriceAsAskedFor) {
    const std::string gold = GameText::GetCurrencyString(Hard, 3);
    Spend("Buy?", {3, 0, 9});
    EXPECT_EQ(Question(), "Buy?\n" + gold);
    Spend("Buy?", {3, 0, 0}, {.dontAppendCost = true});
    EXPECT_EQ(Question(), "Buy?");
    Spend("Buy?", {0, 20, 0}, {.forceConfirmation = true});
    EXPECT_EQ(Question(), "Buy?\n" + GameText::GetDualCurrencyString(0, 20));
    // A "{0}" in the message takes the price in its place, instead of having it appended on a new
    // line.
    UIActions::SpendCurrency("Pay {0}?", true, 3, 0, 0, {}, {}, true);
    EXPECT_EQ(Question(), "Pay " + gold + "?");
    UIActions::SpendCurrency("STR_OK", true, Hard, 3, {});
    EXPECT_EQ(Question(), GameText::Get("STR_OK"));
}

TEST_F(Spending, ACancelledSpendIsForgottenAndBringsItsDialogBack) {
    for (const std::string dialog : {"UIDialog_ScoringAdvice", "DialogDef_OfferwallWarning"}) {
        PlayLines("open dialog " + dialog + "\n wait dialog");
        Spend("Buy?", {3, 0, 0}, {.calledFromDialog = true});
        // The question is queued behind the dialog that asked for it, so that one has to close
        // before the question can be answered.
        ZRUIDialogManager::CloseCurrentDialogWrapper();
        Answer("Cancel");
        ExpectAndClose(dialog);
    }
    UIActions::PurchaseConfirmed();
    UIActions::PurchaseCompleted();
    // 5 gold is what the fixture starts with; later sums in this file build on it.
    EXPECT_EQ(Balance()[0], 5);
    EXPECT_EQ(calls, "");
}

// The second spend claims to come from a dialog, but the one open is the first question. Bringing
// that back would offer a spend that has already been replaced.
TEST_F(Spending, CancellingNeverReturnsToAnEarlierQuestion) {
    Spend("First?", {1, 0, 0});
    PlayLines("wait text First?");
    Spend("Second?", {2, 0, 0}, {.calledFromDialog = true});
    Answer("Cancel");
    ExpectNoDialog();
}

TEST_F(Spending, TopUpsAreOfferedOneAtATimeUntilThePriceIsCovered) {
    PlayLines("service store succeed \n wait 4");
    Own({5, 0, 0});
    Spend({}, {10, 50, 0});
    // The price is 10 gold and 50 ore with 5 gold in hand. 5 + 2 = 7 is still short, so gold is
    // offered again; 7 + 4 = 11 covers it and ore is next. Paying then leaves 11 - 10 = 1 gold.
    for (const auto& [type, amount] : {std::pair{Hard, 2}, {Hard, 4}, {Soft, 50}}) {
        EXPECT_EQ(TakeTopUp(), type);
        UIActions::PurchaseAcknowledged();  // of the top-up before, which fell short
        EXPECT_EQ(calls, "");
        Profile().AddCurrency(amount, type);
        UIActions::PurchaseCompleted();
    }
    // A surplus completion must neither deduct nor report a second time.
    UIActions::PurchaseCompleted();
    EXPECT_EQ(Balance(), (Purse{1, 0, 0}));
    EXPECT_EQ(calls, "completed;");
    UIActions::PurchaseAcknowledged();
    EXPECT_EQ(calls, "completed;acknowledged;");

    // Missing medals get a plain refusal instead of a top-up, and the gold part of the price stays
    // untouched.
    Spend({}, {1, 0, 4});
    ExpectAndClose("DialogDef_InsufficientValourMedal");
    ExpectNoDialog();
    EXPECT_EQ(Balance()[0], 1);
}

// The price of 6 exceeds the 5 in hand, so a top-up is offered all the same. After completion the
// balance is still 6, because deducting is left to the caller.
TEST_F(Spending, ACallerThatDeductsForItselfStillNeedsTheBalance) {
    Spend({}, {6, 0, 0}, {.dontDeductCurrency = true});
    Own({6, 0, 0});
    TakeTopUp();
    UIActions::PurchaseCompleted();
    EXPECT_EQ(calls, "completed;");
    EXPECT_EQ(Balance()[0], 6);
}

TEST_F(Spending, WhatComesAboutByItselfMeanwhileIsNotPaidFor) {
    bool isNeeded = true;
    Spend({}, {50, 0, 0}, {.isStillNeeded = [&] { return isNeeded; }});
    TakeTopUp();
    Own({60, 0, 0});
    // The predicate is asked again at completion, so 60 gold stays whole although it would cover
    // the price of 50.
    isNeeded = false;
    UIActions::PurchaseCompleted();
    UIActions::PurchaseAcknowledged();
    EXPECT_EQ(Balance()[0], 60);
    EXPECT_EQ(calls, "");
}

TEST_F(Spending, ANewSpendReplacesTheWaitingOneWithItsQuestion) {
    Spend({}, {50, 0, 0});
    TakeTopUp();
    Spend("Shown?", {1, 0, 0});
    PlayLines("wait text Shown?");
    Spend("Queued?", {2, 0, 0});
    Spend("Last?", {4, 0, 0});
    // This completion belongs to a spend that has been replaced, and must not pass for the answer
    // to the question now waiting.
    UIActions::PurchaseCompleted();  // of the first
    EXPECT_EQ(calls, "");

    PlayLines("wait text Last?");
    Answer("Confirm");
    ExpectNoDialog();
    // Only the last spend was paid: 5 - 4 = 1.
    EXPECT_EQ(Balance()[0], 1);
    EXPECT_EQ(calls, "completed;acknowledged;");
}

TEST_F(Spending, ACallbackMayBeginTheNextSpend) {
    // Runs as the completed callback of the first spend, so a new spend begins while the first is
    // still finishing. The first must still be acknowledged, and its clean-up must not wipe out
    // the second: 5 - 1 - 2 = 2.
    const auto beginSecond = [this] { Spend("Second?", Purse{2}); };
    UIActions::SpendCurrency("First?", false, Hard, 1, beginSecond, [this] { calls += "first;"; });
    Answer("Confirm");
    Answer("Confirm");
    EXPECT_EQ(Balance()[0], 2);
    EXPECT_EQ(calls, "first;completed;acknowledged;");
}

TEST_F(Spending, UnknownCurrenciesAndProductsBuyNothing) {
    UIActions::SpendCurrency({}, false, Count, 1, [this] { calls += "free"; });
    EXPECT_EQ(calls, "");

    AS_IAPItem oreForNothing = PackForGold("ore_1", 0);
    oreForNothing.SoftCurrency = 7;
    Stock({oreForNothing});
    Own({0, 0, 0});
    // "ore_9" is not in stock and adds nothing. "ore_1" costs 0 gold, so an empty purse suffices,
    // and its 7 ore are the whole gain.
    for (const char* product : {"ore_9", "ore_1"}) UIActions::ShopPurchase(product);
    PlayLines("wait dialog Purchasing \n wait 1 \n tap ButtonB \n wait no dialog");
    EXPECT_EQ(Balance(), (Purse{0, 7, 0}));
}

}  // namespace spending_test
