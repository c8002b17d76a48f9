/*
 * Plays the shop tiles, the row of packs, the pass page, the VIP page and the pack dialog through
 * scripted lines, then compares what they show with the state of the packs, the profile and the
 * store. A test first arranges that state, opens a page with Visit or Open, and reads it back with
 * Row, Shows and Text. The answer of the store has to be ordered before the tap that starts a
 * purchase, and Acknowledge comes after that tap. Steps within a test build on each other, so
 * their order matters.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/canvas/Image.h"
#include "engine/platform/Device.h"
#include "engine/scene/Template.h"
#include "engine/text/Markup.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/shop/UIDialog_ShopPackDetails.h"
#include "game/services/shop/UIDialog_VIPBenefit.h"
#include "game/services/shop/UIMonthlyPassEmblem.h"
#include "game/services/shop/UIScreen_Shop.h"
#include "game/services/shop/UIScreen_ShopPackDetails.h"
#include "game/services/shop/UIShopCategory.h"
#include "game/services/shop/UIShopPackPanel.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/game/services/purchases/PurchaseWorld.h"
#include "tests/support/TextFit.h"

namespace shop_screens_test {

using enum AS_IAPItem::IAPType;
using testing::ElementsAre;
using Types = AS_IAPItem::IAPTypes;

struct ShopScreens : PurchaseWorld {
    // What stands in the row, from left to right.
    std::vector<std::string> Row() {
        std::vector<std::string> names;
        // Inactive children are skipped, so a panel that is merely hidden counts as gone.
        for (const SceneObject* panel : world.Find("List/Row").Children())
            if (panel->IsActive()) names.push_back(panel->Name());
        return names;
    }
    // The first wait matters when a page of packs is already up, as in a second Open: without it
    // the old page would satisfy the second wait at once. ASSERT_TRUE leaves only this helper, so
    // after a refusal the calling test still runs on.
    void Open(Types types) {
        ASSERT_TRUE(UIActions::TryGoToShopPackDetails(types));
        PlayLines("wait no screen ShopPackDetails \n wait screen ShopPackDetails");
    }
    // Asks for the whole hierarchy, so a part that is active under a hidden parent does not count
    // as shown.
    bool Shows(const std::string& part) { return world.Find(part).IsActiveInHierarchy(); }
    std::string Text(const std::string& label) { return world.Get<TextLabel>(label).ShownText(); }

    // The sale lasts 90 minutes, which the two hours passed in ASaleEndsUnderThePlayersEyes are
    // meant to outlast.
    static void Sell(std::string_view filter, std::string_view level) {
        IAPSaleManager::GetInstance().ProcessSaleParams(
            {{"itemfilter", std::string(filter)}, {"saletype", std::string(level)}, {"durationmins", "90"}});
    }
};

// Two gold packs are on sale at different levels, but the tile has one label, which must give the
// larger saving.
TEST_F(ShopScreens, ATileTellsWhetherItLeadsAnywhereAndTheBestSaleBehindIt) {
    Sell("gold_medium", "sale");
    Sell("gold_extralarge", "bigsale");
    // With these three bought, the kind has nothing left to sell: its tile closes, and the walk
    // through the kinds below has to step over it.
    for (const char* id : {"pack_cos_hearth", "pack_cos_frost", "pack_cos_nightwatch"})
        Pack(id).PreviouslyPurchased = true;
    Visit({"Shop"});
    EXPECT_TRUE(Shows("Tiles/Gold/Sale"));
    EXPECT_EQ(Text("Tiles/Gold/Sale/UpTo"), "Up to 50% off");
    EXPECT_FALSE(Shows("Tiles/Ore/Sale") || Shows("Tiles/Ore/Closed"));
    EXPECT_TRUE(Shows("Tiles/Colours/Closed"));
    EXPECT_FALSE(world.Get<UINavButton>("Tiles/Colours").IsInteractable());
    EXPECT_EQ(Text("Tiles/ToSupplyDrops/Closed/Why"), GameText::Get("STR_SHOP_SUPPLY_DROPS_NOT_AVAILABLE"));

    // Past the colours, which are sold out, and the supply drops.
    UIScreen_Shop& shop = *UIScreen_Shop::GetInstanceOrNull();
    // No frame is played between the jumps, so GetFilter must give the new types as soon as
    // GotoNextCategory returns. The second pair also wraps round from valour to the gold.
    for (const auto& [from, to] : {std::pair<Types, Types>{{WargearBundle, BoostBundle}, ValorBundle},
                                   {ValorBundle, HardCurrency},
                                   {AllBundles, SoftCurrency}}) {
        shop.GotoNextCategory(from);
        EXPECT_EQ(UIScreen_ShopPackDetails::GetFilter(), to);
    }
}

// The first test arranges neither this progress nor these items, and there the same label gives
// the general reason.
TEST_F(ShopScreens, AFullArmouryIsTheReasonGivenForShutSupplyDrops) {
    Reach("RS03");
    OwnItems(Tuning().InventoryLimits.SuperHard);
    Visit({"Shop"});
    EXPECT_EQ(Text("Tiles/ToSupplyDrops/Closed/Why"), GameText::Get("STR_SHOP_SUPPLY_DROPS_NOT_AVAILABLE_FULLINV"));
}

TEST_F(ShopScreens, AStoreThatAnswersLateOpensThePageThatIsUp) {
    // The order comes before the request, so that the request meets it, and the short wait lets
    // the failure arrive before a page is opened.
    const auto loseStore = [] {
        Order("unreachable");
        Purchases().RequestStoreData();
        PlayLines("wait 0.1");
    };
    loseStore();
    Visit({"Shop"});
    EXPECT_TRUE(Shows("Tiles/Gold/Closed"));
    // The page is not visited again between the two checks, so the tile has to open by itself once
    // the store has answered.
    PlayLines("service store succeed \n wait 4");
    EXPECT_FALSE(Shows("Tiles/Gold/Closed"));

    loseStore();
    Visit({"MonthlyPass"});
    // The price comes from the store. While that is unknown, the label falls back to the bare
    // period instead of showing an empty or stale amount.
    EXPECT_EQ(Text("MonthlyPass/Card/Buy/Label"), "month");
    PlayLines("service store succeed \n wait 4");
    EXPECT_EQ(Text("MonthlyPass/Card/Buy/Label"), "€4.99 / month");
}

TEST_F(ShopScreens, ThePassIsOrderedOnceWhenTwoFingersPressBuyInOneFrame) {
    Order("cancel");
    Visit({"MonthlyPass"});
    PointerEvent click;
    // Both clicks go straight to the button with no frame between them, so the second arrives
    // before anything on the screen can have changed. A second order would bring a second answer,
    // which would still stand after the one Acknowledge below.
    for (int finger = 0; finger < 2; ++finger) world.Get<UINavButton>("MonthlyPass/Card/Buy").OnPointerClick(click);
    Acknowledge();
    PlayLines("wait 0.5 \n expect no dialog");
}

// The page is opened directly and Shop is never visited, so the order of the kinds must not depend
// on the tiles having been set up first.
TEST_F(ShopScreens, TheNextKindFollowsAlsoForWhoHasNotSeenTheTiles) {
    Open(SoftCurrency);
    PlayLines("wait 0.5 \n tap ShopPackDetails/Next \n wait no screen ShopPackDetails");
    EXPECT_EQ(UIScreen_ShopPackDetails::GetFilter(), Types({WargearBundle, BoostBundle}));
}

TEST_F(ShopScreens, TheRowHoldsThePacksAndOutsideMissionsTheWaysToMore) {
    Open(HardCurrency);
    EXPECT_THAT(Row(),
                ElementsAre("gold_small", "gold_medium", "gold_large", "gold_extralarge", "gold_huge", "gold_vault"));
    EXPECT_EQ(Text("gold_medium/Buy/Label"), "€3.99");
    // Called while the gold page is still up, where this pack has no panel. The wish must
    // therefore outlast the change of filter and be carried out in the next row, which the
    // reachable check at the end confirms.
    UIScreen_ShopPackDetails::ScrollToSelvaneIAPPanel();
    Open({WargearBundle, BoostBundle});
    EXPECT_THAT(Row(), ElementsAre("ToDeal", "ToMonthlyPass", "ToLivery", "ToCollection",
                                   "Vx9qAshreaver_Blessings_Pack", "Vx9qAshreaver_Pack_Starter", "pack_cos_selvane",
                                   "pack_weapon_graviton", "pack_zovov_banner"));
    PlayLines("expect reachable pack_cos_selvane/Buy");
}

TEST_F(ShopScreens, EveryPackFitsInEveryLanguage) {
    Open({WargearBundle, BoostBundle});
    // One panel is set up again for each bundle and language, so it also must not keep a size or a
    // line from the pack before.
    auto& panel = world.Get<UIShopPackPanel>("List/Row/Vx9qAshreaver_Pack_Starter");
    for (const ZRLanguage language : GameText::s_supportedLanguages) {
        GameText::SetLanguage(language);
        for (AS_IAPItem& pack : Hub().IAPCollection()->IAPList) {
            if (!pack.IsABundleType()) continue;
            panel.SetUp(pack);
            // Gives the layout a frame to take in the new texts before they are measured.
            world.Step();
            ExpectTextsToFit(panel.Object());
        }
    }
    // The language is set through a static call and is no part of the fixture, so it is put back
    // to the one whose words the other tests compare.
    GameText::SetLanguage(ZRLanguage::en_GB);
}

TEST_F(ShopScreens, TheQualityOfAPacksPiecesAgreesWithTheirGender) {
    GameText::SetLanguage(ZRLanguage::pt_BR);
    // The noun "peças" is feminine plural, so the quality must end in "-AS"; the masculine form
    // would be "REFINADOS". Markup is stripped because only the words matter here.
    EXPECT_THAT(Markup::Strip(UIShopPackPanel::GetItemsCountString(Pack("Vx9qAshreaver_Pack_Starter"))),
                testing::StartsWith("3 peças REFINADAS"));
    GameText::SetLanguage(ZRLanguage::en_GB);
}

TEST_F(ShopScreens, PacksAreNamedInTheLanguageThatWasChosenLast) {
    const AS_IAPItem& pack = Pack("Vx9qAshreaver_Pack_Starter");
    // The same pack is asked each time, so a title kept from an earlier language would show.
    // Turkish follows Italian directly: a title renewed only when the number format changes would
    // still be Italian there. English comes last and so leaves the language as other tests need
    // it.
    for (const auto& [language, name] : {std::pair{ZRLanguage::it_IT, "Corredo da recluta"},
                                         {ZRLanguage::tr_TR, "Acemi Takımı"},  // writes numbers as Italian does
                                         {ZRLanguage::en_GB, "Recruit’s Kit"}}) {
        GameText::SetLanguage(language);
        EXPECT_EQ(pack.GetProductTitle(), name);
    }
}

TEST_F(ShopScreens, WhatCanBeBoughtOnceLeavesTheRowAndAnEmptyRowLeadsBack) {
    Profile().AddVIPTokens(Tuning().VIPBens.back().UnlockAt);  // or the packs' tokens would lead to that page
    // Reaching the top level would itself leave a celebration waiting. Once that is cleared, no
    // higher level remains that the purchases below could bring.
    Profile().ClearNewVIP();
    Open(CosmeticBundle);
    for (const std::string id : {"pack_cos_frost", "pack_cos_hearth", "pack_cos_nightwatch"}) {
        PlayLines("wait reachable " + id + "/Buy \n tap " + id + "/Buy");
        Acknowledge();
        EXPECT_EQ(std::ranges::count(Row(), id), 0);
    }
    // The third purchase empties the row. Nothing is tapped after it, so the page has to leave for
    // the shop by itself.
    PlayLines("wait screen Shop");
}

// From the pages, as a player does. A purchase that fails leads Home, or leaves the page up in a mission.
TEST_F(ShopScreens, EachKindOfPackIsBoughtCancelledAndRefusedThereAndInAMission) {
    // Both passes run in the same world, so a pack that is sold once, such as pack_cos_frost,
    // needs another in its place for the mission. Those named in both columns must still be for
    // sale after they were bought.
    const struct {
        std::string tile, pack, packInMission;
    } kinds[] = {{"Gold", "gold_small", "gold_medium"},
                 {"Ore", "ore_medium", "ore_large"},
                 {"Wargear", "pack_weapon_graviton", "pack_cos_selvane"},
                 {"Wargear", "Vx9qAshreaver_Blessings_Pack", "Vx9qAshreaver_Blessings_Pack"},
                 {"Colours", "pack_cos_frost", "pack_cos_hearth"},
                 {"Valour", "pack_valor_small", "pack_valor_small"}};
    // Success comes last, because it may take the pack out of the row. The two failures before it
    // must leave the pack there to be tapped again.
    const std::pair<std::string, std::string> outcomes[] = {
        {"cancel", "Nothing was charged"}, {"PaymentDeclined", "The payment was declined"}, {"succeed", "Thank you!"}};
    for (const bool inMission : {false, true}) {
        // The mission is entered once, after all kinds were bought outside it. With six kinds,
        // three outcomes and two places, 36 purchases are tried.
        if (inMission) PlayLines("mission RS01 \n key Escape \n wait screen PauseMenu");
        for (const auto& [tile, packInShop, packInMission] : kinds)
            for (const auto& [outcome, words] : outcomes) {
                const std::string& pack = inMission ? packInMission : packInShop;
                SCOPED_TRACE(pack + (inMission ? " in a mission, " : ", ") + outcome);
                Order(outcome);
                PlayLines(fmt::format(
                    "go to screen Shop \n wait screen Shop \n tap Tiles/{0} \n wait screen ShopPackDetails \n"
                    "scroll to {1} \n wait reachable {1}/Buy \n tap {1}/Buy \n wait text \"{2}\"",
                    tile, pack, words));
                Profile().ClearNewVIP();  // whose celebration would come between
                Acknowledge();
                // After a success no page is awaited here, since the next round begins with its
                // own way to the shop.
                if (outcome != "succeed") PlayLines(inMission ? "wait screen ShopPackDetails" : "wait screen Home");
            }
    }
}

TEST_F(ShopScreens, ANewVIPLevelIsCelebratedOnceAndTheFirstIsNone) {
    // The level that a new profile starts with must not count as a new one.
    Profile().RefreshVIPLevel();
    EXPECT_FALSE(Profile().GetNewVIP());
    Visit({"VIP"});
    EXPECT_EQ(Text("VIP/Card/Title"), "Next Rank: Squire");
    EXPECT_FALSE(Shows("VIP/Buttons/OK"));
    PlayLines("wait 0.5 \n tap VIP/Buttons/No \n wait screen Home");

    // This one small pack brings enough tokens for the first rank above the start, so the VIP page
    // comes up without being visited, now with "Your Rank" and an OK button.
    Open(HardCurrency);
    PlayLines("tap gold_small/Buy");
    Acknowledge();
    PlayLines("wait screen VIP");
    EXPECT_EQ(Text("VIP/Card/Title"), "Your Rank: Squire");
    // The pause after the return gives a second celebration time to appear, if one were still
    // waiting.
    PlayLines(
        "wait 0.5 \n tap VIP/Buttons/OK \n wait screen ShopPackDetails \n wait 1 \n expect screen ShopPackDetails");
    Profile().RefreshVIPLevel();
    EXPECT_FALSE(Profile().GetNewVIP());
}

TEST_F(ShopScreens, TheTipsOnVIPsGoOnAtTheNextVisit) {
    Visit({"VIP"});
    // Waits for the second tip before leaving. At the next visit that tip must be up within a
    // second, where a fresh start would show the first one again.
    PlayLines("wait text \"tokens to the next rank\" \n wait text \"Every pack of the shop\"");
    Visit({"Home", "VIP"});
    PlayLines("wait 1 \n expect text \"Every pack of the shop\"");
}

TEST_F(ShopScreens, ABenefitWithoutAPictureIsExplainedAllTheSame) {
    auto& dialog = world.Get<UIDialog_VIPBenefit>("UIDialog_VIPBenefit");
    // The benefit with a picture comes first, so its emblem has to be switched off for the next
    // two rather than left standing. The last value, -1, is no valid index and must be borne as
    // well.
    for (const auto& [benefit, hasPicture] : {std::pair{0, true}, {6, false}, {-1, false}}) {
        dialog.SetUp(benefit);
        EXPECT_EQ(world.Get<Image>("UIDialog_VIPBenefit/Panel/Body/Point/Medallion/Emblem").IsEnabled(), hasPicture);
    }
}

TEST_F(ShopScreens, BackNeverGoesRoundInACircle) {
    Visit({"Shop"});
    Open({WargearBundle, BoostBundle});
    Visit({"Customise"});
    Open(SoftCurrency);  // for a colour that costs more than the player has
    Visit({"MonthlyPass", "Shop"});
    // The limit ends the loop even if Back does go round. Six pages were opened but only five
    // presses are allowed, so going back through each of them one by one would not reach Home in
    // time.
    for (int press = 0; press < 5 && ZRUIScreenManager::GetInstance().GetCurrentScreenName() != "Home"; ++press)
        PlayLines("wait 0.5 \n key Escape \n wait 1");
    PlayLines("expect screen Home");
}

TEST_F(ShopScreens, ThePackDialogShowsAllThatIsInItAndBeginsOnTheWayBack) {
    Open({WargearBundle, BoostBundle});
    PlayLines(
        "scroll to Vx9qAshreaver_Pack_Starter \n wait 0.5 \n tap Vx9qAshreaver_Pack_Starter/Details \n"
        "wait dialog UIDialog_ShopPackDetails \n wait 0.5 \n expect text Hailstorm \n expect text \"€9.99\"");
    // This pack has an expiry time, so the dialog uses its limited variant, and the ordinary one
    // must be hidden.
    EXPECT_TRUE(Shows("Content/LimitedPack"));
    EXPECT_FALSE(Shows("Content/Pack"));
    // The first press only selects a button, and that must be Close, so pressing A twice in haste
    // leaves the dialog instead of buying.
    PlayLines(
        "pad A \n wait 0.2 \n expect selected UIDialog_ShopPackDetails/Panel/Buttons/Close \n pad A \n wait no dialog");

    // One item above the limit: Buy must now lead to the warning about the inventory and leave the
    // pack unbought.
    OwnItems(Tuning().InventoryLimits.UltraHard + 1);
    PlayLines(
        "wait reachable Vx9qAshreaver_Pack_Starter/Details \n tap Vx9qAshreaver_Pack_Starter/Details \n"
        "wait dialog UIDialog_ShopPackDetails \n wait 0.5 \n tap UIDialog_ShopPackDetails/Panel/Buttons/Buy");
    ExpectAndClose("DialogDef_InventoryLimits");
    EXPECT_FALSE(Pack("Vx9qAshreaver_Pack_Starter").HasBeenPurchased());
}

TEST_F(ShopScreens, WhatIsOpenWhenItsSaleEndsIsSoldAtThePriceThatItThenShows) {
    // The dialog is first used for another pack and closed. The purchase further down must go to
    // the pack shown last, which is why both packs are checked at the end.
    UIDialog_ShopPackDetails::Show(Pack("pack_cos_hearth"));
    ExpectAndClose("UIDialog_ShopPackDetails");
    Sell("pack_cos_frost", "sale");
    UIDialog_ShopPackDetails::Show(Pack("pack_cos_frost"));
    PlayLines("wait dialog UIDialog_ShopPackDetails \n wait 0.5 \n expect text \"€2.19\"");
    IAPSaleManager::GetInstance().KillAllSales();
    // Waiting for the old price to go makes sure that the tap comes after the change, so the
    // purchase is made at the price then on show.
    PlayLines("wait no text \"€2.19\" \n expect text \"€2.99\" \n tap UIDialog_ShopPackDetails/Panel/Buttons/Buy");
    Acknowledge();
    EXPECT_TRUE(Pack("pack_cos_frost").HasBeenPurchased());
    EXPECT_FALSE(Pack("pack_cos_hearth").HasBeenPurchased());
}

TEST_F(ShopScreens, ASaleEndsUnderThePlayersEyes) {
    Reach("RS04");
    const std::string banner = "Home/Tools/Sale";
    EXPECT_FALSE(Shows(banner));
    // Gives a fixed end instead of a duration, written in the format that NakamaSalesManager
    // declares. It lies one hour ahead, so the two hours passed below go beyond it.
    IAPSaleManager::GetInstance().ProcessSaleParams(
        {{"itemfilter", "gold"},
         {"saletype", "sale"},
         {"enddate", DateTime::UtcNow().AddHours(1).ToString(NakamaSalesManager::c_dateFormat)}});
    world.Step();
    EXPECT_TRUE(Shows(banner)) << "the server answers while the player is here";
    Pass(TimeSpan(2, 0, 0));
    world.Step(2);
    EXPECT_FALSE(Shows(banner));
    // The banner and the pack must agree: hiding the banner alone would leave the lower price in
    // force.
    EXPECT_FALSE(Pack("gold_medium").IsCurrentlyOnSale());

    Sell("gold", "sale");
    Visit({"Shop"});
    EXPECT_TRUE(Shows("Tiles/Gold/Sale"));
    Pass(TimeSpan(2, 0, 0));
    world.Step(2);
    EXPECT_FALSE(Shows("Tiles/Gold/Sale"));
}

TEST_F(ShopScreens, APanelCountsDownToTheEndOfItsOffer) {
    AS_IAPItem& deal = Pack("Vx9qAshreaver_Pack_Starter");
    Open({WargearBundle, BoostBundle});
    const std::string panel = "Vx9qAshreaver_Pack_Starter/";
    EXPECT_EQ(Text(panel + "Buy/Before"), "€9.99");
    EXPECT_EQ(Text(panel + "Saving/Text"), "50% off");
    // Leaves 1:02:03.5 on the offer. The half second is slack for the time that the steps take, so
    // the label, which drops fractions, still reads 1:02:03.
    Pass(deal.GetLeftExpiryTime() - TimeSpan(0, 1, 2, 3, 500));
    world.Step(2);
    EXPECT_EQ(Text(panel + "Window/Foot/Sale/Time"), "1:02:03");
    // Two hours more go past the end by almost 58 minutes, and the label must stop at zero instead
    // of counting below it.
    Pass(TimeSpan(2, 0, 0));
    world.Step(2);
    EXPECT_EQ(Text(panel + "Window/Foot/Sale/Time"), "0:00:00");
}

TEST_F(ShopScreens, APackSaysThatItsLiveryIsOwnedAlready) {
    Reach("HB02");
    Hub().GetUnlockDefs().GetUnlockDef("premiumlivery_42").MarkAsUnlocked();
    Open({WargearBundle, BoostBundle});
    EXPECT_TRUE(Shows("pack_zovov_banner/Window/Foot/Owned"));
    // The control: a pack whose livery was not unlocked must not be marked along with the other.
    EXPECT_FALSE(Shows("pack_cos_selvane/Window/Foot/Owned"));
}

TEST_F(ShopScreens, APackWithOreAndGoldHasALineForEach) {
    // Works on a copy of the template, so no page or row has to be open.
    SceneObject& object = Template::Find("shop/Pack")->Copy();
    auto& panel = *object.Get<UIShopPackPanel>();
    AS_IAPItem pack = PackForGold("both", 1);
    pack.SoftCurrency = 20;
    pack.HardCurrency = 7;
    // Counts only the facts named "Currency", since a pack may list other things beside them.
    const auto lines = [&] {
        std::vector<std::string> texts;
        for (const SceneObject* fact : object.FindChild("Facts")->Children())
            if (fact->Name() == "Currency") texts.push_back(fact->FindChild("Text")->Get<TextLabel>()->ShownText());
        return texts;
    };
    panel.SetUp(pack);
    EXPECT_THAT(lines(), ElementsAre("20", "7"));
    // The same panel is set up again, so the line for the ore must disappear, not stay behind with
    // its old amount or a zero.
    pack.SoftCurrency = 0;
    panel.SetUp(pack);
    EXPECT_THAT(lines(), ElementsAre("7"));
}

TEST_F(ShopScreens, ThePassIsSoldOnceAndItsEmblemTellsTheDays) {
    // Gives the first colour that is shown, in the order green, yellow, red, or '-' when none is.
    const auto shownColour = [&] {
        return Shows("Emblem/Green") ? 'g' : Shows("Emblem/Yellow") ? 'y' : Shows("Emblem/Red") ? 'r' : '-';
    };
    Visit({"MonthlyPass"});
    EXPECT_EQ(shownColour(), 'r');
    EXPECT_EQ(Text("MonthlyPass/Card/Buy/Label"), "€4.99 / month");
    PlayLines("wait 0.5 \n tap MonthlyPass/Card/Buy \n wait text \"Thank you\" \n tap ButtonB \n wait screen Home");
    Visit({"MonthlyPass"});
    EXPECT_FALSE(world.Get<UINavButton>("MonthlyPass/Card/Buy").IsInteractable());

    // A copy of the pass that was just bought; the dereference relies on that purchase having gone
    // through.
    StoreSubscription pass = *ZRStoreManager::GetInstance().MonthlyPassInfo();
    for (const auto& [days, colour] : {std::pair{15, 'g'}, {14, 'y'}, {7, 'y'}, {6, 'r'}}) {
        // The extra hour keeps the count of whole days from slipping while the test runs. So 15
        // days and an hour are green, 14 and 7 are yellow, and 6 are red.
        pass.expires = DateTime::UtcNow().AddDays(days).AddHours(1);
        ZRStoreManager::GetInstance().SetMonthlyPassInfo(pass);
        world.Get<UIMonthlyPassEmblem>("Card/Emblem").UpdateMonthlyPassUI();
        EXPECT_EQ(shownColour(), colour) << days;
    }
}

TEST_F(ShopScreens, WithoutTheServerThePassSaysWhyItCannotBeBoughtUnlessItIsHeld) {
    // Starts the manager again with empty arguments and callbacks that do nothing, which leaves
    // the game without its server.
    NManager::Init(
        {}, {}, [](std::string_view) {}, [](int) {}, [](int) {}, {});
    Visit({"MonthlyPass"});
    PlayLines("wait 0.5 \n tap MonthlyPass/Card/Buy \n wait text \"no connection\" within 1");
    HoldMonthlyPass();
    // The page stays up and the same button is tapped. The half second gives the message time to
    // appear, so its absence means something.
    PlayLines("wait 0.5 \n tap MonthlyPass/Card/Buy \n wait 0.5 \n expect no text \"no connection\"");
}

TEST_F(ShopScreens, WithoutANetworkThePassCannotBeBought) {
    Device::Facts().networkReachable = false;
    // Lets the game notice the lost network before the page is opened.
    world.Play(2);
    Visit({"MonthlyPass"});
    PlayLines("wait 0.5 \n tap MonthlyPass/Card/Buy \n wait text \"cannot be reached\"");
}

}  // namespace shop_screens_test
