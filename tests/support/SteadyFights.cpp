#include "tests/support/SteadyFights.h"

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/core/SharedRandom.h"
#include "engine/scene/Template.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/FightSupplies.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/BulletManager.h"
#include "game/combat/shots/ProjectileRocket.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDFloatingHealthBars.h"
#include "game/hud/HUDMissionDialog.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/shell/widgets/UICharacterPortraits.h"

Battlefield::Battlefield(int unitCount)
    : shooter(SceneObject::Create("Shooter").Add<AttackableObject>([](AttackableObject& unit) {
          unit.Faction = FactionType::Duskwarden;
          unit.Friendly = true;
      })),
      bullet(Assets::Load<BulletDef>("bullets/Enemy")),
      rocket(Template::Find("combat/shots/Rocket")),
      sparks(Template::Find("combat/SparksMetal")) {
    world.Load(R"(<object name="Camera" tag="MainCamera" position="0 14 -25" rotation="8 0 0"><Camera/></object>
                      <object name="Ground" position="0 -1 0"><BoxCollider size="600 2 600"/></object>
                      <template src="audio/Audio"/><template src="combat/Managers"/>)");
    ZRPoolManager::Init();
    for (int i = 0; i < unitCount; ++i) {
        auto& unit = *world
                          .Load(fmt::format(R"(<object name="Unit" layer="Hitbox - Vehicle" position="{} 0 {}">
                                                      <AttackableObject Armor="armour/Tank" ApproxHeight="3"/>
                                                      <BoxCollider center="0 1.5 0" size="3"/><MeshRenderer mesh="Cube" material="Unit"/>
                                                    </object>)",
                                            i % 20 * 4 - 38, 70 + i / 20 * 4))
                          .Get<AttackableObject>();
        unit.m_fCurrentHP = unit.m_fInitialHP = 1e30f;
    }
    world.Step();
    FightSupplies().MakeAll();
    // No scene names these two. Rockets stay out after they have struck, until their smoke has gone.
    constexpr int kRocketsAndSparks = 160;
    for (const SceneObject* source : {rocket, sparks}) ZRPoolManager::InitPool(*source, kRocketsAndSparks);
    flying.reserve(kRocketsAndSparks);
}

Vec3 Battlefield::Somewhere() { return {SharedRandom::Range(-35.f, 35.f), 0, SharedRandom::Range(68.f, 80.f)}; }

void Battlefield::Supply(int bullets, int projectiles) {
    const Vec3 muzzle{0, 6, 0};
    for (int i = 0; i < 12 && BulletManager::GetInstance()->GetBulletCount() < bullets; ++i)
        BulletManager::Launch(bullet, muzzle, Somewhere(), shooter, 0, false, shooter.Faction);
    std::erase_if(flying, [](const Projectile* shot) { return shot->GetState() != Projectile::EState::Active; });
    if (std::ssize(flying) >= projectiles) return;
    auto& shot = *ZRPoolManager::AllocFromPool(*rocket, ZRPoolManager::EObjectType::Projectile).Get<ProjectileRocket>();
    shot.MainRenderer = nullptr;      // so that it counts as seen without a camera, too
    shot.ExplosionTemplate = sparks;  // the explosions are counted apart
    shot.Launch(shooter, {.vFrom = muzzle, .vAt = Somewhere(), .sourceFaction = shooter.Faction});
    flying.push_back(&shot);
}

MarchingHost::MarchingHost() {
    for (int i = 0; i < 200; ++i)
        field.Spawn(
            "UlvekGrunt",
            {.waypoints = R"(<point at="0 0 0"/><point at="15 0 200"/><point at="-15 0 400"/><point at="0 0 680"/>)",
             .position = fmt::format("{} 0 {}", i % 20 * 3 + 40, -250 + i / 20 * 4),
             .heading = 0});
    FightSupplies().MakeAll();
}

WholeFight::WholeFight() : bullet(Assets::Load<BulletDef>("bullets/Enemy")) {
    for (int i = 0; i < 60; ++i)
        field.Spawn(i % 10 ? "UlvekGrunt" : "UlvekRocketeer",
                    {.waypoints = R"(<point at="0 0 0"/><point at="0 0 5" do="PrimaryWeapon -1"/>)",
                     .position = fmt::format("{} 0 {}", i % 15 * 3 - 21, 35 + i / 15 * 4)});
    std::string laps = R"(<point at="0 0 0" do="PrimaryWeapon -1"/>)";
    for (int lap = 0; lap < 100; ++lap)
        laps += R"(<point at="20 0 15"/><point at="40 0 0"/><point at="20 0 -15"/><point at="0 0 0"/>)";
    int lane = 0;
    for (const auto& [kind, height] : {std::pair{"UlvekBiker", 0},
                                       {"UlvekBiker", 0},
                                       {"UlvekWarbuggy", 0},
                                       {"UlvekWarbuggy", 0},
                                       {"UlvekHauler", 0},
                                       {"UlvekMortarTank", 0},
                                       {"UlvekBombardTank", 0},
                                       {"UlvekSkiff", 6},
                                       {"UlvekChopper", 14},
                                       {"UlvekChopper", 20}})
        ++lane, field.Spawn(kind, {.waypoints = laps,
                                   .position = fmt::format("{} {} {}", lane * 6 - 50, height, 70 + lane * 3),
                                   .heading = 0});
    FightSupplies().MakeAll();
}

void WholeFight::Step() {
    const AttackableObject& shooter = *AttackableObjectManager::GetAllObjects().back();
    for (int i = 0; i < 40 && BulletManager::GetInstance()->GetBulletCount() < 500; ++i)
        BulletManager::Launch(bullet, {SharedRandom::Range(-30.f, 30.f), 3, 90}, {SharedRandom::Range(-9.f, 9.f), 0, 0},
                              shooter, 0, false, shooter.Faction);
    field.Step();
    AttackableObjectManager::Process(1 / 30.f);
}

HUDInAFight::HUDInAFight(bool isBusy) : busy(isBusy) {
    mission.Start({});
    for (int i = 0; i < 10; ++i) tanks.push_back(mission.Spawn("UlvekMortarTank", {i * 8 - 36, 0, 60}).GetRef());
    FightSupplies().MakeAll();  // for the tanks, which no spawner of the scene had named
    for (int i = 0; busy && i < 12; ++i) rings.push_back(HUD::GetInstance()->AllocThreatIndicator());
    if (busy)
        HUDMissionDialog::GetInstance()->ShowDialog(EMissionDialogPosition::Left,
                                                    UICharacterPortraits::GetInstance().FindById("Marshal")->m_portrait,
                                                    "STRHUD_AID_BLOCKING", EMissionDialogPositionTimeToLive::None);
}

void HUDInAFight::Refill() {
    HUD& hud = *HUD::GetInstance();
    auto& bars = mission.Get<HUDFloatingHealthBars>("Gameplay/Bars");
    mission.Play(1.1f);
    for (int i = 0; i < std::ssize(rings); ++i) {
        rings[i]->OnThreatStart(i + 1, 2);
        rings[i]->UpdateState({i * 5 - 28, 3, 50}, 0.7f);
    }
    for (int i = 0; busy && i < 40; ++i)
        hud.SpawnCombatText({i - 20, 2, 50}, 100 + i, HUDCombatText::Style::Default, i % 8 == 0, nullptr);
    for (const AttackableRef& tank : tanks)
        if (busy) bars.ActivateBar(tank);
    mission.Step();
}
