/*
 * Follows the blessings from the screen before a mission into the mission itself: which are
 * offered, when they are spent and how a lacking one can be had by video or purchase. Enter sets
 * progress and gifts first and then loads the scene, since the screen is built from both. The
 * tests press Continue, wait for the mission and compare the counts. The last test fills the shop
 * dialog directly with made-up packs.
 */
#include <fmt/format.h>

#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/items/PlayerStats.h"
#include "game/mission/host/Game.h"
#include "game/screens/mission/UIDialog_InsufficientConsumables.h"
#include "game/screens/mission/UIScreen_PreMission.h"
#include "game/services/adverts/AdvertisingData.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/shop/UIShopPanel.h"
#include "game/shell/boot/LoadingScreenContent.h"
#include "tests/support/FakeVideos.h"
#include "tests/support/SessionLines.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

namespace {

struct Blessings : TestGame {
    static void Enter(std::string_view gifts = "", std::string_view progress = "HB01") {
        PlayLines(
            fmt::format("set player past {} \n {} \n scene RS01 \n wait screen PreMission \n wait 2", progress, gifts));
    }
    static int Owned(EConsumable kind) { return Hub().GetConsumables().Get(kind)->GetCount(); }
    static bool IsWaiting() { return Game::GetInstance()->GetState() == Game::EState::PreMission; }
    bool IsShown(std::string_view path) const { return world.Find(path).IsActiveInHierarchy(); }
};

TEST_F(Blessings, GoAlongAndAreSpentWithTheWordToMarch) {
    Enter("give blessing BoostLoot 2");
    EXPECT_TRUE(IsShown("Fortune/Icon/Lit"));
    EXPECT_FALSE(IsShown("Plenty/Icon/Lit"));
    // The blessing is paid for at the tap, while the mission still waits: 2 becomes 1 within two
    // steps. The count is read again once the mission runs, to show that it is not taken twice.
    PlayLines("tap Continue \n step 2");
    EXPECT_TRUE(IsWaiting());
    EXPECT_EQ(Owned(EConsumable::BoostLoot), 1);
    PlayLines("expect no reachable Plenty \n wait 1.5");
    EXPECT_FALSE(IsWaiting());
    EXPECT_TRUE(Hub().GetConsumables().IsCurrentlyActive(EConsumable::BoostLoot));
    EXPECT_EQ(Owned(EConsumable::BoostLoot), 1);
}

TEST_F(Blessings, WithoutAnyTheMissionGoesOnAtOnce) {
    Enter();
    // With nothing to spend there is no pause, so two steps are enough here.
    PlayLines("tap Continue \n step 2");
    EXPECT_EQ(Game::GetInstance()->m_eExitUIType, EExitUIType::Resume);
}

TEST_F(Blessings, TheMissionWaitsForAnOpenDialog) {
    Enter();
    PlayLines("tap Plenty");
    // Called directly, because the dialog covers the button. Without a dialog the mission would go
    // on within two steps; here a whole second passes. Once Escape closes the dialog, the mission
    // starts without another press.
    world.Find("ContinueButtonGroup").GetAbove<LoadingScreenContent>()->ContinueButtonPressed();  // by another finger
    PlayLines("wait dialog \n wait 1");
    EXPECT_TRUE(IsWaiting());
    PlayLines("key Escape \n wait mission Active");
}

TEST_F(Blessings, AreNotOfferedBeforeTheCampaignBringsThem) {
    Enter("give blessing BoostLoot 2", "RS01");
    EXPECT_FALSE(IsShown("Blessings"));
    PlayLines("tap Continue \n wait mission Active");
    EXPECT_EQ(Owned(EConsumable::BoostLoot), 2);
}

TEST_F(Blessings, DoNotStrengthenTheKnightInTheHangar) {
    Enter("give blessing BoostKnight");
    PlayLines("deploy");
    const float inTheFight = Profile().GetStats().m_fHPScale;
    PlayLines("key Escape \n wait screen PauseMenu \n tap \"Return to Hangar\" \n wait screen Home");
    EXPECT_LT(Profile().GetStats().m_fHPScale, inTheFight);
}

TEST_F(Blessings, AVideoPaysForOneThatIsLackingUpToTheAllowance) {
    FakeVideos videos;
    // One video is allowed. At level 60 Insight is of no use, and Fortune and Knight are already
    // owned, which leaves Plenty as the one blessing the video can bring.
    AdvertisingData::Get().RandomBlessingsPerMission = 1;
    PlayLines("set player past HB01");
    Profile().SetCurrentLevel(60);
    Enter("give blessing BoostLoot \n give blessing BoostKnight");
    // A video that does not pay must give nothing and use up nothing, so the second try still
    // works.
    videos.pays = false;
    PlayLines("tap Advert \n step 2 \n expect no dialog");
    videos.pays = true;
    PlayLines("tap Advert \n wait dialog UIDialog_AdReward \n expect text \"Blessing of Plenty\"");
    EXPECT_EQ(Owned(EConsumable::BoostCurrency), 1);
    EXPECT_EQ(Owned(EConsumable::BoostXP), 0);
    EXPECT_FALSE(IsShown("ContinueButtonGroup/WithAdvert"));
    world.Restart();
    EXPECT_EQ(Owned(EConsumable::BoostCurrency), 1);
}

TEST_F(Blessings, OfInsightAreNotSoldAtTheLastLevel) {
    Enter("promote player to 60");
    PlayLines("tap Insight \n wait 0.5 \n expect no dialog");
    // Plenty does open the dialog, which shows that the silence after Insight is due to the level
    // and not to a tap that went astray.
    PlayLines("tap Plenty \n wait dialog UIDialog_InsufficientConsumables");
}

TEST_F(Blessings, ForAVideoEndWithTheLastThatIsOfUse) {
    FakeVideos videos;
    Enter("promote player to 60 \n give blessing BoostLoot \n give blessing BoostKnight");
    ASSERT_TRUE(IsShown("ContinueButtonGroup/WithAdvert"));
    PlayLines("give blessing BoostCurrency");
    // The gift does not pass through the shop, so the screen is told of a purchase to make it look
    // again. Insight is still lacking, but at level 60 it no longer counts.
    UIScreen_PreMission::GetInstance()->PurchaseSuccessful();
    EXPECT_FALSE(IsShown("ContinueButtonGroup/WithAdvert"));
}

TEST_F(Blessings, OfInsightAreNotSpentAtTheLastLevel) {
    Enter("promote player to 60 \n give blessing BoostXP 2");
    EXPECT_FALSE(IsShown("Insight/Icon/Lit"));
    PlayLines("tap Continue \n wait mission Active");
    EXPECT_EQ(Owned(EConsumable::BoostXP), 2);
}

TEST_F(Blessings, OfFortuneAreNotSpentWhenTheArmouryTakesNoLoot) {
    // The low limit is set before the screen is built. The knight's blessing is there for
    // contrast: it falls from 2 to 1, so blessings were spent and Fortune alone was held back.
    Tuning().InventoryLimits.Hard = 5;
    Enter("give blessing BoostLoot 2 \n give blessing BoostKnight 2");
    PlayLines("tap Continue \n wait mission Active");
    EXPECT_EQ(Owned(EConsumable::BoostLoot), 2);
    EXPECT_EQ(Owned(EConsumable::BoostKnight), 1);
}

AS_IAPItem Pack(AS_IAPItem::IAPType type, int loot, int knight = 0) {
    AS_IAPItem pack = PackForGold(fmt::format("pack{}{}", loot, knight), 1);
    pack.Type = type;
    pack.BoostLoot = loot;
    pack.BoostKnight = knight;
    return pack;
}

TEST_F(Blessings, TheShopShowsTheSmallerPackFirstAndHidesPanelsWithoutOne) {
    using Items = std::vector<AS_IAPItem>;
    const auto boost = AS_IAPItem::IAPType::Boost;
    // In the third case the pack without loot is passed over, and of 5, 3 and 1 the panels show 3
    // and then 5, with no place for the 1. In the fourth the bundle of 7 goes to its own panel and
    // leaves 2 and 4 to the others.
    const struct {
        Items items;
        std::string first, second, bundle;
    } cases[] = {{{}, "-", "-", "-"},
                 {{Pack(boost, 5)}, "5", "-", "-"},
                 {{Pack(boost, 0, 9), Pack(boost, 5), Pack(boost, 3), Pack(boost, 1)}, "3", "5", "-"},
                 {{Pack(boost, 2), Pack(AS_IAPItem::IAPType::BoostBundle, 7), Pack(boost, 4)}, "2", "4", "7"}};
    Enter();
    auto& dialog = *UIDialog_InsufficientConsumables::FindListed();
    for (const auto& c : cases) {
        Stock(c.items);
        dialog.PopulatePanels(EConsumable::BoostLoot, {});
        const auto offered = [&](std::string_view name) -> std::string {
            const SceneObject& panel = world.Find(fmt::format("Packs/{}", name));
            return panel.IsActive() ? fmt::to_string(panel.Get<UIShopPanel>()->GetIAPItem()->BoostLoot) : "-";
        };
        // The three answers are joined in a fixed order, so the fourth case reads 247. A hidden
        // panel adds a dash.
        EXPECT_EQ(offered("Small") + offered("Large") + offered("Bundle"), c.first + c.second + c.bundle);
    }
}

}  // namespace
