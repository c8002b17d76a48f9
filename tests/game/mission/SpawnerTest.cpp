#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <set>

#include "engine/core/Time.h"
#include "game/enemies/infantry/AttackableSmallHumanoid.h"
#include "game/mission/scripting/CustomSpawnLocationData.h"
#include "game/mission/scripting/SpawnSequencer.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/WaypointCommandSequencer.h"
#include "tests/support/MissionWorld.h"

namespace spawner_test {
namespace {

struct Spawners : testing::Test {
    static std::string Lone(std::string_view name) {
        return fmt::format(
            R"(<object name="{0}" position="0 0 80"><Spawner units="UlvekGrunt" m_sUnitID="{0}" path="0 0 0, 0 0 1"/></object>)",
            name);
    }

    // Runs it for so many seconds, or until it ends, and gives the time that took.
    float Run(SpawnerBase& spawner, float seconds) {
        const double start = Time::Now();
        mission.PlayUntil([&] { return spawner.ProcessSpawning(); }, seconds);
        return Time::Now() - start;
    }

    MissionWorld mission;
};

TEST_F(Spawners, UnitsThatComeOneByOneEachTakeTheirOwnLane) {
    mission.Start({.objects = R"(<object name="Squad" position="0 0 80">
        <Spawner units="5 UlvekGrunt" every="0.5 0.5" m_fHalfWidth="8" m_sUnitID="Squad" path="0 0 0, 0 0 60"/></object>)"});
    Spawner& squad = mission.Get<Spawner>("Squad");
    squad.BeginSpawning();
    EXPECT_NEAR(Run(squad, 9), 2, 0.06f);
    mission.Play(2);
    std::set<int> lanes;
    for (const AttackableObject* unit : mission.Units("Squad")) lanes.insert(Math::RoundToInt(unit->GetPosition().x));
    EXPECT_EQ(lanes, (std::set{-8, -4, 0, 4, 8}));
}

TEST_F(Spawners, OneThatNamesAnUnknownUnitSaysSoAndBringsNobody) {
    mission.Start({.objects = R"(<object name="Squad"><Spawner units="6 UlvekGrnt" m_sUnitID="Squad"/></object>)"});
    mission.Spawn("Squad");
    EXPECT_THAT(mission.TakeErrors(), testing::Contains(testing::HasSubstr("no such unit: UlvekGrnt")));
    EXPECT_EQ(mission.Units("Squad").size(), 0);
}

TEST_F(Spawners, ASequenceAddsUpItsDelaysAndALoopGoesOnUntilItsEvent) {
    mission.Start({.objects = Lone("PostA") + Lone("PostB") + Lone("Boss") + R"(
        <object name="Once"><SpawnSequencer><event Spawner="^PostA" Delay="1"/><event Delay="1"/><event Spawner="^PostA" Delay="0.5"/></SpawnSequencer></object>
        <object name="Loop"><SpawnSequencer until="Box.BossDown"><event Spawner="^PostB" Delay="1"/></SpawnSequencer></object>
        <object name="Box"><KeyEventListener size="20"><KeyEvent_UnitDestroyed m_RefID="BossDown" m_UnitID="Boss"/></KeyEventListener></object>)"});
    mission.Spawn("Boss");
    auto &once = mission.Get<SpawnSequencer>("Once"), &loop = mission.Get<SpawnSequencer>("Loop");
    once.BeginSpawning();
    EXPECT_NEAR(Run(once, 9), 2.5f, 0.06f);
    EXPECT_EQ(mission.Units("PostA").size(), 2);

    loop.BeginSpawning();
    Run(loop, 3.5f);
    EXPECT_EQ(mission.Units("PostB").size(), 4);
    mission.Kill("Boss");
    EXPECT_LT(Run(loop, 9), 0.1f);
}

TEST_F(Spawners, AUnitThatLeftAliveAndCameBackForAnotherIsNoLongerItsOwn) {
    mission.Start({.objects = Lone("PostA") + Lone("PostB")});
    mission.Spawn("PostA");
    auto* soldier = mission.Units("PostA").at(0)->As<AttackableSmallHumanoid>();
    soldier->DespawnNow();
    for (int tries = 0; tries < 8 && !soldier->Object().IsActive(); ++tries) mission.Spawn("PostB");
    ASSERT_EQ(soldier->UnitID, "PostB");
    soldier->SetAllowedToStartMovingFromSpawn(false);
    EXPECT_TRUE(mission.Get<Spawner>("PostA").GetUnitsStuckAtSpawn().empty());
    EXPECT_EQ(std::ranges::count(mission.Get<Spawner>("PostB").GetUnitsStuckAtSpawn(), soldier), 1);
}

TEST_F(Spawners, APassengerSitsInHisSeatFromTheFirstMoment) {
    mission.Start({.objects = Lone("Load") + R"(<object name="Seats" position="0 0 80" rotation="0 90 0">
        <CustomSpawnLocationData fZoffsetMin="2" fZoffsetMax="2"/></object>)"});
    Spawner& load = mission.Get<Spawner>("Load");
    load.SetCustomSpawnLocationData(&mission.Get<CustomSpawnLocationData>("Seats"));
    load.BeginSpawning();
    load.ProcessSpawning();
    const AttackableObject& soldier = *mission.Units("Load").at(0);
    const Vec3 seat = soldier.GetPosition();
    mission.Step();
    EXPECT_LT(glm::distance(soldier.GetPosition(), seat), 0.1f);
}

struct CommandSequence : Spawners {
    const WaypointCommandSequencer& Load(std::string_view commands) {
        return *mission
                    .Load(fmt::format("<object><WaypointCommandSequencer>{}</WaypointCommandSequencer></object>",
                                      commands))
                    .Get<WaypointCommandSequencer>();
    }

    // In steps of a tenth of a second; at most 100.
    static int StepsOf(WaypointCommandSequencer::Run& run) {
        int steps = 1;
        while (steps < 100 && !run.Process(0.101f)) ++steps;
        return steps;
    }
};

TEST_F(CommandSequence, EachUnitHasItsOwnPlaceInItAndJumpsByItsOwnHealth) {
    mission.Start({});
    const auto& loop = Load(R"(<command do="Pause 1"/><command do="WaypCommSeqGOTO 1" fCommandParam2="0.5"/>)");
    AttackableObject &whole = mission.Spawn("UlvekGrunt", {0, 0, 60}), &hurt = mission.Spawn("UlvekGrunt", {5, 0, 60});
    hurt.m_fCurrentHP = hurt.GetInitialHP() * 0.4f;
    WaypointCommandSequencer::Run ofWhole, ofHurt;
    ofWhole.Init(loop, whole);
    ofHurt.Init(loop, hurt);
    EXPECT_EQ(StepsOf(ofWhole), 100);
    EXPECT_EQ(StepsOf(ofHurt), 11);
}

TEST_F(CommandSequence, AJumpOutOfTheListOrInACircleCountsAsFinished) {
    mission.Start({});
    AttackableObject& unit = mission.Spawn("UlvekGrunt", {0, 0, 60});
    for (const char* target : {"0", "-5", "1", "99"}) {
        WaypointCommandSequencer::Run run;
        run.Init(Load(fmt::format(R"(<command do="WaypCommSeqGOTO {}"/><command do="Pause 0.5"/>)", target)), unit);
        EXPECT_EQ(StepsOf(run), 6) << target;
    }
}

}  // namespace
}  // namespace spawner_test
