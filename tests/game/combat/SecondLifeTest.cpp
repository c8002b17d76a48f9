#include <map>
#include <set>

#include "engine/canvas/UIRect.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Strings.h"
#include "engine/data/ClassInfo.h"
#include "engine/data/Values.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"
#include "game/combat/effects/LightningArc.h"
#include "game/combat/shots/Missiles.h"
#include "game/enemies/AttackableWaypointNPC.h"
#include "game/enemies/BehaviourHandlerBase.h"
#include "game/foundation/runtime/ZRPool.h"
#include "game/gamedata/rewards/LootCrate.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDFloatingHealthBars.h"
#include "game/hud/HUDFloatingText.h"
#include "game/hud/HUDLockedTarget.h"
#include "game/hud/HUDObjective.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/items/InventoryItem.h"
#include "game/mission/scripting/Spawner.h"
#include "game/player/Player.h"
#include "tests/game/combat/Battleground.h"
#include "tests/support/MissionWorld.h"

namespace second_life_test {
namespace {

using Facts = std::map<std::string, std::string>;

// The same words, and numbers that differ by no more than that.
bool Alike(std::string_view a, std::string_view b, float slack) {
    return std::ranges::equal(Strings::Words(a), Strings::Words(b), [&](std::string_view left, std::string_view right) {
        float x = 0, y = 0;
        return left == right || (ParseValue(left, x) && ParseValue(right, y) && std::abs(x - y) <= slack);
    });
}

void NoteUnit(const AttackableObject& unit, const std::string& key, Facts& facts) {
    facts[key + "life"] = fmt::format(
        "{} of {}, listed {}, hurt {}, buff {} for {}, marked {}, cancel {}, target '{}' {}, listener '{}', age {}",
        unit.GetHP(), unit.GetInitialHP(), unit.GetRef()->IsValid(), unit.CanTakeDamage(),
        unit.m_fActiveArmorBuffFactor, unit.m_armorBuffDisableDelay, unit.m_bMarkedForDespawn, unit.m_bCancelCommands,
        unit.TargetID(), unit.GetStayOnTargetAttack(), unit.m_sKeyEventListenerID, unit.GetTimeAlive());
    if (const auto* walker = unit.As<AttackableWaypointNPC>())
        facts[key + "waypoint"] = std::to_string(walker->GetLastWaypointPassed());
}

void NoteRenderer(const Renderer& renderer, const std::string& key, Facts& facts) {
    const auto worn = [](const ShaderValues& values) {
        return fmt::format("{} {} ", std::max(values.GetFloat("_DissolveAmount"), 0.f),
                           values.GetFloat("_DamageLevel"));
    };
    std::string& look = facts[key + "look"] = worn(renderer.values);
    for (const auto& material : renderer.SharedMaterials())
        if (material) look += material->GetShader()->Name() + " " + worn(*material);
}

// An effect from a pool, or a source on which a sound is being played.
bool IsBorrowed(const SceneObject& child) {
    return child.Name().starts_with("Source_") || (child.Get<ZRPoolable>() && !child.Get<AttackableObject>());
}

// Walkers and scenery live once, and the templates that units are variants of are never spawned.
bool IsPooled(const std::string& path, const SceneObject& source) {
    if (source.Get<AttackableWaypointNPC>())
        return path.starts_with("Templates/Spawnables/") || path.starts_with("Player/");
    const auto* unit = source.Get<AttackableObject>();
    return source.Get<ZRPoolable>() && !source.Get<Player>() &&
           !(unit && unit->Faction == FactionType::DestructibleObject);
}

// All that can be seen of a tree from outside: what is shown and where, every described value, and a unit's state.
void Note(const SceneObject& object, const std::string& path, Facts& facts) {
    facts[path + " shown"] = std::to_string(object.IsActive());
    if (!object.IsActive()) return;
    facts[path + " layer"] = std::to_string(object.Layer());
    facts[path + " position"] = FormatValue(object.LocalPosition());
    facts[path + " heading"] = FormatValue(object.LocalRotation() * Math::kForward);
    facts[path + " scale"] = FormatValue(object.LocalScale());
    for (const Component* component : object.Components()) {
        const std::string key = fmt::format("{} {}.", path, component->Class().name);
        facts[key + "enabled"] = std::to_string(component->IsEnabled());
        if (!component->IsEnabled() || component->As<UIRect>()) continue;  // that one only mirrors the place
        for (const FieldInfo& field : component->Class().fields) {
            const void* value = field.In(component->WholeObject());
            if (field.type->format) facts[key + std::string(field.name)] = field.type->format(value);
            if (const Asset* asset = field.type->asset ? field.type->asset(value) : nullptr)
                facts[key + std::string(field.name)] = asset->AssetPath();
        }
        if (const auto* unit = component->As<AttackableObject>()) NoteUnit(*unit, key, facts);
        if (const auto* renderer = component->As<Renderer>()) NoteRenderer(*renderer, key, facts);
        if (const auto* emitter = component->As<ParticleEmitter>())
            facts[key + "playing"] = std::to_string(emitter->IsPlaying());
        if (const auto* handler = component->As<BehaviourHandlerBase>())
            facts[key + "paused"] = std::to_string(handler->IsPaused());
    }
    for (int i = 0; i < object.ChildCount(); ++i)
        if (!IsBorrowed(object.Child(i)))
            Note(object.Child(i), fmt::format("{}/{}#{}", path, object.Child(i).Name(), i), facts);
}

struct SecondLife : testing::Test {
    SecondLife() {
        mission.Start({.objects = R"(
            <object name="Foe" position="-10 0 90"><AttackableObject/></object>
            <object name="Quiet" position="0 0 70" rotation="0 180 0"><Spawner path="0 0 0, 0 0 20"/></object>
            <object name="Rough" position="9 0 50" rotation="0 200 0">
              <Spawner m_sUnitID="Old"><point at="0 0 0" do="SetMovementSpeed 2, PrimaryWeapon -1, SecondaryWeapon -1"/><point at="6 0 30"/></Spawner>
            </object>)"});
        foe = &mission.Get<AttackableObject>("Foe");
        foe->EnableDamage(false);
        mission.Knight().EnableDamage(false);
    }

    // As the game would begin it.
    SceneObject& Start(SceneObject& source, bool rough) {
        if (source.Get<AttackableWaypointNPC>()) {
            Spawner& spawner = mission.Get<Spawner>(rough ? "Rough" : "Quiet");
            spawner.m_ObjectToSpawn = &source;
            spawner.SelectTemplate();
            spawner.BeginSpawning();
            spawner.ProcessSpawning();
            for (const auto* unit : Scenes::FindAll<AttackableWaypointNPC>())
                if (unit->m_Spawner == &spawner) return unit->Object();
            throw std::runtime_error(source.Name() + " did not spawn");
        }
        if (source.Get<UIRect>()) return StartWidget(source, rough);
        const Vec3 from = rough ? Vec3(12, 4, 25) : Vec3(0, 5, 70);
        SceneObject& instance = *Effects::Spawn(&source, from);
        if (auto* missile = instance.Get<MissileBase>()) {
            missile->Launch(*foe, mission.Knight().GetRef(), {from, -Math::kForward});
        } else if (auto* shot = instance.Get<Projectile>()) {
            if (rough) shot->SetCollisionYOffset(-50), shot->SetLaunchTransform(&foe->Object());
            shot->Launch(*foe, {.vFrom = from, .vAt = mission.Knight().GetCentre()});
        }
        if (auto* arc = instance.Get<LightningArc>()) arc->Init(from, {});
        if (auto* crate = instance.Get<LootCrate>()) crate->Spawn(std::make_shared<InventoryItem>(), *foe);
        return instance;
    }

    SceneObject& StartWidget(const SceneObject& source, bool rough) {
        SceneObject& widget = ZRPoolManager::AllocFromPool(source, &HUD::GetInstance()->Object(), {}, {});
        const AttackableRef& unit = (rough ? &mission.Knight() : foe)->GetRef();
        if (auto* bar = widget.Get<HUDFloatingHealthBar>())
            bar->Init(*Scenes::Find<HUDFloatingHealthBars>(Hidden::Include), unit);
        if (auto* mark = widget.Get<HUDLockedTarget>()) mark->Init(unit);
        if (auto* text = widget.Get<HUDFloatingText>()) text->Init(rough ? "Old" : "New", Color::White());
        if (auto* number = widget.Get<HUDCombatText>())
            number->Init({0, 5, 40}, 7, rough ? HUDCombatText::Style::ContinuousStream : HUDCombatText::Style::Default,
                         rough);
        if (auto* ring = widget.Get<HUDThreatIndicator>()) {
            ring->OnThreatStart(1, 2);
            ring->UpdateState({0, 5, 40}, rough ? 0.1f : 1);
            if (rough) {
                ring->TogglePulsing(true);
                mission.Play(0.25f);  // a ring that has only just come up takes no tap
                EXPECT_TRUE(ring->ThreatBlocked());
            }
        }
        if (auto* objective = widget.Get<HUDObjective>()) {
            objective->Activate();
            if (rough) objective->Deactivate(false);
        }
        return widget;
    }

    void TreatRoughly(SceneObject& instance) {
        mission.Play(0.8f);
        for (AttackableObject* unit : instance.GetAllBelow<AttackableObject>()) {
            if (!unit->IsRunning()) continue;
            Battleground::Hit(*unit, unit->GetHP() * 0.7f);
            mission.Play(0.2f);
            if (!unit->IsRunning()) continue;
            unit->SetArmorBuffFactorValue(9);
            unit->EnableArmorBuff();
            unit->DisableArmorBuffAfterDelay(30);
            unit->EnableWeaponBuff();
            unit->ProcessCommand({EWPCommand::Pause, 0});
            unit->OnDefaultCommand(nullptr, nullptr);
            unit->SetTargetID("Somebody");
            unit->SetStayOnTargetAttack(true);
            unit->EnableDamage(false);
            unit->MarkForDespawn();
            unit->Kill(AttackType::BattleCannon, AttackSource::Player);
        }
        mission.PlayUntil([&] { return !instance.IsActive(); },
                          instance.Get<AttackableObject>() || instance.Get<UIRect>() ? 5 : 0.2f);
        if (instance.IsActive()) ZRPoolManager::ReturnToPool(instance);
    }

    void NoteMoment(const SceneObject& instance, const std::string& moment, Facts& facts) {
        Facts before, now;
        Note(instance, moment, before);
        mission.Step();
        Note(instance, moment, now);
        for (auto& [key, value] : now)  // a wheel may begin at any angle
            if (key.ends_with(" heading") && !Alike(before[key], value, 1e-3f)) value = "turning";
        facts.merge(now);
    }

    // A timer or a flag that was forgotten shows only in what comes of it, so the life is followed to its end.
    Facts QuietLife(SceneObject& source, int seed, const SceneObject* expectedInstance = nullptr) {
        SharedRandom::Seed(seed);
        SceneObject& instance = Start(source, false);
        if (expectedInstance && &instance != expectedInstance) ADD_FAILURE() << source.Name() << " was not used again";
        Facts facts;
        mission.Step(3);
        NoteMoment(instance, "at first ", facts);
        mission.Play(0.6f);
        NoteMoment(instance, "later ", facts);
        if (auto* unit = instance.Get<AttackableObject>(); unit && unit->IsRunning()) {
            SharedRandom::Seed(seed);  // how it dies is drawn, and what still burns nearby has drawn since the start
            unit->Kill(AttackType::BattleCannon, AttackSource::Player);
            mission.Play(0.3f);
            NoteMoment(instance, "dying ", facts);
        }
        if (instance.IsActive()) ZRPoolManager::ReturnToPool(instance);
        ZRPoolManager::RemovePool(source);  // so that the next is new
        return facts;
    }

    MissionWorld mission;
    AttackableObject* foe = nullptr;
};

// Every template with a pooled class at its root takes part, whoever adds one.
TEST_F(SecondLife, OfEveryPooledTemplateGoesAsTheFirstDid) {
    std::set<std::string> names;
    for (const std::string& path : Assets::ListFiles(".template")) {
        SceneObject& source = *Template::Find(path);
        if (!IsPooled(path, source)) continue;
        EXPECT_TRUE(names.insert(source.Name()).second) << path << ": pools tell templates apart by their root's name";

        ZRPoolManager::RemovePool(source);  // with what the mission has made ahead

        // What differs among new ones is chance, and is not compared.
        Facts expected = QuietLife(source, 1);
        std::set<std::string> byChance;
        for (int seed = 2; seed <= 6; ++seed) {
            Facts other = QuietLife(source, seed);
            for (const auto& [key, value] : expected)
                if (!Alike(other[key], value, 1e-3f)) byChance.insert(key);
        }

        SceneObject& used = Start(source, true);
        TreatRoughly(used);
        if (ZRPoolManager::GetPool(source)->GetFreeCount() == 0)
            ZRPoolManager::ReturnToPool(used);  // it only hid itself
        Facts second = QuietLife(source, 1, &used);
        for (const auto& [key, value] : expected) {
            if (byChance.contains(key) || value == "turning") continue;
            EXPECT_PRED3(Alike, second[key], value, 0.05f) << path << ":" << key;
        }
    }
    EXPECT_GT(names.size(), 50u);
}

}  // namespace
}  // namespace second_life_test
