#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Renderer.h"
#include "game/combat/AttackableDestructibleBodyPart.h"
#include "game/combat/effects/DecalManager.h"
#include "game/enemies/BehaviourHandlerTurretAttack.h"
#include "game/enemies/BehaviourHandlerWaypointTiltMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/Turret.h"
#include "game/enemies/vehicles/AttackableHoverVehicle.h"
#include "game/enemies/vehicles/GroundVehicles.h"
#include "game/enemies/vehicles/TankTracks.h"
#include "game/enemies/vehicles/TeleporterController.h"
#include "game/enemies/vehicles/VehicleCrew.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "tests/support/UnitField.h"

namespace vehicles_test {
namespace {

// Plays until it is back in its pool, and gives the seconds that took.
float Lifetime(UnitField& field, AttackableObject& unit, Vec3& lastPlace) {
    const double start = Time::Now();
    field.PlayUntil([&] {
        lastPlace = unit.GetPosition();
        unit.m_fDespawnTimer = 0;  // as if the camera followed it
        return !unit.IsRunning();
    });
    return Time::Now() - start;
}

TEST(AirVehicle, DivesIntoWhatLiesAheadAndBlowsUpThere) {
    const struct {
        const char *name, *position;
        float heading, leastSeconds, mostSeconds, height;
    } cases[] = {
        {"into the ground", "0 12 40", 0, 1.7f, 4.2f, 0},
        {"past the edge of the world", "0 12 600", 0, 4.95f, 5.05f, -38},
        {"at the walker", "0 11 12", 180, 0, 0.02f, 11},
    };
    UnitField field;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto& chopper = field.Spawn("UlvekChopper", {.position = c.position, .heading = c.heading});
        const int wrecks = field.CountActive("UlvekChopperWreck");
        chopper.m_fCurrentHP = 0;
        chopper.OnKilled(nullptr);
        Vec3 end;
        const float seconds = Lifetime(field, chopper, end);
        EXPECT_GE(seconds, c.leastSeconds);
        EXPECT_LE(seconds, c.mostSeconds);
        EXPECT_NEAR(end.y, c.height, 0.3f);
        EXPECT_GT(field.CountActive("UlvekChopperWreck"), wrecks - (seconds > 4));
    }
}

TEST(AirVehicle, SoundsNoAlarmWhileItFalls) {
    UnitField field;
    auto& chopper = field.Spawn("UlvekChopper", {.position = "0 14 120"});
    field.Order(chopper, "PrimaryWeapon -1");
    field.Hit(chopper, AttackType::MissileLauncher);
    EXPECT_FALSE(field.PlayUntil([&] { return field.Hears("UlvekWarning"); }, 2));
}

TEST(AirVehicle, LeavesAtTheEndOfItsPathAndUsesItsTurretOnlyWhenItsSpawnerSaysSo) {
    UnitField field;
    for (const bool armed : {true, false}) {
        auto& chopper = field.Spawn("UlvekChopper", {.waypoints = R"(<point at="0 12 0"/><point at="0 12 75"/>)",
                                                     .position = "0 0 120",
                                                     .settings = armed ? R"(m_iSpawnerFlags="WeaponsActive")" : ""});
        EXPECT_EQ(chopper.GetPosition().y, 12);
        const auto& shots = field.Watch(*chopper.Object().GetBelow<Turret>()->Object().Get<NPCWeapon>());
        Vec3 end;
        EXPECT_NEAR(Lifetime(field, chopper, end), 5, 0.1f);
        EXPECT_EQ(shots.empty(), !armed);
    }
}

TEST(HoverVehicle, SpinsDownUnderTheGunAndIsThrownAwayByAShell) {
    using State = AttackableHoverVehicle::EDyingState;
    UnitField field;
    for (const auto& [weapon, state] : {std::pair{AttackType::Brennet, State::Crashing_LightDamage},
                                        {AttackType::BattleCannon, State::Crashing_HeavyDamage}}) {
        auto& skiff = *field.Spawn("UlvekSkiff", {.position = "0 4 50"}).As<AttackableHoverVehicle>();
        const Renderer& gunner = *skiff.Object().GetBelow<VehicleCrew>()->Object().Get<Renderer>();
        field.Step();
        EXPECT_TRUE(gunner.IsEnabled());
        field.Hit(skiff, weapon, 300);
        EXPECT_EQ(skiff.GetDyingState(), state);
        field.Step(2);
        EXPECT_FALSE(gunner.IsEnabled());

        field.SetPaused(true);
        field.Step();
        const Quat paused = skiff.GetRotation();
        field.Step(5);
        EXPECT_EQ(skiff.GetRotation(), paused);
        field.SetPaused(false);

        Vec3 end;
        Lifetime(field, skiff, end);
        EXPECT_NEAR(end.y, 0, 0.01f);
        EXPECT_NEAR(end.z, state == State::Crashing_HeavyDamage ? 150 : 50, 4.2f);
        EXPECT_EQ(field.CountActive("UlvekSkiffWreck"), 1);
        field.Play(8);
    }
}

TEST(HoverVehicle, BearsAFallThatTakesNoTimeAndADeathWithoutAnAttack) {
    UnitField field;
    for (const char* settings :
         {R"(m_LightImpactCrashSpeed="0" m_CollisionMask="Default")", R"(m_EnableCrash="false")"}) {
        auto& craft = field.SpawnRig(fmt::format("<AttackableHoverVehicle {}/>", settings), {.position = "0 5 50"});
        craft.OnKilled(nullptr);
        Vec3 end;
        EXPECT_LT(Lifetime(field, craft, end), 0.04f);
        EXPECT_TRUE(std::isfinite(end.y));
    }
}

TEST(Skyrazor, BanksInTurnsHoldsLevelToAttackAndBurstsInTheAir) {
    UnitField field;
    auto& craft = field.Spawn(
        "ZovovSkyrazor",
        {.waypoints = R"(<point at="0 0 0"/><point at="0 0 30"/><point at="30 0 40"/><point at="300 0 40"/>)",
         .position = "0 14 150"});
    const Animator& animator = *craft.Object().Get<Animator>();
    const SceneObject& hull = *craft.Object().FindDescendant("Hull");
    const Quat level = hull.LocalRotation();
    ASSERT_TRUE(field.PlayUntil([&] { return animator.GetFloat("Direction") > 0.8f; }));
    EXPECT_LT(hull.Right().y, -0.3f) << "its right wing dips in a right turn";

    field.Order(craft, "PrimaryWeapon -1");
    field.Play(2);
    EXPECT_FALSE(animator.IsEnabled());
    EXPECT_NEAR(Math::Angle(hull.LocalRotation(), level), 0, 2.5f);

    field.Hit(craft, AttackType::MissileLauncher);
    EXPECT_FALSE(craft.IsRunning());
    EXPECT_EQ(field.CountActive("ZovovSkyrazorWreck"), 2);
    EXPECT_TRUE(field.SpawnAgain().Object().Get<Animator>()->IsEnabled());
}

TEST(GroundVehicle, IsOnItsSidesLayerAndGoesUpWithItsTurretsAndThoseAroundIt) {
    UnitField field;
    auto& ally = field.Spawn("ZovovSiegeTank", {.position = "6 0 60", .settings = R"(m_bFriendly="true")"});
    auto& tank = field.Spawn("UlvekBombardTank");
    auto& cupola = *tank.Object().GetBelow<AttackableDestructibleBodyPart>();
    EXPECT_EQ(Layers::Name(cupola.Object().Layer()), "Hitbox - Vehicle");
    EXPECT_EQ(Layers::Name(ally.Object().FindDescendant("Cupola")->Layer()), "Hitbox - FriendlyVehicle");

    field.Hit(tank, AttackType::BattleCannon);
    EXPECT_FALSE(tank.IsRunning());
    EXPECT_FALSE(tank.m_PathTracker);
    EXPECT_TRUE(cupola.IsDestroyed());
    EXPECT_LT(ally.GetHP(), ally.GetInitialHP());
    EXPECT_EQ(field.CountActive("UlvekBombardTankWreck"), 1);
    EXPECT_EQ(DecalManager::GetInstance()->CountDecals("ScorchLarge"), 1);
}

TEST(MortarTank, RecoilsFromWhereItHasGotToAndIsWholeInItsNextLife) {
    UnitField field;
    auto& tank = *field.Spawn("UlvekMortarTank").As<AttackableMortarTank>();
    const SceneObject& tube = tank.GetMainWeapon()->Object();
    tank.GetMainWeapon()->OnShoot.Emit();
    field.Play(0.12f);
    EXPECT_NEAR(field.OnRoute(tank).z, -0.9f, 0.05f);
    EXPECT_LT(tube.LocalPosition().z, -0.4f);
    tank.GetMainWeapon()->OnShoot.Emit();
    field.Play(0.12f);
    EXPECT_NEAR(field.OnRoute(tank).z, -1.8f, 0.1f);

    field.Hit(tank, AttackType::BattleCannon);
    ASSERT_EQ(&field.SpawnAgain(), &tank);
    field.Play(1);
    EXPECT_EQ(tube.LocalPosition(), Vec3());
    EXPECT_NEAR(field.OnRoute(tank).z, 5.5f, 0.2f);
}

TEST(Motorbike, GivesTheForkToTheGunnerWhileItStands) {
    UnitField field;
    auto& bike = field.SpawnRig(
        R"(<AttackableMotorbike m_tiltMovementBehaviour="." m_turretAttackBehaviour="." m_ForceWheelie="true"/>
        <BehaviourHandlerWaypointTiltMovement BaseSpeed="14" AccelerationFactor="2" m_forkTransform="Fork"/>
        <BehaviourHandlerTurretAttack Weapon="." YRotNode="Fork"/><NPCWeapon CooldownMin="0.1" CooldownMax="0.1"/>
        <Animator graph="vehicles/UlvekBiker"/><object name="Fork"/>)",
        {.heading = 150});
    const auto& ride = *bike.Object().Get<BehaviourHandlerWaypointTiltMovement>();
    const Animator& rider = *bike.Object().Get<Animator>();
    field.Order(bike, "Pause 4");
    field.Order(bike, "PrimaryWeapon -1");
    field.Play(3.9f);
    EXPECT_FALSE(ride.ForkRotationEnabled());
    EXPECT_NEAR(bike.Object().Child(0).LocalEuler().y, 33, 3);
    EXPECT_TRUE(rider.GetBool("Wheelie"));

    field.Play(0.3f);
    EXPECT_EQ(rider.StateName(1), "Wheelie");
    EXPECT_FALSE(ride.ForkRotationEnabled());
    field.Play(0.4f);
    EXPECT_TRUE(ride.ForkRotationEnabled());
    EXPECT_GT(ride.AdditionalForkRotation.y, 10);
    field.Play(1);
    EXPECT_EQ(ride.AdditionalForkRotation, Vec3());
}

TEST(WarBuggy, ThrowsAWheelToEachSideAndHasThemBackInItsNextLife) {
    UnitField field;
    auto& buggy = field.Spawn("UlvekWarbuggy");
    field.Hit(buggy, AttackType::BattleCannon, 300);
    field.Play(0.4f);
    std::vector<float> sides;
    for (const RigidBody* body : Scenes::FindAll<RigidBody>())
        if (body->Object().Name().starts_with("LooseWheel")) sides.push_back(body->Object().Position().x);
    ASSERT_EQ(sides.size(), 2);
    EXPECT_GT(std::abs(sides[0] - sides[1]), 10);
    EXPECT_TRUE(field.SpawnAgain().Object().FindDescendant("WheelL")->IsActive());
}

TEST(TankTracks, RunByWhatEachSideTravels) {
    UnitField field;
    auto& tank = field.Spawn("FriendlyTank", {.waypoints = ""});
    const TankTracks& tracks = *tank.Object().Get<TankTracks>();
    field.Step();
    EXPECT_EQ(tracks.LeftScroll(), 0) << "being put in its place is no travel";
    tank.Object().Turn(Math::AngleAxis(10, Math::kUp));
    field.Step();
    EXPECT_NEAR(tracks.LeftScroll(), 0.087f, 1e-3f);
    EXPECT_NEAR(tracks.RightScroll(), -0.087f, 1e-3f);
    tank.Object().Move(tank.Object().Forward() * 10.f);
    field.Step();
    EXPECT_NEAR(tracks.LeftScroll(), 0.587f, 1e-3f);
    EXPECT_NEAR(tank.Object().FindDescendant("TrackL")->Get<Renderer>()->values.GetVector("_MainTex_ST").w, 0.587f,
                1e-3f);
}

TEST(Teleporter, ClosesAndBreaksItsAnchorsWhenItsTimeIsUpAndAtOnceEverAfter) {
    UnitField field;
    SceneObject& gate = field.world.Load(
        R"(<template src="vehicles/ZovovGate" position="0 0 60"><TeleporterController m_teleporterLifetime="3"/></template>)");
    const AttackableRef anchor = gate.FindChild("AnchorL")->Get<AttackableObject>()->GetRef();
    const auto stopsShells = [](float aside) {
        return Physics::Raycast({{aside, 3, 0}, Math::kForward}, 100, LayerHelper::PlayerShotLayerMask()).has_value();
    };
    constexpr float kVeil = 0, kArch = 5;  // metres from its middle
    field.Play(2.9f);
    EXPECT_EQ(gate.Get<Animator>()->StateName(), "Open");
    EXPECT_TRUE(anchor->IsValid());
    EXPECT_TRUE(stopsShells(kVeil));
    field.Play(1);
    EXPECT_EQ(gate.Get<Animator>()->StateName(), "Shut");
    EXPECT_FALSE(anchor->IsValid());
    EXPECT_FALSE(stopsShells(kVeil));
    EXPECT_TRUE(stopsShells(kArch));

    gate.Get<TeleporterController>()->SetEnabled(false);
    EXPECT_FALSE(gate.FindChild("Hum")->IsActive());
    gate.Get<TeleporterController>()->SetEnabled(true);
    field.Play(2);
    EXPECT_EQ(gate.Get<Animator>()->StateName(), "Shut");
}

TEST(Vehicles, ForgetAllOrdersOfTheirLastLife) {
    UnitField field;
    for (const char* kind :
         {"UlvekBiker", "UlvekWarbuggy", "UlvekHauler", "UlvekMortarTank", "UlvekBombardTank", "UlvekChopper",
          "UlvekSkiff", "ZovovOutrider", "ZovovCarrier", "ZovovSiegeTank", "ZovovSkyrazor", "ZovovGlider"}) {
        SCOPED_TRACE(kind);
        const auto wayIn = [&](AttackableObject& unit) {
            field.Play(2);
            for (const NPCWeapon* weapon : unit.Object().GetAllBelow<NPCWeapon>())
                EXPECT_EQ(weapon->GetNPCAttackID(), 0);
            return std::pair{unit.GetPosition(), unit.GetRotation()};
        };
        auto& unit =
            field.Spawn(kind, {.waypoints = R"(<point at="0 0 0"/><point at="0 0 15"/><point at="200 0 100"/>)",
                               .position = "0 0 90",
                               .heading = 120});
        const auto first = wayIn(unit);
        for (const char* command : {"SetDirection -1", "PrimaryWeapon -1", "Pause 0"}) field.Order(unit, command);
        field.Play(2.5f);
        field.Hit(unit, AttackType::BattleCannon);
        ASSERT_TRUE(field.PlayUntil([&] { return !unit.IsRunning(); }));

        ASSERT_EQ(&field.SpawnAgain(), &unit);
        const auto second = wayIn(unit);
        EXPECT_LT(glm::distance(first.first, second.first), 0.3f);
        EXPECT_LT(Math::Angle(first.second, second.second), 1);
        unit.DespawnNow();
    }
}

}  // namespace
}  // namespace vehicles_test
