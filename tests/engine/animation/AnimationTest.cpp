#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/MorphRenderer.h"
#include "engine/core/Time.h"
#include "engine/data/ClassRegistry.h"
#include "engine/math/Color.h"
#include "engine/render/DrawCall.h"
#include "engine/render/Graphics.h"
#include "tests/support/TestWorld.h"

namespace {

class Puppet final : public Component {
public:
    static void Describe(Fields<Puppet>& f) {
        f.Base<Component>();
        FIELD(tint);
        FIELD(count);
        FIELD(note);
        OPERATION(Cue);
        OPERATION(Vanish);
    }
    void Cue(int number) { cues.push_back(number); }
    void Vanish() { Object().DestroyNow(); }
    void OnFieldsWritten() override { ++writes; }

    Color tint = Color::White();
    int count = 0;
    std::shared_ptr<TextAsset> note;
    std::vector<int> cues;
    int writes = 0;
};

class AnimationTest : public testing::Test {
protected:
    AnimationTest() { ClassRegistry::Add<Puppet>("Puppet"); }

    void AddClip(const std::string& name, const std::string& text) { world.AddFile("clips/" + name + ".clip", text); }

    SceneObject& Figure(const std::string& player) {
        return world.Load(R"(<object name="Figure"><Puppet/>)" + player + R"(
            <object name="ArmL" position="-1 2 0"/><object name="ArmR" position="1 2 0"/>
            <object name="Hip" position="0 2 0"><object name="Knee" position="0 -1 0.5">
              <object name="Foot" position="0 -1 -0.5"/></object></object></object>)");
    }
    ClipPlayer& Playing(const std::string& clip) {
        AddClip("Only", clip);
        return *Figure(R"(<ClipPlayer clip="Only"/>)").Get<ClipPlayer>();
    }
    Animator& Running(const std::string& graph) {
        world.AddFile("clips/Figure.graph", graph);
        return *Figure(R"(<Animator graph="Figure"/>)").Get<Animator>();
    }
    Puppet& GetPuppet() { return world.Get<Puppet>("Figure"); }
    float MissBy(const char* joint, Vec3 place) { return glm::distance(world.Find(joint).Position(), place); }

    TestWorld world;
};

TEST_F(AnimationTest, KeysEaseAndWrap) {
    struct Case {
        const char *wrap, *keys;
        float time, x;
    };
    const Case cases[] = {
        {"Once", "0: 0; 2 Linear: 8", 0.5f, 2},
        {"Once", "0: 0; 2 In: 8", 1, 2},
        {"Once", "0: 0; 2 Out: 8", 1, 6},
        {"Once", "0: 0; 2 Step: 8", 1.9f, 0},
        {"Once", "0: 0; 2: 8", 0.5f, 1.25f},
        {"Hold", "0: 0; 2: 8", 7, 8},
        {"Loop", "0: 0; 1: 8", 1.5f, 4},
        {"Loop", "0: 0; 2: 360", 2.5f, 90},
        {"PingPong", "0: 0; 2 Linear: 8", 3.5f, 2},
    };
    ClipPlayer& player = Playing("<clip/>");
    int number = 0;
    for (const Case& c : cases) {
        const std::string name = "Case" + std::to_string(++number);
        AddClip(name, std::string("<clip length='2' wrap='") + c.wrap + "'><track position='" + c.keys + "'/></clip>");
        player.AddClip(Assets::Load<AnimationClip>(name));
        player.Play(name);
        player.Advance(c.time);
        EXPECT_NEAR(player.Object().LocalPosition().x, c.x, 1e-3f) << c.wrap << " " << c.keys;
    }
}

TEST_F(AnimationTest, AClipMovesFieldsFlagsAndAssetsAndTellsTheComponentOnlyOfChanges) {
    world.AddFile("text/First.txt", "first");
    world.AddFile("text/Second.txt", "second");
    ClipPlayer& player = Playing(R"(<clip length="9" ease="Linear">
        <track Puppet.tint.a="0: 1; 2: 0" Puppet.count="0: 0; 2: 10" Puppet.note="0: First; 2: Second"/>
        <track on="Foot" active="0: true; 2: false"/></clip>)");
    player.Advance(1);
    EXPECT_EQ(GetPuppet().tint, (Color{1, 1, 1, 0.5f}));
    EXPECT_EQ(GetPuppet().count, 5);
    EXPECT_EQ(GetPuppet().note->text, "first");
    EXPECT_TRUE(world.Find("Foot").IsActive());

    player.Advance(1);
    EXPECT_EQ(GetPuppet().note->text, "second");
    EXPECT_FALSE(world.Find("Foot").IsActive());
    EXPECT_GT(std::exchange(GetPuppet().writes, 0), 0);
    player.Advance(1);
    EXPECT_EQ(GetPuppet().writes, 0);
}

TEST_F(AnimationTest, AMirroredTrackMovesTheTwinLaterAndFromItsOwnRest) {
    Playing(R"(<clip length="2" wrap="Loop"><track on="ArmL" offset="0: 0; 1: -1 0 3" mirror="1"/></clip>)").Advance(2);
    EXPECT_LT(MissBy("ArmL", {-1, 2, 0}), 1e-4f);
    EXPECT_LT(MissBy("ArmR", {2, 2, 3}), 1e-4f);
}

TEST_F(AnimationTest, EventsComeOnceALapInOrderAndBackwardsToo) {
    ClipPlayer& player = Playing(R"(<clip length="1" wrap="Loop">
        <event at="0" do="Cue" int="0"/><event at="0.5" do="Cue" int="1"/><event at="0.75" do="Cue" int="2"/></clip>)");
    for (const float seconds : {0.5f, 0.f, 0.5f, 1.25f}) player.Advance(seconds);
    EXPECT_EQ(std::exchange(GetPuppet().cues, {}), (std::vector{0, 1, 2, 0, 1, 2, 0}));
    player.Advance(-1);
    EXPECT_EQ(GetPuppet().cues, (std::vector{0, 2, 1}));
}

TEST_F(AnimationTest, ALoopMovesEvenlyAfterAFortnightToo) {
    const auto expectEven = [&](auto& player) {
        for (int hour = 0; hour < 14 * 24; ++hour) player.Advance(3600);
        for (int frame = 0; frame < 60; ++frame) {
            const float before = world.Find("ArmL").Position().y;
            player.Advance(1 / 60.f);
            ASSERT_NEAR(std::abs(world.Find("ArmL").Position().y - before), 1 / 60.f, 3e-3f) << frame;
        }
    };
    expectEven(Playing(R"(<clip length="8" wrap="Loop" ease="Linear">
        <track on="ArmL" offset="0: 0; 4: 0 4 0; 8: 0"/></clip>)"));
    world.Find("Figure").DestroyNow();
    expectEven(Running(R"(<graph><state name="Breathe" clip="Only"/></graph>)"));
}

TEST_F(AnimationTest, AnEventMayDestroyItsPlayer) {
    const Ref<ClipPlayer> player =
        &Playing(R"(<clip><event at="0.1" do="Vanish"/><event at="0.1" do="Cue" int="1"/></clip>)");
    world.Play(0.5f);
    EXPECT_FALSE(player);
}

TEST_F(AnimationTest, APlayerEndsOnTheLastPoseRunsBackwardsAndStartsAgainWhenShown) {
    ClipPlayer& player = Playing(R"(<clip><track on="ArmL" offset="0: 0; 0.5: 0 1 0"/></clip>)");
    world.Play(0.6f);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_LT(MissBy("ArmL", {-1, 3, 0}), 1e-4f);

    player.State()->speed = -1;
    player.Play();
    world.Play(0.6f);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_LT(MissBy("ArmL", {-1, 2, 0}), 1e-4f);

    player.State()->speed = 1;
    player.Object().SetActive(false);
    player.Object().SetActive(true);
    EXPECT_TRUE(player.IsPlaying("Only"));
    EXPECT_FALSE(player.Play("Missing"));
}

TEST_F(AnimationTest, OnlyAnUnscaledPlayerGoesOnWhileTheGameStandsStill) {
    ClipPlayer& player = Playing(R"(<clip length="5"/>)");
    Time::SetScale(0);
    world.Step(30);
    EXPECT_EQ(player.State()->time, 0);
    player.unscaledTime = true;
    world.Step(30);
    EXPECT_NEAR(player.State()->time, 0.5f, 1e-3f);
}

TEST_F(AnimationTest, AFreshPlayerBlendsByHandFromTheTrueRestPose) {
    ClipPlayer& first = Playing(R"(<clip length="1"><track on="ArmL" offset="0 4 0"/></clip>)");
    AddClip("Low", R"(<clip length="1"><track on="ArmL" offset="0 -4 0"/></clip>)");
    world.Step();
    first.DestroyNow();

    ClipPlayer& player = world.Find("Figure").Add<ClipPlayer>();
    for (const auto& [name, weight] : {std::pair("Only", 0.75f), {"Low", 0.25f}}) {
        ClipState& state = player.AddClip(Assets::Load<AnimationClip>(name));
        state.enabled = true;
        state.weight = weight;
    }
    player.Sample();
    EXPECT_LT(MissBy("ArmL", {-1, 4, 0}), 1e-4f);
}

TEST_F(AnimationTest, RootMotionCarriesTheFigureWhileAPlantedFootStaysPut) {
    AddClip("Walk", R"(<clip length="1" wrap="Loop" ease="Linear"><root travel="0: 0; 1: 0 0 1"/>
        <track on="Foot" reach="0: 0 0 0.5; 1: 0 0 -0.5"/></clip>)");
    SceneObject& figure = Running(R"(<graph><state name="Walk" clip="Walk"/></graph>)").Object();
    figure.SetEuler({0, 90, 0});
    for (int frame = 0; frame < 50; ++frame) {
        world.Step();
        ASSERT_LT(MissBy("Foot", {0.5f, 0, 0}), 1e-3f) << frame;
    }
    EXPECT_LT(Math::Angle(world.Find("Foot").Rotation(), figure.Rotation()), 0.1f);
    EXPECT_GT(world.Find("Knee").Position().x, figure.Position().x) << "the knee bends forwards";
    world.Step(100);
    EXPECT_LT(MissBy("Figure", {2.5f, 0, 0}), 1e-3f);
}

TEST_F(AnimationTest, ATriggerFadesToAStateWhoseClipDrivesAFloatAndHidingForgetsIt) {
    AddClip("Idle", R"(<clip length="1" wrap="Loop"/>)");
    AddClip("Fly", R"(<clip ease="Linear"><parameter Height="0: 0; 2: 1"/><track on="ArmL" offset="0 4 0"/></clip>)");
    Animator& animator = Running(R"(<graph floats="Height" bools="Tired" triggers="FlyOff">
        <state name="Idle" clip="Idle"><go to="Fly" when="FlyOff, not Tired" fade="1"/></state>
        <state name="Fly" clip="Fly"/></graph>)");
    animator.SetBool("Tired", true);
    animator.SetTrigger("FlyOff");
    animator.Advance(1);
    EXPECT_EQ(animator.StateName(), "Idle");

    animator.SetBool("Tired", false);
    animator.Advance(0.25f);
    EXPECT_TRUE(animator.IsInTransition());
    EXPECT_FALSE(animator.GetBool("FlyOff"));
    EXPECT_LT(MissBy("ArmL", {-1, 3, 0}), 1e-4f);

    animator.Advance(0.75f);
    EXPECT_FALSE(animator.IsInTransition());
    EXPECT_FLOAT_EQ(animator.NormalizedTime(), 0.5f);
    EXPECT_FLOAT_EQ(animator.GetFloat("Height"), 0.5f);

    animator.SetEnabled(false);
    animator.SetEnabled(true);
    EXPECT_EQ(animator.StateName(), "Fly");
    animator.Object().SetActive(false);
    animator.Object().SetActive(true);
    world.Step();
    EXPECT_EQ(animator.StateName(), "Idle");
    EXPECT_EQ(animator.GetFloat("Height"), 0);
}

TEST_F(AnimationTest, AJointThatOnlyAnotherStateNamesIsStillWrittenInEveryFrame) {
    AddClip("Wave", R"(<clip><track on="ArmL" turn="40"/></clip>)");
    Running(R"(<graph><state name="Still"/><state name="Wave" clip="Wave"/></graph>)");
    for (int frame = 0; frame < 3; ++frame) {
        world.Step();
        world.Find("ArmL").Turn(Math::FromEuler({0, 10, 0}));
    }
    EXPECT_NEAR(world.Find("ArmL").LocalEuler().y, 10, 1e-3f);
}

TEST_F(AnimationTest, AnAdditiveLayerAddsABlendToThePoseBelow) {
    AddClip("Raise", R"(<clip length="1"><track on="ArmL" offset="0 1 0" turn="0 30 0"/></clip>)");
    AddClip("Out", R"(<clip length="1"><track on="ArmL" offset="0 0 4" turn="0 40 0"/></clip>)");
    AddClip("Level", R"(<clip length="1"/>)");
    Running(R"(<graph floats="Reach=0.5"><state name="Raise" clip="Raise"/><layer additive="true">
        <state name="Reach" blendBy="Reach"><blend at="0" clip="Level"/><blend at="1" clip="Out"/></state></layer></graph>)");
    world.Step();
    EXPECT_LT(MissBy("ArmL", {-1, 3, 2}), 1e-4f);
    EXPECT_NEAR(world.Find("ArmL").LocalEuler().y, 50, 1e-2f);
}

TEST_F(AnimationTest, AMissingClipIsReportedAndCountsAsFinished) {
    Animator& animator = Running(R"(<graph triggers="Dead"><state name="Idle"/><state name="Dying" clip="Nowhere">
        <go to="Gone" fade="0"/></state><state name="Gone"/><go to="Dying" when="Dead" fade="0"/></graph>)");
    EXPECT_EQ(world.TakeErrors().size(), 1u);
    animator.SetTrigger("Dead");
    world.Step();
    EXPECT_EQ(animator.StateName(), "Dying");
    EXPECT_GE(animator.NormalizedTime(), 1);
    world.Step();
    EXPECT_EQ(animator.StateName(), "Gone");
}

TEST_F(AnimationTest, AMorphBlendsOnlyTowardsAMeshOfTheSameVertices) {
    world.AddFile("models/Low.model", "<model><box/></model>");
    world.AddFile("models/High.model", "<model><box at='0 4 0'/></model>");
    world.Load(R"(<object name="Camera" position="0 0 -20"><Camera/></object>)");
    SceneObject& figure = Figure(R"(<MorphRenderer mesh="Low" nextMesh="High" blend="0.25"/>)");
    world.Step();
    const DrawCall call = Graphics::Drawn(figure).at(0);
    EXPECT_TRUE(call.morphTarget);
    EXPECT_EQ(call.GetVector("_AnimBlend").x, 0.25f);
    EXPECT_FLOAT_EQ(figure.Get<Renderer>()->WorldBounds().Max().y, 4.5f);

    figure.Get<MorphRenderer>()->nextMesh = Assets::Load<Mesh>("Sphere");
    world.Step();
    EXPECT_FALSE(Graphics::Drawn(figure).at(0).morphTarget);
}

TEST_F(AnimationTest, AClipOfAFileUsesOthersLaterAndItsOwnKeysHold) {
    AddClip("Many", R"(<clips>
        <clip name="Raise"><track on="ArmL" offset="0: 0 0 0; 1: 0 1 0"/><event at="0.5" do="Cue" int="7"/></clip>
        <clip name="Twice"><track on="ArmL" offset="3: 0 5 0"/><use clip="Raise"/><use clip="Raise" at="2"/></clip>
        <clip name="Circle"><use clip="Circle"/></clip></clips>)");
    SceneObject& figure = Figure(R"(<ClipPlayer clip="Many#Twice"/>)");
    world.Play(2.4f);
    EXPECT_EQ(figure.Get<Puppet>()->cues, std::vector{7});
    world.Play(1);
    EXPECT_EQ(figure.Get<Puppet>()->cues, (std::vector{7, 7}));
    EXPECT_NEAR(figure.FindChild("ArmL")->LocalPosition().y, 7, 1e-4);

    EXPECT_FALSE(Assets::Load<AnimationClip>("Many#Nobody"));
    EXPECT_TRUE(Assets::Load<AnimationClip>("Many#Circle"));
    EXPECT_EQ(world.TakeErrors().size(), 1u);
}

TEST_F(AnimationTest, SlipsInAClipAreReportedWithTheirLine) {
    const char* slips[] = {
        "<track Puppet.tnit='1'/>",
        "<track Nobody.tint='1'/>",
        "<track Puppet.count.x='1'/>",
        "<track Puppet.note='None'/>",
        "<track position='0: 1 2'/>",
        "<track position='0 Soon: 1'/>",
        "<track active='0: maybe'/>",
        "<track position='1; 2'/>",
        "<event at='1'/>",
        "<trak/>",
        "<use clip='Nobody'/>",
    };
    int number = 0;
    for (const char* slip : slips) {
        const std::string name = "Slip" + std::to_string(++number);
        AddClip(name, std::string("<clip>\n") + slip + "</clip>");
        EXPECT_TRUE(Assets::Load<AnimationClip>(name));
        const auto errors = world.TakeErrors();
        ASSERT_EQ(errors.size(), 1u) << slip;
        EXPECT_NE(errors[0].find(name + ".clip:2"), std::string::npos) << errors[0];
    }
}

}  // namespace
