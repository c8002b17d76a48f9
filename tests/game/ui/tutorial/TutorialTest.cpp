/*
 * Checks which stage a tutorial enters when one succeeds, fails or is aborted, and what ends or
 * restarts it. The stages write their entering, leaving and hiding into one string on the
 * tutorial, so a test compares the whole order of calls at once. Begin has to come first in a
 * test, since it registers the classes, loads the stages and shows the tutorial. Finish then
 * reports an outcome and runs two frames before anything is read.
 */
#include <gtest/gtest.h>

#include <utility>

#include "engine/core/Time.h"
#include "engine/data/ClassRegistry.h"
#include "game/mission/host/Game.h"
#include "game/ui/tutorial/ZRTutorial.h"
#include "game/ui/tutorial/ZRTutorialStage.h"
#include "tests/support/TestWorld.h"

namespace {

struct LessonTutorial : ZRTutorial {
    static void Describe(Fields<LessonTutorial>& f) { f.Base<ZRTutorial>(); }

    std::string story;  // "+A" entered, "-A" left, "xA" hidden
};

struct TellingStage : ZRTutorialStage {
    static void Describe(Fields<TellingStage>& f) { f.Base<ZRTutorialStage>(); }

    void OnEnter() override { ZRTutorialStage::OnEnter(), Tell("+"); }
    void OnExit() override { Tell("-"); }
    void Hide() override { Tell("x"); }
    bool Process(float step) override {
        steps.push_back(step);
        return ZRTutorialStage::Process(step);
    }
    // The parent has to be a LessonTutorial, because the result of the cast is used unchecked.
    void Tell(const std::string& what) { m_parentTutorial->As<LessonTutorial>()->story += what + Object().Name(); }

    std::vector<float> steps;
};

struct TutorialTest : testing::Test {
    // `fields` becomes further attributes of the tutorial, which is how a test adds an abort
    // stage.
    void Begin(const std::string& fields = {}) {
        ClassRegistry::Add<LessonTutorial>("LessonTutorial");
        ClassRegistry::Add<TellingStage>("TellingStage");
        Game::s_Instance = &game;
        tutorial = world
                       .Load(R"(<object name="Lesson"><LessonTutorial m_firstTutorialStage="A" )" + fields + R"(/>
            <object name="A"><TellingStage StageOnSuccess="../B"/></object>
            <object name="B"><TellingStage StageOnFailure="../A"/></object>
            <object name="Z"><TellingStage/></object></object>)")
                       .Get<LessonTutorial>();
        tutorial->Show();
    }
    void Finish(std::string_view stage, bool success) {
        if (success)
            world.Get<TellingStage>(stage).OnSucceeded();
        else
            world.Get<TellingStage>(stage).OnFailed();
        world.Step(2);
    }
    // Emptying the story lets each expectation cover only the calls since the last one.
    std::string TakeStory() { return std::exchange(tutorial->story, ""); }

    TestWorld world;
    Game game;
    LessonTutorial* tutorial = nullptr;
};

TEST_F(TutorialTest, FollowsTheLinksUntilOneLeadsNowhere) {
    Begin();
    Finish("A", true);
    Finish("B", false);
    EXPECT_EQ(game.GetActivetutorial(), tutorial);
    Finish("A", false);
    EXPECT_EQ(TakeStory(), "+A-A+B-B+A-A");
    EXPECT_FALSE(game.GetActivetutorial() || tutorial->IsActive());
}

TEST_F(TutorialTest, WithoutAnAbortStageItEndsOrRestartsAtOnce) {
    Begin();
    tutorial->AbortAndRestart();
    EXPECT_EQ(TakeStory(), "+A-AxA+A");
    tutorial->OnRestart();
    EXPECT_EQ(TakeStory(), "-AxA-AxA+A");
    tutorial->OnAbort();
    EXPECT_EQ(TakeStory(), "-AxA");
    EXPECT_FALSE(game.GetActivetutorial());
}

TEST_F(TutorialTest, AbortStageIsEnteredOnceForEachShowing) {
    Begin(R"(m_abortTutorialStage="Z")");
    tutorial->AbortAndRestart();
    tutorial->OnAbort();
    EXPECT_EQ(TakeStory(), "+A-AxA+Z-ZxZ");
    // The second abort closed Z but kept the wish to restart, so Z's success leads to A. The abort
    // after that asks for no restart, and Z's success then ends the tutorial.
    Finish("Z", true);
    tutorial->OnAbort();
    Finish("Z", true);
    EXPECT_EQ(TakeStory(), "-Z+A-AxA+Z-Z");
    EXPECT_FALSE(tutorial->IsActive());
}

TEST_F(TutorialTest, PausedMissionStillStepsTheStageWithNoTime) {
    Begin();
    Time::SetScale(0);
    world.Step(2);
    // In round brackets this is two zeros, one for each frame.
    EXPECT_EQ(world.Get<TellingStage>("A").steps, std::vector<float>(2, 0));
}

}  // namespace
