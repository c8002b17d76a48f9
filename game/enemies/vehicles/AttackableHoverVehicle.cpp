/*
 * Lets a hovering craft fall out of the air in stages, and adds a kind that banks and bursts in
 * flight. OnKilled chooses a light or a heavy crash and where it ends, Fall carries the craft
 * there frame by frame, OnCrashDead sets off the blast, and the Dead state despawns it a frame
 * later. AttackableSkyrazor goes through the same OnKilled, then despawns at once, so the crash
 * prepared there is not flown. What belongs to one life is kept in m_life and cleared before the
 * next.
 */
#include "game/enemies/vehicles/AttackableHoverVehicle.h"

#include "engine/animation/Animator.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/Physics.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/effects/Effects.h"
#include "game/enemies/BehaviourHandlerFaceTargetAttack.h"
#include "game/enemies/BehaviourHandlerWaypointTiltMovement.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/mission/scripting/WaypointCommand.h"

namespace hover_vehicle {

constexpr float kLightCrashReach = 50;  // metres down, and at most as many to each side
constexpr float kHeavyCrashDrop = 2;    // metres down over the distance from the attacker
constexpr float kThrowPerDamage = 2;    // metres
constexpr float kLongestThrow = 200;    // metres
constexpr float kBlindDrop = 20;        // metres
constexpr float kBankPerLean = -1.5f;
constexpr float kBankBlend = 0.15f;  // per frame
constexpr float kNearlyLevel = 0.05f;
constexpr float kBurstLength = 2;  // metres

// 60 metres at 20 metres per second take 3 seconds. Without a speed the answer is 0, which Fall
// treats as already landed.
float TimeToFall(float metres, float speed) { return speed > 0 ? metres / speed : 0; }

}  // namespace hover_vehicle

void AttackableHoverVehicle::Describe(Fields<AttackableHoverVehicle>& f) {
    f.Base<AttackableVehicle>();
    FIELD(m_FirstExplosionTemplate);
    FIELD(m_SecondExplosionTemplate);
    FIELD(m_CollisionMask);
    FIELD(m_EnableCrash);
    FIELD(m_LightImpactCrashSpeed);
    FIELD(m_HeavyImpactCrashSpeed);
    FIELD(m_fCrashingRotationSpeed);
    OPERATION(OnAirDead);
    OPERATION(Update_Dead);
}

// These four throw the craft away from the attacker. Other types, and a death without an attack,
// lead to the light crash.
bool AttackableHoverVehicle::IsHeavyDamage(const AttackInfo& attack) {
    return attack.Type == AttackType::ThermalCannon || attack.Type == AttackType::BattleCannon ||
           attack.Type == AttackType::RocketLauncher || attack.Type == AttackType::MissileLauncher;
}

void AttackableHoverVehicle::Init(bool forceReinitMaterials) {
    AttackableVehicle::Init(forceReinitMaterials);
    m_life = {};
    // OnKilled switches the movement off and OnReturnToPool leaves it so, which makes this the
    // place to switch it on again.
    EnableMovement(true);
}

void AttackableHoverVehicle::OnReturnToPool() {
    AttackableVehicle::OnReturnToPool();
    m_life = {};
}

void AttackableHoverVehicle::OnKilled(const AttackInfo* attack) {
    AttackableVehicle::OnKilled(attack);
    if (!IsOnTheField()) return;
    MarkForDespawn();
    // The fall is reckoned from this fixed point, not from the place of the last frame, and the
    // blast's line begins here too.
    m_life.killedPosition = GetPosition();
    if (!m_EnableCrash) {
        m_life.state = EDyingState::Dead;
    } else if (attack && IsHeavyDamage(*attack)) {
        SetupHeavyCrash(*attack);
    } else {
        SetupLightCrash();
    }
    Effects::Spawn(m_FirstExplosionTemplate, GetPosition());
    Effects::ShakeCamera();
    // Fall sets the position from now on, so the waypoint movement has to let go.
    EnableMovement(false);
    ProcessCommand({EWPCommand::Pause, 0});
}

void AttackableHoverVehicle::SetupLightCrash() {
    using namespace hover_vehicle;
    m_life.state = EDyingState::Crashing_LightDamage;
    // Draws of 0.4 and -0.2 give 20 metres to one side, 50 down and 10 back. The longest possible
    // way is about 87 metres.
    const Vec3 way = Vec3{SharedRandom::Range(-1.f, 1.f), -1, SharedRandom::Range(-1.f, 1.f)} * kLightCrashReach;
    const auto hit = Physics::RaycastBetween(GetPosition(), GetPosition() + way, m_CollisionMask);
    m_life.crashPos = hit ? hit->point : GetPosition() - Math::kUp * kBlindDrop;
    if (hit) m_fCrashingTotalTimer = TimeToFall(hit->distance, m_LightImpactCrashSpeed);
}

void AttackableHoverVehicle::SetupHeavyCrash(const AttackInfo& attack) {
    using namespace hover_vehicle;
    m_life.state = EDyingState::Crashing_HeavyDamage;
    const Vec3 here = GetPosition();
    // The sideways parts keep their length while the drop stays at 2, so distance flattens the
    // throw: 20 metres from the attacker it goes down at about 6 degrees, 2 metres away at 45. The
    // attacker's height plays no part.
    const Vec3 away{here.x - attack.OriginPos.x, -kHeavyCrashDrop, here.z - attack.OriginPos.z};
    // The stronger the hit, the farther it looks for a landing: 30 damage searches 60 metres.
    const auto hit = Physics::Raycast({here, Math::Normalized(away)}, kThrowPerDamage * attack.Damage, m_CollisionMask);
    if (hit) m_fCrashingTotalTimer = TimeToFall(hit->distance, m_HeavyImpactCrashSpeed);
    if (hit && hit->distance < kLongestThrow) {
        m_life.crashPos = hit->point;
    } else {
        // With no landing near enough along the throw, it drops straight down, to the ground if
        // that lies within kBlindDrop, or else by that much through the air.
        const auto ground = Physics::Raycast({here, -Math::kUp}, kBlindDrop, m_CollisionMask);
        m_life.crashPos = here - Math::kUp * (ground ? ground->distance : kBlindDrop);
    }
    // The second part is never smaller than the first, so it turns at least as much about its
    // upright axis as over its nose.
    m_life.spinAxis = Math::Normalized(Vec3{SharedRandom::Range(0.3f, 0.5f), SharedRandom::Range(0.5f, 1.f), 0});
}

void AttackableHoverVehicle::OnFrame(float dt) {
    AttackableVehicle::OnFrame(dt);
    switch (m_life.state) {
    case EDyingState::Not: break;
    case EDyingState::Crashing_LightDamage:
    case EDyingState::Crashing_HeavyDamage: Fall(dt); break;
    case EDyingState::Dead: Update_Dead(); break;
    }
}

void AttackableHoverVehicle::Fall(float dt) {
    // The turn below is per frame and not per second, so without this the craft would go on
    // spinning while time stands still.
    if (dt <= 0) return;
    Object().Turn(Math::AngleAxis(m_fCrashingRotationSpeed, m_life.spinAxis));
    m_life.timeFallen += dt;
    // Half the timer is half the way. A timer of 0 counts as the whole way, which avoids the
    // division and lands the craft in its first step.
    const float share = m_fCrashingTotalTimer > 0 ? m_life.timeFallen / m_fCrashingTotalTimer : 1;
    Object().SetPosition(Math::Lerp(m_life.killedPosition, m_life.crashPos, share));
    if (share >= 1) OnCrashDead();
}

void AttackableHoverVehicle::OnCrashDead() {
    // Only the state is set here; the next OnFrame sees it and despawns the craft.
    m_life.state = EDyingState::Dead;
    const SceneObject* explosion = Effects::Spawn(m_SecondExplosionTemplate, GetPosition() + Math::kUp);
    ApplyBlast(explosion, m_life.killedPosition, m_life.crashPos);
    Effects::ShakeCamera();
}

void AttackableSkyrazor::Describe(Fields<AttackableSkyrazor>& f) {
    f.Base<AttackableHoverVehicle>();
    FIELD(m_explosionDebrisVelocityForce);
}

void AttackableSkyrazor::Init(bool forceReinitMaterials) {
    AttackableHoverVehicle::Init(forceReinitMaterials);
    m_animator = Object().Get<Animator>();
    m_tiltMovementBehaviour = Object().Get<BehaviourHandlerWaypointTiltMovement>();
    m_attackBehaviour = Object().Get<BehaviourHandlerFaceTargetAttack>();
    if (m_tiltMovementBehaviour) m_tiltMovementBehaviour->SetForkRotationEnabled(false);
}

void AttackableSkyrazor::OnReturnToPool() {
    AttackableHoverVehicle::OnReturnToPool();
    // LevelOut may have left it switched off.
    if (m_animator) m_animator->SetEnabled(true);
}

void AttackableSkyrazor::OnFrame(float dt) {
    AttackableHoverVehicle::OnFrame(dt);
    if (!IsOnTheField() || !m_animator || !m_tiltMovementBehaviour) return;
    // A craft without an attack behaviour banks all its life. During an attack it levels out until
    // the Animator goes off, and then rests until Bank switches it on again.
    if (!m_attackBehaviour || m_attackBehaviour->IsInactive()) {
        Bank();
    } else if (m_animator->IsEnabled()) {
        LevelOut(dt);
    }
}

void AttackableSkyrazor::Bank() {
    using namespace hover_vehicle;
    const auto& flight = *m_tiltMovementBehaviour;
    // A turn of 0.4 at a multiplier of 1 aims for -0.6, and at a standstill the aim is level.
    const float goal = flight.TurnDirection() * kBankPerLean * flight.CurrentSpeedMultiplier();
    m_animator->SetEnabled(true);
    // Covers 15 percent of what is left in each frame: from 0 towards -0.6 it goes to -0.09, then
    // to about -0.17.
    m_animator->SetFloat("Direction", Math::Lerp(m_animator->GetFloat("Direction"), goal, kBankBlend));
}

void AttackableSkyrazor::LevelOut(float dt) {
    const float bank = m_animator->GetFloat("Direction");
    // The Animator goes off one call after the value reached 0, so that it can still show the
    // level pose before it stops.
    if (bank == 0) return m_animator->SetEnabled(false);
    // Moves by 1 per second, so a bank of 0.6 takes a little over half a second. The last 0.05 is
    // skipped.
    m_animator->SetFloat("Direction",
                         std::abs(bank) > hover_vehicle::kNearlyLevel ? Math::MoveTowards(bank, 0, dt) : 0);
}

void AttackableSkyrazor::OnKilled(const AttackInfo* attack) {
    AttackableHoverVehicle::OnKilled(attack);
    if (!IsOnTheField()) return;
    const Vec3 here = GetPosition(), ahead = Object().Forward();
    if (m_FirstExplosionTemplate) {
        const float pace = m_tiltMovementBehaviour ? m_tiltMovementBehaviour->CurrentSpeedMultiplier() : 0;
        // The pieces carry on ahead in proportion to the craft's pace: a force of 3 at a
        // multiplier of 0.5 adds 1.5, and 0 adds nothing.
        SceneObject& wreck = ZRPoolManager::AllocExplosionDebisWithCustomAdditionalVelocityFromPool(
            *m_FirstExplosionTemplate, ZRPoolManager::EObjectType::FX, ahead * m_explosionDebrisVelocityForce * pace,
            here + Math::kUp, GetRotation());
        ApplyBlast(&wreck, here, here + ahead * hover_vehicle::kBurstLength);
    }
    Effects::ShakeCamera();
    // Gone within the same call, before a frame can run the crash that the base class has set up.
    DespawnNow();
}
