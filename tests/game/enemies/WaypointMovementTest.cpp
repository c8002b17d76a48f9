#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/audio/SoundSource.h"
#include "engine/scene/Template.h"
#include "game/enemies/BehaviourHandlerAttack.h"
#include "game/enemies/BehaviourHandlerWaypointSlideMovement.h"
#include "game/enemies/BehaviourHandlerWaypointTiltMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "tests/support/UnitField.h"

namespace waypoint_movement_test {
namespace {

using Movement = BehaviourHandlerWaypointMovement;

constexpr auto kCar = R"(<BehaviourHandlerWaypointMovement BaseSpeed="10" AccelerationFactor="3" MaxRotationSpeed="5"
                                                           m_alignToTerrain="OnePoint" m_StopAudioID="Vehicles_Doors"/>)";
const UnitRoute kRightTurn{
    .waypoints = R"(<point at="0 0 0"/><point at="0 0 30"/><point at="30 0 30"/><point at="90 0 30"/>)",
    .position = "100 0 0",
    .heading = 0};

Movement& MovementOf(AttackableObject& unit) { return *unit.Object().Get<Movement>(); }
float Heading(const AttackableObject& unit) { return Math::DeltaAngle(0, unit.Object().Euler().y); }

TEST(WaypointMovement, FollowsItsPathAndStopsAtTheEndFacingAlongIt) {
    UnitField field;
    auto& car = field.SpawnRig(kCar, kRightTurn);
    field.Play(2);
    EXPECT_NEAR(field.OnRoute(car).z, 20, 0.5f);
    field.Play(14);
    EXPECT_EQ(MovementOf(car).CurrentSpeedMultiplier(), 0);
    EXPECT_NEAR(field.OnRoute(car).x, 93, 1);
    EXPECT_NEAR(field.OnRoute(car).z, 30, 1);
    EXPECT_NEAR(Heading(car), 90, 1);
}

TEST(WaypointMovement, ObeysCommands) {
    const struct {
        std::vector<std::string> commands;
        float seconds, speed, heading;
    } cases[] = {
        {{"SetMovementSpeed 0.5"}, 1 / 60.f, 0.5f, 180},  // a lower speed holds at once
        {{"SetMovementSpeed 2"}, 1, 2, 180},
        {{"SetMovementSpeed 0"}, 1, 0, 180},
        {{"Pause 2"}, 1.9f, 0, 180},
        {{"Pause 2"}, 3, 1, 180},
        {{"Pause 0"}, 9, 0, 180},
        {{"Pause 0", "SetMovementSpeed 0.5"}, 1, 1, 180},
        {{"Pause 0", "Pause 1"}, 2, 1, 180},
        {{"SetDirection 0.5", "Jump"}, 0.1f, 1, 180},
        {{"SetDirection -1"}, 0.45f, 0, 180},
        {{"SetDirection -1"}, 3, 1, 0},
    };
    UnitField field;
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} after {} s", c.commands.back(), c.seconds));
        auto& car = field.SpawnRig(kCar);
        for (const std::string& command : c.commands) field.Order(car, command);
        field.Play(c.seconds);
        EXPECT_EQ(MovementOf(car).CurrentSpeedMultiplier(), c.speed);
        EXPECT_NEAR(Math::DeltaAngle(Heading(car), c.heading), 0, 1);
        EXPECT_GE(field.OnRoute(car).z, 0) << "in reverse it still follows the path";
        car.DespawnNow();
    }
}

TEST(WaypointMovement, DoesNotCutTheCornerAtWhichItIsToHalt) {
    const auto sidewaysAtCorner = [](std::string_view command) {
        UnitField field;
        UnitRoute route = kRightTurn;
        route.waypoints =
            fmt::format(R"(<point at="0 0 0"/><point at="0 0 30" do="{}"/><point at="60 0 30"/>)", command);
        auto& car = field.SpawnRig(kCar, route);
        field.PlayUntil([&] { return car.GetLastWaypointPassed() == 1; });
        return std::abs(field.OnRoute(car).x);
    };
    EXPECT_LT(sidewaysAtCorner("Pause 1"), sidewaysAtCorner("Jump") / 2);
}

TEST(WaypointMovement, ReachesAPathThatBeginsAheadWithAHalt) {
    UnitField field;
    auto& car = field.SpawnRig(kCar, {.waypoints = R"(<point at="0 0 20" do="Pause 0"/><point at="0 0 50"/>)"});
    field.Play(4);
    EXPECT_NEAR(field.OnRoute(car).z, 23, 1);
}

TEST(WaypointMovement, TracksRideOverACrestAndWheelsStraddleIt) {
    for (const auto& [mode, height] : {std::pair{"FourPointTank", 1.f}, {"FourPointWheeled", 0.f}, {"OnePoint", 1.f}}) {
        UnitField field;
        field.world.Load(R"(<object position="0 0.5 60"><BoxCollider size="20 1 4"/></object>)");
        auto& unit = field.SpawnRig(
            fmt::format(R"(<BehaviourHandlerWaypointMovement BaseSpeed="0" m_alignToTerrain="{}"/>)", mode));
        field.Play(5);
        EXPECT_NEAR(unit.GetPosition().y, height, 0.02f) << mode;
    }
}

TEST(WaypointMovement, HubsSteerIntoTheTurnAndNeverFlipWhereAnglesWrap) {
    UnitField field;
    UnitRoute slalom = kRightTurn;
    slalom.waypoints =
        R"(<point at="0 0 0"/><point at="-8 0 20"/><point at="8 0 40"/><point at="-8 0 60"/><point at="0 0 90"/>)";
    auto& lorry = field.Spawn("UlvekHauler", slalom);
    const SceneObject& hub = *lorry.Object().FindDescendant("HubL");
    float widest = 0;
    for (int frame = 0; frame < 480; ++frame) {
        const Quat before = hub.LocalRotation();
        field.Step();
        ASSERT_LT(Math::Angle(before, hub.LocalRotation()), 10) << frame;
        widest = std::max(widest, Math::Angle(Quat(), hub.LocalRotation()));
    }
    EXPECT_GT(widest, 10);
    EXPECT_LE(widest, 45.5f);
}

TEST(WaypointMovement, HearsCommandsLastAndCanStopTheWeaponsWhenItMovesOff) {
    UnitField field;
    auto& unit = field.SpawnRig(R"(<BehaviourHandlerWaypointMovement StopAttackingWhenStartMoving="true"/><NPCWeapon/>
                                   <BehaviourHandlerAttack Weapon="." WeaponType="Quaternary"/>)");
    EXPECT_EQ(unit.m_abBehaviourHandlerList.back().Get(), &MovementOf(unit));
    const auto& gunner = *unit.Object().Get<BehaviourHandlerAttack>();
    field.Order(unit, "QuaternaryWeapon -1");
    field.Order(unit, "SetMovementSpeed 0");
    EXPECT_TRUE(gunner.WeaponActive());
    field.Order(unit, "SetMovementSpeed 1");
    EXPECT_FALSE(gunner.WeaponActive());
}

TEST(WaypointMovement, ListensToTheKeyEventsOfAWaypointWithCommands) {
    UnitField field;
    field.world.Load(R"(<object name="Yard"><KeyEventListener size="40 20 40">
                          <KeyEvent_UnitDestroyed m_RefID="Cleared" m_UnitID="Guard"/></KeyEventListener></object>)");
    auto& guard = field.SpawnRig("", {.settings = R"(m_sUnitID="Guard")"});
    auto& car = field.SpawnRig(kCar, {.waypoints = R"(
        <point at="0 0 0" do="Pause 0" listener="Yard"><KeyEventSub_Command m_EventID="Cleared" do="SetMovementSpeed 1"/></point>
        <point at="0 0 500"/>)"});
    field.Play(2);
    EXPECT_EQ(MovementOf(car).CurrentSpeedMultiplier(), 0);
    field.Hit(guard, AttackType::BattleCannon);
    field.Play(2);
    EXPECT_EQ(MovementOf(car).CurrentSpeedMultiplier(), 1);
}

TEST(WaypointMovement, SoundsItsBrakeOnceHoweverOftenItIsHalted) {
    UnitField field;
    auto& car = field.SpawnRig(kCar);
    for (int frame = 0; frame < 10; ++frame, field.Step()) MovementOf(car).SetTargetSpeedMultiplier(0);
    EXPECT_EQ(field.CountSounds("Doors"), 1);
}

TEST(WaypointMovement, HasOneEngineWhichFadesWhenItLeavesAndStopsWhenItDies) {
    UnitField field;
    auto& tank = field.Spawn("UlvekMortarTank");
    tank.Init(false);
    field.Play(3);
    EXPECT_EQ(field.CountSounds("Tractor"), 1);
    EXPECT_NEAR(tank.Object().GetBelow<SoundSource>()->pitch, 0.85f + 0.3f, 1e-4f);

    tank.DespawnNow();
    field.Step(2);
    EXPECT_EQ(field.CountSounds("Tractor"), 1);
    EXPECT_TRUE(field.PlayUntil([&] { return field.CountSounds("Tractor") == 0; }));

    auto& next = field.SpawnAgain();
    field.Play(1);
    EXPECT_EQ(field.CountSounds("Tractor"), 1);
    field.Hit(next, AttackType::BattleCannon);
    field.Step();
    EXPECT_EQ(field.CountSounds("Tractor"), 0);
}

TEST(WaypointMovement, HasAnEngineThatIsHeardEvenIfItWasMadeWhileTheMissionWasMuted) {
    UnitField field;
    ZRAudio::LoadAudioBank(Assets::Load<ZRAudioBank>("audio/Large"));
    for (const std::string kind : {"UlvekMortarTank", "UlvekWalker", "UlvekSkyhook"}) {
        ZRAudio::MuteSoundEffects(true);
        ZRPoolManager::InitPool(*Template::Find("Templates/Spawnables/" + kind), 1);
        field.Play(3);
        ZRAudio::MuteSoundEffects(false);
        const auto& unit = field.Spawn(kind);
        field.Play(4);
        EXPECT_GT(unit.Object().GetBelow<SoundSource>()->volume, 0.5f) << kind;
    }
}

TEST(WaypointMovement, LeavesTheTravelToClipsThatCarryIt) {
    UnitField field;
    field.world.AddFile("animations/Legs.graph", R"(<graph floats="WalkSpeed"><state name="Stand"/></graph>)");
    auto& unit = field.SpawnRig(R"(<Animator graph="Legs"/><BehaviourHandlerWaypointMovement BaseSpeed="4"
                                   AnimatorDrivenMovement="true" ApplyWalkSpeedToAnimatorController="true"/>)");
    field.Order(unit, "SetMovementSpeed 0.5");
    field.Play(1);
    EXPECT_EQ(unit.Object().Get<Animator>()->GetFloat("WalkSpeed"), 2);
    EXPECT_EQ(unit.Object().Get<Animator>()->speed, 0.5f);
    EXPECT_NEAR(field.OnRoute(unit).z, 0, 1e-3f);
}

TEST(TiltMovement, LeansIntoATurnAndLosesAFifthOfItsSpeedThere) {
    UnitField field;
    auto& bike = field.SpawnRig(R"(<BehaviourHandlerWaypointTiltMovement BaseSpeed="10"/>)", kRightTurn);
    const auto& ride = *bike.Object().Get<BehaviourHandlerWaypointTiltMovement>();
    ASSERT_TRUE(field.PlayUntil([&] { return field.OnRoute(bike).x > 4; }));
    EXPECT_NEAR(ride.TurnDirection(), -1, 0.01f);
    EXPECT_NEAR(glm::length(bike.GetVelocity()), 8, 0.05f);
    ASSERT_TRUE(field.PlayUntil([&] { return field.OnRoute(bike).x > 80; }));
    EXPECT_NEAR(glm::length(bike.GetVelocity()), 10, 0.05f);
}

TEST(TiltMovement, OnceStoppedStartsAgainOnlyAfterAPause) {
    UnitField field;
    auto& bike = field.Spawn("UlvekBiker");
    field.Order(bike, "SetMovementSpeed 0");
    field.Play(2);
    const float stoppedAt = field.OnRoute(bike).z;
    field.Order(bike, "SetMovementSpeed 1");
    field.Play(1);
    EXPECT_NEAR(field.OnRoute(bike).z, stoppedAt, 1e-3f);
    field.Order(bike, "Pause 0.1");
    field.Play(1);
    EXPECT_GT(field.OnRoute(bike).z, stoppedAt + 5);
}

TEST(SlideMovement, DriftsThroughACornerAndSkidsRoundAtTheEnd) {
    UnitField field;
    auto& buggy = field.Spawn("UlvekWarbuggy", kRightTurn);
    ASSERT_TRUE(field.PlayUntil([&] { return field.OnRoute(buggy).z > 22; }));
    EXPECT_LT(ZRMath::XZAngleBetweenVectors(buggy.GetVelocity(), buggy.Object().Forward()), -8) << "its nose leads";
    field.Play(12);
    EXPECT_EQ(MovementOf(buggy).CurrentSpeedMultiplier(), 0);
    EXPECT_NEAR(field.OnRoute(buggy).z, 30, 1);
    EXPECT_NEAR(Heading(buggy), 90 - 54, 8) << "9 degrees to the left for each of some 6 m";
}

TEST(SlideMovement, DoesNotWhirlWhenItStartsFromAStandstill) {
    UnitField field;
    auto& buggy = field.Spawn("UlvekWarbuggy");
    field.Order(buggy, "SetMovementSpeed 0");
    field.Play(3);
    field.Order(buggy, "SetMovementSpeed 1");
    for (int frame = 0; frame < 60; ++frame, field.Step()) ASSERT_NEAR(Math::DeltaAngle(Heading(buggy), 180), 0, 0.5f);
}

TEST(WaypointMovement, WithoutAPathNothingLeavesItsPlaceButABuggyWhichRollsOut) {
    UnitField field;
    for (const auto& [kind, metres] :
         {std::pair{"UlvekHauler", 0.f}, {"UlvekBiker", 0.f}, {"UlvekChopper", 0.f}, {"UlvekWarbuggy", 6.f}}) {
        auto& unit = field.Spawn(kind, {.waypoints = R"(<point at="0 0 0"/>)"});
        for (const char* command : {"SetDirection -1", "PrimaryWeapon 1", "SpawnUnits"})
            if (metres == 0) field.Order(unit, command);
        field.Play(3);
        EXPECT_NEAR(glm::length(field.OnRoute(unit)), metres, 0.3f) << kind;
        unit.DespawnNow();
    }
}

}  // namespace
}  // namespace waypoint_movement_test
