/*
 * Calls the static navigation and mission actions and checks which screen, dialog or selection
 * results. All cases but the first run on ActionWorld, where scripted taps and waits let a
 * requested change finish before the next check. Profile, hub and screen state carry over within a
 * test, so its steps build on one another and can't be reordered freely. The mission cases use a
 * derived fixture that changes the campaign data before the front end opens.
 */
#include "engine/app/BuildInfo.h"
#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/widgets/Button.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/liveops/events/UIScreen_EventDetails.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/liveops/multiplayer/UIScreen_SocialLogin.h"
#include "game/screens/knight/loot/UIScreen_SupplyRun.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/shop/UIScreen_ShopPackDetails.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "tests/game/ui/actions/ActionWorld.h"
#include "tests/support/EventHost.h"

namespace navigation_test {

using NavigationActions = ActionWorld;

// Dereferences the lookup straight away, so the definition must already be listed. It is looked up
// again at each call because a test may load another scene in between, and a kept reference could
// then outlive its definition.
ZRUIDialogDefinition& CapDialog() { return *ZRUIDialogManager::GetListedDialogDef("DialogDef_InventoryLimits"); }

// A bare TestWorld has no active screen manager, so a request can't be carried out and stays
// behind as the delayed screen ID. There is one slot, not a queue: "Quests" overwrites "Shop", and
// five steps don't use it up.
TEST(NavigationBetweenScenes, TheLastScreenAskedForIsKept) {
    TestWorld world;
    UIActions::GoToScreen("Shop");
    UIActions::GoToScreen("Quests");
    world.Step(5);
    EXPECT_EQ(UIActions::GetDelayedGoToScreenID(), "Quests");
    EXPECT_FALSE(ZRUIScreenManager::GetInstance().IsActive());
    EXPECT_FALSE(UIActions::IsExitingCustomisationTemporarily());
}

// The back target must not simply be the screen seen last. In the first trip the shop is reached
// again from SupplyRun, yet it still leads back to Home, where the trip began; otherwise the two
// screens would send the player back and forth.
TEST_F(NavigationActions, RoundTripsBetweenShopAndSupplyRunKeepTheWayBack) {
    Visit({"Shop", "ShopPackDetails", "SupplyRun", "Shop"});
    EXPECT_EQ(BackOf("Shop"), "Home");

    // With SupplyRun entered first the roles are reversed: the shop leads back to it, and
    // SupplyRun, reached again by way of the pack details, still leads to Home.
    Visit({"Home", "SupplyRun", "Shop"});
    EXPECT_EQ(BackOf("Shop"), "SupplyRun");
    Visit({"ShopPackDetails", "SupplyRun"});
    EXPECT_EQ(BackOf("SupplyRun"), "Home");
}

// VIP counts as a page of the shop here, so Back from Shop skips it and lands on Profile, the
// screen before the first shop page.
TEST_F(NavigationActions, TheShopReturnsToWhereItsFirstPageWasEntered) {
    Visit({"Profile", "VIP", "Shop"});
    PlayLines("tap Back \n wait screen Profile");
}

TEST_F(NavigationActions, PackDetailsNeedAStoreAndLeadBackThroughTheShop) {
    using enum AS_IAPItem::IAPType;
    // The store request has to fail before the call is made; the short play lets the failure
    // arrive. The refusal shows both as a false result and as a dialog.
    PlayLines("service store unreachable");
    ZRIAPs::GetInstance().RequestStoreData();
    world.Play(0.1f);
    EXPECT_FALSE(UIActions::TryGoToShopPackDetails(HardCurrency));
    ExpectAndClose("DialogDef_UnexpectedStoreError");
    // With the network gone as well, a different dialog is expected, so the cause of the failure
    // selects the message.
    Device::Facts().networkReachable = false;
    world.Play(2);
    UIActions::GoToShopMultiplayer();
    ExpectAndClose("DialogDef_NoConnection_Store");

    Device::Facts().networkReachable = true;
    PlayLines("service store succeed \n wait 4");
    Visit({"Wargear"});
    EXPECT_TRUE(UIActions::TryGoToShopPackDetails(HardCurrency));
    PlayLines("wait screen ShopPackDetails");
    UIActions::GoToShopWargearAndBoostBundles();
    // The details screen is already open with another filter, so waiting for it alone would
    // succeed at once on the old showing. Waiting for it to go first proves that it was opened
    // afresh.
    PlayLines("wait no screen ShopPackDetails \n wait screen ShopPackDetails");
    EXPECT_EQ(UIScreen_ShopPackDetails::GetFilter(), AS_IAPItem::IAPTypes({WargearBundle, BoostBundle}));
    // Both targets are Wargear, where the chain began, although the details were opened a second
    // time from themselves.
    EXPECT_EQ(BackOf("Shop"), "Wargear");
    EXPECT_EQ(BackOf("ShopPackDetails"), "Wargear");
}

TEST_F(NavigationActions, AnOverflowingInventoryBarsRewardScreensAndOffersTheForge) {
    // One item below the SuperHard limit still lets the player through, while one above UltraHard,
    // used further down, bars the way.
    OwnItems(Tuning().InventoryLimits.SuperHard - 1);
    UIActions::GoToScreenWithInventoryLimitCheck("Quests");
    PlayLines("wait screen Quests \n tap Back \n wait screen Home");

    OwnItems(Tuning().InventoryLimits.UltraHard + 1);
    UIActions::GoToScreenWithInventoryLimitCheck("EventDetails");
    // The extra second gives a screen change that was started wrongly time to show, so the later
    // check for Home means something.
    PlayLines("wait dialog DialogDef_InventoryLimits \n wait 1");
    EXPECT_EQ(CapDialog().GetMessageStringID(), "STRDLG_INVENTORY_FULL_ULTRAHARD");
    EXPECT_EQ(ZRUIScreenManager::GetInstance().GetCurrentScreenName(), "Home");
    PlayLines("tap ButtonA \n wait screen Crafting \n wait 1 \n tap Back \n wait screen Home");

    // Wargear that has gone meanwhile, as into the forge, makes room at once.
    Inventory& inventory = Hub().GetInventory();
    for (const ItemPtr& item : inventory.GetWorstItems(Tuning().InventoryLimits.Hard)) inventory.RemoveItem(item);
    UIActions::GoToScreenWithInventoryLimitCheck("Quests");
    PlayLines("wait screen Quests");
}

TEST_F(NavigationActions, EachGradeOfAFullInventoryIsAnnouncedOnce) {
    const int soft = Tuning().InventoryLimits.Low + 1, severe = Tuning().InventoryLimits.Mid + 1;
    // The rows run in order and depend on each other. Low - 1 items give no message, Low + 1 the
    // soft one and Mid + 1 the stronger one. Falling back to Low + 1 is no worsening, and rising
    // to Mid + 1 again stays silent too, so the drop in between does not reset what was announced.
    for (const auto& [items, message] : {std::pair{soft - 2, ""},
                                         {soft, "STRDLG_INVENTORY_FULL_SOFT_WARN"},
                                         {severe, "STRDLG_INVENTORY_FULL_WARN"},
                                         {soft, ""},
                                         {severe, ""}}) {
        OwnItems(items);
        UIActions::ThrowInventoryCapDialogIfStatusWorsened();
        // The message is read only while a dialog is queued, since the shared definition may still
        // hold the text of an earlier row.
        EXPECT_EQ(ZRUIDialogManager::IsDialogQueued() ? CapDialog().GetMessageStringID() : "", message) << items;
        PlayLines("wait 1 \n expect no dialog");  // what has come can be seen first
        if (*message) ExpectAndClose("DialogDef_InventoryLimits");
    }

    // Leaves the front end, so the dialog raised next has to do without the button that leads to
    // the forge.
    Scenes::Load("Sample");
    world.Step(3);
    UIActions::ThrowInventoryCapDialog(Inventory::LimitStatus::Hard);
    EXPECT_EQ(CapDialog().GetButtonAStringID(), "") << "there is no forge outside the front end";
}

// The same request is made three times while the sign-in state changes. The first two end in the
// connection dialog: one without an event server, one with a server whose player has since been
// signed out.
TEST_F(NavigationActions, EventsNeedASignInAndAServerThatHasToldOfThem) {
    UIActions::GoToScreenWithInventoryLimitCheck("EventsOverview");
    ExpectAndClose("DialogDef_NoConnectionGeneric");
    EventHost server;
    EventHost::ChooseFor("");
    server.signedIn = false;  // since then
    UIActions::GoToScreenWithInventoryLimitCheck("EventsOverview");
    ExpectAndClose("DialogDef_NoConnectionGeneric");
    // Only the stored login type changes here, and that turns the refusal into the sign-in screen,
    // which remembers EventsOverview as the place to go on to.
    Profile().SetLastSocialLoginType("None");
    UIActions::GoToScreenWithInventoryLimitCheck("EventsOverview");
    PlayLines("wait screen SocialLogin");
    EXPECT_EQ(UIScreen_SocialLogin::GetDestinationScreen(), "EventsOverview");
}

TEST_F(NavigationActions, ButtonsBindModesAndDialogsAndAMisspeltOneChangesNothing) {
    // Six calls hang on one click. "normal", "1" and "Wargaer" match nothing and account for the
    // three errors expected below. The valid calls stand between and after them, so the test also
    // shows that a failed call doesn't stop the rest.
    SceneObject& button = world.Load(R"(<object name="Bound"><UIActions/>
        <object name="Question"><ZRUIDialogDefinition m_titleStringID="STR_OK"/></object>
        <Button><onClick>
          <call on="." do="SetWargearScreenMode" text="Deploy"/><call on="." do="SetWargearScreenMode" text="normal"/>
          <call on="." do="SetCustomiseScreenMode" enum="NoExit"/><call on="." do="GoToSingleCrateRewardScreen" text="1"/>
          <call on="." do="GoToScreen" text="Wargaer"/><call on="." do="RequestDialog" object="Question"/>
        </onClick></Button></object>)");
    button.Get<Button>()->onClick.Emit();
    // Still Deploy: the unmatched "normal" that followed it left the mode alone instead of
    // resetting it.
    EXPECT_EQ(UIActions::GetWargearScreenMode(), WargearScreenMode::Deploy);
    EXPECT_EQ(UIActions::GetCustomiseScreenMode(), CustomiseScreenMode::NoExit);
    EXPECT_EQ(world.TakeErrors().size(), 3u);
    ExpectAndClose("Question");
    PlayLines("wait 1 \n expect screen Home");
}

// Walks the link through its states in order, each built on the one before: missions locked, no
// event running, event running, event over.
TEST_F(NavigationActions, TheValourLinkSaysWhatBarsItOrLeadsToTheCrates) {
    FakeBackEnd server;
    // The reason is the tail of the dialog's name, so each barred state has a dialog of its own.
    const auto expectBarred = [](const std::string& reason) {
        UIActions::ShopToValorHyperlink_Zovov();
        ExpectAndClose("DialogDef_MPZovov_Blocked" + reason);
    };
    expectBarred("Progress");
    GameDataUnlocking::UnlockAllMissions();
    Hub().GetUnlockDefs().GetUnlockDef("premiumlivery_45").MarkAsUnlocked();  // or it would be handed out now
    expectBarred("Unavailable");
    // Asking for the crate screen directly gets no further than the link does while there is no
    // event.
    UIActions::GoToSingleCrateRewardScreen("ValourCrates");
    PlayLines("wait 1 \n expect screen Home");

    const auto season = std::make_shared<PeriodicChallengeData>();
    season->m_ChallengeDef.SpecialType = season->m_challengeID = "Multiplayer";
    season->m_ChallengeDef.CollectablesType = "VezidIverod";
    season->m_ChallengeDef.CollectablesTotal = 15;
    PeriodicChallengeState& state = season->m_ChallengeState;
    state.Active = true;
    // Starting an hour ago and lasting a day, the event has about 23 hours left, so it is active
    // for both visits below.
    state.StartDate = DateTime::UtcNow().AddHours(-1);
    state.EndDate = state.StartDate.AddDays(1);
    const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
    event->Init(season);
    event->RefreshPeriodicChallengeData(season);
    Hub().GetMultiplayerData().SetMultiplayerPeriodicChallenge(event);
    server.valourReply(ValourCrateData("Valour"));

    UIActions::ShopToValorHyperlink_Zovov();
    PlayLines("wait screen EventDetails");
    EXPECT_EQ(Hub().GetActivePeriodicChallenge(), event.get());
    // The end of this dialog's name is the CollectablesType set above. The first use of the link
    // stops at the event details with this dialog; the second goes straight to the crates.
    ExpectAndClose("UIDialog_CollectionEvent_VezidIverod");
    PlayLines("wait 1");
    UIActions::ShopToValorHyperlink_Zovov();
    PlayLines("wait screen SupplyRun");
    EXPECT_EQ(UIScreen_SupplyRun::GetCurrentMode(), SingleCrateScreen::ValourCrates);

    // Moves five seconds past the end date. The event is still set in the hub, which is why the
    // reason is now ProcessingRewards and not Unavailable.
    Pass(state.EndDate - DateTime::UtcNow() + TimeSpan::FromSeconds(5));
    expectBarred("ProcessingRewards");
}

// Opens the front end on campaign data in which RS03 is disabled. The altered file has to be added
// before OpenFrontEnd for the missions to be set up from it.
struct MissionActions : ActionWorld {
    void SetUp() override {
        std::string campaign = *Files::Read(std::string(BuildInfo::kSourceFolder) + "/assets/data/GameData.xml");
        const std::string_view enabled = R"(ID="RS03" Enabled="1")";
        // If the data doesn't contain exactly this text, find returns npos and replace throws
        // std::out_of_range, so reformatting the XML stops the fixture here instead of leaving
        // RS03 enabled unnoticed.
        world.AddFile("data/GameData.xml",
                      campaign.replace(campaign.find(enabled), enabled.size(), R"(ID="RS03" Enabled="0")"));
        OpenFrontEnd();
    }
    // EnterMission takes no arguments and works on the current selection, so the mission and the
    // challenge are set first.
    static void Enter(int mission, int challenge) {
        UIActions_Missions::SetCurrentMission(mission);
        UIActions_Missions::SetSelectedChallengeIndex(challenge);
        UIActions_Missions::EnterMission();
    }
    static int Index(std::string_view levelID) { return Hub().GetLevelIndexByID(levelID); }
    static int FirstPatrol() { return Index(Hub().GetLevelsOf(Hub().GetPatrols()).at(0)->GetID()); }
    // Entering a mission only requests the exit, so the front end is still there to be asked.
    static bool Leaves() { return FrontEnd::GetInstance()->IsExitRequested(); }
};

TEST_F(MissionActions, EnteringSelectsTheChallengeMarksItsKindAndLeavesTheFrontEnd) {
    const ItemList worn = Hub().GetInventory().GetEquippedItems();
    Enter(Index("RS01"), 0);
    EXPECT_TRUE(Leaves());
    EXPECT_EQ(Hub().GetSelectedLevel(), &Level("RS01"));
    EXPECT_EQ(Hub().GetSelectedChallenge(), Level("RS01").GetChallenge(0));
    EXPECT_EQ(std::pair(Hub().TestJustPlayedStory(), Hub().TestJustPlayedPatrol()), std::pair(true, false));
    EXPECT_EQ(Hub().GetInventory().GetEquippedItems(), worn);

    // With automatic loadout off, the worn items above stayed as they were. With it on, the
    // player's level is expected to match the enemy level of the challenge.
    Hub().AutoLoadoutEnabled = true;
    Enter(Index("RS02"), 0);
    EXPECT_EQ(Profile().GetCurrentLevel(), Level("RS02").GetChallenge(0)->GetEnemyLevel());
    // Called for its side effect: reading the story mark also clears it, and the mark left by RS02
    // would otherwise spoil the patrol check below.
    Hub().TestJustPlayedStory();

    Enter(FirstPatrol(), 0);
    EXPECT_EQ(std::pair(Hub().TestJustPlayedStory(), Hub().TestJustPlayedPatrol()), std::pair(false, true));
}

TEST_F(MissionActions, NothingComesOfAMissionThatIsMissingOrNotEnabled) {
    // The three pairs are no mission at all, a challenge index beyond the end of a valid mission,
    // and the mission that the fixture disabled.
    for (const auto& [mission, challenge] : {std::pair{-1, -1}, {Index("RS01"), 99}, {Index("RS03"), 0}})
        Enter(mission, challenge);
    PlayLines("wait 1 \n expect screen Home");
    EXPECT_FALSE(Leaves());
    EXPECT_FALSE(Hub().TestJustPlayedStory());
    EXPECT_FALSE(Level("RS03").IsAnyChallengeCleared());
    EXPECT_EQ(Hub().GetInventory().GetNumCrates(), 0);
}

// RS03 is won here although it is disabled, so the fake path does not apply the check that stops a
// real entry. The crates won are opened on the spot, and no exit is requested.
TEST_F(MissionActions, FakeMissionsAreWonWithoutLeavingTheFrontEnd) {
    Hub().FakeMissionsEnabled = true;
    for (const char* level : {"RS01", "RS03"}) {
        Enter(Index(level), 0);
        EXPECT_TRUE(Level(level).IsAnyChallengeCleared()) << level;
    }
    EXPECT_GT(Hub().GetInventory().GetNumCrates(), 0);
    PlayLines("wait crates open \n tap Continue \n wait screen Home");
    EXPECT_FALSE(Leaves());
}

TEST_F(MissionActions, OnlyAPatrolCanBeScannedAgain) {
    UIActions_Missions::SetCurrentMission(Index("RS01"));
    UIActions::ReScanSelectedPatrol();
    PlayLines("wait 1 \n expect screen Home");

    const GameDataPatrol& patrol = *Hub().GetLevel(FirstPatrol())->GetPatrol();
    // Without a recharged patrol at the start, the false expected after the scan would prove
    // nothing.
    ASSERT_TRUE(patrol.HasRecharged());
    UIActions_Missions::SetCurrentMission(FirstPatrol());
    UIActions::ReScanSelectedPatrol();
    EXPECT_FALSE(patrol.HasRecharged());
    PlayLines("wait screen CampaignMap");
}

}  // namespace navigation_test
