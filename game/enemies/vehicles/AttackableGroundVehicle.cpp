/*
 * Destroys a ground vehicle within a single call: OnKilled takes its parts and spawned units with
 * it, shows the explosion and the mark, and returns it to its pool, with no dying state carried
 * from frame to frame. OnSpawn puts it on the hitbox layer of its side.
 */
#include "game/enemies/vehicles/AttackableGroundVehicle.h"

#include "engine/data/Fields.h"
#include "engine/scene/Layers.h"
#include "game/combat/AttackableDestructibleBodyPart.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/effects/Effects.h"
#include "game/enemies/BehaviourHandlerSpawnUnits.h"
#include "game/foundation/runtime/ZRPoolManager.h"

namespace ground_vehicle {
constexpr float kDecalRange = 3;  // metres, from one metre up
}

void AttackableGroundVehicle::Describe(Fields<AttackableGroundVehicle>& f) {
    f.Base<AttackableVehicle>();
    FIELD(m_ExplosionTemplate);
    FIELD(m_AOEExplosionOnKilled);
    FIELD(m_DeathDecal);
}

void AttackableGroundVehicle::OnSpawn(Spawner& spawner) {
    AttackableVehicle::OnSpawn(spawner);
    if (const auto layer = Layers::Find(IsFriendly() ? "Hitbox - FriendlyVehicle" : "Hitbox - Vehicle"))
        SetLayerRecursively(Object(), *layer);
}

void AttackableGroundVehicle::OnKilled(const AttackInfo* attack) {
    // Both are read before the base call, which may change the vehicle's place. The heading is
    // flattened, so the explosion stands upright on a slope too.
    const Vec3 position = GetPosition();
    const Quat heading = Math::LookRotation(Math::ProjectOnPlane(Object().Forward(), Math::kUp));

    AttackableVehicle::OnKilled(attack);
    for (auto* part : Object().GetAllBelow<AttackableDestructibleBodyPart>()) part->OnKilled(attack);
    if (auto* hold = Object().Get<BehaviourHandlerSpawnUnits>())
        hold->KillAllSpawnedUnits(AttackType::VehicleExplosion, AttackSource::Environment);

    const SceneObject* explosion = Effects::Spawn(m_ExplosionTemplate, position, heading);
    if (!m_DeathDecal.empty())
        DecalManager::SpawnDecal(m_DeathDecal, position + Math::kUp, Math::kUp, ground_vehicle::kDecalRange);
    if (m_AOEExplosionOnKilled) ApplyBlast(explosion, position, position);
    Effects::ShakeCamera();
    // One of the calls above may have sent it back already, and it must not be returned twice.
    if (IsOnTheField()) ZRPoolManager::ReturnToPool(Object());
}
