/*
 * Checks in what order scene objects and their components go from loading to destruction, and what
 * holds when a step changes the world in mid-frame. A Probe writes its steps to a diary kept per
 * run and can carry out an action planted on one of them, so a test can act from inside a frame.
 * LifeCycle empties the diary as it reads it, so a comparison covers only what came since the last
 * reading. Later tests drive asynchronous loads, routines, the time scale, placement and changed
 * files through the same stepped world.
 */
#include <gmock/gmock.h>

#include "engine/assets/Assets.h"
#include "engine/core/Files.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/data/ClassRegistry.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Template.h"
#include "tests/support/TestWorld.h"

namespace life_cycle {

using testing::ElementsAre;

struct Diary {
    std::string text;
};

// Notes each of its steps, and does what the test has planted for it.
struct Probe : Component {
    static void Describe(Fields<Probe>& f) {
        f.Base<Component>();
        FIELD(hides);
    }
    void Note(const std::string& step) {
        // The step is written before the planted action runs, so what the action causes stands
        // after it, as in "b.frame a.enabled".
        PerRun<Diary>().text += Object().Name() + "." + step + " ";
        if (step == plantedStep) planted();
    }
    void OnLoaded() override { Note("loaded"); }
    void OnCreated() override {
        Note("created");
        if (hides) hides->SetActive(false);
    }
    void OnEnabled() override { Note("enabled"); }
    void OnFirstFrame() override { Note("first"); }
    void OnFrame(float) override { Note("frame"); }
    void OnLateFrame(float) override { Note("late"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }
    // Holds one plan at a time: a second call replaces the first, and the action runs again each
    // time its step recurs.
    void Plant(std::string step, std::function<void()> action) {
        plantedStep = std::move(step), planted = std::move(action);
    }

    // Counts before it waits, so a routine that has only just started already stands at 1.
    Routine Count(Wait wait) {
        for (;;) {
            ++count;
            co_await wait;
        }
    }
    // Each value of count marks how far the routine has come. The load is taken by value, so the
    // coroutine keeps its own share of it across the waits.
    Routine Chain(std::shared_ptr<SceneLoad> load) {
        co_await Nap();
        count = 1;
        co_await load;
        count = 2;
        StopAllRoutines();
        // A routine that stops itself still runs on to its next wait, so 3 is set and 4 is not.
        count = 3;
        co_await Wait::NextFrame();
        count = 4;
    }
    Routine Nap() { co_await Wait::Frames(2); }

    Ref<SceneObject> hides;
    std::string plantedStep;
    std::function<void()> planted;
    int count = 0;
};

struct EarlyProbe : Probe {
    static void Describe(Fields<EarlyProbe>& f) { f.Base<Probe>(); }
    // Puts these steps before those of Probe, even for an object that stands later in the scene.
    static constexpr int kStepOrder = -1;
};

struct LifeCycle : testing::Test {
    LifeCycle() {
        ClassRegistry::Add<Probe>("Probe");
        ClassRegistry::Add<EarlyProbe>("EarlyProbe");
    }
    static std::string Steps() { return std::exchange(PerRun<Diary>().text, {}); }
    // The commas run in order: steps noted earlier are thrown away, one frame passes, and only its
    // own steps are returned.
    std::string Frame() { return Steps(), world.Step(), Steps(); }
    void LoadTwo() {
        world.Load(R"(<object name="a"><Probe/></object><object name="b"><Probe/></object>)");
        // Uses up the loading, creation, enabling and first-frame steps, so the tests start from
        // steady frames.
        Frame();
    }
    Probe& Of(std::string_view name) { return world.Get<Probe>(name); }

    TestWorld world;
};

TEST_F(LifeCycle, ASceneIsLoadedThenCreatedThenEnabledByClassOrder) {
    world.Load(R"(
        <object name="a"><Probe hides="/b"/></object>
        <object name="b"><Probe/></object>
        <object name="c" active="false"><Probe/></object>
        <object name="d"><EarlyProbe/></object>
        <object name="e"><Probe enabled="false"/></object>)");
    // The inactive c is loaded but not created, and e, whose component is switched off, is created
    // but not enabled. Creating a hides b before the enabling begins, so b is created without
    // being enabled.
    EXPECT_EQ(
        Steps(),
        "d.loaded a.loaded b.loaded c.loaded e.loaded d.created a.created b.created e.created d.enabled a.enabled ");
    EXPECT_EQ(Frame(), "d.first a.first d.frame a.frame d.late a.late ");

    world.Find("c").SetActive(true);
    world.Find("b").SetActive(true);
    // Only c still has to be created. Being enabled after d and a, both then also follow them in
    // each later walk, c before b.
    EXPECT_EQ(Steps(), "c.created c.enabled b.enabled ");
    EXPECT_EQ(Frame(), "c.first b.first d.frame a.frame c.frame b.frame d.late a.late c.late b.late ");
}

TEST_F(LifeCycle, TheListsBearChangesWhileTheyAreWalked) {
    LoadTwo();
    Of("b").Plant("frame", [&] { world.Find("a").SetActive(false); });
    // By the time b switches a off, a has had its frame step, so it loses only its late step.
    EXPECT_EQ(Frame(), "a.frame b.frame a.disabled b.late ");

    Of("b").Plant("frame", [&] { world.Find("a").SetActive(true); });
    // Enabled during the walk, a gets no frame step until the next frame but does get its late
    // step. It now stands behind b, having joined the list again.
    EXPECT_EQ(Frame(), "b.frame a.enabled b.late a.late ");

    Of("b").Plant("frame", [&] { world.Find("b").DestroyNow(); });
    EXPECT_EQ(Frame(), "b.frame b.disabled b.destroyed a.frame a.late ");
}

TEST_F(LifeCycle, WhatIsDestroyedLivesToTheEndOfTheFrameAndThenReadsAsNone) {
    LoadTwo();
    world.Find("b").SetParent(&world.Find("a"));
    const Ref<SceneObject> child = &world.Find("b");
    const Ref<Component> probe = &Of("b");
    Of("a").Plant("frame", [&] { world.Find("a").Destroy(); });

    // Destroy lets the late steps pass first. Then parent and child are both disabled before
    // either is destroyed.
    EXPECT_EQ(Frame(), "a.frame b.frame a.late b.late a.disabled b.disabled a.destroyed b.destroyed ");
    LoadTwo();  // takes the freed slots
    EXPECT_FALSE(child);
    EXPECT_FALSE(probe);
}

TEST_F(LifeCycle, AChildCanBeRescuedFromItsDyingParent) {
    LoadTwo();
    const Ref<SceneObject> child = &world.Find("b");
    child->SetParent(&world.Find("a"));
    // The child leaves while its parent is already being destroyed, and must then be passed over
    // by the destruction and keep running.
    Of("a").Plant("destroyed", [&] { child->SetParent(nullptr); });
    world.Find("a").DestroyNow();
    EXPECT_EQ(Frame(), "b.frame b.late ");
    EXPECT_TRUE(child);
}

TEST_F(LifeCycle, TemplatesNeverRunAndCopiesStartInsideTheCall) {
    world.AddFile("templates/t.template",
                  R"(<object><Probe/><object name="u" active="false"><Probe/></object></object>)");
    const SceneObject& source = *Template::Find("t");
    EXPECT_EQ(Steps() + Frame(), "");
    EXPECT_EQ(source.Copy({.position = Vec3(1, 2, 3)}).Position(), Vec3(1, 2, 3));
    // These steps come from the copy and are noted without a frame passing. The inactive u is only
    // loaded.
    EXPECT_EQ(Steps(), "t.loaded u.loaded t.created t.enabled ");
}

TEST_F(LifeCycle, ASceneReplacesAnotherBetweenFramesAndAfterItsLastSteps) {
    world.AddFile("scenes/maps/Next.scene", R"(<scene><object name="n"><Probe enabled="false"/></object></scene>)");
    LoadTwo();
    world.Find("b").KeepAcrossScenes();
    // Keeps b silent, so the steps below belong to the two scenes alone.
    Of("b").SetEnabled(false);
    Of("a").Plant("frame", [] { Scenes::Load("Next"); });

    EXPECT_EQ(Frame(), "a.frame a.late ");
    // The load asked for in the last frame is carried out in this one, and the old scene is gone
    // before the new one is loaded.
    EXPECT_EQ(Frame(), "a.disabled a.destroyed n.loaded n.created ");
    EXPECT_EQ(SceneObject::Create("new").GetScene().Name(), "Next");
    EXPECT_TRUE(Scenes::FindByName("b"));

    EXPECT_TRUE(Scenes::Unload("Next"));
    // The unload was accepted earlier, but the object goes only during this frame: Frame would
    // have dropped a step noted before it.
    EXPECT_EQ(Frame(), "n.destroyed ");
    EXPECT_FALSE(Scenes::Unload("Next"));
}

TEST_F(LifeCycle, AHeldLoadWaitsUnseenWhileOthersPass) {
    std::string many;
    // Enough objects that one step begins the load without finishing it, which the two progress
    // checks below rely on.
    for (int i = 0; i < 2500; ++i) many += "<object name='rock'/>";
    world.AddFile("scenes/Large.scene", "<scene>" + many + "</scene>");
    world.AddFile("scenes/Small.scene", "<scene><object name='pebble'/></scene>");
    const auto large = Scenes::LoadAsync("Large", LoadMode::Additive);
    large->HoldActivation(true);
    const auto missing = Scenes::LoadAsync("Missing");
    Scenes::LoadAsync("Small", LoadMode::Additive);

    world.Step();
    EXPECT_GT(large->Progress(), 0);
    EXPECT_LT(large->Progress(), 0.9f);
    world.Step(10);
    // A held load stops at exactly 0.9, and its objects cannot be found even when hidden ones are
    // included.
    EXPECT_EQ(large->Progress(), 0.9f);
    EXPECT_FALSE(Scenes::FindByName("rock", Hidden::Include));
    EXPECT_TRUE(Scenes::FindByName("pebble"));
    EXPECT_TRUE(missing->IsDone() && missing->HasFailed());
    EXPECT_THAT(world.TakeErrors(), ElementsAre("no such scene: Missing"));

    large->HoldActivation(false);
    world.Step();
    EXPECT_TRUE(large->IsDone() && Scenes::FindByName("rock"));
}

TEST_F(LifeCycle, AnUnloadOfAHeldSceneIsNotLost) {
    world.AddFile("scenes/levels/Small.scene", "<scene><object name='pebble'/></scene>");
    const auto load = Scenes::LoadAsync("levels/Small", LoadMode::Additive);
    load->HoldActivation(true);
    // The scene is unloaded by its bare name though it was loaded with its folder. The request is
    // accepted while the load is held and carried out once it is let go.
    EXPECT_TRUE(Scenes::Unload("Small"));
    world.Step(5);
    load->HoldActivation(false);
    world.Step();
    EXPECT_TRUE(load->IsDone());
    EXPECT_FALSE(Scenes::IsLoaded("Small"));
}

TEST_F(LifeCycle, RoutinesWaitByTheirOwnClock) {
    const struct {
        Wait wait;
        float scale;
        // One count at the start plus one for each wait that ends within the second: 60 frames
        // give 61, and 60 / 20 gives 4. At half scale only 0.5 s pass, so a wait of 0.5 s ends
        // once and gives 2.
        int countAfterASecond;
    } cases[] = {
        {Wait::NextFrame(), 0, 61},     {Wait::Frames(20), 1, 4},    {Wait::Seconds(0.5f), 1, 3},
        {Wait::Seconds(0.5f), 0.5f, 2}, {Wait::Seconds(0.1f), 0, 1}, {Wait::UnscaledSeconds(0.25f), 0, 5},
    };
    for (const auto& c : cases) {
        Time::SetScale(c.scale);
        auto& probe = SceneObject::Create("r").Add<Probe>();
        probe.StartRoutine(probe.Count(c.wait));
        world.Play(1);
        EXPECT_EQ(probe.count, c.countAfterASecond) << &c - cases;
    }
}

TEST_F(LifeCycle, RoutinesEndWithTheirObjectButNotWithTheirComponentsSwitch) {
    LoadTwo();
    Probe& probe = Of("a");
    const RoutineHandle handle = probe.StartRoutine(probe.Count(Wait::NextFrame()));
    probe.SetEnabled(false);
    world.Step();
    EXPECT_EQ(probe.count, 2);

    probe.Object().SetActive(false);
    // On an inactive object the routine is refused before its body runs, so count stays at 2.
    EXPECT_FALSE(probe.StartRoutine(probe.Count(Wait::NextFrame())).IsRunning());
    probe.Object().SetActive(true);
    world.Step();
    // Switching the object on again does not revive the routine that ended when it was switched
    // off.
    EXPECT_EQ(probe.count, 2);
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(LifeCycle, ARoutineWaitsForOthersAndCanStopItself) {
    world.AddFile("scenes/Small.scene", "<scene/>");
    LoadTwo();
    const auto load = Scenes::LoadAsync("Small", LoadMode::Additive);
    load->HoldActivation(true);
    Probe& probe = Of("a");
    probe.StartRoutine(probe.Chain(load));
    world.Step();
    // The inner routine waits two frames, so after one the outer has not yet set its first mark.
    EXPECT_EQ(probe.count, 0);
    world.Step(5);
    EXPECT_EQ(probe.count, 1);
    load->HoldActivation(false);
    world.Step(5);
    EXPECT_EQ(probe.count, 3);
}

TEST_F(LifeCycle, TheTimeScaleActsFromTheNextFrameAndLongStepsAreCapped) {
    world.Step();
    Time::SetScale(2);
    EXPECT_EQ(Time::Delta(), Engine::kFrameSeconds);
    world.GetEngine().Step(5);
    EXPECT_EQ(Time::UnscaledDelta(), 5);
    // The step of 5 is capped first and scaled afterwards, while the unscaled time keeps the full
    // 5.
    EXPECT_EQ(Time::Delta(), 2 * Time::kLongestStep);
}

TEST_F(LifeCycle, ReparentingKeepsThePlaceThatWasAskedFor) {
    world.Load(
        R"(<object name="arm" position="1 0 0" rotation="0 90 0" scale="2"/><object name="gun" position="1 0 -4"/>)");
    SceneObject& arm = world.Find("arm");
    SceneObject& gun = world.Find("gun");
    gun.SetParent(&arm, Keep::WorldPlace);
    // The gun lies 4 units from the arm along z. The arm's scale of 2 makes that 2, and its
    // quarter turn lays it along x.
    EXPECT_LT(glm::distance(gun.LocalPosition(), Vec3(2, 0, 0)), 1e-5f);
    EXPECT_LT(glm::distance(gun.WorldScale(), Vec3(1)), 1e-5f);
    EXPECT_LT(glm::distance(gun.Forward(), Math::kForward), 1e-5f);

    arm.Move({0, 3, 0});
    // The gun has risen with the arm to (1, 3, -4) and still faces forward at scale 1, so this
    // point lies one unit ahead of it.
    EXPECT_LT(glm::distance(Math::TransformPoint(gun.WorldToLocal(), {1, 3, -3}), Vec3(0, 0, 1)), 1e-5f);

    arm.SetParent(&gun);
    EXPECT_THAT(world.TakeErrors(), ElementsAre("/arm cannot be put under itself"));
    gun.SetParent(nullptr, Keep::LocalPlace);
    // The local numbers are kept, so (2, 0, 0) under the arm becomes the place in the world.
    EXPECT_LT(glm::distance(gun.Position(), Vec3(2, 0, 0)), 1e-5f);
}

TEST_F(LifeCycle, AChangedFileIsReadAnew) {
    const TemporaryFolder folder;
    const std::string path = folder.Path() + "/data/Motto.txt";
    Files::Replace(path, "Onward");
    Assets::AddFolder(folder.Path());
    EXPECT_EQ(Assets::Load<TextAsset>("Motto")->text, "Onward");
    EXPECT_FALSE(Assets::ReleaseIfChanged());

    std::remove(path.c_str());
    // A file that has vanished counts as changed, and the text read before is not handed out
    // again.
    EXPECT_TRUE(Assets::ReleaseIfChanged());
    EXPECT_FALSE(Assets::Load<TextAsset>("Motto"));
}

}  // namespace life_cycle
