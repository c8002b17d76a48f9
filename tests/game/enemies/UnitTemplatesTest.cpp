#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/Time.h"
#include "engine/data/ClassInfo.h"
#include "engine/physics/Physics.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneBuilder.h"
#include "engine/scene/Template.h"
#include "game/combat/AttackDef.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/Missiles.h"
#include "game/combat/shots/Projectile.h"
#include "game/enemies/BehaviourHandlerAnimatedAttack.h"
#include "game/enemies/BehaviourHandlerSpawnUnits.h"
#include "game/enemies/BehaviourHandlerTurretAttack.h"
#include "game/enemies/BehaviourHandlerWaypointSlideMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/enemies/large/SpecialMovementHandlers.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/mission/patrol/PatrolSpawner.h"
#include "game/presentation/audio/ZRAudio.h"
#include "tests/support/UnitField.h"

// The rules that every unit's template has to keep: docs/units.md gives the reasons.
namespace unit_templates_test {
namespace {

constexpr std::string_view kFolder = "Templates/Spawnables/";

std::vector<std::string> Kinds() {
    std::vector<std::string> kinds;
    for (const std::string& path : Assets::ListFiles(".template"))
        if (path.starts_with(kFolder)) kinds.push_back(path.substr(kFolder.size()));
    EXPECT_GE(kinds.size(), 30);
    return kinds;
}

SceneObject& TemplateOf(const std::string& kind) { return *Template::Find(std::string(kFolder) + kind); }

const AttackDef* AttackOf(const NPCWeapon& weapon) {
    if (weapon.BulletDefinition) return weapon.BulletDefinition->AttackDefiniton.get();
    const Projectile* shot = weapon.ProjectileTemplate ? weapon.ProjectileTemplate->Get<Projectile>() : nullptr;
    return shot ? shot->AttackDef.get() : nullptr;
}

TEST(UnitTemplates, HaveArmourNameLootScoreAndBulletsThatABuffImproves) {
    TestWorld world;
    for (const std::string& kind : Kinds()) {
        SCOPED_TRACE(kind);
        const AttackableObject& unit = *TemplateOf(kind).Get<AttackableObject>();
        EXPECT_TRUE(unit.Armor);
        EXPECT_EQ(unit.DisplayName, "STR_UNIT_" + kind);
        EXPECT_NE(GameText::Get(unit.DisplayName), "[MISSING!]");
        if (unit.Faction == FactionType::Duskwarden) {
            EXPECT_EQ(unit.ScoreDefID, "") << "every death is scored, whoever caused it";
            continue;
        }
        EXPECT_TRUE(unit.Loot);
        EXPECT_EQ(unit.ScoreDefID, kind);
        EXPECT_TRUE(GameData::GetInstance().GetScoreDefs().Get(kind));
        if (!unit.Object().GetBelow<NPCWeapon>(Hidden::Include)) continue;
        ASSERT_TRUE(unit.NormalBulletDef && unit.BuffedBulletDef);
        EXPECT_GT(unit.BuffedBulletDef->AttackDefiniton->Damage, unit.NormalBulletDef->AttackDefiniton->Damage);
    }
}

TEST(UnitTemplates, WarnOfJustWhatCanBeBlockedAreHeardToFireAndMoveWithSoundSettings) {
    TestWorld world;
    for (const std::string& kind : Kinds()) {
        SCOPED_TRACE(kind);
        const SceneObject& unit = TemplateOf(kind);
        for (const NPCWeapon* weapon : unit.GetAllBelow<NPCWeapon>(Hidden::Include)) {
            ASSERT_TRUE(AttackOf(*weapon)) << weapon->Object().Path();
            EXPECT_EQ(weapon->UseThreatIndicator, AttackOf(*weapon)->Blockable) << weapon->Object().Path();
            // Missiles that fly to a point leave the noise to their weapon.
            const SceneObject* shot = weapon->BulletDefinition ? nullptr : weapon->ProjectileTemplate.Get();
            EXPECT_FALSE(shot && shot->Get<ProjectileMissile>() && weapon->ShotAudioID.empty())
                << weapon->Object().Path();
        }
        const auto* flight = unit.Get<BehaviourHandlerMovementHoverToLand>();
        EXPECT_FALSE(flight && flight->ReadyToMoveAfterAttack);
        const auto* slide = unit.Get<BehaviourHandlerWaypointSlideMovement>();
        EXPECT_NEAR(slide ? slide->m_exagerationTurnFactor : 0.1f, 0.1f, 0.05f);
    }
}

TEST(UnitTemplates, TheWargearOfAnOpponentWarnsOnlyOfWhatCanBeBlockedToo) {
    TestWorld world;
    int weapons = 0;
    for (const std::string& path : Assets::ListFiles(".template")) {
        if (!path.starts_with("Wargear/WargearItems/")) continue;
        for (const NPCWeapon* weapon : Template::Find(path)->GetAllBelow<NPCWeapon>(Hidden::Include)) {
            ++weapons;
            ASSERT_TRUE(AttackOf(*weapon)) << path;
            EXPECT_EQ(AttackOf(*weapon)->Source, AttackSource::NPCKnight) << path;
            EXPECT_TRUE(!weapon->UseThreatIndicator || AttackOf(*weapon)->Blockable) << path;
        }
    }
    EXPECT_GE(weapons, 10);
}

TEST(UnitTemplates, NameOnlySoundsThatABankHas) {
    UnitField field;
    for (const char* bank : {"audio/Player", "audio/Combat", "audio/Infantry", "audio/Large"})
        ZRAudio::LoadAudioBank(Assets::Load<ZRAudioBank>(bank));
    int named = 0;
    for (const std::string& kind : Kinds()) {
        for (const Component* component : TemplateOf(kind).GetAllBelow<Component>(Hidden::Include)) {
            for (const FieldInfo& info : component->Class().fields) {
                if (!info.name.ends_with("AudioID") && info.name != "m_LoopingVehicleSound") continue;
                if (info.type->id != kClassId<std::string>) continue;
                const std::string id = info.type->format(info.In(component->WholeObject()));
                named += !id.empty();
                EXPECT_TRUE(id.empty() || ZRAudio::GetInstance()->GetLoadedSounds().contains(id)) << kind << ": " << id;
            }
        }
    }
    EXPECT_GT(named, 100);
}

TEST(UnitTemplates, AttackClipsOutlastTheirBurstAndEndWithTheEventOfTheirSlot) {
    using Handler = BehaviourHandlerAnimatedAttack;
    UnitField field(30);
    for (const std::string& kind : Kinds()) {
        const size_t count = TemplateOf(kind).GetAll<Handler>().size();
        for (size_t index = 0; index < count; ++index) {
            AttackableObject& unit = field.Spawn(kind);
            Handler& handler = *unit.Object().GetAll<Handler>()[index];
            SCOPED_TRACE(kind + " " + std::string(EnumName(handler.WeaponType)));
            int bursts = 0;
            const auto listening = handler.Weapon->OnBurstFired.Listen([&] {
                ++bursts;
                EXPECT_TRUE(handler.AnimTrigger.empty() || handler.m_eAnimState == Handler::EAnimState::Active);
            });
            handler.ProcessCommand({Handler::GetEWPCommandForWeaponType(handler.WeaponType), 2});
            EXPECT_TRUE(
                field.PlayUntil([&] { return bursts == 2 && handler.m_eAnimState == Handler::EAnimState::Idle; }, 30));
            unit.DespawnNow();
        }
    }
}

TEST(UnitTemplates, EveryCarriersClipLetsItsPassengersOutAndItDriveOn) {
    UnitField field(30);
    for (const std::string& kind : Kinds()) {
        if (!TemplateOf(kind).Get<BehaviourHandlerSpawnUnits>() || !TemplateOf(kind).Get<AttackableWaypointNPC>())
            continue;
        SCOPED_TRACE(kind);
        AttackableObject& carrier = field.Spawn(
            kind,
            {.waypoints =
                 R"(<point at="0 0 0"/><point at="0 0 5"><command do="SpawnUnits" oCommandObjParam="Load"/></point><point at="0 0 300"/>)",
             .position = "30 0 90",
             .children = R"(<object name="Load"><Spawner units="2 UlvekGrunt" path="0 0 0, 0 0 20"/></object>)"});
        EXPECT_TRUE(
            field.PlayUntil([&] { return carrier.Object().Get<BehaviourHandlerSpawnUnits>()->HasFinishedSpawning(); }));
        const float unloadedAt = field.OnRoute(carrier).z;
        EXPECT_TRUE(field.PlayUntil([&] { return field.OnRoute(carrier).z > unloadedAt + 5; }));
        carrier.DespawnNow();
    }
}

bool ShotsPass(Vec3 point, Vec3 direction) {
    constexpr float kFromAfar = 40;  // metres
    return !Physics::Raycast({point - direction * kFromAfar, direction}, 2 * kFromAfar,
                             LayerHelper::PlayerShotLayerMask());
}

// How much of a part, seen along a direction, the player's shots pass, in square metres. Where most of it is hit, none.
float MissedArea(const MeshRenderer& part, Vec3 direction) {
    float shown = 0, missed = 0;
    const MeshData& mesh = part.GetMesh()->Data();
    const auto corner = [&](size_t i) { return part.Object().PointToWorld(mesh.vertices[mesh.indices[i]].position); };
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const Vec3 a = corner(i), b = corner(i + 1), c = corner(i + 2);
        const float area = std::max(-glm::dot(glm::cross(b - a, c - a), direction) / 2, 0.f);
        shown += area;
        if (ShotsPass((a + b + c) / 3.f, direction)) missed += area;
    }
    return missed > shown / 2 ? missed : 0;
}

// Shots must find no way between a turret and what carries it.
void ExpectNoGapBelow(const SceneObject& turret, float ground) {
    constexpr float kClearance = 1;  // metres below the chassis
    const Vec3 foot = turret.Position();
    for (float y = ground + kClearance; y < foot.y + 0.5f; y += 0.1f)
        for (const Vec3& direction : {Math::kForward, Math::kRight})
            EXPECT_FALSE(ShotsPass({foot.x, y, foot.z}, direction)) << turret.Path() << " at " << y - ground;
}

// Knights are spared: what they wear and wield is the player's wargear, and has no hit boxes.
TEST(UnitTemplates, HaveNoLargePartThatShotsPass) {
    constexpr float kLarge = 1.5f, kLargeOnGiant = 5;  // square metres
    UnitField field;
    int kinds = 0;
    for (const std::string& path : Assets::ListFiles(".template")) {
        const auto* kind = Template::Find(path)->Get<AttackableWaypointNPC>();
        if (!kind || kind->ScoreDefID.empty() || kind->IsSmallInfantry() || kind->IsEnemyKnight()) continue;
        ++kinds;
        const std::string settings = fmt::format(R"(m_ObjectToSpawn="@{}" m_bSnapToGround="false")", path);
        AttackableObject& unit = field.Spawn("1", {.position = "0 50 200", .settings = settings});
        for (const MeshRenderer* part : unit.Object().GetAllBelow<MeshRenderer>()) {
            if (!part->GetMesh() || part->SharedMaterial()->Queue() > RenderQueue::kLastOpaque) continue;
            const float missed = std::max(MissedArea(*part, Math::kForward), MissedArea(*part, Math::kRight));
            EXPECT_LT(missed, unit.As<AttackableLargeEnemy>() ? kLargeOnGiant : kLarge)
                << path << ": " << part->Object().Name();
        }
        const auto* turret = unit.Object().Get<BehaviourHandlerTurretAttack>();
        if (turret) ExpectNoGapBelow(*turret->YRotNode, unit.Object().Position().y);
        unit.DespawnNow();
    }
    EXPECT_GE(kinds, 25);
}

bool NeedsAPath(const Spawner& spawner) {
    if (const auto* patrol = spawner.As<PatrolSpawner>())
        return patrol->m_spawnerType != PatrolSpawnerTypes::Vehicle_DropPod &&
               !EnumName(patrol->m_spawnerType).starts_with("Human");
    const std::string& kind = spawner.m_ObjectNameToSpawn;
    return !kind.empty() && TemplateOf(kind).Get<BehaviourHandlerWaypointMovement>();
}

TEST(UnitTemplates, StandStillWhileTheGameIsPaused) {
    UnitField field;
    for (const std::string& kind : Kinds()) {
        if (!TemplateOf(kind).Get<AttackableWaypointNPC>()) continue;
        SCOPED_TRACE(kind);
        AttackableObject& unit = field.Spawn(kind, {.position = "0 0 90"});
        const auto pause = [&](const char* when) {
            const Vec3 position = unit.Object().Position();
            const Quat rotation = unit.Object().Rotation();
            Time::SetScale(0);
            field.world.Step(60);
            Time::SetScale(1);
            EXPECT_LT(glm::distance(unit.Object().Position(), position), 0.01f) << when;
            EXPECT_LT(Math::Angle(unit.Object().Rotation(), rotation), 0.1f) << when;
        };
        field.Play(2);
        pause("on its way");
        field.Order(unit, "PrimaryWeapon 1");
        field.Play(1.5f);
        pause("attacking");
        field.Hit(unit, AttackType::BattleCannon);
        field.Play(0.3f);
        pause("dying");
        if (unit.IsRunning()) unit.DespawnNow();
    }
}

TEST(UnitTemplates, WhateverHasAMovementHandlerIsGivenAPathInEveryScene) {
    TestWorld world;
    int checked = 0;
    const auto check = [&](const SceneObject& root, const std::string& file) {
        for (const Spawner* spawner : root.GetAllBelow<Spawner>(Hidden::Include)) {
            if (!NeedsAPath(*spawner)) continue;
            ++checked;
            EXPECT_GE(spawner->m_Waypoints.size(), 2) << file << spawner->Object().Path();
        }
    };
    for (const std::string& path : Assets::ListFiles(".scene")) {
        Scene scene(path, Scene::State::Building);
        SceneBuilder(*Assets::FindFile(path, ".scene")->ReadXml(), scene).Finish();
        for (const SceneObject* root : scene.Roots()) check(*root, path);
    }
    for (const std::string& path : Assets::ListFiles(".template")) check(*Template::Find(path), path);
    EXPECT_GT(checked, 100);
}

}  // namespace
}  // namespace unit_templates_test
