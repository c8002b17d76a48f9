#include <gmock/gmock.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/data/ClassRegistry.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "game/shell/Global.h"
#include "game/ui/screens/UISafeZones.h"
#include "game/ui/screens/ZRUICommon.h"
#include "tests/game/ui/screens/ScreenWorld.h"
#include "tests/support/Guide.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Activate = ZRUIScreenActivate;
using Screens = ZRUIScreenManager;

class HookedScreen : public ZRUIScreen {
public:
    static void Describe(Fields<HookedScreen>& f) { f.Base<ZRUIScreen>(); }
    static std::vector<std::string>& Calls() { return PerRun<std::vector<std::string>>(); }

    void BeginEnter() override { Calls().push_back("BeginEnter " + ScreenName); }
    void Enter() override { Calls().push_back("Enter " + ScreenName); }
    void BeginExit(Activate) override { Calls().push_back("BeginExit " + ScreenName); }
    void Exit() override { Calls().push_back("Exit " + ScreenName); }
    void Deinit() override { Calls().push_back("Deinit " + ScreenName); }
};

}  // namespace

TEST(ScreenManager, OneScreenFadesOutBeforeTheNextFadesIn) {
    ScreenWorld world;
    world.Show("A");
    Screens::ActivateScreen("B");
    EXPECT_EQ(world.Named("A").GetState(), ZRUIScreenState::ExitPending);

    world.Play(0.15f);
    EXPECT_NEAR(world.Get<CanvasGroup>("A").Alpha(), 0.45f, 0.15f);
    EXPECT_FALSE(world.Find("B").IsActive());

    ASSERT_TRUE(world.PlayUntil([&] { return !world.Find("A").IsActive(); }));
    EXPECT_EQ(world.Named("B").GetState(), ZRUIScreenState::FadingIn);
    EXPECT_EQ(world.Manager().GetOutgoingScreen(), &world.Named("A"));

    world.Play(0.3f);
    EXPECT_TRUE(world.Named("B").CanProcessInput());
    EXPECT_EQ(world.Manager().GetOutgoingScreen(), nullptr);
    EXPECT_EQ(world.Manager().GetPreviousScreenName(), "A");
}

TEST(ScreenManager, HooksRunInOrderAndTheOldGroupGoesLast) {
    ClassRegistry::Add<HookedScreen>("HookedScreen");
    ScreenWorld world;
    for (const std::string name : {"X", "Y"}) {
        world.AddGroupScene(name, fmt::format(R"(<object name="Page"><HookedScreen ScreenName="{}"/></object>)", name));
        Screens::RegisterScreenGroup(name, 0, {name});
        world.Show(name);
    }
    EXPECT_THAT(HookedScreen::Calls(),
                ElementsAre("Enter X", "BeginEnter Y", "BeginExit X", "Exit X", "Enter Y", "Deinit X"));
}

TEST(ScreenManager, AScreenThatOvertakesAnotherIsPreparedToo) {
    ClassRegistry::Add<HookedScreen>("HookedScreen");
    ScreenWorld world;
    world.AddGroupScene("Hooked", R"(<object name="Page"><HookedScreen ScreenName="X"/></object>)");
    Screens::RegisterScreenGroup("Hooked", 0, {"X"});
    world.Show("A");
    Screens::ActivateScreen("B");
    world.Step();
    ASSERT_EQ(world.Named("A").GetState(), ZRUIScreenState::FadingOut);
    world.Show("X");
    EXPECT_THAT(HookedScreen::Calls(), ElementsAre("BeginEnter X", "Enter X"));
}

TEST(ScreenManager, BackWalksTheChainAndUnloadsWhatWasLoadedOnDemand) {
    ScreenWorld world;
    world.AddGroup("Forge");
    for (const char* screen : {"A", "Forge", "B"}) world.Show(screen);
    EXPECT_FALSE(world.Has("Forge"));
    EXPECT_FALSE(Scenes::IsLoaded("ForgeGroup"));

    for (const char* expected : {"Forge", "A", "A"}) {
        Screens::GoBackToPreviousScreen();
        world.Play(world.kSwitchSeconds);
        EXPECT_EQ(world.Current(), expected);
    }
    EXPECT_EQ(world.Manager().GetBackScreen("A"), "");
}

TEST(ScreenManager, APageThatLiesOnTheWayBackKeepsItsOwn) {
    ScreenWorld world;
    world.AddGroup("Forge");
    for (const char* screen : {"A", "Forge", "B", "Forge"}) world.Show(screen);
    world.Manager().SetBackScreen("Forge", "B");  // as an action may that sets the way back by itself
    Screens::GoBackToPreviousScreen();
    world.Play(world.kSwitchSeconds);
    EXPECT_EQ(world.Current(), "A");
}

TEST(ScreenManager, ASwitchAskedForDuringAFadeInWaitsForItsEnd) {
    ScreenWorld world;
    Screens::ActivateScreen("A");
    world.Step(3);
    Screens::ActivateScreen("B");
    ASSERT_TRUE(world.PlayUntil([&] { return world.Named("A").GetState() == ZRUIScreenState::FadingOut; }));
    EXPECT_EQ(world.Named("A").GetFadeValue(), 1);
}

TEST(ScreenManager, HurryingOnLeavesNoGroupBehind) {
    ScreenWorld world;
    world.AddGroup("Forge");
    world.Show("Forge");
    Screens::ActivateScreen("A");
    ASSERT_TRUE(world.PlayUntil([&] { return world.Current() == "A"; }));
    world.Show("B");
    EXPECT_FALSE(world.Has("Forge"));
}

TEST(ScreenManager, EitherFadeCanBeSkipped) {
    ScreenWorld world;
    Screens::ActivateScreen("A", Activate::SkipFadeIn);
    world.Step();
    EXPECT_TRUE(world.Named("A").CanProcessInput());
    EXPECT_EQ(world.Get<CanvasGroup>("A").Alpha(), 1);

    Screens::ActivateScreen("B", Activate::SkipFadeOut);
    world.Step();
    EXPECT_EQ(world.Get<CanvasGroup>("A").Alpha(), 0);
    world.Step();
    EXPECT_EQ(world.Current(), "B");
}

TEST(ScreenManager, ReEnteringKeepsTheGroupAndTheWayBack) {
    ScreenWorld world;
    world.AddGroup("Forge");
    world.Show("A");
    world.Show("Forge");
    Screens::ActivateScreen("Forge");
    EXPECT_TRUE(world.Named("Forge").CanProcessInput());

    Screens::ActivateScreen("Forge", Activate::Normal, true);
    EXPECT_TRUE(world.PlayUntil([&] { return world.Named("Forge").GetState() == ZRUIScreenState::FadingIn; }));
    world.Play(world.kSwitchSeconds);
    EXPECT_EQ(world.Current(), "Forge");
    EXPECT_EQ(world.Manager().GetBackScreen("Forge"), "A");

    world.Show("A");
    EXPECT_FALSE(world.Has("Forge"));
}

TEST(ScreenManager, IgnoredRequestsChangeNothing) {
    ScreenWorld world;
    world.AddGroup("Forge");
    world.Show("A");
    Screens::ActivateScreen("Nowhere", Activate::Normal, true);
    world.Step(2);
    EXPECT_TRUE(world.Named("A").CanProcessInput());

    Screens::ActivateScreen("Forge");
    EXPECT_FALSE(world.Named("A").IdleOnCurrentScreen()) << "a pop-up would come up over the forge";
    Screens::ActivateScreen("B", Activate::Normal, true, true);
    world.Play(world.kSwitchSeconds);
    EXPECT_EQ(world.Current(), "Forge");
    EXPECT_EQ(world.Manager().GetBackScreen("Forge"), "A");

    Screens::ActivateScreen("Forge", Activate::Normal, true);
    Screens::ActivateScreen("Forge");
    world.Play(world.kSwitchSeconds);
    EXPECT_TRUE(world.Named("Forge").CanProcessInput());
}

TEST(ScreenManager, AGroupWithoutItsScreenIsDroppedAfterASecond) {
    ScreenWorld world;
    world.AddGroupScene("Hollow", world.Page("Other"));
    Screens::RegisterScreenGroup("Hollow", 0, {"Promised"});
    world.Show("A");
    Screens::ActivateScreen("Promised");
    world.Play(0.9f);
    EXPECT_TRUE(world.Manager().IsLoadingNextScreen());
    world.Play(0.4f);
    EXPECT_THAT(world.TakeErrors(), ElementsAre(HasSubstr("Promised")));
    EXPECT_FALSE(world.Has("Other"));
    world.Show("B");
    EXPECT_EQ(world.Current(), "B");
}

TEST(ScreenManager, AFreezeHoldsAnExitButStartsNone) {
    ScreenWorld world;
    world.Show("A");
    world.Manager().FreezeExitingScreen(true);
    world.Manager().FreezeExitingScreen(false);
    world.Play(world.kSwitchSeconds);
    EXPECT_TRUE(world.Named("A").CanProcessInput());

    world.Manager().FreezeExitingScreen(true);
    world.Show("B");
    EXPECT_EQ(world.Get<CanvasGroup>("A").Alpha(), 1);
    world.Manager().FreezeExitingScreen(false);
    world.Play(world.kSwitchSeconds);
    EXPECT_EQ(world.Current(), "B");

    world.Manager().FreezeExitingScreen(true);
    Screens::ActivateScreen("", Activate::ExitUIWithoutFadeOut);
    world.Step(5);
    EXPECT_EQ(world.Get<CanvasGroup>("B").Alpha(), 1);
    EXPECT_FALSE(world.Named("B").CanProcessInput());
    EXPECT_EQ(world.Current(), "B");
    world.Manager().FreezeExitingScreen(false);
    world.Step();
    EXPECT_FALSE(world.Manager().IsActive());
}

TEST(ScreenManager, GuidanceHearsOfEveryStepAndMayStopASwitch) {
    ScreenWorld world;
    world.Show("A");
    using enum ZRUIInterventionTriggerPoint;
    const auto step = [](ZRUIInterventionTriggerPoint starts, ZRUIInterventionTriggerPoint ends, const char* screen) {
        GuideStep made;
        made.starts = starts, made.ends = ends, made.screen = screen;
        return made;
    };
    Guide guide({step(ScreenEntry, Never, "B"), step(ScreenEntered, Never, "B"), step(Never, ScreenActivation, "B"),
                 step(Never, ScreenExit, "A"), step(ScreenActivation, Never, "A")});
    const auto started = [&](int i) { return guide.steps[i].started; };
    Screens::ActivateScreen("B");
    EXPECT_TRUE(guide.steps[2].done && !guide.steps[3].done) << "one at a time";
    Screens::ActivateScreen("B");
    EXPECT_TRUE(guide.steps[3].done);
    world.Step();
    EXPECT_EQ(started(0), 0) << "A still fades out";
    world.Show("B");
    EXPECT_TRUE(started(0) == 1 && started(1) == 0) << "the first has not ended when the screen has faded in";

    guide.steps[4].interrupts = true;
    ZRInterventionSystem::EndIntervention();
    world.Show("A");
    EXPECT_EQ(world.Current(), "B");
    EXPECT_EQ(started(4), 1);
}

// The flags of these tests lie above the game's own, so that none of its groups is loaded.
TEST(ScreenGroups, AreLoadedInOrderAndUnloadedByTheirUsage) {
    ScreenWorld world;
    world.AddGroup("Hall", 8);
    world.AddGroup("Both", 8 | 16);
    world.AddGroup("Field", 16);
    Screens::RegisterScreenGroup("Inner", 8, {}, true);

    EXPECT_FALSE(Screens::LoadScreenGroups(8, true));
    world.Step();
    EXPECT_TRUE(world.Has("Hall") && !world.Has("Both") && !world.Has("A"));
    EXPECT_FALSE(Screens::LoadScreenGroups(8, true));
    world.Step();
    EXPECT_TRUE(Screens::LoadScreenGroups(8, true));
    world.Show("Hall");

    const RoutineHandle loading = world.Manager().StartRoutine(Screens::LoadScreenGroupsAsync(16));
    ASSERT_TRUE(world.PlayUntil([&] { return !loading.IsRunning(); }));
    EXPECT_TRUE(!world.Has("Hall") && world.Has("Both") && world.Has("Field"));
    EXPECT_FALSE(world.Manager().IsActive());
}

TEST(ScreenGroups, AScreenOnItsWayDoesNotComeOnceTheHostHasChanged) {
    ScreenWorld world;
    world.AddGroup("Forge");
    world.AddGroup("Field", 16);
    Screens::ActivateScreen("Forge");
    Screens::LoadScreenGroups(16, false);
    world.Step(2);
    world.Show("Field");
    EXPECT_EQ(world.Current(), "Field");
    EXPECT_FALSE(world.Has("Forge"));
}

TEST(ScreenGroups, ShareTheFirstOnesCamerasAndOutliveScenes) {
    ScreenWorld world;
    world.AddFile("scenes/Late.scene", R"(<scene><template src="ui/Group" name="Late">
        <ZRUIScreenGroup ThisScene="Late" ParentScene="View"/>
        <change path="Canvas"><Canvas camera="../UICommon/DialogCamera"/></change></template></scene>)");
    Scenes::Load("Late");
    world.Step(2);
    EXPECT_EQ(world.Get<Canvas>("Late/Canvas").AssignedCamera(), Screens::GetDialogCamera());
    EXPECT_EQ(world.Get<Canvas>("Fixed/Canvas").AssignedCamera(), Screens::GetMainCamera());
    EXPECT_EQ(Scenes::FindAll<ZRUICommon>(Hidden::Include).size(), 1u);
    EXPECT_FALSE(world.Get<ZRUISafeZone>("Late").IsEnabled());
    EXPECT_FALSE(Scenes::IsLoaded("View"));
}

TEST(ScreenGroups, OneOpenedByItselfBringsItsParentScene) {
    TestWorld world;
    world.AddFile("scenes/Hall.scene", R"(<scene><object name="Floor"/></scene>)");
    world.AddFile("scenes/Alone.scene", R"(<scene><template src="ui/Group">
        <ZRUIScreenGroup ThisScene="Alone" ParentScene="Hall"/></template></scene>)");
    Scenes::Load("Alone");
    world.Step(2);
    EXPECT_TRUE(Scenes::IsLoaded("Hall"));
    EXPECT_EQ(Global::GetCurrentScene(), "Hall");
}

TEST(ScreenGroups, OneThatIsAskedForTwiceArrivesOnce) {
    ScreenWorld world;
    world.AddGroup("Hall", 8);
    Screens::LoadScreenGroups(8, false);
    world.Show("Hall");
    EXPECT_EQ(world.Current(), "Hall");
    EXPECT_EQ(Scenes::FindAll<ZRUIScreen>(Hidden::Include).size(), 1u);
}
