#pragma once

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/Time.h"
#include "engine/scene/Template.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/effects/Effects.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/mission/score/ScoreData.h"
#include "tests/support/TestGame.h"

// Open ground at y = 0 under a camera that looks along +z, with what a fight needs but no mission and no walker.
struct Battleground : TestGame {
    using Registry = AttackableObjectManager;

    Battleground() {
        LayerHelper::InitIfNeeded();
        world.Load(R"(<object name="Camera" tag="MainCamera" position="0 10 -40"><Camera/><SoundListener/></object>
                      <object name="Ground" position="0 -1 0"><BoxCollider size="400 2 400"/></object>
                      <template src="audio/Audio"/><template src="combat/Managers"/>)");
        ZRPoolManager::Init();
        world.AddFile("data/test/Hundred.asset", R"(<ArmorDef BaseHP="100" Takes="1, ScorvaGun 0.5, Stomp 0"/>)");
        world.Step(30);
    }

    // An Ulvek with 100 hit points, 2 m across, whose centre is a metre above `at`. It takes half from ScorvaGun and
    // nothing from Stomp.
    AttackableObject& AddUnit(Vec3 at = {}, std::string_view fields = "", std::string_view inside = "") {
        return *world
                    .Load(fmt::format(R"(<object name="Unit" layer="Hitbox - Vehicle" position="{} {} {}">
                                           <AttackableObject Armor="test/Hundred" ApproxHeight="2" {}/>
                                           <BoxCollider center="0 1 0" size="2"/>{}</object>)",
                                      at.x, at.y, at.z, fields, inside))
                    .Get<AttackableObject>();
    }

    static AttackInfo PlayersHit(float damage, AttackType type = AttackType::BattleCannon) {
        AttackInfo attack(type, AttackSource::Player, damage);
        attack.SourceFaction = FactionType::Duskwarden;
        return attack;
    }
    static AttackInfo Blast(Vec3 at, float damage, float radius, float falloff = 0, float share = 1) {
        AttackInfo attack = PlayersHit(damage);
        attack.DamageType = AttackDamageType::AOE;
        attack.HitPos = at;
        attack.BlastRadius = radius;
        attack.FalloffPercentage = falloff;
        attack.AoEPercentage = share;
        return attack;
    }
    static void Hit(AttackableObject& unit, float damage, AttackType type = AttackType::BattleCannon) {
        AttackInfo attack = PlayersHit(damage, type);
        unit.OnAttacked(attack);
    }
    static void Apply(AttackInfo attack, AttackableObject* directHit = nullptr) {
        Registry::ApplyDamage(attack, directHit);
    }

    static SceneObject& Take(std::string_view path, Vec3 at = {}) { return *Effects::Spawn(Template::Find(path), at); }
    static float Lost(const AttackableObject& unit) { return unit.GetInitialHP() - unit.GetHP(); }
    static int InUse(std::string_view templateName) {  // of effects
        return static_cast<int>(
            std::ranges::count_if(Scenes::FindByName("[Active FX]")->Children(),
                                  [&](const auto* effect) { return effect->Name().starts_with(templateName); }));
    }
    static bool Hears(std::string_view clip) {
        return std::ranges::any_of(Audio::Instance().PlayingSources(), [&](const auto& source) {
            return source->Clip()->AssetPath().find(clip) != std::string::npos;
        });
    }
};
