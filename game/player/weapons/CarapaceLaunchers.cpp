#include "game/player/weapons/CarapaceLaunchers.h"

#include "engine/audio/SoundClip.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/RayHit.h"
#include "game/combat/AttackDef.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/Missiles.h"
#include "game/player/Player.h"
#include "game/player/effects/MuzzleFlash.h"
#include "game/presentation/input/Haptics.h"
#include "game/presentation/rendering/ZRPointLight.h"

namespace carapace_launchers {

void FeelLaunch() {
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerImpact(Haptics::ImpactTypes::Light);
}

}  // namespace carapace_launchers

AttackDef* AlternatingLaunch::AttackOf(const SceneObject* projectile) {
    const Projectile* shot = projectile ? projectile->Get<Projectile>() : nullptr;
    return shot ? shot->AttackDef.get() : nullptr;
}

void AlternatingLaunch::Launch(const SceneObject& weapon, Player& walker, const AttackableObject& target,
                               const Order& order) {
    if (!order.projectile || !order.projectile->Get<MissileBase>()) return;
    const Vec3 from = order.barrelPoint + weapon.Right() * (m_side * SharedRandom::Range(0.f, order.maxSideOffset));
    m_side = -m_side;

    Vec3 direction;
    if (order.straightAtTarget) {
        direction = Math::Normalized(target.GetWorldTargetPosition() - from);
    } else {
        const float pitch = SharedRandom::Range(-order.maxStray, order.maxStray);
        const float yaw = SharedRandom::Range(-order.maxStray, order.maxStray);
        direction = weapon.DirectionToWorld(Math::FromEuler({pitch, yaw, 0}) * Math::kForward);
    }
    WeaponParts::AllocProjectile(order.projectile)
        ->As<MissileBase>()
        ->Launch(walker, target.GetRef(), {.vFrom = from, .vDir = direction, .sourceFaction = FactionType::Duskwarden});
}

void PlayerRotatingLauncher::Describe(Fields<PlayerRotatingLauncher>& f) { f.Base<PlayerCarapaceWeapon>(); }

void PlayerRotatingLauncher::TargetNext() {
    PlayerCarapaceWeapon::TargetNext();
    if (!m_attackTargets.empty()) StartTurning(ChooseFacing());
    carapace_launchers::FeelLaunch();
}

void PlayerRocketLauncher::Describe(Fields<PlayerRocketLauncher>& f) {
    f.Base<PlayerRotatingLauncher>();
    FIELD(m_missile);
}

bool PlayerRocketLauncher::WeaponCanTarget(const AttackableObject& obj) const {
    return obj.BaseType() != AttackableLockType::GroundTroop;
}

void PlayerRocketLauncher::FireBurst(AttackableObject& target) {
    m_launch.Launch(Object(), *m_player, target,
                    {m_missile, BarrelPoint(), m_launchOffset, m_rotRandomisation, target.IsSmallInfantry()});
}

void PlayerMissileLauncher::Describe(Fields<PlayerMissileLauncher>& f) {
    f.Base<PlayerCarapaceWeapon>();
    FIELD(m_homingMissile);
}

bool PlayerMissileLauncher::WeaponCanTarget(const AttackableObject& obj) const {
    return obj.BaseType() != AttackableLockType::GroundTroop;
}

Vec3 PlayerMissileLauncher::ChooseFacing() const {
    Vec3 sum;
    for (const PlayerAttackBurstTarget& target : m_attackTargets) sum += DirectionTo(target);
    return Math::Normalized(sum);
}

void PlayerMissileLauncher::FireBurst(AttackableObject& target) {
    m_launch.Launch(Object(), *m_player, target, {m_homingMissile, BarrelPoint(), m_launchOffset, m_rotRandomisation});
    carapace_launchers::FeelLaunch();
}

void PlayerAutoCannon::Describe(Fields<PlayerAutoCannon>& f) {
    f.Base<PlayerRotatingLauncher>();
    FIELD(m_attackDef);
    FIELD(m_bulletsPerBurst);
    FIELD(m_gunSound);
    FIELD(m_MuzzleFlashes);
    FIELD(m_muzzleFlashLight);
    FIELD(m_TracerBulletDef);
    FIELD(m_ImpactEffectTemplate);
}

bool PlayerAutoCannon::WeaponCanTarget(const AttackableObject& obj) const {
    return obj.BaseType() == AttackableLockType::Flying;
}

void PlayerAutoCannon::Init() {
    m_voice.Attach(Object());
    if (m_muzzleFlashLight) m_muzzleFlashLight->SetEnabled(false);
    for (MuzzleFlash* flash : m_MuzzleFlashes)
        if (flash) flash->Init();
}

void PlayerAutoCannon::BeginFiring(const PlayerAttackBurstTarget& target) {
    PlayerRotatingLauncher::BeginFiring(target);
    m_shotTimer = 0;
}

void PlayerAutoCannon::FireBurst(AttackableObject& target) {
    if (!m_attackDef) return;
    const Vec3 point = target.GetWorldTargetPosition(), muzzle = FlashNextBarrel();
    m_attackDef->GetAttackInfo(m_attackInfo, 1);
    m_attackInfo.SetHit({.point = point, .normal = Math::Normalized(muzzle - point)}, muzzle);
    m_attackInfo.SourceFaction = FactionType::Duskwarden;
    target.OnAttacked(m_attackInfo);

    m_impact.Play(point, m_attackInfo.HitNormal);
    m_voice.PlayOnce(m_gunSound);
    WeaponParts::LaunchTracer(m_TracerBulletDef, muzzle, point, *m_player);
}

Vec3 PlayerAutoCannon::FlashNextBarrel() {
    MuzzleFlash* flash =
        m_MuzzleFlashes.empty() ? nullptr : m_MuzzleFlashes[m_shotCount++ % m_MuzzleFlashes.size()].Get();
    const Vec3 muzzle = flash ? flash->Object().Position() : BarrelPoint();
    if (flash) flash->Play();
    if (m_muzzleFlashLight) m_muzzleFlashLight->Object().SetPosition(muzzle);
    m_flashLight.Flash();
    return muzzle;
}

void PlayerAutoCannon::Update_Internal(float dt) {
    PlayerRotatingLauncher::Update_Internal(dt);
    m_flashLight.Update(m_muzzleFlashLight, dt);
}
