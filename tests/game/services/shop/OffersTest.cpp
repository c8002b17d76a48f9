/*
 * Plays the shop's pages for timed offers and themed sales as a player would, with taps, keys and
 * pad. The fixture adds ways to read what is on screen, to let the starter offer run out, and to
 * begin a short sale. Most of the tests move the clock with `Pass` or change a pack in place, then
 * check where the game leads, what the page shows and whether the pack counts as bought. What a
 * missed offer leaves behind is read from `IAPPackManager`.
 */
#include <gmock/gmock.h>

#include "engine/assets/Assets.h"
#include "engine/canvas/RawImage.h"
#include "engine/render/Texture.h"
#include "engine/scene/Template.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/shop/UIScreen_Deal.h"
#include "game/services/shop/UIScreen_ShopPackDetails.h"
#include "game/services/shop/UIScreen_ThemedSale.h"
#include "game/services/shop/UIThemedSalePanel.h"
#include "tests/game/services/purchases/PurchaseWorld.h"
#include "tests/support/RecordedEvents.h"

namespace offers_test {

using testing::ElementsAre;

struct Offers : PurchaseWorld {
    // A part counts as shown only if everything above it is active too.
    bool Shows(const std::string& part) { return world.Find(part).IsActiveInHierarchy(); }
    std::string Text(const std::string& label) { return world.Get<TextLabel>(label).ShownText(); }
    AS_IAPItem& Starter() { return Pack("Vx9qAshreaver_Pack_Starter"); }

    // The game then leads from Home to its page by itself, for which a tested player is too far.
    static void OfferMissedDeals() {
        constexpr int kStep = 73;
        ZRXmlResources::Instance().Find<InterventionData>("InterventionData")->GetInterventionBySaveID(kStep)->Done =
            false;
    }
    // The offer runs out on another screen, one second past its time, so that the way to Home is
    // what leads to the page with the last chance.
    void MissStarter() {
        OfferMissedDeals();
        Visit({"Wargear"});
        Pass(Starter().GetLeftExpiryTime() + TimeSpan(0, 0, 1));
        PlayLines("wait 0.1 \n go to screen Home \n wait screen Deal");
    }
    // A sale that is over in 90 minutes.
    static void Sell(std::string_view filter) {
        IAPSaleManager::GetInstance().ProcessSaleParams({{"itemfilter", std::string(filter)},
                                                         {"saletype", "sale"},
                                                         {"themeref", "xj_customisation"},
                                                         {"durationmins", "90"}});
    }
};

TEST_F(Offers, ADealShowsWhatIsInIt) {
    // Joins the names of all visible pictures, so two at once, such as "FewMany", fail as surely
    // as a wrong one.
    const auto shown = [&](const std::string& cell, std::initializer_list<const char*> pictures) {
        std::string names;
        for (const char* picture : pictures)
            if (Shows(cell + picture)) names += picture;
        return names;
    };
    // The rows sit at the edges between pictures: 10 revives are still "Few" and 11 are "Many".
    // Where a pack holds both gold and ore, as in the second row, the gold is shown.
    const struct {
        int vip, revives, gold, ore;
        std::string tokens, hearts, currency, amount;
    } cases[] = {{3, 10, 400, 0, "Heap1", "Few", "Gold", "400"}, {5, 11, 400, 90, "Heap2", "Many", "Gold", "400"},
                 {6, 0, 0, 90, "Heap3", "Few", "Ore", "90"},     {8, 0, 0, 90, "Heap4", "Few", "Ore", "90"},
                 {12, 0, 0, 90, "Heap5", "Few", "Ore", "90"},    {20, 0, 0, 90, "Heap6", "Few", "Ore", "90"},
                 {21, 0, 0, 90, "", "Few", "Ore", "90"}};
    for (const auto& [vip, revives, gold, ore, tokens, hearts, currency, amount] : cases) {
        Starter().VIPTokens = vip;
        Starter().Revives = revives;
        Starter().HardCurrency = gold;
        Starter().SoftCurrency = ore;
        // Going by way of Home makes the page open anew and read the changed pack.
        Visit({"Home", "Deal"});
        EXPECT_EQ(shown("Deal/Card/Contents/VIP/", {"Heap1", "Heap2", "Heap3", "Heap4", "Heap5", "Heap6"}), tokens);
        EXPECT_EQ(shown("Deal/Card/Contents/Revives/", {"Few", "Many"}), hearts);
        EXPECT_EQ(shown("Deal/Card/Contents/Currency/", {"Gold", "Ore"}), currency);
        EXPECT_THAT(Text("Deal/Card/Contents/Currency/Amount"), testing::HasSubstr(amount));
    }
    // 4.99 in place of 9.99 fits the saving of 50 percent that this pack reports.
    EXPECT_EQ(Text("Deal/Card/Price/Now"), "€4.99");
    EXPECT_EQ(Text("Deal/Card/Price/Before"), "€9.99");
    EXPECT_TRUE(Shows("Deal/Card/Window/Starter"));
    EXPECT_TRUE(Shows("Items/Item 2"));
    Visit({"Home"});
    EXPECT_EQ(world.Find("Deal/Card/Contents/Wargear/Items").Children().size(), 1u) << "only the pattern is left";
}

TEST_F(Offers, ADealSaysThatItsLiveryIsOwnedAlready) {
    // Added to the pack in place, as the page looks through its unlocks for a livery that the
    // player already has.
    Starter().Unlocks.push_back({.ID = "premiumlivery_42", .IsLivery = true});
    Visit({"Deal"});
    EXPECT_FALSE(Shows("Deal/Card/Owned"));
    Hub().GetUnlockDefs().GetUnlockDef("premiumlivery_42").MarkAsUnlocked();
    Visit({"Home", "Deal"});
    EXPECT_TRUE(Shows("Deal/Card/Owned"));
}

TEST_F(Offers, EveryPictureOfADealExists) {
    const auto picture = [](ItemSubType type, ItemQuality quality) {
        // Many pairs of type and quality have no picture; they come back as null and are turned
        // into an empty path here.
        const auto texture = DealView::GetInventoryItemTexture(type, quality);
        return texture ? texture->AssetPath() : std::string();
    };
    EXPECT_EQ(picture(ItemSubType::Rendblade, ItemQuality::Masterwork), "Offer_Assets/Epic_Chainsaw");
    EXPECT_EQ(picture(ItemSubType::Brennet, ItemQuality::Artifact), "Offer_Assets/Legendary_Brennet");
    int count = 0;
    // Both loops rely on `Rovededu` and `Artifact` being the last values. Anything added behind
    // them would not be looked at.
    for (int type = 0; type <= static_cast<int>(ItemSubType::Rovededu); ++type)
        for (int quality = 0; quality <= static_cast<int>(ItemQuality::Artifact); ++quality)
            count += !picture(static_cast<ItemSubType>(type), static_cast<ItemQuality>(quality)).empty();
    // A missing picture lowers this number and a new one raises it, so it has to be kept in step
    // with the assets.
    EXPECT_EQ(count, 22);
    for (const AS_IAPItem& pack : Hub().IAPCollection()->IAPList) {
        EXPECT_TRUE(!pack.Expires || DealView::GetBannerTexture(pack)) << pack.StoreID;
        EXPECT_TRUE(pack.ImageReferences.empty() || Assets::Exists<Texture>(pack.ImageReferences)) << pack.StoreID;
    }
    // Asking for a pair without a picture must not log an error either.
    EXPECT_TRUE(world.TakeErrors().empty());
}

TEST_F(Offers, ABoughtDealLeadsBackAndAFullStoreKeepsItFromBeingBought) {
    // One item above the limit, so that the purchase is stopped by the dialog about the full
    // store.
    OwnItems(Tuning().InventoryLimits.UltraHard + 1);
    Visit({"Deal"});
    PlayLines("wait 0.5 \n tap Deal/Card/Buy");
    ExpectAndClose("DialogDef_InventoryLimits");
    // Makes room again, so that the same offer can now be bought, this time from its details.
    Tuning().InventoryLimits.UltraHard += 10;
    const int before = Hub().GetInventory().GetNumNonCrates();
    PlayLines(
        "wait reachable Deal/Card/Details \n tap Deal/Card/Details \n wait dialog UIDialog_ShopPackDetails \n wait 0.5 "
        "\n"
        "tap UIDialog_ShopPackDetails/Panel/Buttons/Buy");
    Acknowledge();
    PlayLines("wait screen Home");
    EXPECT_TRUE(Starter().HasBeenPurchased());
    // Every item of the pack has arrived, none was lost to the limit that stopped the first try.
    EXPECT_EQ(Hub().GetInventory().GetNumNonCrates(), before + static_cast<int>(Starter().Items.size()));
}

TEST_F(Offers, WhoMissedADealIsAskedOnceMoreBeforeLeaving) {
    RecordedEvents events;
    MissStarter();
    EXPECT_THAT(events.Take("dealState"), ElementsAre("interventionDeal DealExpired"));
    EXPECT_EQ(Text("Deal/Header/Title"), GameText::Get("STR_SHOP_LAST_CHANCE_TO_BUY"));
    // Escape does not leave at once but brings up the question. The first press of the pad only
    // puts the selection on Leave, the second one presses it.
    PlayLines(
        "wait 0.5 \n key Escape \n wait dialog DialogDef_LastChanceDeal \n wait 0.5 \n pad A \n wait 0.2 \n"
        "expect selected UIDialog_LastChanceDeal/Panel/Buttons/Leave \n pad A \n wait screen Home \n wait no dialog");
    EXPECT_FALSE(Starter().HasBeenPurchased());
    // Declining uses up the last chance, and from then on the pack at full price takes its place.
    EXPECT_EQ(IAPPackManager::GetLastChanceDeal(), nullptr);
    EXPECT_TRUE(Pack("pack_recruit").IsAvailable());
}

TEST_F(Offers, ADealMissedWhileTheGameWasClosedIsOfferedAtTheStart) {
    OfferMissedDeals();
    // 72 hours are more than the 48 for which the offer runs, so it ends while the game is closed.
    SaveAndRestart(TimeSpan(72, 0, 0));
    // The second Escape answers the question with no. The wait at the end shows that Home does not
    // lead back to the offer.
    PlayLines(
        "service store succeed \n scene FrontEnd \n wait screen Deal \n wait 0.5 \n expect text \"Last Chance\" \n"
        "key Escape \n wait dialog DialogDef_LastChanceDeal \n wait 0.5 \n key Escape \n wait screen Home \n wait 1 \n"
        "expect screen Home");
}

TEST_F(Offers, TheLastChanceIsAChance) {
    // Buys by way of the question that appears on leaving, not by the page's own button.
    const auto buy = [] {
        PlayLines(
            "wait screen Deal \n wait 0.5 \n tap Deal/Header/Back \n wait dialog DialogDef_LastChanceDeal \n"
            "wait 0.5 \n tap UIDialog_LastChanceDeal/Panel/Buttons/Buy");
        Acknowledge();
        PlayLines("wait screen Home");
    };
    MissStarter();
    // A visit to the settings and back must not count as leaving the offer.
    PlayLines("wait 0.5 \n tap ToSettings \n wait screen Settings \n wait 0.5 \n key Escape");
    // A refused payment is not a no from the player, so the offer has to come again.
    Order("cancel");
    buy();
    EXPECT_FALSE(Starter().HasBeenPurchased());

    // Coming back from a mission leads to the hangar, and from there to the offer once more.
    PlayLines("mission RS01 \n key Escape \n wait screen PauseMenu \n tap \"Return to Hangar\"");
    Order("succeed");
    buy();
    EXPECT_TRUE(Starter().HasBeenPurchased());
    EXPECT_EQ(IAPPackManager::GetLastChanceDeal(), nullptr);
    EXPECT_FALSE(Pack("pack_recruit").IsAvailable()) << "the same again, at twice the price";
}

TEST_F(Offers, DealsThatRunTogetherEndWithOneWarningAndOneLastChance) {
    int running = 0;
    for (AS_IAPItem* pack : Hub().IAPCollection()->GetCurrentIAPList()) {
        // Only offers that expire are counted, because the first condition skips the others before
        // `running` grows. At most four are unlocked.
        if (!pack->Expires || ++running > 4) continue;
        pack->Unlock();
    }
    OfferMissedDeals();
    Visit({"Wargear"});
    Pass(TimeSpan::FromHours(44));
    // All of them near their end together, but one notice has to do for all: after it has gone, no
    // second may appear.
    PlayLines(
        "wait toast UISimpleNotification \n wait text \"a few hours\" \n wait no toast \n wait 1 \n expect no toast");

    // 44 + 4 = 48 hours, and the offers end together.
    Pass(TimeSpan::FromHours(4));
    // One no must settle all of them. Neither the way to Home nor the return from a mission may
    // bring up the next missed offer.
    PlayLines(
        "wait 0.1 \n go to screen Home \n wait screen Deal \n wait 0.5 \n key Escape \n"
        "wait dialog DialogDef_LastChanceDeal \n wait 0.5 \n tap UIDialog_LastChanceDeal/Panel/Buttons/Leave \n"
        "wait screen Home \n mission RS01 \n key Escape \n wait screen PauseMenu \n tap \"Return to Hangar\" \n"
        "wait scene FrontEnd \n wait screen Home \n wait 5 \n expect screen Home");
}

TEST_F(Offers, APageWithNothingToOfferClosesItself) {
    // Takes away whatever these pages could show: offers with an end, and the valour bundles.
    for (AS_IAPItem* pack : Hub().IAPCollection()->GetCurrentIAPList())
        if (pack->Expires || pack->Type == AS_IAPItem::IAPType::ValorBundle)
            pack->UnlockedByGame = pack->LockedByGame = true;
    for (const char* page : {"Deal", "ThemedSale", "MultiplayerIAPs"}) {
        UIActions::GoToScreen(page);
        // The script first waits until Home is gone. Otherwise the second wait would be met before
        // the page had even opened.
        PlayLines("wait no screen Home \n wait screen Home \n wait 0.5 \n expect screen Home");
    }
}

TEST_F(Offers, ASaleWithAThemeOpensFromItsBannerAndLeadsToMore) {
    Visit({"Wargear"});
    Sell("pack_cos_");
    // The panel is copied from its template and placed on a screen by hand, so the test does not
    // depend on where the game shows it.
    SceneObject& object = Template::Find("offers/ThemedSalePanel")->Copy({.parent = &world.Find("Wargear/Header")});
    auto& panel = *object.Get<UIThemedSalePanel>();
    panel.SetUp(*IAPSaleManager::GetInstance().GetCurrentTargetedSale());
    EXPECT_EQ(object.FindChild("Name")->Get<TextLabel>()->ShownText(), "Fresh Paint");
    // The 90 minutes of the sale, with no second gone yet.
    EXPECT_EQ(object.FindChild("Time/Text")->Get<TextLabel>()->ShownText(), "1:30:00");
    EXPECT_NE(object.FindChild("Window/Banner")->Get<RawImage>()->GetTexture(), nullptr);
    // Leaves an hour, and the two frames take it just below, so the text falls to "0:59:59".
    Pass(TimeSpan(0, 30, 0));
    world.Step(2);
    EXPECT_EQ(object.FindChild("Time/Text")->Get<TextLabel>()->ShownText(), "0:59:59");

    panel.OnClick();
    PlayLines(
        "wait screen ThemedSale \n expect text \"Hearth Colours\" \n expect text \"Frost Colours\" \n wait 0.5 \n"
        "tap ThemedSale/Row/About/Go \n wait screen ShopPackDetails");
    EXPECT_EQ(UIScreen_ShopPackDetails::GetFilter(), AS_IAPItem::IAPTypes(AS_IAPItem::IAPType::CosmeticBundle));
    // The way back leads to the screen with the banner, not to the sale's page in between.
    EXPECT_EQ(BackOf("Shop"), "Wargear");

    Visit({"Wargear"});
    // The page has to be told its sale before it opens, which a tap on the panel would otherwise
    // see to.
    UIScreen_ThemedSale::Init(IAPSaleManager::GetInstance().GetCurrentTargetedSale());
    PlayLines("go to screen ThemedSale \n wait screen ThemedSale \n wait 0.5");
    // Coming back from the settings, the page must still know its sale and not close itself as an
    // empty one would.
    PlayLines("go to screen Settings \n wait screen Settings \n wait 0.5 \n key Escape \n wait screen ThemedSale");
    PlayLines("wait 1 \n expect screen ThemedSale \n expect text \"Hearth Colours\"");
    PlayLines("tap ThemedSale/Row/About/Go \n wait screen ShopPackDetails");
    EXPECT_EQ(BackOf("ShopPackDetails"), "Wargear");

    Visit({"Wargear"});
    UIScreen_ThemedSale::Init(IAPSaleManager::GetInstance().GetCurrentTargetedSale());
    PlayLines("go to screen ThemedSale \n wait screen ThemedSale \n wait 0.5");
    // 30 minutes went by above and 60 more make 90, so the sale ends while its page is open.
    Pass(TimeSpan(1, 0, 0));
    PlayLines("wait screen Wargear");  // its prices are the usual ones again
}

TEST_F(Offers, ValourPacksAreOnSaleFromTheFirstVisitAndOnlyOnce) {
    const IAPSaleManager& sales = IAPSaleManager::GetInstance();
    // The visit itself starts the sale, as nothing in this test has set one up.
    Visit({"MultiplayerIAPs"});
    ASSERT_NE(sales.GetCurrentMultiplayerSale(), nullptr);
    EXPECT_TRUE(Shows("MultiplayerIAPs/Row/1/Saving"));
    Visit({"Home"});
    // After 50 hours the first sale is over. The visit that follows must not start another, so
    // what was saved has to remember that there has been one.
    SaveAndRestart(TimeSpan(50, 0, 0));
    OpenFrontEnd();
    ASSERT_TRUE(world.PlayUntil([] { return Purchases().IsStoreDataAvailable(); }));
    Visit({"MultiplayerIAPs"});
    // The instance is asked for again, since the reference above was taken before the restart.
    EXPECT_EQ(IAPSaleManager::GetInstance().GetCurrentMultiplayerSale(), nullptr);
}

}  // namespace offers_test
