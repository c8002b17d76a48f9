#include <fmt/format.h>
#include <gmock/gmock.h>

#include <map>
#include <set>

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/effects/DecalManager.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/infantry/AttackableOldDropPod.h"
#include "game/enemies/infantry/AttackableSmallHumanoidCaptain.h"
#include "game/enemies/infantry/SmallHumanoidCoverPoint.h"
#include "game/enemies/infantry/SmallHumanoidManager.h"
#include "game/foundation/runtime/animation/ZRKeyframeAnim.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/CustomSpawnLocationData.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "game/player/Player.h"
#include "tests/game/combat/Battleground.h"
#include "tests/support/MissionWorld.h"

namespace {

using Soldier = AttackableSmallHumanoid;
using Movement = Soldier::EMovementState;

struct Infantry : testing::Test {
    // A spawner 70 m ahead of the knight, whose path leads towards him. Its name is its units' ID.
    static std::string Squad(std::string_view name, std::string_view units, std::string_view points,
                             std::string_view more = "") {
        return fmt::format(R"(<object name="{0}" position="0 0 70" rotation="0 180 0">
            <Spawner units="{1}" m_sUnitID="{0}" {3}>{2}</Spawner></object>)",
                           name, units, points, more);
    }
    static std::string Cover(std::string_view name, std::string_view place, std::string_view fields = "") {
        return fmt::format(R"(<object name="{0}" position="{1}"><SmallHumanoidCoverPoint ID="{0}" {2}/></object>)",
                           name, place, fields);
    }

    Soldier& Spawn(std::string_view spawner) {
        mission.Spawn(spawner);
        return dynamic_cast<Soldier&>(*mission.Units(spawner).back());
    }
    Soldier& StandAt(Vec3 position) { return dynamic_cast<Soldier&>(mission.Spawn("UlvekGrunt", position)); }
    bool Becomes(const Soldier& soldier, Movement state, float within = 15) {
        return mission.PlayUntil([&] { return soldier.GetMovementState() == state; }, within);
    }
    void CountBursts(NPCWeapon& weapon) {
        counting = weapon.OnBurstFired.Listen([this] { ++bursts; });
    }
    static float HitFor(AttackableObject& unit, float damage, std::string from = "") {
        const float before = unit.GetHP();
        AttackInfo attack(AttackType::Brennet, AttackSource::Player, damage, std::move(from));
        attack.SourceFaction = FactionType::Duskwarden;
        attack.DirectHit = true;
        unit.OnAttacked(attack);
        return before - unit.GetHP();
    }

    MissionWorld mission;
    Subscription counting;
    int bursts = 0;
};

TEST_F(Infantry, HeHaltsForTheBurstsOfAWaypointAndThenWalksOnToThePathsEnd) {
    mission.Start(
        {.objects = Squad("Squad", "UlvekGrunt",
                          R"(<point at="0 0 0"/><point at="0 0 15" do="PrimaryWeapon 2"/><point at="12 0 35"/>)")});
    Soldier& soldier = Spawn("Squad");
    CountBursts(*soldier.PrimaryWeapon);
    ASSERT_TRUE(Becomes(soldier, Movement::Holding));
    EXPECT_NEAR(soldier.GetPosition().z, 55, 1);

    ASSERT_TRUE(Becomes(soldier, Movement::WaypointFollowing));
    EXPECT_EQ(bursts, 2);
    EXPECT_LT(mission.Knight().GetHP(), mission.Knight().GetInitialHP());
    ASSERT_TRUE(Becomes(soldier, Movement::Holding));
    EXPECT_LT(glm::distance(soldier.GetPosition(), Vec3(-12, 0, 35)), 1.5f);
    mission.Play(6);
    EXPECT_EQ(bursts, 2);
    EXPECT_LT(Math::Angle(soldier.Object().Forward(), mission.Knight().GetPosition() - soldier.GetPosition()), 2);
}

TEST_F(Infantry, ASpeedHoldsAtOnceOnTheFirstWaypointAndIsReachedSmoothlyLater) {
    mission.Start(
        {.objects = Squad(
             "Squad", "UlvekGrunt",
             R"(<point at="0 0 0" do="SetMovementSpeed 2"/><point at="0 0 20" do="SetMovementSpeed 0.5"/><point at="0 0 60"/>)")});
    Soldier& soldier = Spawn("Squad");
    mission.Play(0.1f);
    const float fast = glm::length(soldier.GetVelocity());
    EXPECT_GE(fast, 2 * soldier.MinWalkSpeed);
    mission.PlayUntil([&] { return soldier.GetLastWaypointPassed() == 1; });
    mission.Play(0.5f);
    EXPECT_NEAR(glm::length(soldier.GetVelocity()), fast / 4 + fast * 3 / 4 * std::exp(-1.f), 0.3f);
}

TEST_F(Infantry, HeStandsInNobodyElseAtTheEndOfOneLane) {
    mission.Start({.objects = Squad("Squad", "6 UlvekGrunt", R"(<point at="0 0 0"/><point at="0 0 25"/>)",
                                    R"(every="0.3 0.4" m_fHalfWidth="0.1")")});
    mission.Spawn("Squad");
    mission.Play(9);
    const std::vector<AttackableObject*> squad = mission.Units("Squad");
    for (size_t i = 0; i < squad.size(); ++i)
        for (size_t k = 0; k < i; ++k) EXPECT_GT(glm::distance(squad[i]->GetPosition(), squad[k]->GetPosition()), 0.8f);
}

TEST_F(Infantry, WhereverASquadComesFromEachIsSeenWhereItHalts) {
    constexpr float kHalfABody = 9;  // pixels
    for (const char* from : {R"(position="40 0 40" rotation="0 270 0")", R"(position="-22 0 62" rotation="0 135 0")",
                             R"(position="0 0 70" rotation="0 180 0")"}) {
        mission.Start({.objects = fmt::format(R"(<object name="Squad" {}>
            <Spawner units="6 UlvekGrunt" every="0.1 0.3" m_fHalfWidth="2.5" m_sUnitID="Squad">
              <point at="0 0 0"/><point at="0 0 30" do="PrimaryWeapon -1"/></Spawner></object>)",
                                              from)});
        mission.Spawn("Squad");
        mission.Play(9);
        const std::vector<AttackableObject*> squad = mission.Units("Squad");
        for (size_t i = 0; i < squad.size(); ++i)
            for (size_t k = 0; k < i; ++k)
                EXPECT_GT(glm::distance(mission.OnScreen(*squad[i]), mission.OnScreen(*squad[k])), kHalfABody) << from;
        mission.Restart();
    }
}

TEST_F(Infantry, NobodyGetsUpOnlyToHaltAgainWhereHeWas) {
    mission.Start({.objects = Squad("Squad", "6 UlvekGrunt",
                                    R"(<point at="0 0 0"/><point at="0 0 20" do="Pause 6"/>
                                       <point at="0 0 23" do="PrimaryWeapon -1"/>)",
                                    R"(every="0.1 0.3" m_fHalfWidth="1")")});
    mission.Spawn("Squad");
    mission.Play(6);
    std::map<const AttackableObject*, Vec3> firstHalts;
    for (const AttackableObject* soldier : mission.Units("Squad")) firstHalts[soldier] = soldier->GetPosition();
    mission.Play(9);
    for (const auto& [soldier, place] : firstHalts) EXPECT_GT(glm::distance(soldier->GetPosition(), place), 1.2f);
}

TEST_F(Infantry, HalfOfASquadKneelAndOneWhoComesAloneStandsWhateverHeDidBefore) {
    constexpr std::string_view kHalt = R"(<point at="0 0 0"/><point at="0 0 10" do="PrimaryWeapon -1"/>)";
    mission.Start(
        {.objects = Squad("Squad", "6 UlvekGrunt", kHalt, R"(m_fHalfWidth="4")") + Squad("Lone", "UlvekGrunt", kHalt)});
    const auto kneeling = [&](std::string_view squad) {
        mission.Spawn(squad);
        mission.Play(6);
        return std::ranges::count_if(mission.Units(squad), [](const AttackableObject* unit) {
            const auto& animation = *unit->Object().Get<ZRKeyframeAnim>();
            return animation.m_AnimSet->ClipIDs[animation.CurrentIndex].starts_with("Kneel");
        });
    };
    EXPECT_EQ(kneeling("Squad"), 3);
    for (AttackableObject* soldier : mission.Units("Squad")) soldier->DespawnNow();
    for (int i = 0; i < 6; ++i) EXPECT_EQ(kneeling("Lone"), 0);
}

TEST_F(Infantry, AJumpArcsByTheDifferenceInHeightAndEndsOnTheNextWaypoint) {
    mission.Start({.objects = Squad(
                       "Squad", "UlvekGrunt",
                       R"(<point at="0 0 0"/><point at="0 0 6" do="Jump"/><point at="0 10 14"/><point at="0 10 30"/>)",
                       R"(m_bSnapToGround="false" m_eSmoothing="CatmullRom3D")")});
    Soldier& soldier = Spawn("Squad");
    ASSERT_TRUE(Becomes(soldier, Movement::Jumping));
    mission.Play((0.18f + 0.65f) / 2 / 0.75f);
    EXPECT_NEAR(soldier.GetPosition().y, 5 + 3.5f, 0.4f);
    ASSERT_TRUE(Becomes(soldier, Movement::WaypointFollowing, 1));
    EXPECT_LT(glm::distance(soldier.GetPosition(), Vec3(0, 10, 56)), 0.1f);
}

TEST_F(Infantry, HitWhileHeHoldsHeFiresBackWithoutEndAtWhicheverEnemyItWas) {
    mission.Start({});
    AttackableObject& trooper = mission.Spawn("FriendlyTrooper", {10, 0, 40});
    Soldier& soldier = StandAt({-10, 0, 40});
    CountBursts(*soldier.PrimaryWeapon);
    AttackInfo stray(AttackType::Brennet, AttackSource::Enemy, 1, mission.Spawn("UlvekRocketeer", {-20, 0, 40}).UnitID);
    stray.SourceFaction = soldier.Faction;
    ASSERT_TRUE(Becomes(soldier, Movement::Holding));
    soldier.OnAttacked(stray);
    mission.Play(4);
    EXPECT_EQ(bursts, 0);

    HitFor(soldier, 1, "FriendlyTrooper");
    mission.Play(1.5f);
    EXPECT_LT(Math::Angle(soldier.Object().Forward(), Math::kRight), 2);
    trooper.DespawnNow();
    mission.Play(12);
    EXPECT_GT(bursts, 3);
    EXPECT_LT(mission.Knight().GetHP(), mission.Knight().GetInitialHP());
}

TEST_F(Infantry, AFriendTakesOnTheEnemyAndSparesTheKnight) {
    mission.Start(
        {.objects = Squad("Allies", "3 FriendlyTrooper",
                          R"(<point at="0 0 0"/><point at="0 0 5" do="PrimaryWeapon -1"/>)", R"(m_fHalfWidth="4")")});
    const Soldier& enemy = StandAt({25, 0, 60});
    EXPECT_EQ(Spawn("Allies").Object().Layer(), Layers::Find("Hitbox - FriendlySmallHumanoid"));
    EXPECT_TRUE(mission.PlayUntil([&] { return enemy.GetHP() < enemy.GetInitialHP(); }));
    mission.Kill("UlvekGrunt");
    const float health = mission.Knight().GetHP();
    mission.Play(5);
    EXPECT_GE(mission.Knight().GetHP(), health - 6);  // what was in the air already
}

TEST_F(Infantry, TheAttackClipWaitsForAWarningOnlyWhenThereIsOne) {
    for (const bool shield : {true, false}) {
        mission.Start({.objects = Squad("Squad", "UlvekRocketeer",
                                        R"(<point at="0 0 0"/><point at="0 0 20" do="PrimaryWeapon 1"/>)")});
        GameFeatures::GetInstance().SetShieldAvailability(shield);
        Soldier& soldier = Spawn("Squad");
        const auto& animation = *soldier.Object().Get<ZRKeyframeAnim>();
        CountBursts(*soldier.PrimaryWeapon);
        bursts = 0;
        ASSERT_TRUE(mission.PlayUntil([&] { return animation.CurrentIndex == animation.FindClip("Attack"); }, 15));
        EXPECT_TRUE(mission.PlayUntil([&] { return bursts == 1; }, 0.1f)) << shield;
        EXPECT_LT(animation.GetTimeAsPercentage(), 0.2f) << shield;
        mission.Restart();
    }
}

TEST_F(Infantry, AWalkingKnightIsWarnedOnlyByThoseWhomItWillNotHavePassed) {
    constexpr float kWeapon = 30;  // pixels from his middle to its muzzle, at most
    mission.Start(
        {.points = R"(<point at="0 0 0"><LevelAction_PlayerSpeed to="SlowWalk"/></point><point at="0 0 400"/>)",
         .objects = R"(<object name="Ambush" position="-20 0 60" rotation="0 90 0">
                       <Spawner units="6 UlvekRocketeer" every="0.1 0.2" m_fHalfWidth="30" m_sUnitID="Ambush">
                         <point at="0 0 0"/><point at="0 0 4" do="PrimaryWeapon -1"/></Spawner></object>)"});
    mission.Spawn("Ambush");
    std::set<int> warnings;
    for (int frame = 0; frame < 30 * 60; ++frame) {
        mission.Knight().AddHP(mission.Knight().GetInitialHP());
        mission.Step();
        for (const HUDThreatIndicator* ring : HUDThreatIndicator::ActiveInstances()) {
            if (ring->GetTimerValue() <= 0) continue;
            warnings.insert(ring->GetAttackableObjectUID());
            const Vec2 place(ring->GetScreenPos());
            EXPECT_LT(glm::distance(place, glm::clamp(place, Vec2(), Screen::Size())), kWeapon);
        }
    }
    EXPECT_GT(warnings.size(), 3u);
}

TEST_F(Infantry, ACancelSkipsOneCommandAndNoMore) {
    mission.Start({});
    Soldier& soldier = StandAt({0, 0, 40});
    WaypointCommand despawn(EWPCommand::Despawn, 1);
    soldier.OnDefaultCommand(nullptr, nullptr);
    soldier.ProcessCommand(despawn);
    EXPECT_THAT(mission.Units("UlvekGrunt"), testing::SizeIs(1));
    soldier.ProcessCommand(despawn);
    EXPECT_THAT(mission.Units("UlvekGrunt"), testing::IsEmpty());
}

TEST_F(Infantry, HisBodyIsThrownBackBleedsDissolvesAndReturnsWhole) {
    mission.Start({});
    Soldier& soldier = StandAt({0, 0, 40});
    soldier.ExplosionTemplate = nullptr;
    const Renderer& figure = *soldier.Object().Get<Renderer>();
    const auto sound = figure.SharedMaterials();
    mission.Play(1);
    HitFor(soldier, 1000);  // from the origin
    EXPECT_FALSE(soldier.AttackCollider->IsEnabled());
    EXPECT_EQ(DecalManager::GetInstance()->CountDecals("GroundBlood_Splat"), 1);

    mission.Play(4);
    EXPECT_GT(soldier.GetPosition().z, 42);
    EXPECT_NEAR(soldier.GetPosition().y, 0, 0.1f);
    EXPECT_EQ(DecalManager::GetInstance()->CountDecals("GroundBlood_Pool"), 1);
    EXPECT_NEAR(figure.SharedMaterials()[0]->GetFloat("_DissolveAmount"), 0.5f, 0.02f);
    mission.Play(1.1f);
    ASSERT_FALSE(soldier.Object().IsActive());

    ASSERT_EQ(&StandAt({5, 0, 30}), &soldier);
    mission.Play(1);
    EXPECT_EQ(figure.SharedMaterials(), sound);
    EXPECT_LT(glm::distance(soldier.GetPosition(), Vec3(5, 0, 30)), 0.01f);
    mission.HoldFire(soldier, 2);
    EXPECT_TRUE(soldier.IsDead());
}

TEST_F(Infantry, ABlastThrowsBodiesAwayFromItAndAScriptedDeathStraightUp) {
    mission.Start({});
    Soldier &left = StandAt({27, 0, 40}), &right = StandAt({33, 0, 40}), &apart = StandAt({-20, 0, 40});
    for (Soldier* soldier : {&left, &right, &apart}) soldier->ExplosionTemplate = nullptr;
    AttackInfo blast = Battleground::Blast({30, 0, 40}, 1000, 6);
    AttackableObjectManager::ApplyDamage(blast, nullptr);
    apart.Kill(AttackType::Large, AttackSource::Environment);
    const auto velocity = [](const Soldier& soldier) { return soldier.Object().Get<RigidBody>()->Velocity(); };
    EXPECT_LT(velocity(left).x, -1);
    EXPECT_GT(velocity(right).x, 1);
    EXPECT_EQ(Vec2(velocity(apart).x, velocity(apart).z), Vec2());
}

TEST_F(Infantry, AThirdAreBlownApartAndLeaveNoBody) {
    mission.Start({});
    int apart = 0;
    for (int i = 0; i < 150; ++i) {
        Soldier& soldier = StandAt({0, 0, 40});
        HitFor(soldier, 1000);
        apart += !soldier.Object().IsActive();
    }
    EXPECT_NEAR(apart, 50, 18);
}

TEST_F(Infantry, SlotsLieInALineOrASquare) {
    const std::pair<std::string, std::vector<Vec3>> cases[] = {
        {R"(Capacity="0")", {{0, 0, 0}}},
        {R"(Capacity="3")", {{-1, 0, 0}, {0, 0, 0}, {1, 0, 0}}},
        {R"(Capacity="3" Shape="Box")", {{-1, 0, -1}, {0, 0, -1}, {-1, 0, 0}}},
        {R"(Capacity="2" Shape="Box")", {{-0.5f, 0, -0.5f}, {0, 0, 0}}},
    };
    mission.Start({});
    for (const auto& [fields, expected] : cases) {
        auto& cover = *mission.Load(Cover("Cover", "0 0 0", fields)).Get<SmallHumanoidCoverPoint>();
        std::vector<Vec3> slots;
        while (!cover.IsFull()) {
            slots.push_back(cover.SelectClosestAvailablePoint({}).value());
            cover.AddHumanoid(StandAt({0, 0, 40}));
        }
        EXPECT_THAT(slots, testing::UnorderedElementsAreArray(expected)) << fields;
    }
}

TEST_F(Infantry, HisOwnGroupWinsOverANearerCoverAndIslandsAreKeptApart) {
    mission.Start({.objects = Cover("Near", "0 0 41") + Cover("Far", "0 0 300", R"(Group="B")") +
                              Cover("Island", "0 0 40", R"(Group="Island_A")")});
    Soldier& soldier = StandAt({0, 0, 40});
    using enum ECoverPointGroup;
    const std::pair<ECoverPointGroup, std::string_view> cases[] = {
        {None, "Near"},       {None, "Near"},     {B, "Far"},    {A, "Near"},
        {Island_A, "Island"}, {Island_B, "none"}, {None, "Near"}};
    for (const auto& [group, expected] : cases) {
        const auto* found = SmallHumanoidManager::FindDestination(soldier, EDestination::NearestCover, group);
        EXPECT_EQ(found ? found->GetID() : "none", expected) << EnumName(group);
    }
}

TEST_F(Infantry, WhenHisGroupIsFullHeDoesNotRunOffToAnotherFight) {
    const auto area = [](int z) {
        return fmt::format(R"(<object position="0 0 {}"><NavigationArea size="20 10 30"/></object>)", z);
    };
    mission.Start({.objects = area(90) + area(65) + area(40) + area(150) + Cover("Own", "0 0 95", R"(Group="B")") +
                              Cover("Spare", "0 0 41") + Cover("NextFight", "0 0 150", R"(Group="B")")});
    mission.Play(0.1f);
    for (std::string_view expected : {"Own", "Spare", "none"}) {
        const auto* found =
            SmallHumanoidManager::FindDestination(StandAt({0, 0, 35}), EDestination::NearestCover, ECoverPointGroup::B);
        EXPECT_EQ(found ? found->GetID() : "none", expected);
    }
}

TEST_F(Infantry, AFullCoverTurnsAwayAllButItsOccupantAndIsFreeOnceHeHasGone) {
    mission.Start({.objects = Cover("Wall", "6 0 45") + Squad("Squad", "UlvekGrunt", R"(<point at="0 0 0"/>
        <point at="0 0 10"><command do="PrimaryWeapon -1" bCommandObjParam="true" sCommandObjParam="Wall"/></point>)")});
    Soldier& first = Spawn("Squad");
    ASSERT_TRUE(Becomes(first, Movement::Pathfinding));
    ASSERT_TRUE(Becomes(first, Movement::Holding));
    EXPECT_LT(glm::distance(first.GetPosition(), Vec3(6, 0, 45)), 1);
    EXPECT_TRUE(SmallHumanoidManager::FindDestinationById(first, "Wall"));

    Spawn("Squad");
    mission.Play(4);
    EXPECT_THAT(mission.Units("Squad"), testing::ElementsAre(&first));

    first.DespawnNow();
    StandAt({20, 0, 50});  // takes his place in the pool, but not in the cover
    Soldier& third = Spawn("Squad");
    EXPECT_TRUE(Becomes(third, Movement::Holding));
    EXPECT_LT(glm::distance(third.GetPosition(), Vec3(6, 0, 45)), 1);
}

TEST_F(Infantry, ACaptainTauntsStrengthensHisSquadAndTakesThatToHisGrave) {
    mission.Start(
        {.objects =
             Squad("Captain", "UlvekCaptain",
                   R"(<point at="0 0 0"/><point at="0 0 8" do="Captain_SetUnitID UlvekGrunt"/><point at="0 0 50"/>)")});
    Soldier& grunt = StandAt({10, 0, 40});
    const auto plainBullets = grunt.PrimaryWeapon->BulletDefinition;
    const float plainDamage = HitFor(grunt, 2);
    Soldier& captain = Spawn("Captain");
    ASSERT_TRUE(Becomes(captain, Movement::Holding));
    HitFor(captain, 1);  // which does not cut his taunt short
    EXPECT_EQ(grunt.PrimaryWeapon->BulletDefinition, plainBullets);
    ASSERT_TRUE(Becomes(captain, Movement::WaypointFollowing, 2.5f));
    EXPECT_FLOAT_EQ(HitFor(grunt, 2), plainDamage / 2);
    EXPECT_NE(grunt.PrimaryWeapon->BulletDefinition, plainBullets);
    mission.Play(2);
    EXPECT_GT(glm::length(captain.GetVelocity()), 4);

    mission.Kill("Captain");
    EXPECT_FLOAT_EQ(HitFor(grunt, 2), plainDamage);
    EXPECT_EQ(grunt.PrimaryWeapon->BulletDefinition, plainBullets);
    EXPECT_FALSE(captain.Object().FindChild("Banner")->IsActive());
    EXPECT_TRUE(mission.Find("UlvekBanner [Inst #0]").Get<RigidBody>()->MovesFreely());
}

TEST_F(Infantry, AFiringCaptainGetsUpToTauntAndThenFiresOn) {
    mission.Start({.objects = Squad("Captain", "ZovovCaptain",
                                    R"(<point at="0 0 0"/><point at="0 0 8" do="PrimaryWeapon -1"/>)")});
    Soldier& captain = Spawn("Captain");
    CountBursts(*captain.PrimaryWeapon);
    ASSERT_TRUE(mission.PlayUntil([&] { return bursts == 1; }));
    captain.ProcessCommand({EWPCommand::Captain_SetUnitID, 0});
    const auto& animation = *captain.Object().Get<ZRKeyframeAnim>();
    EXPECT_TRUE(mission.PlayUntil([&] { return animation.CurrentIndex == animation.FindClip("Taunt"); }, 1.2f));
    EXPECT_TRUE(mission.PlayUntil([&] { return bursts == 3; }));
}

struct DropPods : Infantry {
    AttackableOldDropPod& Drop() {
        mission.Spawn("Pod");
        return dynamic_cast<AttackableOldDropPod&>(*mission.Units("Pod").back());
    }
    void Start(std::string_view moreCommands = "") {
        mission.Start({.objects = fmt::format(R"(<object name="Pod" position="0 0 60" rotation="0 180 0">
            <Spawner units="ZovovDropPod" m_sUnitID="Pod"><point at="0 0 0"><command do="SpawnUnits" oCommandObjParam="Squad"/>{}</point></Spawner>
            <object name="Squad" position="0 0 7">
              <Spawner units="3 ZivarIzezod" every="0.5 0.6" m_sUnitID="Squad" m_fHalfWidth="4" path="0 0 0, 0 0 10"/>
            </object></object>)",
                                              moreCommands)});
    }
    static int Kills() { return ScoreData::GetInstance().GetNumberKills(); }
};

TEST_F(DropPods, ItLandsLetsAllOutAndLeavesOnlyIfToldTo) {
    for (const bool leaves : {false, true}) {
        Start(leaves ? R"(<command do="Pause 1"/>)" : "");
        const AttackableOldDropPod& pod = Drop();
        EXPECT_GT(pod.RenderableRoot->Position().y, 140);
        EXPECT_GT(pod.GetWorldTargetPosition().y, 140) << "missiles go for the pod, not for where it will land";
        mission.Play(2.1f);
        EXPECT_EQ(pod.RenderableRoot->Position().y, 0);
        EXPECT_EQ(DecalManager::GetInstance()->CountDecals("DropPodScorchMark"), 1);
        mission.Play(14);
        EXPECT_EQ(mission.Units("Pod").empty(), leaves);
        ASSERT_THAT(mission.Units("Squad"), testing::SizeIs(3));
        for (const AttackableObject* soldier : mission.Units("Squad")) EXPECT_NEAR(soldier->GetPosition().z, 43, 3);

        mission.Kill("Pod");
        EXPECT_EQ(Kills(), leaves ? 0 : 1);
        mission.Restart();
    }
}

TEST_F(DropPods, ShotDownInTheAirItCountsForFiveMoreAndTheNextLandsOnTheGround) {
    Start();
    AttackableOldDropPod& pod = Drop();
    mission.Play(1);
    mission.Kill("Pod");
    EXPECT_EQ(Kills(), 6);
    mission.Play(10);
    EXPECT_THAT(mission.Units("Squad"), testing::IsEmpty());

    ASSERT_EQ(&Drop(), &pod);
    mission.Play(2.1f);
    EXPECT_EQ(pod.RenderableRoot->Position().y, 0);
    EXPECT_TRUE(pod.RenderableRoot->IsActive());
}

TEST_F(DropPods, AFallAndAJumpMayTakeNoTime) {
    Start();
    AttackableOldDropPod& pod = Drop();
    pod.FallTime = 0;
    pod.Object().GetBelow<CustomSpawnLocationData>()->fJumpTime = 0;
    mission.Play(10);
    ASSERT_THAT(mission.Units("Squad"), testing::SizeIs(3));
    for (const AttackableObject* soldier : mission.Units("Squad")) EXPECT_NEAR(soldier->GetPosition().z, 43, 3);
}

TEST_F(DropPods, ThoseStillInsideDieWithIt) {
    Start();
    Drop();
    ASSERT_TRUE(mission.PlayUntil([&] { return mission.Units("Squad").size() == 2; }));
    mission.Kill("Pod");
    mission.Play(3);
    EXPECT_THAT(mission.Units("Squad"), testing::IsEmpty());
    EXPECT_EQ(Kills(), 4);
}

}  // namespace
