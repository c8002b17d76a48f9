/*
 * Checks how mission objectives reach success or failure and what that does to the outcome of the
 * level. The small tests put one objective into a bare mission through Begin, feed it kills,
 * misses, damage or time, and read its state. Others play named missions through console commands,
 * or build a route with a checkpoint to see what a revive restores. Whether a frame runs between a
 * cause and its check often decides the result, so the order of steps matters.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/render/DrawCall.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Scenes.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/UnitHighlightManager.h"
#include "game/hud/HUDObjective.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/Objectives.h"
#include "game/player/Player.h"
#include "tests/support/MissionWorld.h"

namespace objectives_test {
namespace {

using enum EObjectiveState;

constexpr const char* kKillTwo =
    R"(<ObjectiveKillUnits m_KillsRequired="2" m_UnitIDs="Grunt" m_FailureTextID="STR_GOAL_STOP_FAILED"/>)";
constexpr const char* kStopTwo = R"(<ObjectiveStopUnits m_NumUnitsToStop="2" m_MissesAllowed="1" m_UnitIDs="Grunt"/>)";

struct Objectives : testing::Test {
    // Starts a fresh mission for each call, so a test that loops carries no kills or time from one
    // case into the next. Objects that the objective refers to by ^name go in others, beside Goal.
    Objective& Begin(std::string_view objective, std::string_view others = {}) {
        mission.Start({.objects = fmt::format(R"(<object name="Goal">{}</object>{})", objective, others)});
        Objective& goal = mission.Get<Objective>("Goal");
        goal.BeginObjective();
        return goal;
    }

    AttackableObject& Soldier() { return mission.Spawn("UlvekGrunt", {0, 0, 60}); }
    // Spawns and kills one soldier at a time and runs no step of its own, so the caller decides
    // when a frame passes. A count of 0 does nothing.
    void KillSoldiers(int count) {
        while (count-- > 0) Soldier().Kill(AttackType::Brennet, AttackSource::Player);
    }
    LevelOutcome Outcome() const { return mission.Level().GetLevelOutcome(); }

    MissionWorld mission;
};

TEST_F(Objectives, OneThatIsUnmetAtTheEndLosesTheMissionWithItsOwnTextAndDelay) {
    Begin(kKillTwo);
    KillSoldiers(1);
    // A Rocketeer does not match the Grunt filter, so the tally stays at 1 of 2.
    mission.Spawn("UlvekRocketeer", {0, 0, 60}).Kill(AttackType::Brennet, AttackSource::Player);
    mission.Level().EndLevel(0);
    // EndLevel was given a delay of 0, yet the level must still be running after 2.8 s: the
    // failure is already decided, but its own delay holds back the end.
    mission.Play(2.8f);
    EXPECT_EQ(Outcome(), LevelOutcome::Failure);
    EXPECT_EQ(mission.Level().GetFailureMessageID(), "STR_GOAL_STOP_FAILED");
    EXPECT_FALSE(mission.Level().HasLevelEnded());
}

TEST_F(Objectives, TheLastKillCountsInTheFrameInWhichTheMissionEnds) {
    for (const char* objective : {kKillTwo, kStopTwo}) {
        const Objective& goal = Begin(objective);
        KillSoldiers(2);
        // No step may come between the kills and this call, or the test would no longer show that
        // kills of the very last frame are counted.
        mission.Level().EndLevel(0);
        EXPECT_EQ(goal.GetState(), Success) << objective;
        EXPECT_EQ(Outcome(), LevelOutcome::Success) << objective;
    }
}

TEST_F(Objectives, AStopFailsWithOneMissTooMany) {
    const Objective& goal = Begin(kStopTwo);
    KillSoldiers(1);
    // The first despawn uses up the one miss allowed, the second is one too many. The kill made
    // before does not offset a miss.
    for (EObjectiveState expected : {Active, Failure}) {
        Soldier().DespawnNow();
        mission.Step();
        EXPECT_EQ(goal.GetState(), expected);
    }
    EXPECT_EQ(Outcome(), LevelOutcome::Failure);
}

TEST_F(Objectives, AHealthBarDecidesAtOnceOrAtItsEnd) {
    // The pass mark is 50 per cent: a share of 0.6 leaves 40 and crosses it, 0.4 leaves 60 and
    // does not. Instant checks settle once the mark is crossed, end checks stay Active until
    // EndObjective. An uncrossed mark fails a damage goal and passes a protect goal, but only at
    // the end.
    const struct {
        const char* condition;
        float damage;  // share of the joint health
        EObjectiveState atOnce, atEnd;
    } cases[] = {{"DamageInstantCheck", 0.6f, Success, Success}, {"DamageInstantCheck", 0.4f, Active, Failure},
                 {"DamageEndCheck", 0.6f, Active, Success},      {"ProtectInstantCheck", 0.6f, Failure, Failure},
                 {"ProtectInstantCheck", 0.4f, Active, Success}, {"ProtectEndCheck", 0.6f, Active, Failure}};
    for (const auto& row : cases) {
        SCOPED_TRACE(fmt::format("{} {}", row.condition, row.damage));
        Objective& goal = Begin(fmt::format(
            R"(<ObjectiveHealthBar m_passHPPercentage="50" m_unitIDs="Grunt" m_passCondition="{}"/>)", row.condition));
        Soldier();
        AttackableObject& second = Soldier();
        // The event alone carries the damage, and it may exceed the health of the unit it names:
        // with two soldiers of 100 each, a share of 0.6 comes to 120.
        goal.OnAttackableObjectEvent(EObjectiveAttackableEvent::AttackableAttacked, second,
                                     2 * second.GetHP() * row.damage);
        mission.Step();
        EXPECT_EQ(goal.GetState(), row.atOnce);
        goal.EndObjective();
        EXPECT_EQ(goal.GetState(), row.atEnd);
    }
}

TEST_F(Objectives, ATimerIsBeatenOrSurvived) {
    // The checks fall at 0.9 and 1.1 s, on either side of the 1 s limit. Success leaves the
    // outcome at None unless m_EndMission is set, while failure loses the level by itself.
    const struct {
        const char* settings;
        int kills;
        EObjectiveState early, late;
        LevelOutcome outcome;
    } cases[] = {{R"(m_TimedObjective="^Kills")", 2, Success, Success, LevelOutcome::None},
                 {R"(m_TimedObjective="^Kills")", 1, Active, Failure, LevelOutcome::Failure},
                 {R"(m_TimerType="SurviveTheTimer")", 0, Active, Success, LevelOutcome::None},
                 {R"(m_TimerType="SurviveTheTimer" m_EndMission="true")", 0, Active, Success, LevelOutcome::Success}};
    for (const auto& row : cases) {
        SCOPED_TRACE(row.settings);
        const Objective& goal = Begin(fmt::format(R"(<ObjectiveTimeLimit m_TimeInSeconds="1" {}/>)", row.settings),
                                      fmt::format(R"(<object name="Kills">{}</object>)", kKillTwo));
        KillSoldiers(row.kills);
        mission.Play(0.9f);
        EXPECT_EQ(goal.GetState(), row.early);
        mission.Play(0.2f);
        EXPECT_EQ(goal.GetState(), row.late);
        EXPECT_EQ(Outcome(), row.outcome);
    }
}

TEST_F(Objectives, WhoeverRunsOutOfTimeIsToldSo) {
    for (const std::string_view name : kMissions) {
        if (!name.ends_with(" Time")) continue;
        SCOPED_TRACE(name);
        mission.Do(fmt::format("mission {}", name));
        auto* limit = Scenes::Find<ObjectiveTimeLimit>();
        ASSERT_TRUE(limit);
        limit->BeginObjective();
        // One frame as long as the whole limit runs the clock out without the mission having to be
        // played.
        limit->OnFrame(limit->m_TimeInSeconds);
        EXPECT_EQ(Outcome(), LevelOutcome::Failure);
        EXPECT_EQ(mission.Level().GetFailureMessageID(), "STR_GOAL_TIME_FAILED");
    }
}

TEST_F(Objectives, ThePowderThatIsToGoUpIsMarked) {
    mission.Do("rate 30 \n mission RS02 \n wait point 1 within 60");
    mission.MoveKnight({0, 0, 471});  // to the mill
    const Objective& goal = mission.Get<Objective>("BlowUpThePowder");
    // Kills again each time PlayUntil asks, so units that turn up after the first call fall too.
    const auto clearTheMill = [&] {
        mission.Kill("Mill");
        return goal.IsActive();
    };
    ASSERT_TRUE(mission.PlayUntil(clearTheMill, 30));
    // Searches the draw calls for the manager as their source, so the mark has to be drawn and not
    // merely switched on.
    const auto isMarkSeen = [] {
        return std::ranges::any_of(Graphics::Drawn(), [](const DrawCall& call) {
            return call.source.Get() == UnitHighlightManager::GetInstance();
        });
    };
    EXPECT_TRUE(mission.PlayUntil(isMarkSeen, 1));
}

TEST_F(Objectives, TheTankOnTheBridgeStandsThereFromTheStartAndDrivesOnOnceItIsMended) {
    mission.Do("rate 30 \n mission HB01 Protect \n expect object Rift/Stranded active");
    mission.Do("wait units Ward \n expect object Rift/Stranded inactive");
    // A copy from before the fight, against which both distances below are measured.
    const Vec3 place = mission.Units("Ward").front()->GetPosition();
    Objective& secondHalf = mission.Get<Objective>("SeeItOff");
    const auto clearTheBridge = [&] {
        mission.Kill("Rift");
        return secondHalf.IsActive();
    };
    ASSERT_TRUE(mission.PlayUntil(clearTheBridge, 60));
    mission.Play(2);
    ASSERT_EQ(mission.Units("Ward").size(), 1) << "one takes the place of the other";
    const AttackableObject& tank = *mission.Units("Ward").front();
    EXPECT_LT(glm::distance(tank.GetPosition(), place), 1) << "its track is broken";
    secondHalf.EndObjective();
    mission.Play(4);
    EXPECT_GT(glm::distance(tank.GetPosition(), place), 10);
}

TEST_F(Objectives, WhoeverStopsTheColumnsHeadAtTheGateWaitsForItsTail) {
    mission.Do("rate 30 \n mission RS02 \n wait point 2 within 60");
    mission.MoveKnight({0, 0, 541});
    // Returning false makes PlayUntil use up its full 6 s, and its result is of no interest.
    const auto shootFar = [&] {
        mission.Kill("Wheels");
        return false;
    };
    mission.PlayUntil(shootFar, 6);  // by then there is no lorry yet
    mission.Do("wait 9 \n expect units Wheels \n expect no point 18 \n expect outcome None");
}

TEST_F(Objectives, ALastKillInTheTimersLastFrameCounts) {
    const Objective& goal = Begin(R"(<ObjectiveTimeLimit m_TimeInSeconds="5.1" m_TimedObjective="^Kills"/>)",
                                  fmt::format(R"(<object name="Kills">{}</object>)", kKillTwo));
    mission.Spawn("UlvekGrunt", {0, 0, 40});
    mission.Spawn("UlvekGrunt", {5, 0, 40});
    // Frames of 0.25 s do not divide 5.1 s evenly. After 19 of them 0.35 s is left, about 7 per
    // cent; after 20 it is 0.1 s, about 2, and the loop stops. The next frame then takes in both
    // the kill and the end of the time, and the kill has to win.
    mission.SetFrameRate(4);
    ASSERT_TRUE(mission.PlayUntil([&] { return goal.GetProgressPercentage() < 5; }));  // less than a frame is left
    ASSERT_EQ(goal.GetState(), Active);
    mission.Kill("UlvekGrunt");
    mission.Step();
    EXPECT_EQ(goal.GetState(), Success);
    EXPECT_EQ(Outcome(), LevelOutcome::None);
}

// With no kills required, or no units to give the bar any health, there is nothing to divide by,
// and progress must still read 100.
TEST_F(Objectives, NothingToDoIsAllDone) {
    EXPECT_EQ(Begin(R"(<ObjectiveKillUnits m_KillsRequired="0"/>)").GetProgressPercentage(), 100);
    EXPECT_EQ(Begin(R"(<ObjectiveHealthBar m_passHPPercentage="100"/>)").GetProgressPercentage(), 100);
}

TEST_F(Objectives, AReviveGoesBackToTheCheckpointButAChallengeKeepsItsKills) {
    // One kill of four before the checkpoint makes 25, two more after it make 75. Story falls back
    // to the first number, Kill keeps the second.
    for (const auto& [challenge, progress] : {std::pair{"Story", 25}, {"Kill", 75}}) {
        mission.Start({.points = R"(<point at="0 0 0"><LevelAction_Objective m_Objective="^Goal"/></point>
                           <point at="0 0 10"><LevelAction_Checkpoint/><LevelAction_PlayerSpeed to="Pause"/></point><point at="0 0 90"/>)",
                       .objects = R"(<object name="Goal"><ObjectiveKillUnits m_KillsRequired="4"/></object>)",
                       .challenge = challenge});
        KillSoldiers(1);
        mission.Do("wait point 1 \n step 2");
        KillSoldiers(2);
        mission.Do("fell the knight \n wait mission Results \n expect objective Goal Failure");
        mission.Host().ExitUI(EExitUIType::Revive);
        mission.Deploy();
        EXPECT_EQ(mission.Get<Objective>("Goal").GetState(), Active);
        EXPECT_EQ(mission.Get<Objective>("Goal").GetProgressPercentage(), progress) << challenge;
    }
}

TEST_F(Objectives, AChallengesReviveAsksForNothingThatWasMetBeforeTheFall) {
    // Timed hangs on the timer and Late starts at the checkpoint's own point. Both are still unmet
    // there, and the same two kills then meet them, so the revive can't take their success from
    // the checkpoint.
    mission.Start({.points = R"(<point at="0 0 0"><LevelAction_Objective m_Objective="^Time"/></point>
                       <point at="0 0 10"><LevelAction_Checkpoint/><LevelAction_Objective m_Objective="^Late"/>
                         <LevelAction_PlayerSpeed to="Pause"/></point><point at="0 0 90"/>)",
                   .objects = R"(<object name="Time"><ObjectiveTimeLimit m_TimedObjective="^Timed"/></object>
                       <object name="Timed"><ObjectiveKillUnits m_KillsRequired="2"/></object>
                       <object name="Late"><ObjectiveKillUnits m_KillsRequired="2"/></object>)",
                   .challenge = "Kill"});
    mission.Do("wait point 1 \n step 2");
    KillSoldiers(2);
    mission.Do("step 2 \n expect objective Time Success \n fell the knight \n wait mission Results");
    mission.Host().ExitUI(EExitUIType::Revive);
    mission.Deploy();
    mission.Do("step 2 \n expect objective Timed Success \n expect objective Late Success");
    EXPECT_TRUE(mission.PlayUntil([] { return Scenes::FindAll<HUDObjective>().empty(); }, 10));
}

TEST_F(Objectives, AChallengesReviveAddsTimeOnceWhenTheTimeRanOut) {
    // The wait stands before the checkpoint, so at least 4 of the 10 s are gone when it is saved.
    mission.Start({.points = R"(<point at="0 0 0"><LevelAction_Objective m_Objective="^Goal"/></point>
                       <point at="0 0 10"><LevelAction_PlayerSpeed to="Pause"/><LevelAction_Wait Duration="4"/><LevelAction_Checkpoint/></point>
                       <point at="0 0 90"/>)",
                   .objects = R"(<object name="Goal"><ObjectiveTimeLimit m_TimeInSeconds="10"/></object>)",
                   .challenge = "Time"});
    mission.PlayUntil([] { return ScoreData::GetInstance().HasValidCheckpoint(); });
    const int saved = mission.Get<Objective>("Goal").GetProgressPercentage();
    // Below 60, adding 30 stays under 90, so a bar that is simply full can't pass for the right
    // one.
    ASSERT_LT(saved, 60);
    mission.Do("wait mission Results");
    mission.Host().ExitUI(EExitUIType::Revive);
    mission.Deploy();
    // 30 per cent of 10 s is 3 s of extra time. From 55, one grant gives 85; a second would give
    // 115 and fail.
    EXPECT_NEAR(mission.Get<Objective>("Goal").GetProgressPercentage(), saved + 30, 3);
}

}  // namespace
}  // namespace objectives_test
