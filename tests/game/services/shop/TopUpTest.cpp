/*
 * Checks the dialog that offers packs to a player who cannot pay: which packs it picks, and what
 * becomes of the wanted spend afterwards. The fixture takes away all gold first, so a balance at
 * the end is simply what was bought less what was paid. Spend raises the need from within another
 * dialog and counts each payment that goes through in paid.
 */
#include "game/services/shop/UIDialog_InsufficientCurrency.h"
#include "game/services/shop/UIShopPanel.h"
#include "tests/game/services/purchases/PurchaseWorld.h"

namespace top_up_test {

struct TopUp : PurchaseWorld {
    void SetUp() override {
        PurchaseWorld::SetUp();
        Profile().SubtractCurrency(Gold(), ECurrencyType::Hard);
    }
    static std::string Offer(const std::string& panel) {
        return "UIDialog_InsufficientCurrency/Panel/Body/Packs/" + panel;
    }
    // In a dialog, which comes back when the spend is given up.
    void Spend(int gold) {
        PlayLines("open dialog UIDialog_ScoringAdvice \n wait dialog");
        // Has to run while the first dialog is up; only when that one closes is the offer awaited.
        UIActions::SpendCurrency({}, false, gold, 0, 0, [this] { ++paid; }, {.calledFromDialog = true});
        ZRUIDialogManager::CloseCurrentDialogWrapper();
        PlayLines("wait dialog UIDialog_InsufficientCurrency \n wait 0.5");
    }

    int paid = 0;
};

TEST_F(TopUp, TheSmallestPackThatIsEnoughIsOfferedAndALargerOne) {
    const auto pack = [](int gold) {
        AS_IAPItem item = PackForGold("gold_" + std::to_string(gold), 0);
        item.Type = AS_IAPItem::IAPType::HardCurrency;
        item.HardCurrency = gold;
        return item;
    };
    auto& dialog = world.Get<UIDialog_InsufficientCurrency>("UIDialog_InsufficientCurrency");
    const auto offered = [&](const char* panel) {
        const SceneObject& object = world.Find(Offer(panel));
        return object.IsActive() ? object.Get<UIShopPanel>()->GetIAPItem()->HardCurrency : 0;
    };
    // A zero means that the panel is hidden. At a cost of 500 the first case offers 600 and then
    // 2140, passing over 1050, while a cost below zero still gets the smallest pack. In the last
    // case 250 is not enough, so only the way to the shop remains.
    const struct {
        std::vector<int> packs;
        int cost, enough, larger;
    } cases[] = {{{250, 600, 1050, 2140}, 500, 600, 2140},
                 {{250, 600}, 500, 600, 0},
                 {{600, 1050}, 500, 600, 1050},
                 {{250, 600, 1050}, -3, 250, 1050},
                 {{250}, 500, 0, 0}};
    for (const auto& [packs, cost, enough, larger] : cases) {
        std::vector<AS_IAPItem> items;
        for (int gold : packs) items.push_back(pack(gold));
        Stock(std::move(items));
        dialog.PopulatePanels(ECurrencyType::Hard, cost, {}, {}, nullptr);
        EXPECT_EQ(std::pair(offered("Enough"), offered("Larger")), std::pair(enough, larger));
        EXPECT_EQ(world.Find("Buttons/ToShop").IsActive(), enough == 0);
    }
}

TEST_F(TopUp, ThePackThatIsBoughtPaysForWhatWasWanted) {
    Spend(300);
    PlayLines("tap " + Offer("Enough/Buy"));
    Acknowledge();
    EXPECT_EQ(paid, 1);
    // The pack's 600 less the 300 that were wanted.
    EXPECT_EQ(Gold(), 300);
}

TEST_F(TopUp, BackingOutBringsTheDialogBackOnceAndForgetsThePrice) {
    Spend(300);
    PlayLines("pad A \n wait 0.2 \n expect selected UIDialog_InsufficientCurrency/Panel/Buttons/Close \n pad A");
    ExpectAndClose("UIDialog_ScoringAdvice");
    world.Play(0.5f);
    ExpectNoDialog();
    // An unrelated purchase afterwards must not set off the abandoned spend, so all 600 stay.
    Buy("gold_medium");
    EXPECT_EQ(paid, 0);
    EXPECT_EQ(Gold(), 600);
}

TEST_F(TopUp, TheWayToTheShopForgetsThePriceAndTheDialog) {
    Spend(20'000);
    PlayLines("tap UIDialog_InsufficientCurrency/Panel/Buttons/ToShop \n wait screen ShopPackDetails \n wait 0.5");
    ExpectNoDialog();
    // One vault brings 12,300, less than the 20,000 wanted. It takes the second to cover the
    // price, and only then could a remembered spend go through.
    for (int i = 0; i < 2; ++i) Buy("gold_vault");
    EXPECT_EQ(paid, 0);
    EXPECT_EQ(Gold(), 24'600);
}

}  // namespace top_up_test
