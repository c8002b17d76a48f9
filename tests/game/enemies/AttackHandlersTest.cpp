#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "game/combat/AttackableDestructibleBodyPart.h"
#include "game/enemies/BehaviourHandlerFaceTargetAttack.h"
#include "game/enemies/BehaviourHandlerTankFaceTargetAttack.h"
#include "game/enemies/BehaviourHandlerTurretAttack.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/foundation/runtime/ZRMath.h"
#include "tests/support/UnitField.h"

namespace attack_handlers_test {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

constexpr auto kEngine =
    R"(<BehaviourHandlerWaypointMovement BaseSpeed="2" AccelerationFactor="3" MaxRotationSpeed="2"/>)";
constexpr auto kGun = R"(<NPCWeapon CooldownMin="0.2" CooldownMax="0.2"/>)";
constexpr auto kWarningGun = R"(<NPCWeapon CooldownMin="0.2" CooldownMax="0.2" UseThreatIndicator="true"/>)";

NPCWeapon& WeaponOf(AttackableObject& unit) { return *unit.Object().Get<BehaviourHandlerAttack>()->Weapon; }
BehaviourHandlerWaypointMovement& EngineOf(AttackableObject& unit) {
    return *unit.Object().Get<BehaviourHandlerWaypointMovement>();
}
float DegreesOffWalker(const AttackableObject& unit) {
    return std::abs(ZRMath::XZAngleBetweenVectors(unit.Object().Forward(), -unit.GetPosition()));
}

// An attack clip of 2.5 s that ends with this event.
std::string Actor(UnitField& field, std::string_view event = "OnAttackAnimFinished") {
    field.world.AddFile(fmt::format("animations/{}.clip", event),
                        fmt::format(R"(<clip length="2.5"><event at="2.4" do="{}"/></clip>)", event));
    field.world.AddFile(fmt::format("animations/{}.graph", event), fmt::format(R"(<graph triggers="Attack">
        <state name="Idle"><go to="Attack" when="Attack" fade="0"/></state>
        <state name="Attack" clip="{}"><go to="Idle" fade="0"/></state></graph>)",
                                                                               event));
    return fmt::format(R"(<Animator graph="{}"/>)", event);
}

TEST(AttackHandler, FiresAsManyBurstsAsItsOwnSlotIsTold) {
    const struct {
        std::vector<std::string> commands;
        size_t bursts;
    } cases[] = {
        {{"SecondaryWeapon 2.5"}, 2}, {{"SecondaryWeapon 3.5"}, 4},
        {{"SecondaryWeapon -1"}, 11}, {{"SecondaryWeapon -1", "SecondaryWeapon 0"}, 0},
        {{"PrimaryWeapon 3"}, 0},     {{"SecondaryWeapon 3", "Pause 0"}, 3},
    };
    UnitField field;
    for (const auto& c : cases) {
        auto& unit =
            field.SpawnRig(fmt::format(R"({}<BehaviourHandlerAttack Weapon="." WeaponType="Secondary"/>)", kGun));
        const auto& shots = field.Watch(WeaponOf(unit));
        for (const std::string& command : c.commands) field.Order(unit, command);
        field.Play(2.65f);
        EXPECT_NEAR(shots.size(), c.bursts, c.bursts > 10 ? 1 : 0) << c.commands.back();
    }
}

TEST(AttackHandler, ChoosesItsTargetBySideAndCommand) {
    const struct {
        bool friendly;
        const char* command;
        const char* target;  // empty: it holds its fire
    } cases[] = {
        {false, "PrimaryWeapon 1", "walker"},
        {false, "PrimaryWeapon 1 Convoy", "convoy"},
        {false, "PrimaryWeapon 1 Nobody", "walker"},
        {true, "PrimaryWeapon 1 Convoy", "convoy"},
        {true, "PrimaryWeapon 1", ""},
        {true, "PrimaryWeapon 1 Nobody", ""},
    };
    UnitField field;
    Dummy& convoy = field.AddDummy({40, 0, 40});
    convoy.UnitID = "Convoy";
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{}, friendly {}", c.command, c.friendly));
        auto& unit = field.SpawnRig(fmt::format(R"({}<BehaviourHandlerAttack Weapon="."/>)", kWarningGun),
                                    {.settings = fmt::format(R"(m_bFriendly="{}")", c.friendly)});
        field.Order(unit, c.command);
        field.Step(2);
        const AttackableObject* target = UnitOf(unit.Object().Get<BehaviourHandlerAttack>()->m_TargetObjRef);
        EXPECT_STREQ(!target ? "" : target == &convoy ? "convoy" : "walker", c.target);
        EXPECT_EQ(WeaponOf(unit).IsThreatIndicatorActive(), target == &field.Walker());
        unit.DespawnNow();
        EXPECT_TRUE(WeaponOf(unit).UseThreatIndicator) << "for its next life";
    }
}

TEST(AttackHandler, EachOfAUnitsWeaponsTurnsToWhomItsOrderNames) {
    UnitField field;
    Dummy& convoy = field.AddDummy({40, 0, 40});
    convoy.UnitID = "Convoy";
    auto& unit = field.SpawnRig(fmt::format(R"(<object name="Left">{0}</object><object name="Right">{0}</object>
        <BehaviourHandlerAttack Weapon="Left"/><BehaviourHandlerAttack Weapon="Right" WeaponType="Secondary"/>)",
                                            kWarningGun));
    const std::pair<const char*, AttackableObject*> orders[] = {
        {"Convoy", &convoy}, {"", &field.Walker()}, {"Convoy", &convoy}, {"", &field.Walker()}, {"Convoy", &convoy}};
    for (const auto& [name, target] : orders) {
        for (const char* weapon : {"PrimaryWeapon", "SecondaryWeapon"})
            field.Order(unit, fmt::format("{} -1 {}", weapon, name));
        field.Play(2);
        for (const auto* handler : unit.Object().GetAll<BehaviourHandlerAttack>())
            EXPECT_EQ(UnitOf(handler->m_TargetObjRef), target) << EnumName(handler->WeaponType);
    }
}

TEST(AttackHandler, WithoutAWeaponDoesNothing) {
    UnitField field;
    auto& unit = field.SpawnRig(
        fmt::format(R"({}<BehaviourHandlerAttack/><BehaviourHandlerFaceTargetAttack/><BehaviourHandlerTankAttack/>
        <BehaviourHandlerTankFaceTargetAttack/><BehaviourHandlerTurretAttack StopWhenAttack="true"/>)",
                    kEngine));
    field.Order(unit, "PrimaryWeapon 1");
    field.Play(1);
    EXPECT_EQ(EngineOf(unit).CurrentSpeedMultiplier(), 1);
}

TEST(FaceTargetAttack, StartsWarningClipAndShotInOrder) {
    const struct {
        const char* gun;
        float weaponDelay, clipAt, shotAt;
    } cases[] = {{kWarningGun, 0.5f, 0.5f, 1}, {kWarningGun, 1.5f, 0, 1.5f}, {kGun, 0.7f, 0, 0.7f}, {kGun, 0, 0, 0}};
    UnitField field;
    const std::string actor = Actor(field);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.weaponDelay);
        auto& unit =
            field.SpawnRig(fmt::format(R"({}{}{}<BehaviourHandlerFaceTargetAttack Weapon="." WeaponDelay="{}"/>)",
                                       c.gun, actor, kEngine, c.weaponDelay));
        field.Step();
        const auto& shots = field.Watch(WeaponOf(unit));
        const double start = Time::Now();
        field.Order(unit, "PrimaryWeapon 2");
        field.PlayUntil([&] { return unit.Object().Get<Animator>()->StateName() == "Attack"; });
        EXPECT_NEAR(Time::Now() - start, c.clipAt, 0.05f);
        field.Play(2);
        EXPECT_EQ(EngineOf(unit).CurrentSpeedMultiplier(), 0);
        field.Play(5);
        // The second attack is prepared when the first clip ends.
        EXPECT_THAT(shots, ElementsAre(FloatNear(c.shotAt, 0.1f), FloatNear(c.clipAt + 2.45f + c.shotAt, 0.15f)));
        EXPECT_EQ(EngineOf(unit).CurrentSpeedMultiplier(), 1);
        EXPECT_EQ(EngineOf(unit).FaceTargetState, EFaceDir::Forward);
        unit.DespawnNow();
    }
}

TEST(FaceTargetAttack, TurnsUntilTheTargetIsInItsCone) {
    UnitField field;
    auto& unit = field.SpawnRig(
        fmt::format(R"({}{}<BehaviourHandlerFaceTargetAttack Weapon="." AnimTrigger=""/>)", kGun, kEngine),
        {.heading = 60});
    field.Order(unit, "PrimaryWeapon -1");
    ASSERT_TRUE(field.PlayUntil([&] { return WeaponOf(unit).IsActive(); }));
    EXPECT_NEAR(DegreesOffWalker(unit), 14.3f, 0.7f);
    field.Order(unit, "PrimaryWeapon 0");
    field.Play(3);
    EXPECT_NEAR(unit.Object().Euler().y, 60, 3);
    EXPECT_EQ(EngineOf(unit).CurrentSpeedMultiplier(), 1);
}

TEST(FaceTargetAttack, NeedsTheEventOfItsOwnSlotToGoOn) {
    const struct {
        const char *settings, *command, *event;
        size_t bursts;
    } cases[] = {
        {R"(WeaponType="Tertiary")", "TertiaryWeapon 3", "OnTertiaryAttackAnimFinished", 3},
        {R"(WeaponType="Quaternary")", "QuaternaryWeapon 3", "OnQuaternaryAttackAnimFinished", 3},
        {R"(WeaponType="Secondary")", "SecondaryWeapon 3", "OnAttackAnimFinished", 1},
        {R"(AnimTrigger="" WeaponDelay="0.5")", "PrimaryWeapon 3", "OnSecondaryAttackAnimFinished", 0},
    };
    UnitField field;
    for (const auto& c : cases) {
        auto& unit = field.SpawnRig(fmt::format(R"({}{}<BehaviourHandlerFaceTargetAttack Weapon="." {}/>)", kGun,
                                                Actor(field, c.event), c.settings));
        const auto& shots = field.Watch(WeaponOf(unit));
        field.Order(unit, c.command);
        field.Play(8);
        EXPECT_EQ(shots.size(), c.bursts) << c.settings;
    }
}

TEST(FaceTargetAttack, ASequenceWaitsForTheEndOfTheLastClip) {
    UnitField field;
    auto& unit = field.SpawnRig(
        fmt::format(R"({}{}{}<BehaviourHandlerFaceTargetAttack Weapon="."/>)", kGun, Actor(field), kEngine),
        {.waypoints =
             R"(<point at="0 0 0"><command do="WaypCommSequence" oCommandObjParam="Orders"/><command do="Despawn 1"/></point>
                         <point at="0 0 500"/>)",
         .children =
             R"(<object name="Orders"><WaypointCommandSequencer><command do="PrimaryWeapon 2"/></WaypointCommandSequencer></object>)"});
    field.Play(4.7f);
    EXPECT_TRUE(unit.IsRunning());
    field.Play(0.5f);
    EXPECT_FALSE(unit.IsRunning());
}

TEST(TankAttack, HaltsTurnsAndRaisesItsMortarBeforeItFires) {
    UnitField field;
    auto& tank = field.Spawn("UlvekMortarTank", {.heading = 100});
    const auto& shots = field.Watch(WeaponOf(tank));
    field.Order(tank, "PrimaryWeapon 2");
    ASSERT_TRUE(field.PlayUntil([&] { return WeaponOf(tank).IsActive(); }));
    EXPECT_LT(DegreesOffWalker(tank), 15);
    EXPECT_NEAR(Math::DeltaAngle(0, tank.Object().FindDescendant("Cradle")->LocalEuler().x), -35, 8);

    ASSERT_TRUE(field.PlayUntil([&] { return shots.size() == 1; }));
    field.Play(2);
    EXPECT_EQ(EngineOf(tank).CurrentSpeedMultiplier(), 0);
    field.Play(12);
    EXPECT_EQ(shots.size(), 2);
    EXPECT_EQ(EngineOf(tank).CurrentSpeedMultiplier(), 1);
}

TEST(TankAttack, FindsAnotherTargetWhenItsOwnDiesWhileItAims) {
    UnitField field;
    Dummy& convoy = field.AddDummy({50, 0, 110}, 10);
    convoy.UnitID = "Convoy";
    auto& tank = field.Spawn("UlvekMortarTank");
    const auto& shots = field.Watch(WeaponOf(tank));
    field.Order(tank, "PrimaryWeapon 1 Convoy");
    field.Play(0.3f);
    field.Hit(convoy, AttackType::TankHeavy);
    EXPECT_TRUE(field.PlayUntil([&] { return shots.size() == 1; }));
}

TEST(TankAttack, FiresAtATargetThatHasGoneRoundItMeanwhile) {
    UnitField field;
    Dummy& runner = field.AddDummy({0, 0, 110});
    runner.UnitID = "Runner";
    auto& tank = field.Spawn("ZovovSiegeTank");
    const auto& shots = field.Watch(WeaponOf(tank));
    field.Order(tank, "PrimaryWeapon 1 Runner");
    field.Step();
    runner.Object().SetPosition({0, 0, 20});
    EXPECT_TRUE(field.PlayUntil([&] { return shots.size() == 1; }));
}

TEST(TankFaceTargetAttack, ComesToAStandstillFirstAndFacesAheadAgainWhenItIsStopped) {
    UnitField field;
    auto& tank = field.Spawn("UlvekBombardTank", {.heading = 130});
    int bursts = 0;
    tank.Object().Get<BehaviourHandlerTankFaceTargetAttack>()->OnShotFired.Listen(tank, [&] { ++bursts; });
    field.Order(tank, "PrimaryWeapon -1");
    ASSERT_TRUE(field.PlayUntil([&] { return tank.Object().Get<Animator>()->StateName() == "Attack"; }));
    EXPECT_EQ(EngineOf(tank).CurrentSpeedMultiplier(), 0);
    ASSERT_TRUE(field.PlayUntil([&] { return bursts == 2; }));
    EXPECT_LT(DegreesOffWalker(tank), 3);

    field.Order(tank, "PrimaryWeapon 0");
    field.Play(6);
    EXPECT_EQ(bursts, 2);
    EXPECT_NEAR(tank.Object().Euler().y, 130, 3);
}

TEST(TurretAttack, TracksForEachBurstAndThenLetsItsUnitDriveOn) {
    const struct {
        const char* limits;
        size_t shots;
        float widestYaw;
    } cases[] = {{"", 2, 90}, {R"(YRotMin="-40" YRotMax="40")", 0, 40}};
    UnitField field;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.limits);
        auto& unit = field.SpawnRig(fmt::format(R"({}{}<object name="Yaw"><object name="Pitch"/></object>
            <BehaviourHandlerTurretAttack Weapon="." YRotNode="Yaw" XRotNode="Yaw/Pitch" TrackingRate="1" XRotMin="-30" StopWhenAttack="true" {}/>)",
                                                kGun, kEngine, c.limits),
                                    {.heading = 90});
        const auto& turret = *unit.Object().Get<BehaviourHandlerTurretAttack>();
        const auto& shots = field.Watch(WeaponOf(unit));
        field.Order(unit, "PrimaryWeapon 2");
        ASSERT_TRUE(field.PlayUntil([&] { return !turret.WeaponActive(); }));
        EXPECT_EQ(shots.size(), c.shots);
        EXPECT_EQ(EngineOf(unit).CurrentSpeedMultiplier(), 0);
        EXPECT_NEAR(turret.YRotNode->LocalEuler().y, c.widestYaw, 3);
        if (c.shots > 0) {
            EXPECT_GT(turret.XRotNode->Forward().y, 0.05f);
        }
        field.Play(2);
        EXPECT_EQ(EngineOf(unit).CurrentSpeedMultiplier(), 1);
        EXPECT_NEAR(Math::Angle(turret.YRotNode->LocalRotation(), Quat()), 0, 0.1f);
    }
}

TEST(TurretAttack, ACupolaThatIsShotOffIsSilentUntilItsTanksNextLife) {
    UnitField field;
    auto& tank = field.Spawn("ZovovSiegeTank");
    const auto& cupola = *tank.Object().Get<BehaviourHandlerDestroyableSubTurret>();
    const auto& shots = field.Watch(*cupola.Weapon);
    field.Hit(*tank.Object().GetBelow<AttackableDestructibleBodyPart>(), AttackType::Brennet);
    field.Order(tank, "PrimaryWeapon -1");
    field.Play(3);
    EXPECT_TRUE(shots.empty());
    EXPECT_EQ(cupola.GetState(), TurretMount::EState::Idle);

    tank.DespawnNow();
    ASSERT_EQ(&field.SpawnAgain(), &tank);
    field.Order(tank, "PrimaryWeapon 1");
    field.Play(3);
    EXPECT_EQ(shots.size(), 4);
}

}  // namespace
}  // namespace attack_handlers_test
