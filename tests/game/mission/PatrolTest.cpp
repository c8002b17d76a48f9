#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "game/combat/AttackableObject.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/patrol/OnlyAgainst.h"
#include "game/mission/patrol/OnlyIfDrawn.h"
#include "game/mission/patrol/PatrolManager.h"
#include "game/mission/patrol/PatrolSpawner.h"
#include "game/mission/scripting/Spawner.h"
#include "game/player/Player.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/ServerEvent.h"
#include "tests/support/TestGame.h"

namespace patrol_test {
namespace {

using enum PatrolSpawnerTypes;

struct PatrolDraws : TestGame {
    PatrolDraws() {
        const auto add = [&](PatrolSpawnerTypes type, const char* name, const char* level = "RS01") {
            table.m_enemyDefs[static_cast<size_t>(type)].m_enemies.push_back({name, level});
        };
        add(Human_Assault, "A0"), add(Human_Assault, "A1"), add(Human_Assault, "Later", "HB02");
        add(Vehicle_Tanks, "T0"), add(Vehicle_Tanks, "T1"), add(Vehicle_Tanks, ""), add(Vehicle_Tanks, "T2"),
            add(Vehicle_Tanks, "T3");
        add(Melee, "Giant");
        const std::vector<PatrolPools::SpawnerSlot> slots{
            {Human_Assault, false}, {Vehicle_Air, false}, {Vehicle_Tanks, false}, {Melee, true}};
        const PatrolPools::Section section{.layouts = {slots, slots}};
        pools = {&table, &table, {2, section}, {4, section}, {3, section}};
        pools.ends[1].containsGroundMelee = true;
    }

    PatrolEnemyDef table;
    PatrolPools pools;
};

// Seeds are saved and handed out by the server, so this order may never change.
TEST_F(PatrolDraws, ComeInTheirFixedOrder) {
    for (int seed = 1; seed < 400; ++seed) {
        const PatrolTerms terms{
            .drawsFaction = seed % 2 == 0, .referenceLevel = "RS02", .twoMidSectionChance = seed % 3 * 0.4f};
        ZRRandom random(seed * 7919);
        const auto take = [&](auto& from) {
            const auto place = from.begin() + random.Range(0, static_cast<int>(from.size()));
            const auto taken = *place;
            from.erase(place);
            return taken;
        };
        PatrolPlan expected;
        if (terms.drawsFaction) expected.faction = random.Range(0, 2) == 0 ? FactionType::Zovov : FactionType::Ulvek;
        const std::string soldier = random.Range(0, 2) == 0 ? "A0" : "A1";
        std::vector<std::string> allTanks{"T0", "T1", "T2", "T3"};
        const std::vector tanks{take(allTanks), take(allTanks), take(allTanks)};
        random.Next();  // the one giant
        const bool twoMiddles = seed % 3 != 0 && random.Range(0.f, 1.f) <= terms.twoMidSectionChance;

        std::vector middles{0, 1, 2, 3};
        expected.sections.push_back({PatrolPlan::Pool::Start, random.Range(0, 2)});
        for (int i = 0; i <= twoMiddles; ++i) expected.sections.push_back({PatrolPlan::Pool::Middle, take(middles)});
        expected.sections.push_back({PatrolPlan::Pool::End, random.Range(0, 3)});
        for (PatrolPlan::Section& section : expected.sections) section.layout = random.Range(0, 2);
        for (PatrolPlan::Section& section : expected.sections) {
            random.Next();
            section.units = {soldier, "", tanks[random.Range(0, 3)], "Giant"};
            random.Next();
        }
        ASSERT_EQ(PatrolPlan::Draw(seed * 7919, pools, terms), expected) << seed;
    }
}

TEST_F(PatrolDraws, AnEventHasTwoMiddlesEveryEnemyAndAnEndForItsKnight) {
    std::set<std::string> soldiers;
    for (int seed = 1; seed < 40; ++seed) {
        const PatrolPlan plan = PatrolPlan::Draw(
            seed * 7919, pools, {.event = PatrolTerms::Weapons(), .specialKnight = EPatrolSpecialKnightType::Demon});
        ASSERT_EQ(plan.sections.size(), 4);
        EXPECT_EQ(plan.sections[3].index, 1);
        EXPECT_EQ(plan.sections[3].units[3], "Ragewraith_Patrol_Demon");
        soldiers.insert(plan.sections[0].units[0]);
    }
    EXPECT_TRUE(soldiers.contains("Later"));
}

TEST_F(PatrolDraws, EmptyPoolsGiveWhatThereIs) {
    EXPECT_TRUE(PatrolPlan::Draw(5, {}, {.twoMidSectionChance = 1}).sections.empty());
    pools.middles.resize(1);
    pools.starts = {{}};
    EXPECT_EQ(PatrolPlan::Draw(5, pools, {.twoMidSectionChance = 1}).sections.size(), 2);
}

TEST_F(PatrolDraws, BothTablesHaveAUnitWithItsScoreForEveryType) {
    const PatrolPools real = Template::Find("mission/Patrol")->Get<PatrolManager>()->GetPools();
    for (const PatrolEnemyDef* faction : {real.ulveks, real.zovov}) {
        for (PatrolSpawnerTypes type : EnumValues<PatrolSpawnerTypes>()) {
            EXPECT_FALSE(faction->GetEnemies(type).empty()) << EnumName(type);
            for (const auto& enemy : faction->GetEnemies(type)) {
                const SceneObject* unit = Spawner::FindSpawnable(enemy.m_name);
                ASSERT_TRUE(unit) << enemy.m_name;
                EXPECT_EQ(unit->Get<AttackableObject>()->ScoreDefID, enemy.m_name);
                EXPECT_TRUE(Hub().GetScoreDefs().Get(enemy.m_name)) << enemy.m_name;
                EXPECT_TRUE(Hub().GetLevelByID(enemy.m_missionAvailable)) << enemy.m_name;
            }
        }
    }
    for (const char* name : {"Hymn_Of_Ruin", "Ragewraith_Patrol_Demon"})
        EXPECT_TRUE(Spawner::FindSpawnable(name) && Hub().GetScoreDefs().Get(name)) << name;
}

TEST(Patrol, SectionsJoinAndAReviveInTheSecondGoesOnIntoTheThird) {
    MissionWorld mission;
    mission.Do("patrol 4711 HB RS02");
    const auto paths = [] { return PatrolManager::GetInstance()->GetGameSplines(); };
    const auto walkInto = [&](int section) {
        const GameSpline& left = *mission.Knight().GetSpline();
        mission.MoveKnight(left.SampleAtDistance(left.GetTotalLength() + 0.1f).vPos);
        mission.Step(2);
        ASSERT_EQ(mission.Knight().GetSpline(), paths().at(section));
        const GameSplineSample end = left.SampleAtDistance(left.GetTotalLength()),
                               start = paths()[section]->SampleAtDistance(0);
        EXPECT_LT(glm::distance(end.vPos, start.vPos), 0.1f);
        EXPECT_GT(glm::dot(end.vDir, start.vDir), 0.99f);
    };
    const PatrolPlan plan = PatrolManager::GetInstance()->GetPlan();
    walkInto(1);
    mission.Do("wait point 1 \n step 2 \n fell the knight \n wait mission Results");
    mission.Host().ExitUI(EExitUIType::Revive);
    mission.Deploy();
    EXPECT_EQ(PatrolManager::GetInstance()->GetPlan(), plan);
    ASSERT_EQ(mission.Knight().GetSpline(), paths().at(1));
    walkInto(2);
}

TEST(Patrol, AKnightWhomALongFrameCarriesBeyondAJoinIsNotPutBack) {
    MissionWorld mission;
    mission.Do("patrol 4711 HB RS02");
    const GameSpline& next = *PatrolManager::GetInstance()->GetGameSplines().at(1);
    const Vec3 beyond = next.SampleAtDistance(3).vPos;
    mission.MoveKnight(beyond);
    mission.Step(3);
    EXPECT_EQ(mission.Knight().GetSpline(), &next);
    EXPECT_LT(glm::distance(mission.Knight().GetPosition(), beyond), 1);
}

TEST(Patrol, AnEventIsBuiltFromItsOwnSeedAndEndsWithItsSpecialKnight) {
    for (const auto& [type, knight] : {std::pair{"Renegade", "Hymn_Of_Ruin"}, {"Demon", "Ragewraith_Patrol_Demon"}}) {
        MissionWorld mission;
        const auto season = std::make_shared<PeriodicChallengeData>();
        season->m_challengeID = season->m_ChallengeDef.SpecialType = type;
        season->m_ChallengeDef.RetryCosts = {0};
        season->m_ChallengeState.Environment = "[HHPatrol]";
        season->m_ChallengeState.Seed = 77;
        season->m_ChallengeKnight.UsePlayerKnight = true;
        const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
        event->Init(season);
        event->RefreshPeriodicChallengeData(season);
        ASSERT_TRUE(GameData::GetInstance().BeginPeriodicChallenge(event));
        mission.Do("scene [HHPatrol]");
        mission.Deploy();

        EXPECT_EQ(PatrolManager::GetInstance()->Seed(), 77);
        EXPECT_EQ(PatrolManager::GetInstance()->GetGameSplines().size(), 4);
        const std::vector<PatrolSpawner*> spawners = Scenes::FindAll<PatrolSpawner>();
        const auto last = std::ranges::find_if(spawners, &PatrolSpawner::IsEndMelee);
        ASSERT_NE(last, spawners.end());
        EXPECT_EQ((*last)->GetSelectedTemplate(), Spawner::FindSpawnable(knight));

        // The Ulveks' own leader does not speak for it.
        ASSERT_EQ(PatrolManager::MissionFaction(), FactionType::Ulvek);
        for (const OnlyAgainst* speaker : Scenes::FindAll<OnlyAgainst>())
            EXPECT_NE(speaker->Object().Parent()->Name(), "Champion");
    }
}

TEST(Patrol, AnEventChoosesItsEnemiesByTheWeaponsOfTheKnightThatItLends) {
    MissionWorld mission;
    mission.Do("set player past HB02");
    BeginServerEvent(mission, "RenegadeHunt", 3);
    // No tank is drawn against a Scorva, a gatling and an autocannon, which the player does not have.
    EXPECT_FALSE(PatrolManager::GetInstance()->HasDrawn(Vehicle_Tanks));
}

TEST(Patrol, TheEnemiesAreLedByOneOfTheirOwn) {
    MissionWorld mission;
    for (const auto& [patrol, leader] :
         {std::pair{"patrol 1203 HH HB02", "Precentor"}, {"patrol 1203 HH RS04", "Warlord"}}) {
        mission.Do(patrol);
        const std::vector<OnlyAgainst*> speakers = Scenes::FindAll<OnlyAgainst>();
        EXPECT_FALSE(speakers.empty());
        for (const OnlyAgainst* speaker : speakers) EXPECT_EQ(speaker->Object().Name(), leader);
    }
}

// Begins one patrol after another until `isFound`: what a seed draws changes with every section that is added.
void SearchPatrols(MissionWorld& mission, std::string_view progress, const auto& isFound) {
    ZRRandom seeds(1, /*bDCSeed*/ true);  // neighbouring ones draw much the same
    for (int tried = 0; tried < 100; ++tried) {
        mission.Do(fmt::format("patrol {} RS {}", seeds.Range(1, 1'000'000), progress));
        if (isFound()) return;
    }
    FAIL() << "no patrol is like that";
}

std::vector<OnlyIfDrawn*> FindCalls(std::string_view name) {
    std::vector<OnlyIfDrawn*> calls = Scenes::FindAll<OnlyIfDrawn>(Hidden::Include);
    std::erase_if(calls, [&](const OnlyIfDrawn* call) { return call->Object().Name() != name; });
    return calls;
}

TEST(Patrol, OnlyWhatComesIsAnnounced) {
    MissionWorld mission;
    const struct {
        const char *progress, *call;
        PatrolSpawnerTypes type;
        bool comes;
    } cases[] = {{"RS02", "Giant", Melee_LongRange, false},
                 {"RS03", "Giant", Melee_LongRange, true},
                 {"RS04", "Warlord", Melee, true},
                 {"RS04", "River", Vehicle_Hover, false},
                 {"RS04", "River", Vehicle_Hover, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} after {}", c.call, c.progress));
        SearchPatrols(mission, c.progress, [&] {
            return !FindCalls(c.call).empty() && PatrolManager::GetInstance()->HasDrawn(c.type) == c.comes;
        });
        for (const OnlyIfDrawn* call : FindCalls(c.call)) EXPECT_EQ(call->Object().IsActive(), c.comes);
    }
}

TEST(Patrol, AGiantThatIsLetComeForcesTheDuelAndIsNamed) {
    MissionWorld mission;
    mission.Do("set fitting gear \n rate 30");
    SearchPatrols(mission, "RS03", [] {
        return std::ranges::any_of(FindCalls("Giant"), [](const OnlyIfDrawn* call) {
            const SceneObject& site = *call->Object().Parent()->Parent();
            return site.FindChild("Stand")->IsActiveInHierarchy();  // on a march no giant comes
        });
    });
    mission.Do(R"(autoplay skilled
                  wait text "Something heavy" within 200
                  autoplay off
                  wait text "Gunwalker strikes first!" within 40)");
}

TEST(Patrol, ProgressBeyondAllChaptersTakesTheChanceOfTheLateOnes) {
    MissionWorld mission;
    const std::string last = GameData::GetInstance().GetLevels().back()->GetID();
    for (const auto& [chance, sections] : {std::pair{0.f, 3}, {1.f, 4}}) {
        TestGame::Tuning().Patrols.TwoMidSectionCountChanceChapter8Plus = chance;
        mission.Do("patrol 12 RS " + last);
        EXPECT_EQ(PatrolManager::GetInstance()->GetPlan().sections.size(), sections);
    }
}

}  // namespace
}  // namespace patrol_test
