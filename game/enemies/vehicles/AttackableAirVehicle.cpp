/*
 * Takes an aircraft from the start of its spline to the end of its path or to a crash. OnKilled
 * only marks it dead; from then on OnFrame runs Dive, which works out the crash once, moves the
 * aircraft along it and ends with the second explosion. The crash and the state live in m_life,
 * which is cleared both in Init and on return to the pool, so that a reused aircraft starts out
 * flying.
 */
#include "game/enemies/vehicles/AttackableAirVehicle.h"

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/combat/effects/Effects.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/Turret.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/SpawnerPathTracker.h"

namespace air_vehicle {

constexpr float kRollRate = 360;        // degrees per second
constexpr float kSteepestDive = -0.5f;  // metres down for each one ahead
constexpr float kFlattestDive = -0.2f;
constexpr float kLongestDive = 5000;     // metres
constexpr Vec3 kFixedDive{0, -50, 100};  // metres in its own axes, when there is nothing to dive into
constexpr float kFixedDiveTime = 5;      // seconds

}  // namespace air_vehicle

void AttackableAirVehicle::Describe(Fields<AttackableAirVehicle>& f) {
    f.Base<AttackableVehicle>();
    FIELD(m_FirstExplosionTemplate);
    FIELD(m_SecondExplosionTemplate);
    FIELD(m_Turrets);
    FIELD(RaycastMask);
}

void AttackableAirVehicle::Init(bool forceReinitMaterials) {
    AttackableVehicle::Init(forceReinitMaterials);
    m_life = {};
    for (Turret* turret : m_Turrets)
        if (turret) turret->Init();
}

void AttackableAirVehicle::OnSpawn(Spawner& spawner) {
    AttackableVehicle::OnSpawn(spawner);
    MoveToStartOfSpline(spawner);
    for (Turret* turret : m_Turrets)
        if (turret) turret->Enable(spawner.m_iSpawnerFlags.Has(ESpawnerFlags::WeaponsActive));
}

void AttackableAirVehicle::MoveToStartOfSpline(const Spawner& spawner) {
    if (!m_PathTracker) return;
    const SpawnerPathSample start = spawner.SampleAtDistance(0, m_vSpawnOfs);
    Object().SetPlace(start.vPos, Math::LookRotation(start.vDir, spawner.Object().Up()));
    // Moved along with the aircraft, so that the jump to the spline does not remain as a
    // difference between the two positions.
    m_vPrevPos = start.vPos;
}

void AttackableAirVehicle::OnKilled(const AttackInfo* attack) {
    AttackableVehicle::OnKilled(attack);
    // The base class may already have sent it back to its pool, and then there is nothing left to
    // blow up.
    if (!IsOnTheField()) return;
    MarkForDespawn();
    Effects::Spawn(m_FirstExplosionTemplate, GetPosition());
    Effects::ShakeCamera();
    m_life.state = EState::Dead;
}

void AttackableAirVehicle::OnReturnToPool() {
    AttackableVehicle::OnReturnToPool();
    m_life = {};
    // Undoes what Dive switched off, or the next life would begin without movement.
    EnableMovement(true);
}

void AttackableAirVehicle::OnFrame(float dt) {
    AttackableVehicle::OnFrame(dt);
    if (!IsOnTheField()) return;
    // Asked before the state, so an aircraft shot down when its path is already over vanishes
    // without a dive.
    if (HasOutflownItsPath()) return DespawnNow();
    switch (m_life.state) {
    case EState::Flying: break;
    case EState::Dead: Dive(dt); break;
    }
}

bool AttackableAirVehicle::HasOutflownItsPath() const {
    if (!m_PathTracker || !m_Spawner || !m_PathTracker->EndReached()) return false;
    const SpawnerWaypoint* last = m_Spawner->GetWayPoint(m_PathTracker->GetFurthestWaypointPassed());
    // A last waypoint with the Despawn command answers false, so it is not this check that removes
    // the aircraft.
    return !last || !last->HasCommand(EWPCommand::Despawn);
}

void AttackableAirVehicle::Dive(float dt) {
    if (!m_life.crash) {
        m_life.crash = SetupCrash();
        // From here on Dive sets the position itself, and the waypoint movement must not pull
        // against it.
        EnableMovement(false);
    }
    m_life.crash->timeFallen += dt;
    const Crash crash = *m_life.crash;
    // An immediate crash starts and ends at one point, which gives no direction to look in.
    if (crash.totalTime > 0) {
        // The roll is read back from the last frame and carried on: at 50 frames a second it grows
        // by 7.2 degrees each time.
        const float roll = Object().Euler().z + air_vehicle::kRollRate * dt;
        Object().SetRotation(Math::LookRotation(crash.pos - GetPosition()) * Math::AngleAxis(roll, Math::kForward));
    }
    if (crash.timeFallen < crash.totalTime)
        return Object().SetPosition(Math::Lerp(crash.startPos, crash.pos, crash.timeFallen / crash.totalTime));

    const SceneObject* explosion = Effects::Spawn(m_SecondExplosionTemplate, GetPosition(), GetRotation());
    Effects::ShakeCamera();
    ApplyBlast(explosion, crash.startPos, crash.pos);
    DespawnNow();
}

AttackableAirVehicle::Crash AttackableAirVehicle::SetupCrash() const {
    using namespace air_vehicle;
    // Added to the forward direction, so an aircraft flying level dives at between about 11 and 27
    // degrees.
    const Vec3 down = Math::kUp * SharedRandom::Range(kSteepestDive, kFlattestDive);
    const auto hit =
        Physics::Raycast({GetPosition(), Math::Normalized(Object().Forward() + down)}, kLongestDive, RaycastMask);
    if (!hit) return SetupFixedCrash();

    const int layer = hit->collider->Object().Layer();
    const auto* movement = Object().Get<BehaviourHandlerWaypointMovement>();
    const float speed = movement ? movement->BaseSpeed : 0;
    LayerHelper::InitIfNeeded();
    // Without a speed the time to the hit could not be worked out, so that case ends at once as
    // well, as does a player or a shield in the way.
    if (layer == LayerHelper::GetPlayerLayer() || layer == LayerHelper::GetShieldLayer() || speed <= 0)
        return SetupImmediateCrashExplosion();
    // A hit 600 metres ahead at a base speed of 40 gives a dive of 15 seconds.
    return {.startPos = GetPosition(), .pos = hit->point, .totalTime = hit->distance / speed};
}

// About 112 metres in 5 seconds. The offset turns with the aircraft, so one that is banked also
// slides to the side.
AttackableAirVehicle::Crash AttackableAirVehicle::SetupFixedCrash() const {
    return {.startPos = GetPosition(),
            .pos = GetPosition() + Object().DirectionToWorld(air_vehicle::kFixedDive),
            .totalTime = air_vehicle::kFixedDiveTime};
}

// Leaves totalTime at 0, so Dive goes straight on to the explosion in the same frame.
AttackableAirVehicle::Crash AttackableAirVehicle::SetupImmediateCrashExplosion() const {
    return {.startPos = GetPosition(), .pos = GetPosition()};
}
