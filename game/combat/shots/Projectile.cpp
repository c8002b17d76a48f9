#include "game/combat/shots/Projectile.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Fields.h"
#include "engine/effects/RibbonRenderer.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/effects/Effects.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/input/Haptics.h"

namespace projectile {
namespace {

constexpr float kTimeOffScreenThreshold = 0.2f;  // seconds

void Buzz() {
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerImpact(Haptics::ImpactTypes::Light);
}

LayerMask LayersFor(const AttackableObject& parent, AttackSource source) {
    if (source == AttackSource::NPCKnight)
        return LayerHelper::GetLayerMaskForAttack(source) | LayerMask::Of(LayerHelper::GetShieldLayer());
    if (parent.Friendly || source == AttackSource::Player) return LayerHelper::GetLayerMaskForAttack(source);
    return LayerHelper::FriendlyAndEnemyShotMask();
}

}  // namespace
}  // namespace projectile

void Projectile::Describe(Fields<Projectile>& f) {
    f.Base<ZRPoolable>();
    FIELD(AttackDef);
    FIELD(ExplosionTemplate);
    FIELD(ExplosionSnapDist);
}

AttackableObject* Projectile::GetAttackable(const SceneObject& object) {
    return AttackableObject::FindParentAttackable(&object);
}

PlayerShield* Projectile::GetShield(const AttackableObject* unit) {
    return unit && unit->Object().Layer() == LayerHelper::GetShieldLayer() ? unit->As<PlayerShield>() : nullptr;
}

Vec3 Projectile::SnapToTarget(Vec3 point, const AttackableObject* unit, float snapDistance) {
    return unit && glm::distance(unit->GetCentre(), point) < snapDistance ? unit->GetCentre() : point;
}

Projectile::Ballistics Projectile::GetVelocityForShot(Vec3 vFrom, Vec3 vAt, Vec3 vTargetVel, float Gravity,
                                                      float TargetHeightAdjust, float BaseTrajectoryHeight,
                                                      float HeightScaleByRange) {
    if (Gravity <= 0) return {};
    const Vec3 across = Math::Horizontal(vAt - vFrom);
    const float climb = vAt.y + TargetHeightAdjust - vFrom.y;
    const float apex = std::max({climb, glm::length(across) * HeightScaleByRange + BaseTrajectoryHeight, 0.f});
    const float upwards = std::sqrt(2 * Gravity * apex);
    const float time = upwards / Gravity + std::sqrt((apex - climb) / (Gravity / 2));
    if (time <= 0) return {};
    const Vec3 led = across / time + vTargetVel;
    return {{led.x, upwards, led.z}, time};
}

void Projectile::SetLaunchTransform(SceneObject* muzzle) { m_flight.launchTransform = muzzle; }

void Projectile::Launch(AttackableObject& parent, const Shot& shot) {
    AttackInfo& attack = m_flight.attack;
    m_flight.level = parent.GetLevel();
    if (AttackDef) AttackDef->GetAttackInfo(attack, m_flight.level);
    attack.NPCAttackID = shot.iNPCAttackID;
    attack.SourceUnitID = parent.UnitID;
    attack.SourceFaction = shot.sourceFaction;
    if (AttackDef && shot.bModifyDamage) AttackDef->ApplyNPCDamageModifier(attack);
    attack.Damage *= shot.fDamageBuffFactor;

    m_flight.parent = &parent;
    m_flight.parentIsPlayer = parent.As<Player>() != nullptr;
    m_flight.collisionLayers = projectile::LayersFor(parent, attack.Source);
    if (auto* trail = Object().Get<TrailRenderer>()) trail->Clear();
}

void Projectile::Begin(Vec3 vFrom, Vec3 direction) {
    m_flight.state = EState::Active;
    m_flight.from = m_flight.lastStepFrom = vFrom;
    m_flight.direction = direction;
    m_flight.timeOffScreen = m_flight.despawnTimer = 0;
    MovingPart().SetPlace(vFrom, Math::LookRotation(direction));
}

SceneObject& Projectile::MovingPart() const { return m_projectileTransform ? *m_projectileTransform : Object(); }

void Projectile::OnReached(Vec3 hitPoint) { MovingPart().SetPosition(hitPoint); }

bool Projectile::CheckForHit(Vec3 vFrom, Vec3 vTo) {
    const std::optional<RayHit> hit = Physics::RaycastBetween(vFrom, vTo, m_flight.collisionLayers);
    if (!hit) return false;
    const HitRules rules = GetHitRules();
    if (rules.buzzesForPlayer && m_flight.parentIsPlayer) projectile::Buzz();
    OnReached(hit->point);

    AttackableObject* directHit = GetAttackable(hit->collider->Object());
    if (directHit && directHit->Faction == m_flight.passesFaction) return CheckBeyond(hit->point, vTo);
    AttackInfo attack = m_flight.attack;  // shield and armour change it, and a laser strikes again in the next frame
    attack.SetHit(*hit, m_flight.from);

    PlayerShield* shield = GetShield(directHit);
    const EShieldHitResult answer = shield ? shield->TestForBlock(attack) : EShieldHitResult::Impacted;
    if (answer == EShieldHitResult::PassedThrough) {
        m_flight.collisionLayers = m_flight.collisionLayers & ~LayerMask::Of(hit->collider->Object().Layer());
        return CheckForHit(vFrom, vTo);  // the walker may stand within the same step
    }
    if (answer == EShieldHitResult::Blocked) {
        if (rules.buzzesWhenBlocked) projectile::Buzz();
        if (rules.endsOnHit) Die();
        return true;
    }
    // The launcher may be a body part of the unit that is hit.
    const bool isOwnBody = directHit && m_flight.parent && m_flight.parent->Object().IsWithin(directHit->Object());
    if (directHit ? rules.passesParent && isOwnBody : rules.passesScenery) return CheckBeyond(hit->point, vTo);

    // Both first: its blast must not shoot it down, and the unit may be gone afterwards.
    const Vec3 explosionAt = shield ? hit->point : SnapToTarget(hit->point, directHit, ExplosionSnapDist);
    if (rules.endsOnHit) Die();
    AttackableObjectManager::ApplyDamage(attack, directHit);
    if (answer != EShieldHitResult::PartBlocked) Effects::Spawn(ExplosionTemplate, explosionAt);
    return true;
}

// Its target may stand close behind what it has just passed. A ray does not see the collider in which it starts.
bool Projectile::CheckBeyond(Vec3 passed, Vec3 vTo) {
    constexpr float kJustInside = 0.01f;  // metres
    if (glm::distance(passed, vTo) <= kJustInside) return false;
    return CheckForHit(passed + glm::normalize(vTo - passed) * kJustInside, vTo);
}

bool Projectile::CheckStep(Vec3 next, Vec3 lift) {
    const Vec3 from = std::exchange(m_flight.lastStepFrom, MovingPart().Position());
    return CheckForHit(from + lift, next + lift);
}

void Projectile::Die() {
    m_flight.state = EState::Dead;
    OnDeath();
}

void Projectile::Age(float dt, const Renderer* body, float longestFlight) {
    m_flight.despawnTimer += dt;
    m_flight.timeOffScreen = !body || CameraManager::IsInPicture(body->WorldBounds()) ? 0 : m_flight.timeOffScreen + dt;
    if (m_flight.timeOffScreen > projectile::kTimeOffScreenThreshold || m_flight.despawnTimer > longestFlight) Die();
}

void Projectile::WaitToReturn(float dt, float seconds) {
    if ((m_flight.timeOffScreen += dt) > seconds) ZRPoolManager::ReturnToPool(Object());
}

bool Projectile::Fade(float& intensity, float speed, float dt) {
    intensity = speed > 0 ? std::max(0.f, intensity - dt * speed) : 0;
    return intensity > 0;
}
