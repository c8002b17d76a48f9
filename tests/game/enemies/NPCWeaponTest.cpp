#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/core/Time.h"
#include "engine/math/Geometry.h"
#include "game/combat/shots/Projectile.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/Turret.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/mission/host/GameFeatures.h"
#include "game/player/PlayerShield.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/UnitField.h"

namespace npc_weapon_test {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

struct Gunner {
    Gunner(UnitField& field, std::string_view settings, const UnitRoute& route = {})
        : unit(field.SpawnRig(fmt::format(R"(
              <NPCWeapon {}>
                <ShotLaunchDataList>
                  <item LaunchTransform="Left" MuzzleFlash="Left/Flash"/><item LaunchTransform="Right" MuzzleFlash="Right/Flash"/>
                </ShotLaunchDataList>
              </NPCWeapon>
              <object name="Left" position="-2 4 0"><object name="Flash" active="false"><ContinuousMuzzleFlash/></object></object>
              <object name="Right" position="2 4 0"><object name="Flash" active="false"><ContinuousMuzzleFlash/></object></object>)",
                                          settings),
                              route)),
          weapon(*unit.Object().Get<NPCWeapon>()) {
        weapon.Init(&unit);
        field.Step();
    }

    bool FireAt(const AttackableObject& target) {
        const bool allowed = weapon.CanFire(target.GetRef(), {0, 4, 0});
        weapon.Fire();
        return allowed;
    }

    AttackableObject& unit;
    NPCWeapon& weapon;
};

TEST(NPCWeapon, FiresABurstAndCoolsDown) {
    UnitField field;
    Gunner gunner(
        field,
        R"(ShotsPerBurst="3" DelayBetweenShots="0.2" CooldownMin="2" CooldownMax="2" CooldownScaleBeforeFirstShot="0.5")");
    EXPECT_FALSE(gunner.FireAt(field.Walker()));
    field.Play(1.05f);
    int bursts = 0;
    gunner.weapon.OnBurstFired.Listen(gunner.unit, [&] { ++bursts; });
    const auto& shots = field.Watch(gunner.weapon);

    EXPECT_TRUE(gunner.FireAt(field.Walker()));
    EXPECT_TRUE(gunner.weapon.IsActive());
    field.Play(2.3f);
    EXPECT_THAT(shots, ElementsAre(FloatNear(2 / 60.f, 1e-3f), FloatNear(0.25f, 0.02f), FloatNear(0.47f, 0.02f)));
    EXPECT_EQ(bursts, 1);
    EXPECT_FALSE(gunner.weapon.IsReady());
    field.Play(0.3f);
    EXPECT_TRUE(gunner.weapon.IsReady());
    EXPECT_FALSE(gunner.weapon.IsActive()) << "a turret or a soldier would wait for ever";
}

TEST(NPCWeapon, ABurstWaitsOutAPause) {
    UnitField field;
    Gunner gunner(field, R"(ShotsPerBurst="5" DelayBetweenShots="0.01")");
    const auto& shots = field.Watch(gunner.weapon);
    gunner.FireAt(field.Walker());
    field.world.PlayUntil([&] { return !shots.empty(); });
    Time::SetScale(0);
    field.world.Step(10);
    EXPECT_EQ(shots.size(), 1u);
    Time::SetScale(1);
    field.Play(0.5f);
    EXPECT_EQ(shots.size(), 5u);
}

TEST(NPCWeapon, OnlyAnAllowedBurstUsesUpAnAttackID) {
    UnitField field;
    field.world.Load(R"(<object position="0 5 40"><BoxCollider size="10"/></object>)");
    Gunner first(field, ""), hidden(field, R"(CheckLOSFirst="true")"),
        last(field, R"(CheckLOSFirst="true")", {.position = "60 0 0"});
    EXPECT_TRUE(first.FireAt(field.Walker()));
    EXPECT_FALSE(hidden.FireAt(field.Walker()));
    EXPECT_FALSE(hidden.weapon.IsActive());
    EXPECT_FALSE(last.weapon.CanFire(nullptr, {}));
    EXPECT_TRUE(last.FireAt(field.Walker()));
    EXPECT_EQ(first.weapon.GetNPCAttackID(), 1);
    EXPECT_EQ(last.weapon.GetNPCAttackID(), 2);
}

TEST(NPCWeapon, WarnsOnlyAWalkerThatCouldBlock) {
    const struct {
        const char* name;
        bool atWalker, shieldAvailable, shieldSpent;
        float firstShot;
    } cases[] = {
        {"it can", true, true, false, 2},
        {"another target", false, true, false, 0},
        {"no shield in this mission", true, false, false, 0},
        {"no charge left", true, true, true, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        UnitField field;
        Gunner gunner(field,
                      R"(UseThreatIndicator="true" ThreatIndicatorSpeed="0.5" ThreatAudioID="Vehicles_UlvekWarning")");
        field.Play(0.3f);
        GameFeatures::GetInstance().SetShieldAvailability(c.shieldAvailable);
        for (int id = 100; c.shieldSpent && id < 120; ++id) field.Walker().GetShield()->BlockNPCAttackID(id);
        const auto& shots = field.Watch(gunner.weapon);
        gunner.FireAt(c.atWalker ? static_cast<AttackableObject&>(field.Walker()) : field.AddDummy({30, 0, 30}));
        EXPECT_EQ(field.Hears("UlvekWarning"), c.firstShot > 0);
        field.Play(3);  // the stage has no HUD, and the time runs all the same
        EXPECT_THAT(shots, ElementsAre(FloatNear(c.firstShot, 0.07f)));
    }
}

TEST(NPCWeapon, FallsSilentWhenItsOwnerDies) {
    UnitField field;
    Gunner gunner(field, R"(UseThreatIndicator="true")");
    const auto& shots = field.Watch(gunner.weapon);
    gunner.FireAt(field.Walker());
    field.Play(0.5f);
    field.Hit(gunner.unit, AttackType::BattleCannon);
    field.Play(2);
    EXPECT_TRUE(shots.empty());
    EXPECT_FALSE(gunner.FireAt(field.Walker()));
    gunner.weapon.Init(nullptr);
    field.Step();
    EXPECT_FALSE(gunner.FireAt(field.Walker()));
}

TEST(NPCWeapon, LinkedMuzzlesFireParallelAndSnappedOnesSkimTheGround) {
    UnitField field;
    const auto flightsOf = [&](std::string_view settings) {
        Gunner gunner(field,
                      fmt::format(R"(ProjectileTemplate="@combat/shots/Rocket" ShotsPerBurst="2" {})", settings));
        std::vector<Ray> flights;
        const auto listening = gunner.weapon.OnProjectileShot.Listen([&](Projectile& rocket) {
            flights.push_back({rocket.Object().Position(), rocket.Object().Forward()});
        });
        gunner.FireAt(field.Walker());
        field.Play(0.2f);
        return flights;
    };
    const auto linked = flightsOf(R"(DualLinked="true" InaccuracyConeAngle="20")");
    ASSERT_EQ(linked.size(), 2);
    EXPECT_NEAR(glm::distance(linked[0].origin, linked[1].origin), 4, 1e-3f);
    EXPECT_LT(Math::Angle(linked[0].direction, linked[1].direction), 0.7f);

    const auto snapped = flightsOf(R"(m_bSnapToGround="true" m_snapToGroundRaycastLayerMask="Default")");
    ASSERT_EQ(snapped.size(), 2);
    EXPECT_NEAR(Math::Angle(snapped[0].direction, snapped[1].direction), 3.8f, 0.1f) << "unlinked, they converge";
    EXPECT_NEAR(snapped[0].origin.y, 0.5f, 0.01f);
    EXPECT_NEAR(snapped[0].direction.y, 0, 1e-3f);
}

TEST(NPCWeapon, ABeamAndAllItsFlashesEndWithTheBurstOrWithTheWeapon) {
    const std::function<void(UnitField&, Gunner&)> endings[] = {
        [](UnitField& field, Gunner&) { field.Play(1); },
        [](UnitField&, Gunner& gunner) { gunner.weapon.SetEnabled(false); },
        [](UnitField&, Gunner& gunner) { gunner.unit.DespawnNow(); },
        [](UnitField& field, Gunner& gunner) { field.Hit(gunner.unit, AttackType::BattleCannon), field.Step(); },
    };
    UnitField field;
    for (const auto& end : endings) {
        Gunner gunner(field, R"(ProjectileTemplate="@combat/shots/Laser" ShotsPerBurst="9" DelayBetweenShots="0.1")");
        gunner.FireAt(field.Walker());
        field.Play(0.4f);
        EXPECT_EQ(field.CountActive("Laser"), 1);
        EXPECT_TRUE(gunner.unit.Object().FindChild("Right/Flash")->IsActive());
        end(field, gunner);
        EXPECT_EQ(field.CountActive("Laser"), 0);
        EXPECT_FALSE(gunner.unit.Object().FindChild("Left/Flash")->IsActive());
        EXPECT_FALSE(gunner.unit.Object().FindChild("Right/Flash")->IsActive());
    }
}

TEST(NPCWeapon, ItsRingCountsDownOverTheMuzzleAndGoesWithItsOwner) {
    MissionWorld mission;
    mission.Start({});
    AttackableObject& tank = mission.Spawn("ZovovSiegeTank", {10, 0, 50});
    const NPCWeapon& cannon = *tank.Object().FindDescendant("Tube")->Get<NPCWeapon>();
    UnitField::Order(tank, "PrimaryWeapon 1");
    ASSERT_TRUE(mission.PlayUntil([&] { return cannon.GetThreatIndicator(); }));
    mission.Play(cannon.WarningSeconds() / 2);
    const HUDThreatIndicator& ring = *cannon.GetThreatIndicator();
    EXPECT_EQ(ring.GetAttackableObjectUID(), cannon.GetNPCAttackID());
    EXPECT_NEAR(ring.GetTimerValue(), 0.5f, 0.05f);
    EXPECT_LT(glm::distance(Vec2(ring.GetScreenPos()), mission.OnScreen(tank)), 60);

    mission.Kill("ZovovSiegeTank");
    EXPECT_TRUE(mission.PlayUntil([] { return HUDThreatIndicator::ActiveInstances().empty(); }, 2));
}

TEST(NPCWeapon, EveryVehiclesShotsReachTheWalkerAndATapOnTheRingWeakensThem) {
    const struct {
        const char* kind;
        float height;
        bool warns;
    } cases[] = {{"UlvekBiker", 0, false},     {"UlvekWarbuggy", 0, true},    {"UlvekHauler", 0, false},
                 {"UlvekMortarTank", 0, true}, {"UlvekBombardTank", 0, true}, {"UlvekChopper", 14, true},
                 {"UlvekSkiff", 6, false},     {"ZovovOutrider", 0, false},   {"ZovovCarrier", 0, false},
                 {"ZovovSiegeTank", 0, true},  {"ZovovSkyrazor", 14, true},   {"ZovovGlider", 6, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.kind);
        MissionWorld mission;
        mission.Start({});
        AttackableObject& unit = mission.Spawn(c.kind, {12, c.height, 45});
        const auto lossFromOneBurst = [&](bool tap) {
            const float before = mission.Knight().GetHP();
            UnitField::Order(unit, "PrimaryWeapon 1");
            if (tap && mission.PlayUntil([] {
                    return HUDThreatIndicator::ActiveInstances().size() > 0 &&
                           HUDThreatIndicator::ActiveInstances().back()->IsRunningOrHolding();
                })) {
                mission.Play(0.5f);
                HUDThreatIndicator::ActiveInstances().back()->ThreatBlocked();
            }
            mission.Play(9);
            return before - mission.Knight().GetHP();
        };
        const float full = lossFromOneBurst(false);
        EXPECT_GT(full, 0);
        if (c.warns) {
            EXPECT_LT(lossFromOneBurst(true), full / 2);
        }
    }
}

TEST(NPCWeapon, ItsShotsArriveFromBesideTheWindowOfTheZoom) {
    for (const char* kind : {"UlvekHauler", "UlvekChopper"}) {  // bullets and missiles
        SCOPED_TRACE(kind);
        MissionWorld mission;
        mission.Start({});
        AttackableObject& unit = mission.Spawn(kind, {25, 0, 45});
        mission.Do("mouse at 60 600 \n mouse down Right");
        const float before = mission.Knight().GetHP();
        UnitField::Order(unit, "PrimaryWeapon 4");
        mission.Play(12);
        EXPECT_GT(before - mission.Knight().GetHP(), 40);
    }
}

struct Emplacement {
    Emplacement(UnitField& field, float heading, float restingYaw)
        : unit(field.SpawnRig(fmt::format(R"(
              <object name="Yaw" rotation="0 {} 0">
                <Turret YRotNode="." XRotNode="Pitch" TrackingRate="0.5" XRotMin="-30" XRotMax="30"/>
                <NPCWeapon ShotsPerBurst="1" CooldownMin="0.1" CooldownMax="0.1" UseThreatIndicator="true" ThreatIndicatorSpeed="2"/>
                <object name="Pitch"/>
              </object>)",
                                          restingYaw),
                              {.heading = heading})),
          turret(*unit.Object().GetBelow<Turret>()) {}

    float Yaw() const { return Math::DeltaAngle(0, turret.Object().LocalEuler().y); }

    AttackableObject& unit;
    Turret& turret;
};

TEST(Turret, FiresAsItComesOnTargetAndAgainAndAgainUntilItIsSwitchedOff) {
    UnitField field;
    Emplacement post(field, 90, 0);
    const auto& shots = field.Watch(*post.turret.Object().Get<NPCWeapon>());
    post.turret.Enable(true);
    field.Play(3.1f);
    EXPECT_THAT(shots, ElementsAre(FloatNear(3, 0.1f))) << "(90 + 45) / (90 x 0.5) seconds";
    EXPECT_NEAR(post.Yaw(), 90, 2);
    EXPECT_NEAR(Math::DeltaAngle(0, post.turret.XRotNode->LocalEuler().x), -7, 3);

    field.Play(8);
    EXPECT_GE(shots.size(), 4);
    post.turret.Enable(false);
    EXPECT_TRUE(field.PlayUntil([&] { return !post.turret.IsActive(); }));
    EXPECT_NEAR(post.Yaw(), 0, 0.01f);
}

TEST(Turret, TurnsTheShortWayThroughItsBack) {
    UnitField field;
    Emplacement post(field, -20, 160);  // the walker is at -160
    post.turret.Enable(true);
    for (int frame = 0; frame < 150; ++frame, field.Step()) ASSERT_GT(std::abs(post.Yaw()), 157);
    EXPECT_NEAR(post.Yaw(), -160, 2);
}

}  // namespace
}  // namespace npc_weapon_test
