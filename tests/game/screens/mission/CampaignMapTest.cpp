#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/assets/Assets.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/UIMesh.h"
#include "engine/canvas/UIRect.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scenes.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/online/calls/NManager.h"
#include "game/screens/mission/map/MapElements.h"
#include "game/screens/mission/map/MissionIcons.h"
#include "game/screens/mission/map/MissionModel.h"
#include "game/screens/mission/map/UICampaignChapterPanel.h"
#include "game/screens/mission/map/UICampaignMissionButton.h"
#include "game/screens/mission/map/UIMapLineRenderer.h"
#include "game/screens/mission/map/UIPeriodicChallengeButtonToolTip.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/Guide.h"
#include "tests/support/SessionLines.h"
#include "tests/support/SmallCampaign.h"
#include "tests/support/TestGame.h"

namespace campaign_map_test {
namespace {

struct CampaignMap : TestGame {
    // The next padlock is about to spring.
    static void OpenAt(std::string_view progress) {
        PlayLines(
            fmt::format("set player past {} \n scene FrontEnd \n wait screen Home \n go to screen CampaignMap \n"
                        "wait screen CampaignMap \n wait 0.2",
                        progress));
    }
    static UIScreen_CampaignMap& Page() { return *UIScreen_CampaignMap::GetInstance(); }
    static const MapElements& Map() { return *FrontEnd::GetInstance()->GetMapElements(); }
    UICampaignMissionButton& Button(std::string_view missionID) const {
        return *world.Find(fmt::format("MissionButton{}", missionID)).GetAbove<UICampaignMissionButton>();
    }
    static const MissionModel* Model(std::string_view missionID) {
        for (int page = 0; page < Map().GetNumAvailableChapters(); ++page)
            for (int mission = 0; mission < Map().GetNumMissions(page); ++mission)
                if (Map().GetMissionModel(page, mission)->GetMissionID() == missionID)
                    return Map().GetMissionModel(page, mission);
        return nullptr;
    }
    static std::string Accent(std::string_view missionID) {
        return Model(missionID)->Object().Get<MeshRenderer>()->SharedMaterial(1)->AssetName();
    }
    // Leaving a screen writes what has asked to be saved.
    void LeaveAndRestart() {
        PlayLines("wait 1 \n key Escape \n wait screen Home");
        world.Restart();
    }
    bool IsHangarShown() const { return world.Find("/Bay/Hall").IsActive(); }
};

TEST_F(CampaignMap, EveryMissionThatShipsStandsOnIt) {
    OpenAt("HB02");
    Screen::SetSize(1024, 768);  // the narrowest, where captions leave the page first
    const int pages = Hub().GetNumAvailableCampaignMapChapters();
    EXPECT_TRUE(Hub().GetPatrols().IsAvailable());
    ASSERT_EQ(Map().GetNumAvailableChapters(), pages);
    int onTwoPages = 0;
    PlayLines("wait 8");  // until the newest mission is open, and the page may be turned
    for (int page = 0; page < pages; ++page) {
        const bool isPatrols = page == pages - 1;
        const GameDataChapter& chapter = isPatrols ? Hub().GetPatrols() : Hub().GetChapter(page + 1);
        EXPECT_TRUE(chapter.IsAvailable()) << "the available chapters come first: " << chapter.GetID();
        ASSERT_EQ(Map().GetNumMissions(page), chapter.GetNumLevels()) << chapter.GetID();
        for (int mission = 0; mission < chapter.GetNumLevels(); ++mission)
            EXPECT_EQ(Map().GetMissionModel(page, mission)->GetMissionID(), chapter.GetLevelID(mission));
        onTwoPages = std::max(onTwoPages, chapter.GetNumLevels() + (page > 0 ? Map().GetNumMissions(page - 1) : 0));
        Page().ForceScrollPosition(page, true);
        PlayLines("wait 1");
        for (const GameDataLevel* level : Hub().GetLevelsOf(chapter)) {
            SceneObject& caption = *Button(level->GetID()).ZRUIButton()->Object().FindChild("Standard/Body");
            const Rect place = UIRect::Of(caption).ScreenRect();
            EXPECT_TRUE(place.Min().x >= 0 && place.Max().x <= Screen::Width())
                << "the caption leaves the page: " << level->GetID();
            for (const auto& challenge : level->GetChallenges())
                EXPECT_NE(world.Get<MissionIcons>("Pages/Missions").GetSprite(challenge->GetID()), nullptr)
                    << level->GetID() << " " << challenge->GetID();
        }
    }
    EXPECT_LE(onTwoPages, UIScreen_CampaignMap::MaxRequiredMissionButtons);
}

TEST_F(CampaignMap, AChapterThatHasNoRootOnItIsReportedAndShutsNoPatrolOut) {
    std::string campaign = *Assets::FindFile("GameData", ".xml")->ReadBytes();
    world.AddFile("data/GameData.xml", campaign.insert(campaign.find(R"(<Chapter ID="Patrols")"),
                                                       R"(<Chapter ID="Chapter03" Available="1"/>)"));
    UIScreen_CampaignMap::SelectPatrolsChapterBeforeEnter();
    OpenAt("HB02");
    EXPECT_TRUE(Page().DisplayedChapterIsPatrols());
    EXPECT_TRUE(Button("PL01").Object().IsActiveInHierarchy());
    EXPECT_THAT(world.TakeErrors(), testing::Contains(testing::HasSubstr("Chapter03")));
}

TEST_F(CampaignMap, ItOpensWhereThePlayerIsNeeded) {
    using Screen = UIScreen_CampaignMap;
    const struct {
        const char* what;
        int leftAt;
        std::function<void()> atHome;
        int opensAt;
    } cases[] = {
        {"the page that was left", 0, [] {}, 0},
        {"the furthest, and not the patrols", 2, [] {}, 1},
        {"the patrols when asked for", 0, [] { Screen::SelectPatrolsChapterBeforeEnter(); }, 2},
        {"a chosen page", 1, [] { Screen::SelectChapterBeforeEnter(0, false); }, 0},
        {"no page that isn't there", 0, [] { Screen::SelectChapterBeforeEnter(9, false); }, 0},
        {"the page of a mission", 0, [] { Screen::SelectMissionBeforeEnter("HB01", false, false); }, 1},
        {"the furthest, by way of the page before", 0, [] { Screen::GoToFurthestChapter(true); }, 1},
    };
    OpenAt("HB01");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Page().ForceScrollPosition(c.leftAt, true);
        PlayLines("wait 1 \n key Escape \n wait screen Home");
        c.atHome();
        PlayLines("go to screen CampaignMap \n wait screen CampaignMap \n wait 1");
        EXPECT_EQ(Page().DisplayedChapter(), c.opensAt);
    }
}

TEST_F(CampaignMap, TheWayBackFromABriefingLeadsToItsPage) {
    using Screen = UIScreen_CampaignMap;
    OpenAt("HB01");
    Page().ForceScrollPosition(2, true);
    PlayLines("wait 1 \n key Escape \n wait screen Home");
    Screen::SelectPatrolsChapterBeforeEnter();
    PlayLines("go to screen CampaignMap \n wait screen CampaignMap \n wait 1");
    Button("PL01").SelectThisMission();
    PlayLines("wait screen MissionDetails \n key Escape \n wait screen CampaignMap \n wait 1");
    EXPECT_TRUE(Page().DisplayedChapterIsPatrols());

    PlayLines("key Escape \n wait screen Home");
    Screen::GoToFurthestChapter(true);
    Screen::GoToMissionDetails(Hub().GetLevelIndexByID("RS01"));
    PlayLines("wait screen MissionDetails \n key Escape \n wait screen CampaignMap \n wait 1");
    EXPECT_EQ(Page().DisplayedChapter(), 0);
}

TEST_F(CampaignMap, FromThePatrolsItLeadsToTheFurthestChapterUntilAnotherWasLookedAt) {
    PlayLines("set player past HB01 \n scene FrontEnd \n wait screen Home");
    UIScreen_CampaignMap::SelectPatrolsChapterBeforeEnter();
    PlayLines("go to screen CampaignMap \n wait screen CampaignMap \n wait 1 \n tap TogglePatrols \n wait 1");
    EXPECT_EQ(Page().DisplayedChapter(), 1);
    Page().ForceScrollPosition(0, true);
    PlayLines("wait 0.5 \n tap TogglePatrols \n wait 0.5 \n tap TogglePatrols \n wait 0.5");
    EXPECT_EQ(Page().DisplayedChapter(), 0);
}

TEST_F(CampaignMap, ItsTalksWaitUntilThePlayerStaysOnIt) {
    OpenAt("RS02");
    PlayLines("wait 3 \n key Escape \n wait screen Home");  // its padlocks have sprung
    GuideStep talk;
    talk.starts = ZRUIInterventionTriggerPoint::Refresh;
    talk.screen = "CampaignMap";
    const Guide guide(std::vector{talk});
    UIScreen_CampaignMap::GoToMissionDetails(Hub().GetLevelIndexByID("RS01"));
    PlayLines("wait screen MissionDetails");
    EXPECT_EQ(guide.steps[0].started, 0);
    PlayLines("key Escape \n wait screen CampaignMap \n wait 1");
    EXPECT_GT(guide.steps[0].started, 0);
}

TEST_F(CampaignMap, ALessonLetsNothingElseBePickedUntilTheMapIsLeft) {
    OpenAt("RS03");
    PlayLines("key Escape \n wait screen Home");
    UIScreen_CampaignMap::SelectMissionBeforeEnter("RS02", true, true);
    PlayLines(
        "go to screen CampaignMap \n wait screen CampaignMap \n wait 1 \n tap MissionButtonRS01 \n tap Next \n wait 1 "
        "\n expect screen CampaignMap");
    EXPECT_EQ(Page().DisplayedChapter(), 0);
    PlayLines(
        "tap MissionButtonRS02 \n wait screen MissionDetails \n key Escape \n wait screen CampaignMap \n wait 1 \n"
        "tap MissionButtonRS01 \n wait screen MissionDetails");
}

TEST_F(CampaignMap, OnAWideScreenTheNextPageComesInFromBeyondTheEdge) {
    PlayLines("size 1680 720");
    OpenAt("HB02");
    PlayLines("wait 1 \n tap Next \n step 1");  // the next page is there from now on
    int inView = 0;
    for (const UICampaignChapterPanel* panel : Scenes::FindAll<UICampaignChapterPanel>())
        inView += std::abs(panel->Object().LocalPosition().x) < 0.9f * UIRect::Of(panel->Object()).Width();
    EXPECT_EQ(inView, 1);
}

TEST_F(CampaignMap, FingersTurnThePagesUnlessTheyArePinned) {
    OpenAt("HB01");
    Page().ForceScrollPosition(0, true);
    PlayLines("swipe 900 420 500 420 0.2 \n wait 1.5");
    EXPECT_EQ(Page().DisplayedChapter(), 1);
    PlayLines("drag 500 420 700 420 0.3 \n wait 1.5");
    EXPECT_EQ(Page().DisplayedChapter(), 1) << "a short one comes back";
    const SceneObject& panel = world.Find("Pages/Chapters").Child(2);
    PlayLines("swipe 500 420 900 420 0.2 \n step 2");
    Page().ForceScrollPosition(1, true);
    world.Play(0.1f);
    EXPECT_EQ(panel.LocalPosition().x, 0) << "a button's page stays, though the map was flung";

    Page().PinMap();
    const float rest = panel.LocalPosition().x;
    const float moved = 0.05f * Screen::Height();
    PlayLines(fmt::format("finger 0 at 600 420 \n step 2 \n finger 0 at {} 420 \n step 2", 600 - moved));
    EXPECT_NEAR((rest - panel.LocalPosition().x) / 1850, 0.042f, 1e-3f);
    PlayLines("finger 0 up \n wait 1");
    EXPECT_EQ(panel.LocalPosition().x, rest);
}

TEST_F(CampaignMap, ATapOnALabelOrAModelOpensTheMissionAndADragDoesNot) {
    OpenAt("RS01");
    const Camera& camera = *FrontEnd::GetInstance()->Get3DCamera();
    const auto pixel = [&](const MissionModel& model) {
        const Vec3 place = camera.WorldToScreen(model.Object().Position() + Math::kUp);
        return fmt::format("{:.0f} {:.0f}", place.x, Screen::Height() - place.y);
    };
    const std::string at = pixel(*Model("RS01"));
    PlayLines(
        fmt::format("drag MissionButtonRS01 700 300 0.2 \n wait 1 \n expect screen CampaignMap \n tap {} \n"
                    "wait screen MissionDetails",
                    at));
    EXPECT_EQ(UIActions_Missions::GetSelectedMissionIndex(), Hub().GetLevelIndexByID("RS01"));
    PlayLines(
        fmt::format("key Escape \n wait screen CampaignMap \n wait 1 \n finger 0 at {} \n step 2 \n"
                    "open dialog DialogDef_InventoryLimits \n wait 0.5 \n finger 0 up \n wait 1 \n"
                    "expect screen CampaignMap \n key Escape \n wait no dialog",
                    at));
    PlayLines(
        "wait 1 \n tap MissionButtonRS03 \n wait 1 \n"
        "expect screen CampaignMap \n tap MissionButtonRS02 \n wait screen MissionDetails");
}

TEST_F(CampaignMap, ALabelHasRoomForThreeTasksAndTheMarkOfANewOne) {
    OpenAt("RS02");
    for (const int task : {1, 2}) Level("RS01").UnlockChallenge(task);
    world.Play(2);
    const SceneObject& label = *Button("RS01").ZRUIButton()->Object().FindChild("Standard/Body");
    const auto place = [&](std::string_view part) { return UIRect::Of(*label.FindChild(part)).ScreenRect(); };
    EXPECT_TRUE(label.FindChild("NewMission")->IsActive());
    EXPECT_LT(place("NewMission").Max().x, place("Challenges/Challenge0").x);
    EXPECT_LT(place("Challenges/Challenge2").Max().x, place("Star").x);
}

TEST_F(CampaignMap, TheRingsAtItsMissionsFadeAsTheyGrow) {
    OpenAt("RS03");
    PlayLines("key Escape \n wait screen Home \n go to screen CampaignMap \n wait screen CampaignMap \n wait 3");
    for (const char* mission : {"RS01", "RS02", "RS03"}) {
        const SceneObject& ring = *Button(mission).Object().FindChild("Dot/Ping");
        const float growth = Math::InverseLerp(0.3f, 1.15f, ring.LocalScale().x);
        EXPECT_NEAR(ring.Get<CanvasGroup>()->Alpha(), 0.9f * (1 - growth), 0.02f) << mission;
    }
}

TEST_F(CampaignMap, TheHangarGivesWayToTheMapAndComesBack) {
    PlayLines(
        "set player past RS01 \n scene FrontEnd \n wait screen Home \n tap ToCampaignMap \n wait object Pages active "
        "\n step");
    EXPECT_TRUE(Map().IsEnabled());
    EXPECT_TRUE(IsHangarShown()) << "until the page has faded in";
    PlayLines("wait screen CampaignMap \n step 2");
    EXPECT_FALSE(IsHangarShown());
    PlayLines("tap MissionButtonRS01 \n wait screen MissionDetails \n step 2");
    EXPECT_TRUE(Map().IsEnabled());
    EXPECT_FALSE(IsHangarShown());
    PlayLines("key Escape \n wait screen CampaignMap \n tap ToCodex \n wait screen Codex");
    EXPECT_FALSE(Map().IsEnabled());
    EXPECT_TRUE(IsHangarShown());
}

// A mission opens

TEST_F(CampaignMap, APadlockIsWholeAgainForTheNextMission) {
    OpenAt("RS01");
    const std::shared_ptr<Sprite> closed = Assets::Load<Sprite>("ui/Basic#Lock");
    UICampaignMissionButton& button = Button("RS02");
    const Image& padlock = *button.ZRUIButton()->Object().FindChild("Padlock")->Get<Image>();
    EXPECT_TRUE(world.PlayUntil([&] { return button.IsPlayingUnlockAnim(); }, 3));
    world.Play(0.5f);
    EXPECT_NE(padlock.GetSprite(), closed);
    const auto expectWhole = [&] {
        EXPECT_EQ(padlock.GetSprite(), closed);
        EXPECT_EQ(padlock.RendererAlpha(), 1);
        EXPECT_EQ(padlock.GetRect().AnchoredPosition(), Vec2());
        EXPECT_EQ(padlock.Object().LocalRotation(), Quat());
    };
    button.SetID("RS03");  // handed on in the middle of it
    EXPECT_FALSE(button.IsPlayingUnlockAnim());
    EXPECT_TRUE(padlock.Object().IsActive());
    expectWhole();
    button.SetID("RS02");
    EXPECT_FALSE(padlock.Object().IsActive());
    EXPECT_FALSE(Level("RS02").GetNeedToPlayUnlockAnimOnMap());

    Win("RS02");
    EXPECT_TRUE(world.PlayUntil([&] { return Button("RS03").IsPlayingUnlockAnim(); }, 3));
    EXPECT_TRUE(world.PlayUntil([&] { return !Button("RS03").IsPlayingUnlockAnim(); }, 3));
    Button("RS03").SetID("RS04");
    EXPECT_TRUE(Button("RS04").ZRUIButton()->Object().FindChild("Padlock")->IsActive());
}

TEST_F(CampaignMap, NothingOpensBehindADialog) {
    OpenAt("RS01");
    PlayLines("open dialog DialogDef_InventoryLimits \n wait 3");
    EXPECT_TRUE(Button("RS02").IsWaitingToPlayUnlockAnim());
    PlayLines("key Escape \n wait no dialog \n wait 0.8");
    EXPECT_TRUE(Button("RS02").IsWaitingToPlayUnlockAnim());
    world.Play(0.6f);
    EXPECT_TRUE(Button("RS02").IsPlayingUnlockAnim());
}

TEST_F(CampaignMap, AMissionThatWasOpenedFromElsewhereLooksOpen) {
    OpenAt("RS01");
    EXPECT_EQ(Accent("RS02"), "map_orange_locked");
    PlayLines("key Escape \n wait screen Home");
    UIScreen_CampaignMap::GoToMissionDetails(Hub().GetLevelIndexByID("RS02"));
    PlayLines("wait screen MissionDetails");
    EXPECT_EQ(Accent("RS02"), "map_orange_unlocked");
    EXPECT_EQ(Model("RS02")->GetGlitchMode(), MissionModel::EGlitchMode::Normal);
    PlayLines("key Escape \n wait screen CampaignMap \n wait 2");
    EXPECT_FALSE(Button("RS02").IsWaitingToPlayUnlockAnim());
}

TEST_F(CampaignMap, AMissionThatIsPickedBeforeItsPadlockSprangLooksOpenToo) {
    OpenAt("RS02");
    ASSERT_EQ(Accent("RS03"), "map_orange_locked");
    PlayLines("tap MissionButtonRS03 \n wait screen MissionDetails");
    EXPECT_EQ(Accent("RS03"), "map_orange_unlocked");
    PlayLines("key Escape \n wait screen CampaignMap");
    EXPECT_TRUE(world.PlayUntil([&] { return Button("RS03").IsPlayingUnlockAnim(); }));
}

TEST_F(CampaignMap, AMissionThatIsWonBeforeItsPadlockSprangStaysOpen) {
    OpenAt("RS02");
    ASSERT_TRUE(Button("RS03").IsWaitingToPlayUnlockAnim());
    PlayLines("tap MissionButtonRS03 \n wait screen MissionDetails");
    Win("RS03");
    PlayLines("key Escape \n wait screen CampaignMap");
    EXPECT_FALSE(Button("RS03").IsWaitingToPlayUnlockAnim());
    EXPECT_TRUE(Button("RS04").IsWaitingToPlayUnlockAnim());
}

TEST_F(CampaignMap, TheFirstMissionOfAChapterThatWasJustBoughtLooksOpenInItsBriefing) {
    UseSmallCampaign(world);
    OpenAt("RS04");
    PlayLines(R"(earn Hard 60
                 wait reachable OpenNow
                 tap OpenNow
                 wait dialog
                 wait 0.5
                 tap ButtonA
                 wait no dialog
                 wait reachable MissionButtonHB01
                 tap MissionButtonHB01
                 wait screen MissionDetails)");
    EXPECT_EQ(Accent("HB01"), "map_orange_unlocked");
}

TEST_F(CampaignMap, ItsModelsFollowAnotherSavedGame) {
    OpenAt("RS01");
    PlayLines("key Escape \n wait screen Home");
    Reach("RS03");
    Level("RS03").ClearNeedToPlayUnlockAnim(0);  // it has been seen on the other device
    PlayLines("go to screen CampaignMap \n wait screen CampaignMap");
    EXPECT_EQ(Accent("RS03"), "map_orange_unlocked");
    EXPECT_EQ(Accent("RS04"), "map_orange_locked");
}

// No special mission ships, and the map hides them, so the flow begins behind the tap.
TEST_F(CampaignMap, ASpecialMissionIsEnteredFromItsDialog) {
    OpenAt("RS01");
    UIActions_Missions::SetCurrentMission(Hub().GetLevelIndexByID("RS01"));
    UIActions_Missions::SetSelectedChallengeIndex(0);
    const auto begin = [&] {
        Button("RS01").BeginSpecialMission();
        PlayLines("wait dialog \n wait 0.5 \n expect text \"Cold Start\"");
    };
    begin();
    PlayLines("tap UIDialog_SpecialMission/Panel/Buttons/ButtonA \n wait no dialog \n wait 1 \n expect scene FrontEnd");
    begin();
    PlayLines("tap UIDialog_SpecialMission/Panel/Buttons/ButtonB \n wait no scene FrontEnd");
}

// Patrols

TEST_F(CampaignMap, APatrolsModelFollowsItsSlot) {
    OpenAt("RS02");
    Page().ForceScrollPosition(2, true);
    world.Play(1);
    const auto look = [&](std::string_view id) {
        for (const SceneObject* child : Model(id)->Object().Children())
            if (child->IsActive() && child->Get<MeshRenderer>()) return child->Name();
        return std::string();
    };
    EXPECT_EQ(look("PL01"), "RS");
    EXPECT_EQ(look("PL05"), "Locked");
    EXPECT_FALSE(Level("PL05").GetPatrol()->GetPatrolEnvironment()) << "it leaves its region to the open ones";
    Level("PL01").GetPatrol()->UpdatePatrolResult(true);
    world.Play(0.1f);
    EXPECT_EQ(look("PL01"), "Scanning");
}

TEST_F(CampaignMap, ARescanIsForThePatrolThatWasTapped) {
    OpenAt("RS02");
    for (const char* slot : {"PL01", "PL02"}) Level(slot).GetPatrol()->UpdatePatrolResult(true);
    Profile().AddCurrency(100, ECurrencyType::Hard);
    Page().ForceScrollPosition(2, true);
    world.Play(1);
    Button("PL02").SelectThisMission();
    Page().GoToPrevChapter();  // as when it snaps to the other page
    PlayLines(
        "wait dialog UIDialog_PatrolRescan \n wait 1 \n tap Pay \n wait dialog \n wait 0.5 \n tap ButtonA \n wait no "
        "dialog");
    EXPECT_FALSE(Level("PL01").GetPatrol()->HasRecharged());
    EXPECT_TRUE(Level("PL02").GetPatrol()->HasRecharged());
    LeaveAndRestart();
    EXPECT_FALSE(Level("PL01").GetPatrol()->HasRecharged());
    EXPECT_TRUE(Level("PL02").GetPatrol()->HasRecharged());
}

TEST_F(CampaignMap, AScanThatEndsWhileThePlayerIsAskedCostsNothing) {
    OpenAt("RS02");
    GameDataPatrol& patrol = *Level("PL01").GetPatrol();
    patrol.UpdatePatrolResult(true);
    Profile().AddCurrency(100, ECurrencyType::Hard);
    const int gold = Profile().GetCurrency(ECurrencyType::Hard);
    Page().ForceScrollPosition(2, true);
    world.Play(1);
    Button("PL01").SelectThisMission();
    PlayLines("wait dialog UIDialog_PatrolRescan \n wait 1 \n tap Pay \n wait dialog \n wait 0.5");
    patrol.RechargeInstantly();
    PlayLines("tap ButtonA \n wait no dialog");
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Hard), gold);
}

TEST_F(CampaignMap, APatrolFromElsewhereHasItsEnemiesLevel) {
    OpenAt("RS02");
    UIScreen_CampaignMap::GoToMissionDetails(Hub().GetLevelIndexByID("PL01"));
    EXPECT_GT(Level("PL01").GetPatrol()->GetEnemyLevel(), 0);
    EXPECT_FALSE(Level("PL01").GetPatrol()->NeedsRefresh());
}

// Chapters

TEST_F(CampaignMap, AGateLeadsToTheStarsAndMedalsThatItLacks) {
    UseSmallCampaign(world);
    OpenAt("RS04");
    PlayLines("wait reachable Needs/Medals \n wait 1 \n tap Needs/Medals \n wait reachable MissionButtonPL01");
    PlayLines("tap Previous \n wait reachable Needs/Stars \n wait 1 \n tap Needs/Stars \n wait screen MissionDetails");
    EXPECT_EQ(UIActions_Missions::GetSelectedMissionIndex(), Hub().GetLevelIndexByID("RS01"));
}

TEST_F(CampaignMap, ABoughtChapterStaysOpen) {
    UseSmallCampaign(world);
    Reach("RS04");
    Win("RS04", 1);
    Win("RS01", 1, 1);
    ASSERT_FALSE(GameDataUnlocking::GetChapterUnlocked(2));
    ASSERT_FALSE(Level("RS01").GetChallenge(2)->GetUnlocked());
    const int price = GameDataUnlocking::GetCurrencyRequiredForChapter(2);
    Profile().AddCurrency(price - Profile().GetCurrency(ECurrencyType::Hard), ECurrencyType::Hard);
    PlayLines(
        "set player past RS04 \n scene FrontEnd \n wait screen Home \n go to screen CampaignMap \n wait screen "
        "CampaignMap \n wait 1");
    PlayLines("tap OpenNow \n wait dialog \n wait 0.5 \n tap ButtonA \n wait no dialog");
    EXPECT_TRUE(GameDataUnlocking::GetChapterUnlocked(2));
    EXPECT_TRUE(Level("RS01").GetChallenge(2)->GetUnlocked()) << "a further task that comes with the chapter";
    EXPECT_EQ(Profile().GetNumPatrolMedals(), GameDataUnlocking::GetPatrolMedalsRequiredForChapter(2));
    PlayLines("wait reachable MissionButtonHB01");
    LeaveAndRestart();
    EXPECT_TRUE(GameDataUnlocking::GetChapterUnlocked(2));
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Hard), 0);
}

// The parts by themselves

TEST(MapLine, IsAsWideInItsCornersAndIsRevealedByItsLength) {
    TestWorld world;
    world.Load(R"(<object name="Canvas" rect="fill"><Canvas/><object name="Line" rect="center 0 0">
        <UIMapLineRenderer m_width="4" m_vScale="0.01" material="map/Line1"/></object></object>)");
    auto& line = world.Get<UIMapLineRenderer>("Line");
    const auto revealed = [&] { return line.MaterialForDrawing()->GetFloat("_RevealV"); };
    world.Step(2);
    EXPECT_EQ(line.Triangles().vertices.size(), 4u);
    EXPECT_EQ(line.Triangles().vertices[0].position, Vec3(0, 4, 0));
    EXPECT_FLOAT_EQ(revealed(), 1.25f);

    line.SetPoints({{0, 0}, {100, 0}, {100, 100}});
    line.Triangles();
    EXPECT_NEAR(glm::length(line.Normals()[1]), std::sqrt(2.f), 1e-4f);
    EXPECT_EQ(line.GetPositionOnLine(0.5f), Vec2(100, 0));
    EXPECT_EQ(line.GetPositionOnLine(0.75f), Vec2(100, 50));
    EXPECT_EQ(line.GetPositionOnLine(1.2f), Vec2(100, 100));
    line.SetPoints({{5, 5}, {5, 5}});
    EXPECT_EQ(line.GetPositionOnLine(0), Vec2(5, 5));
    line.SetPoints({});
    EXPECT_EQ(line.GetPositionOnLine(0.5f), Vec2());
}

TEST_F(CampaignMap, ALockedModesTipSaysWhatIsWrong) {
    using Status = NakamaActivationStatus;
    const struct {
        const char* progress;
        bool signedIn;
        Status status;
        const char *events, *duels;
    } cases[] = {
        {"RS01", false, Status::Unset, "STR_TOOLTIP_PC_BLOCKED_PROGRESS", "STR_TOOLTIP_MP_BLOCKED_PROGRESS"},
        {"HB02", false, Status::Unset, "STR_SOCIAL_GPGS_CONNECT", "STR_SOCIAL_GPGS_CONNECT"},
        {"HB02", true, Status::Blocked_ServerMaintenance, "STR_TOOLTIP_PC_MAINTENANCE", "STR_TOOLTIP_PC_MAINTENANCE"},
        {"HB02", true, Status::Blocked_ClientTooOld, "STR_TOOLTIP_PC_VERSION", "STR_TOOLTIP_PC_VERSION"},
        {"HB02", true, Status::Active, "STRDLG_NETWORKPROBLEM_GENERIC", "STRDLG_NETWORKPROBLEM_GENERIC"},
    };
    world.Load(R"(<object name="Events" rect="center 0 0"><UIPeriodicChallengeButtonToolTip/></object>)");
    world.Load(R"(<object name="Duels" rect="center 0 0">
        <UIPeriodicChallengeButtonToolTip m_unavailableForProgressType="Multiplayer"/></object>)");
    const auto tip = [&](const char* name) {
        const auto& toolTip = world.Get<UIPeriodicChallengeButtonToolTip>(name);
        return toolTip.GetUnavailableTextID(toolTip.GetPCUnavailableReason());
    };
    FakeBackEnd server;
    for (const auto& c : cases) {
        Reach(c.progress);
        server.signedIn = c.signedIn;
        NManager::SetActivationStatus(c.status);
        EXPECT_EQ(tip("Events"), c.events);
        EXPECT_EQ(tip("Duels"), c.duels);
    }
}

}  // namespace
}  // namespace campaign_map_test
