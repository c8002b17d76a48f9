/*
 * Plays the pages that hand out supplies: sending teams, buying valour chests and supply drops,
 * and the page that leads to them. A typical test opens a page, buys or takes something by script,
 * lets the crate screen open it, and then reads gold, rows and collected flags once the page is
 * back. The profile, the tuning values and the inventory are shared with the running game and are
 * changed directly, so they must be set before the step that reads them. Several tests stop
 * exactly when the crates begin to fade, since what lies behind them has to be in order by then.
 * The last one notes the save file as it changes and starts the game again from each noted state.
 */
#include <map>

#include "engine/canvas/Image.h"
#include "engine/core/Files.h"
#include "engine/data/ClassRegistry.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/rewards/FreeSupplyDropManager.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/items/Inventory.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/knight/loot/UIScreen_SupplyRun.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/dialogs/ZRUIToolTip.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/FakeVideos.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

// A plain pointer, so it has to be wrapped in a std::string before a literal can be added to it.
// The script starts while the crates are opening and ends with the tap, so callers wait for the
// page themselves.
constexpr const char* kOpenAndReturn = "wait crates open \n tap Continue";

struct SupplyScreens : TestGame {
    // The gold is earned before the page opens, so that prices met there can be paid unless a test
    // takes the gold away.
    static void Open(const std::string& screen) {
        PlayLines("set player past RS04 \n scene FrontEnd \n wait screen Home \n earn Hard 5000 \n go to screen " +
                  screen + "\n wait screen " + screen);
    }
    static int Gold() { return Profile().GetCurrency(ECurrencyType::Hard); }
    // As another screen might meanwhile.
    static void OpenAllElsewhere() {
        // Empties both places from which the crate screen is fed, without showing anything. A page
        // that expects its crates to appear then has to cope with finding none.
        for (const ItemPtr& crate : Hub().GetInventory().GetAllCrates())
            Hub().GetInventory().CreateItemFromCrate(crate);
        // Walks a list of its own, because opening a reward may take it off the pending list and
        // upset a loop over that one.
        for (const RewardPtr& reward : RewardList(Hub().GetRewardSystem().GetPendingRewards()))
            Hub().GetRewardSystem().OpenPendingReward(reward);
    }
    // With four valour chests in stock, and some with tokens.
    static void BeginSeason(const FakeBackEnd& server, int tokens = 0) {
        PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home");
        const auto season = std::make_shared<PeriodicChallengeData>();
        season->m_challengeID = season->m_ChallengeDef.SpecialType = "Multiplayer";
        season->m_ChallengeDef.CollectablesType = "VezidIverod";
        season->m_ChallengeDef.CollectablesTotal = tokens;
        season->m_ChallengeState.Active = true;
        // An hour back and a day ahead put the present inside the season, whatever the clock says
        // when the test runs.
        season->m_ChallengeState.StartDate = DateTime::UtcNow().AddHours(-1);
        season->m_ChallengeState.EndDate = DateTime::UtcNow().AddDays(1);
        const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
        event->Init(season);
        event->RefreshPeriodicChallengeData(season);
        Hub().GetMultiplayerData().SetMultiplayerPeriodicChallenge(event);
        // Sent after the event is in place, so that the reply finds a season to belong to.
        server.valourReply(ValourCrateData("SupplyRunFixed", {90, 12, 60}));
    }
    // Stops in the first frame in which the crates begin to fade, while they still cover the page.
    // The assertion leaves just this helper when it fails, so the calling test goes on.
    void ContinueUntilCratesFade() {
        PlayLines("tap Continue");
        const UIScreen_OpenSalvage& crates = *UIScreen_OpenSalvage::GetInstance();
        ASSERT_TRUE(world.PlayUntil([&] { return crates.GetState() == ZRUIScreenState::FadingOut; }));
    }
    // Counts active rows, as taken ones stay in the list but are switched off. The path is looked
    // up below the current screen, so the supply page has to be back before this is called.
    static int RowsShown() {
        int rows = 0;
        const SceneObject& list = ZRUIScreenManager::GetInstance().GetCurrentScreen()->Object();
        for (const SceneObject* row : list.FindChild("Rewards/List/Rows")->Children()) rows += row->IsActive();
        return rows;
    }
};

TEST_F(SupplyScreens, TeamsBringAllSixAtRisingPricesAndANewCycleRenewsTheListInPlace) {
    Open("SupplyRun");
    PlayLines("expect no reachable NoneLeft \n tap Free \n " + std::string(kOpenAndReturn) +
              "\n wait screen SupplyRun");
    // Collected flags are numbered from the other end than the tuning index. With six rewards, an
    // index of 2 would stand for flag 6 - 1 - 2 = 3.
    const int firstPrize = GameDataPlayer::k_NumberOfSupplyRunRewards - 1 - Tuning().SupplyRunFreeRewardIndex;
    EXPECT_TRUE(Profile().GetSupplyRunRewardCollected().at(firstPrize));

    // The free team has brought one of the six, so five paid ones remain. Gold is read anew in
    // each round, because the price differs from team to team.
    for (int team = 0; team < 5; ++team) {
        const int gold = Gold();
        PlayLines("wait 0.5 \n tap Buy \n wait dialog \n wait 0.4 \n tap Confirm \n " + std::string(kOpenAndReturn) +
                  "\n wait screen SupplyRun");
        EXPECT_EQ(gold - Gold(), Tuning().SupplyRunCosts.at(team));
    }
    EXPECT_EQ(RowsShown(), 0);
    // With nothing left to fetch, the button must not even ask for a price.
    PlayLines("wait 0.5 \n tap Buy \n wait 0.5 \n expect no dialog");

    // One hour more than the interval, so that the cycle is surely over. The page is not left in
    // between, so its rows have to come back by themselves.
    Pass(TimeSpan::FromHours(Tuning().SupplyRunInterval + 1));
    world.Play(0.5f);
    EXPECT_EQ(RowsShown(), 6);
    PlayLines("tap Free \n wait crates open");
}

TEST_F(SupplyScreens, WhyNoTeamCanBeSentStandsAboveTheButton) {
    Open("SupplyRun");
    for (const std::string button : {"SalvageButtons/Buy", "SalvageButtons/Free"}) {
        EXPECT_FALSE(world.Get<ZRUIToolTip>(button + "/Tip").Show(false));
        world.Play(0.5f);
        // Heights grow upwards on the canvas, so the tip's lowest edge has to lie above the
        // button's highest one for the two not to overlap.
        EXPECT_GT(world.Get<UIRect>(button + "/Tip").ScreenRect().Min().y,
                  world.Get<UIRect>(button).ScreenRect().Max().y)
            << button;
    }
}

TEST_F(SupplyScreens, ATeamIsNotDisturbedByARenewalAndComesBackWhenTheCratesCannotBeShown) {
    Open("SupplyRun");
    PlayLines("tap Free \n wait 1");
    EXPECT_TRUE(UIScreen_SupplyRun::RunningSequence());
    Pass(TimeSpan::FromHours(Tuning().SupplyRunInterval + 1));
    world.Play(0.5f);
    // The cycle has run out, but the reward that this team is fetching still counts as collected.
    // Renewing now would clear the count beneath the running sequence.
    EXPECT_EQ(SupplyRun::GetNumberCollectedRewards(SingleCrateScreen::SupplyRun), 1);

    // Takes away what the team brought before the crates can appear. The page must then free its
    // list and its Back button without waiting for a screen that will not come.
    OpenAllElsewhere();
    PlayLines("wait 5 \n expect screen SupplyRun \n expect reachable Rewards/List \n tap Back \n wait screen Home");
}

TEST_F(SupplyScreens, AVideoPaysForOneMoreTeamAfterEachFreeOne) {
    FakeVideos videos;
    Open("SupplyRun");
    PlayLines("expect no reachable Advert \n tap Free \n " + std::string(kOpenAndReturn) +
              "\n wait screen SupplyRun \n wait 0.5 \n expect object SalvageButtons/Timer/Badge active");
    // A video that does not pay must give the page back as it was, with the offer still there for
    // the second try.
    videos.pays = false;
    PlayLines("tap Advert \n wait 0.5 \n expect reachable Rewards/List");
    videos.pays = true;
    const int gold = Gold();
    PlayLines("tap Advert \n " + std::string(kOpenAndReturn) +
              "\n wait screen SupplyRun \n wait 0.5 \n expect no reachable Advert");
    // The free team and the one paid for by the video have taken two of the six rewards.
    EXPECT_EQ(RowsShown(), 4);
    EXPECT_EQ(Gold(), gold);
}

TEST_F(SupplyScreens, ATeamForWhichGoldWasBoughtSetsOutAfterTheThanks) {
    Open("SupplyRun");
    PlayLines("service store succeed \n tap Free \n " + std::string(kOpenAndReturn) + "\n wait screen SupplyRun");
    // Subtracting the whole balance leaves exactly nothing, so confirming the price has to lead to
    // the offer of more gold.
    Profile().SubtractCurrency(Gold(), ECurrencyType::Hard);
    PlayLines("wait 0.5 \n tap Buy \n wait dialog \n wait 0.4 \n tap Confirm");
    PlayLines("wait dialog UIDialog_InsufficientCurrency \n wait 0.5 \n tap Packs/Enough/Buy");
    PlayLines("wait dialog Purchasing \n wait reachable DefaultDialog/Panel/Buttons/ButtonB \n wait 0.5");
    // The purchase has gone through, but the thanks are still on screen. The team must wait until
    // they are closed, or it would set out unseen.
    EXPECT_FALSE(UIScreen_SupplyRun::RunningSequence());
    PlayLines("tap ButtonB \n " + std::string(kOpenAndReturn) + "\n wait screen SupplyRun \n wait 0.5");
    // Six less the free team and the bought one, so the team was sent without a second tap on Buy.
    EXPECT_EQ(RowsShown(), 4);
}

TEST_F(SupplyScreens, ValourChestsComeFromTheSeasonsStock) {
    FakeBackEnd server;
    BeginSeason(server);

    PlayLines("earn ValourMedal 100");
    UIScreen_SupplyRun::SetMode(SingleCrateScreen::ValourCrates);
    ZRUIScreenManager::ActivateScreen("SupplyRun");
    PlayLines("wait screen SupplyRun \n wait 0.5 \n pad A \n expect selected Back");  // one press too many buys nothing
    PlayLines("tap Bundle \n wait 0.3 \n expect no dialog");                          // only four are left
    EXPECT_EQ(RowsShown(), 4);
    // Kept in one string because it is played before and after the purchase whose crates are
    // emptied elsewhere.
    const std::string buyAndOpen =
        "tap ValourButtons/One \n " + std::string(kOpenAndReturn) + "\n wait screen SupplyRun \n wait 0.5";
    PlayLines(buyAndOpen);
    EXPECT_EQ(RowsShown(), 3);
    // Pays for the second chest, whose content is then taken before it can be shown. The page has
    // to stay usable, and the chest still counts as sold, so one row is left after the next
    // purchase and not two.
    PlayLines("tap ValourButtons/One");
    OpenAllElsewhere();
    PlayLines("wait 10 \n expect screen SupplyRun");
    PlayLines(buyAndOpen);
    EXPECT_EQ(RowsShown(), 1);
    // Three chests were paid for, including the one that was never shown: 100 - 3 * 12 = 64.
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::ValourMedal), 64);
    EXPECT_TRUE(Profile().GetValourChestsFullyCollected().at(3)) << "a player's first is set";
}

TEST_F(SupplyScreens, TheLastValourChestsMayHoldTokensOnly) {
    FakeBackEnd server;
    BeginSeason(server, 15);
    GameDataMultiplayer& season = Hub().GetMultiplayerData();
    // The tokens are refreshed before the campaign is asked for, as the next line uses it at once.
    season.RefreshCollectableTokens();
    season.CurrentCollectableCampaign()->Introduced = true;
    SupplyRun::Reset(SingleCrateScreen::ValourCrates);
    // The reset is done by hand above and its flag lowered before the counts are written, so that
    // opening the page does not start the chests over.
    season.SetFlagNeedToResetValourCrate(false);
    // All four chests are marked as used up. The one row expected below can therefore come from
    // nothing but the tokens that are still to be collected.
    Profile().GetValourChestsCollectCounts().assign(4, 1);
    Profile().GetValourChestsFullyCollected().assign(4, true);

    UIScreen_SupplyRun::SetMode(SingleCrateScreen::ValourCrates);
    ZRUIScreenManager::ActivateScreen("SupplyRun");
    PlayLines("wait screen SupplyRun \n wait 0.5");
    EXPECT_EQ(RowsShown(), 1);
    EXPECT_FALSE(world.Find("Rewards/NoneLeft").IsActive());
}

TEST_F(SupplyScreens, ABundleOfValourChestsHoldsNoTokenThatTheCollectionDoesNotNeed) {
    FakeBackEnd server;
    BeginSeason(server, 5);
    GameDataMultiplayer& season = Hub().GetMultiplayerData();
    season.RefreshCollectableTokens();
    ZRCollectableCampaign& collection = *season.CurrentCollectableCampaign();
    collection.Introduced = true;
    // Two short of the total, whatever the total is, so a bundle of four chests has room for more
    // tokens than are needed.
    collection.CurrentCollected = collection.TotalCollectables - 2;

    PlayLines("earn ValourMedal 100");
    UIScreen_SupplyRun::SetMode(SingleCrateScreen::ValourCrates);
    ZRUIScreenManager::ActivateScreen("SupplyRun");
    PlayLines("wait screen SupplyRun \n wait 0.5 \n tap MedalBundle \n wait crates open within 60");
    // All four chests are used up by the one purchase, yet the tokens stop at the two that were
    // lacking.
    EXPECT_EQ(std::ranges::count(Profile().GetValourChestsFullyCollected(), true), 4);
    EXPECT_EQ(season.TokensCollectedThisSeason(), 2);
    EXPECT_TRUE(collection.IsComplete());
}

TEST_F(SupplyScreens, ANewPlayerTakesTheFreeCrateBeforeAnythingElse) {
    Open("SupplyDrops");
    const int gold = Gold();
    PlayLines("wait 2 \n expect no text \"May hold a new look\"");
    // Until the free crate is taken, Back does not leave the page and Three does not ask for a
    // price. One is the sole way on.
    PlayLines("tap Back \n tap Three \n wait 1 \n expect no dialog \n expect screen SupplyDrops \n tap One");
    PlayLines(std::string(kOpenAndReturn) + "\n wait screen SupplyDrops \n wait 2");
    PlayLines("expect text \"May hold a new look\" \n tap Back \n wait screen Home");
    // Compared after the page has been left, so a charge made late would show as well.
    EXPECT_EQ(Gold(), gold);
    EXPECT_TRUE(SupplyDrop::IsFTUECompleted());
}

TEST_F(SupplyScreens, FreeCratesAreToldOnTheSuppliesPageAndOpenedWithoutGold) {
    using enum SupplyDropType;
    Open("LootScreen");
    // Lets two frames pass so that the page can renew its labels, then compares with the text
    // looked up by its ID, which keeps the test free of any wording.
    const auto told = [&](const char* label, const char* textID) {
        world.Step(2);
        EXPECT_EQ(world.Get<TextLabel>(std::string("ToSupplyDrops/") + label).Text(), GameText::Get(textID));
    };
    told("Overlay/Text", "STR_TOOLTIP_PROGRESS");
    Profile().SetPurchasedFirstPremiumCrate();
    told("Info/Text", "STR_LOOT_SCREEN_SUPPLY_INFO_3");
    Pass(TimeSpan::FromHours(9));
    told("Info/Text", "STR_LOOT_SCREEN_SUPPLY_INFO_1");
    // Sixteen hours on top of nine make 25. The message changes a second time, and at the end of
    // the test a Rare crate has been opened while an Uncommon one is left.
    Pass(TimeSpan::FromHours(16));
    told("Info/Text", "STR_LOOT_SCREEN_SUPPLY_INFO_2");

    auto& limits = Tuning().InventoryLimits;
    // A copy, since limits refers to the shared tuning itself. It is written back as soon as the
    // full armoury has been checked, for the crates opened later need the room.
    const auto usual = limits;
    // Going over the Hard limit alone does not close the drops. It takes the SuperHard limit as
    // well, which is why they are lowered one after the other.
    limits.Hard = 1;
    told("Info/Text", "STR_LOOT_SCREEN_SUPPLY_INFO_2");
    EXPECT_TRUE(SupplyDrop::IsSupplyDropAvailable());
    limits.SuperHard = 1;
    told("Overlay/Text", "STR_SHOP_SUPPLY_DROPS_NOT_AVAILABLE_FULLINV");
    EXPECT_FALSE(SupplyDrop::IsSupplyDropAvailable());
    limits = usual;
    EXPECT_TRUE(SupplyDrop::IsSupplyDropAvailable());

    const int gold = Gold();
    PlayLines(
        "step 2 \n tap ToSupplyDrops \n wait screen SupplyDrops \n wait 2 \n expect text \"Open Free\" \n tap One");
    PlayLines(std::string(kOpenAndReturn) + "\n wait screen SupplyDrops \n wait 2");
    EXPECT_EQ(Gold(), gold);
    EXPECT_EQ(FreeSupplyDropManager::Instance()->GetNumFreeSupplyDropsForCollection(Rare), 0) << "the best comes first";
    EXPECT_EQ(FreeSupplyDropManager::Instance()->GetNumFreeSupplyDropsForCollection(Uncommon), 1);
}

TEST_F(SupplyScreens, TheTokensOnTheSuppliesPageTellWhatTheyAreFor) {
    Open("Settings");
    Profile().SetPurchasedFirstPremiumCrate();
    Hub().GetSimpleCollectionsData().RefreshCollectableTokens();
    PlayLines("go to screen LootScreen \n wait screen LootScreen \n wait 0.5 \n tap Tokens/Panel");
    PlayLines("wait dialog UIDialog_CollectionEvent_Thessyn \n wait 0.5");
    // Lowered while the dialog is already open, so the limit has to be checked when its button is
    // tapped. The player stays on the page and is told why.
    Tuning().InventoryLimits.SuperHard = 1;
    PlayLines("tap \"Supply Drops\" \n wait dialog DialogDef_InventoryLimits \n expect screen LootScreen");
}

TEST_F(SupplyScreens, TheRestOfAPackIsGivenEvenWhenItsCrateIsNoLongerSold) {
    // The list is shared and normally read only, so the cast is needed to shorten it. Entries are
    // cut from the end: sell(1) keeps the first alone and sell(0) none.
    const auto sell = [](int crates) {
        auto& onSale = const_cast<SupplyDropsData&>(SupplyDropsData::Get()).PremiumCrates;
        onSale.resize(crates);
    };
    Open("Settings");
    // The two crates are owed before the sale list is shortened, as if the pack had been bought
    // while its crate was still offered.
    SupplyDrop::SetCratesToCollect(1, 2);
    sell(1);
    PlayLines("go to screen SupplyDrops");
    // Nothing on the page is tapped between the rounds. It has to begin with each owed crate by
    // itself.
    for (int crate = 0; crate < 2; ++crate) PlayLines(std::string(kOpenAndReturn) + "\n wait screen SupplyDrops");
    EXPECT_EQ(SupplyDrop::GetCratesToCollect(), 0);

    PlayLines("wait 1.5 \n tap Back \n wait screen Settings");
    // With nothing on sale at all, the page must still let the player out, and the debt has to be
    // gone, or it would be tried again at the next visit.
    SupplyDrop::SetCratesToCollect(0, 2);
    sell(0);
    PlayLines("go to screen SupplyDrops \n wait screen SupplyDrops \n tap Back \n wait screen Settings");
    EXPECT_EQ(SupplyDrop::GetCratesToCollect(), 0);
}

TEST_F(SupplyScreens, WhoeverMakesRoomRightAfterACrateLeavesItsHangarToo) {
    Open("Settings");
    // Taken before the hangar is entered, because its own light must not remain once the player is
    // back Home.
    const Quat sunlight = world.Find("/Bay/Hall/Sun").Rotation();
    PlayLines("go to screen SupplyDrops \n wait screen SupplyDrops");
    auto& limits = Tuning().InventoryLimits;
    // One item above the present number, so that a single crate is enough to bring up the dialog.
    // The higher limits are moved out of reach so that the lowest one alone decides.
    limits.Low = Hub().GetInventory().GetNumNonCrates() + 1;
    limits.Mid = limits.Hard = limits.SuperHard = limits.UltraHard = 999;
    PlayLines("wait 2 \n tap One \n wait dialog DialogDef_InventoryLimits within 60 \n wait 1 \n tap \"Make Room\"");
    // Just a few frames after the tap the crates are still fading. Switching the hangar off
    // already would leave a hole behind them.
    world.Step(5);
    EXPECT_TRUE(FrontEnd::GetInstance()->GetSupplyDrops()->Object().IsActive()) << "it shows through the fading crates";
    PlayLines(
        "wait screen Crafting \n wait 1 \n key Escape \n wait screen Home \n wait 2 \n expect reachable ToSettings");
    EXPECT_LT(Math::Angle(world.Find("/Bay/Hall/Sun").Rotation(), sunlight), 1);
    EXPECT_FALSE(FrontEnd::GetInstance()->GetSupplyDrops()->Object().IsActive());
}

TEST_F(SupplyScreens, WhoStandsInTheHangarStaysBehindTheCratesForThosePagesAlone) {
    PlayLines("set player past RS04 \n scene FrontEnd \n wait screen Home");
    struct Case {
        std::string open, page, figure;
    };
    // Each case names the script that leads to the page, the page's name and the figure that
    // stands in the hangar for it.
    for (const auto& [open, page, figure] : {Case{"sell valour chests ValourChests", "SupplyRun", "/Bay/ValourCarrier"},
                                             Case{"go to screen Quests", "Quests", "/Bay/Quartermaster"}}) {
        SCOPED_TRACE(page);
        // Begins and ends with a line break or a space after one, so it can follow an opening
        // script as well as a tap on Continue.
        const std::string openCrate =
            "\n wait screen " + page + "\n give crate Superior \n open crates \n wait crates open \n ";
        PlayLines(open + openCrate);
        EXPECT_TRUE(world.Find(figure).IsActive());
        PlayLines("tap Continue" + openCrate);
        // The way on now leads Home and not back to the page, so the figure has to go while it is
        // covered. Waiting for the fade would let the player see it vanish.
        UIScreen_OpenSalvage::GetInstance()->ContinueTo("Home");  // as a dialog may over a full armoury
        world.Step(2);
        EXPECT_FALSE(world.Find(figure).IsActive()) << "while the crates still cover it";
        PlayLines("wait screen Home \n" + open + openCrate);
        // The third way out: Continue returns to the page, but the player heads Home before the
        // fade is over. The figure must not be left standing by the page that was overtaken.
        ContinueUntilCratesFade();
        PlayLines("go to screen Home \n wait screen Home");
        EXPECT_FALSE(world.Find(figure).IsActive()) << "Home has overtaken its page";
    }
}

TEST_F(SupplyScreens, TheQuartermasterCheersAnewAfterCratesAndBeginsWhileTheyCoverHer) {
    Open("Quests");
    const SceneObject& elbow = *world.Find("/Bay/Quartermaster").FindDescendant("ForearmR");
    // Measured before the quest is finished, while the arm is still. A rise of more than 0.4
    // counts as a cheer, and anything within 0.1 as rest.
    const float atRest = elbow.Position().y;
    const auto cheers = [&] { return elbow.Position().y > atRest + 0.4f; };
    PlayLines("finish quest Progress \n go to screen Home \n wait screen Home \n go to screen Quests");
    ASSERT_TRUE(world.PlayUntil(cheers));
    PlayLines("give crate Superior \n open crates \n wait crates open");
    ContinueUntilCratesFade();
    // Had the first cheer simply run on behind the crates, the arm could be anywhere. It has to be
    // down when the fade begins, and then rise again.
    EXPECT_NEAR(elbow.Position().y, atRest, 0.1f);
    EXPECT_TRUE(world.PlayUntil(cheers));
}

TEST_F(SupplyScreens, TheGlobeIsClearedOfTheLastTeamWhileItsCratesCoverIt) {
    Open("SupplyRun");
    PlayLines("tap Free \n wait crates open");
    const auto isOut = [] {
        return std::ranges::any_of(FrontEnd::GetInstance()->GetSupplyRun()->GetDropsites(), &SceneObject::IsActive);
    };
    // As long as the crates are opening, the team's dropsite may stay. By the first frame of the
    // fade it has to be cleared, since the globe shows through from then on.
    EXPECT_TRUE(isOut());
    ContinueUntilCratesFade();
    EXPECT_FALSE(isOut());
}

TEST_F(SupplyScreens, NoDoorOfTheHangarJumpsWhileItsCratesFade) {
    Open("SupplyDrops");
    PlayLines("wait 2 \n tap One \n wait crates open \n tap Continue \n step 2");
    const SceneObject& hangar = FrontEnd::GetInstance()->GetSupplyDrops()->Object();
    std::map<const SupplyDropCrate*, float> heights;
    // Steps at the end of each round, so the first heights are taken before any further frame has
    // passed.
    for (int frame = 0; frame < 100; ++frame, world.Step()) {
        for (const SupplyDropCrate* bay : hangar.GetAllBelow<SupplyDropCrate>()) {
            const float height = bay->Object().FindChild("DoorUpper")->Position().y;
            // Inserts the height when a bay is first seen and otherwise returns the one from the
            // frame before, so a first look compares as 0. A door that goes from 2.0 to 2.3
            // passes, while one that goes from 2.0 to 2.6 has jumped.
            float& before = heights.try_emplace(bay, height).first->second;
            ASSERT_LT(std::abs(height - before), 0.5f) << "frame " << frame;
            before = height;
        }
    }
    PlayLines("expect screen SupplyDrops");
}

// Notes every state in which a game that is cut off would be found again.
struct SaveWatcher final : Component {
    static void Describe(Fields<SaveWatcher>& f) { f.Base<Component>(); }
    static std::string File() { return Engine::Instance().DataFolder() + "/" + std::string(GameData::c_filename); }

    // Compares with the last noted state alone, so A, A, B, A is kept as A, B, A. A file that does
    // not exist reads as empty and counts as a state too.
    void OnLateFrame(float) override {
        const std::string now = Files::Read(File()).value_or("");
        if (saves.empty() || saves.back() != now) saves.push_back(now);
    }
    std::vector<std::string> saves;
};

TEST_F(SupplyScreens, APackOfThreeIsPaidOnceAndGivenOnceWheneverTheGameIsCutOff) {
    // One item from each crate, so that they can be counted.
    world.AddFile("data/SupplyDropsData.xml", R"(<ZRXmlResourceContainer>
        <SupplyDropsData ResourceName="SupplyDropsData" Type="SupplyDropsData"><PremiumCrates>
          <PremiumCrate ID="1" ItemQuality="Common" UnlockAt="FD01" NumberRewards="1" ImageReference="SupplyCrates#Green"
                        GuaranteedItemsRewardSetID="CrateGuaranteedItems" RandomItemsRewardSetID="GreenCrateRandomItems">
            <PremiumPacks><PremiumPack Cost="15"/><PremiumPack Cost="40"/></PremiumPacks>
          </PremiumCrate></PremiumCrates></SupplyDropsData></ZRXmlResourceContainer>)");
    Open("SupplyDrops");
    // Saved before the watcher exists, so that the first state it notes is one in which nothing
    // has been paid.
    Hub().SaveGameNow();
    const int gold = Gold(), items = Hub().GetInventory().GetNumNonCrates();
    ClassRegistry::Add<SaveWatcher>();
    SaveWatcher& watcher = SceneObject::Create("Watcher").Add<SaveWatcher>();
    PlayLines("wait 2 \n tap Three \n wait dialog \n wait 0.4 \n tap Confirm");
    for (int crate = 0; crate < 3; ++crate) PlayLines(std::string(kOpenAndReturn) + "\n wait screen SupplyDrops");
    PlayLines("wait 2 \n tap Back \n wait screen Home \n wait 1");

    // A copy, because the watcher belongs to the scene and must not be touched once the world has
    // been restarted.
    const std::vector<std::string> saves = watcher.saves;
    EXPECT_GT(saves.size(), 6u);
    for (const std::string& save : saves) {
        const std::string path = SaveWatcher::File();
        world.Restart();
        // The old state has to be in place after the restart and before the first scene, which is
        // when the game picks up its save.
        Files::Replace(path, save);
        PlayLines("scene FrontEnd \n wait 3");
        const bool paid = Gold() != gold;
        // A pack is paid in full or not at all: from 5000 gold, a cut-off game may come back with
        // 5000 or with 4960, and with nothing in between.
        EXPECT_EQ(Gold(), paid ? gold - 40 : gold);
        // By itself the game opens what waits, and then goes on with the pack.
        const auto isAllOpen = [] {
            // Three things have to hold together. Between two crates of a pack the inventory is
            // empty while crates are still owed, and after the last one the crate screen may still
            // be up.
            return !SupplyDrop::IsCollectingCrates() && Hub().GetInventory().GetNumCrates() == 0 &&
                   ZRUIScreenManager::GetInstance().GetCurrentScreenName() != "OpenSalvage";
        };
        // Bounds the wait, so that a game which never gets done fails at the count below instead
        // of running on.
        for (int tries = 0; tries < 100 && !isAllOpen(); ++tries) {
            // An empty answer means that the expectation held. Continue is therefore tapped just
            // when a set of crates has finished, and the pack can go on.
            if (Session().Run("expect crates open").empty()) PlayLines("tap Continue");
            world.Play(0.5f);
        }
        // An unpaid state must yield no item and a paid one all three, counting those that were
        // already in the inventory when the game was cut off.
        EXPECT_EQ(Hub().GetInventory().GetNumNonCrates(), items + (paid ? 3 : 0));
    }
}

}  // namespace
