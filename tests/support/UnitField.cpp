#include "tests/support/UnitField.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "engine/assets/Assets.h"
#include "engine/core/Time.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/enemies/NPCWeapon.h"
#include "game/foundation/runtime/ZRPoolable.h"
#include "game/mission/host/GameFeatures.h"
#include "game/presentation/audio/ZRAudio.h"

UnitField::UnitField(float framesPerSecond) : WalkerStage(framesPerSecond) {
    world.Load(R"(<template src="combat/Managers"/>)");
    ZRAudio::LoadAudioBank(Assets::Load<ZRAudioBank>("audio/Vehicles"));
    GameFeatures::Init();
    Walker().EnableDamage(false);
    Step();
}

AttackableWaypointNPC& UnitField::Spawn(std::string_view name, const UnitRoute& route) {
    m_spawner = world
                    .Load(fmt::format(
                        R"(<object position="{}" rotation="0 {} 0"><Spawner units="{}" {}>{}</Spawner>{}</object>)",
                        route.position, route.heading, name, route.settings, route.waypoints, route.children))
                    .Get<Spawner>();
    for (Spawner* spawner : m_spawner->Object().GetAllBelow<Spawner>()) spawner->SelectTemplate();
    return SpawnAgain();
}

AttackableWaypointNPC& UnitField::SpawnRig(std::string_view parts, const UnitRoute& route) {
    const std::string name = fmt::format("Rig{}", ++m_rigs);
    world.AddFile("templates/BareRig.template",
                  R"(<object><AttackableWaypointNPC Armor="armour/Tank" ApproxHeight="3"/></object>)");
    world.AddFile(fmt::format("templates/Templates/Spawnables/{}.template", name),
                  fmt::format(R"(<template src="BareRig" name="{}">{}</template>)", name, parts));
    return Spawn(name, route);
}

AttackableWaypointNPC& UnitField::SpawnAgain() {
    m_spawner->BeginSpawning();
    m_spawner->ProcessSpawning();
    const auto& units = AttackableObjectManager::GetAllObjects();
    const auto newest =
        std::find_if(units.rbegin(), units.rend(), [&](auto* unit) { return unit->m_Spawner == m_spawner; });
    if (newest == units.rend()) throw std::runtime_error("nothing was spawned");
    return *(*newest)->As<AttackableWaypointNPC>();
}

void UnitField::Hit(AttackableObject& unit, AttackType type, float damage) {
    AttackInfo attack(type, AttackSource::Environment, damage);
    unit.OnAttacked_Internal(attack, false, /*ResistancesAlreadyApplied=*/true, /*ignoreArmorBuff=*/true);
}

const std::vector<float>& UnitField::Watch(NPCWeapon& weapon) {
    std::vector<float>& shots = *m_shots.emplace_back(std::make_unique<std::vector<float>>());
    weapon.OnShoot.Listen(weapon, [&shots, start = Time::Now()] { shots.push_back(Time::Now() - start); });
    return shots;
}

Vec3 UnitField::OnRoute(const AttackableObject& unit) const {
    return m_spawner->Object().PointToLocal(unit.GetPosition());
}

int UnitField::CountActive(std::string_view templateName) {
    const std::string prefix = fmt::format("{} [", templateName);
    return std::ranges::count_if(Scenes::FindAll<ZRPoolable>(), [&](const ZRPoolable* part) {
        const SceneObject& object = part->Object();
        return part == object.Get<ZRPoolable>() && object.IsActiveInHierarchy() && object.Name().starts_with(prefix);
    });
}
