/*
 * Fires bursts of bullets or pooled projectiles for a unit. CanFire stores the target, checks that
 * a burst may begin and takes its attack ID; Fire then starts the burst, with a warning first if
 * the target is the walker and the shield is available. From there OnFrame leads the weapon
 * through warning, shots and cooldown back to Ready. What belongs to the current life sits in
 * m_life, including the borrowed threat indicator and beam, which must be given back before m_life
 * is replaced.
 */
#include "game/enemies/NPCWeapon.h"

#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/Physics.h"
#include "game/combat/scenery/SimpleAttackables.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/BulletManager.h"
#include "game/combat/shots/Missiles.h"
#include "game/combat/shots/ProjectileLaser.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/player/effects/MuzzleFlash.h"
#include "game/presentation/audio/ZRAudio.h"

namespace npc_weapon {

constexpr float kGroundProbe = 50;     // metres
constexpr float kWalkerChest = 7.5f;   // metres above its feet
constexpr float kWalkerChestSize = 2;  // metres of radius

// One counter for all NPC weapons, so two bursts do not share a number. It starts at 1.
struct AttackIDs {
    int s_iNPCAttackIDCounter = 1;
};

bool IsWalker(const AttackableObject* unit) { return unit && unit->As<Player>(); }

PlayerShield* WalkersShield() {
    const Player* walker = Game::GetWalker();
    return walker ? walker->GetShield() : nullptr;
}

}  // namespace npc_weapon

void ShotLaunchData::Describe(Fields<ShotLaunchData>& f) {
    FIELD(LaunchTransform);
    FIELD(MuzzleFlash);
}

void NPCWeapon::Describe(Fields<NPCWeapon>& f) {
    f.Base<Component>();
    FIELD(BulletDefinition);
    FIELD(ProjectileTemplate);
    FIELD(ShotLaunchDataList);
    FIELD(DualLinked);
    FIELD(ShotsPerBurst);
    FIELD(DelayBetweenShots);
    FIELD(CooldownMin);
    FIELD(CooldownMax);
    FIELD(CooldownScaleBeforeFirstShot);
    FIELD(InaccuracyConeAngle);
    FIELD(CheckLOSFirst);
    FIELD(m_bSnapToGround);
    FIELD(m_snapToGroundRaycastLayerMask);
    FIELD(UseThreatIndicator);
    FIELD(ThreatIndicatorSpeed);
    FIELD(ThreatAudioID);
    FIELD(ShotAudioID);
    FIELD(OneSoundPerBurst);
}

int NPCWeapon::TakeAttackID() { return PerRun<npc_weapon::AttackIDs>().s_iNPCAttackIDCounter++; }

Vec3 NPCWeapon::GetTargetPointOnPlayer() {
    // With a chest height of 7.5 and a radius of 2, the point lies between 5.5 and 9.5 metres
    // above the walker's feet. Without a walker it lies around the world's origin.
    const Player* walker = Game::GetWalker();
    return (walker ? walker->GetPosition() : Vec3()) + Math::kUp * npc_weapon::kWalkerChest +
           SharedRandom::InsideSphere() * npc_weapon::kWalkerChestSize;
}

void NPCWeapon::OnCreated() {
    // An owner that has already been set is kept.
    if (!m_ParentAttackable) m_ParentAttackable = AttackableObject::FindParentAttackable(&Object());
}

void NPCWeapon::Init(AttackableObject* owner) {
    // The indicator and the beam are known only through m_life, so they have to go before it is
    // overwritten below.
    ReleaseIndicator();
    StopFiringContinuousBeam();
    m_ParentAttackable = owner;
    m_sourceFaction = owner ? owner->Faction : FactionType::Ulvek;
    // The scale applies to this first wait only: with a cooldown of 2 to 4 seconds and a scale of
    // 0.5, the weapon is ready after 1 to 2 seconds.
    m_life = {.state = EState::Cooldown,
              .cooldownTimer = CooldownScaleBeforeFirstShot * SharedRandom::Range(CooldownMin, CooldownMax)};
    // The cooldown counts down in OnFrame, so the weapon must be running even though it has
    // nothing to shoot yet.
    SetEnabled(true);
    for (const ShotLaunchData& muzzle : ShotLaunchDataList)
        if (muzzle.MuzzleFlash) muzzle.MuzzleFlash->Init();
}

void NPCWeapon::OnDisabled() {
    ReleaseIndicator();
    StopFiringContinuousBeam();
    // A weapon that has merely switched itself off in OnFrame keeps its state; the rest is for an
    // object that has been hidden.
    if (Object().IsActiveInHierarchy()) return;
    // The first cooldown stays: a pool hides a new unit after its Init.
    m_life = {.state = IsActive() ? EState::Ready : m_life.state, .cooldownTimer = m_life.cooldownTimer};
}

// Beginning a burst

bool NPCWeapon::CanFire(const AttackableRef& target, Vec3 localAimPoint) {
    // Cleared first, so that after any refusal below Fire does nothing.
    m_life.canFire = false;
    m_life.threatDuration = 0;
    m_life.target = target;
    m_life.localAimPoint = localAimPoint;
    RefreshAimPoint();
    if (!Target() || !CanOwnerAttack()) return false;

    // Only the walker is warned, and not while its shield is cooling down. This comes before the
    // check for readiness, so the duration is up to date even when the answer is no.
    if (UseThreatIndicator && npc_weapon::IsWalker(Target())) {
        const PlayerShield* shield = npc_weapon::WalkersShield();
        if (!shield || !shield->IsOnCooldown()) m_life.threatDuration = WarningSeconds();
    }
    if (!IsReady()) return false;
    // Tests the line from the muzzle whose turn it is, not from the middle of the weapon.
    if (CheckLOSFirst && Physics::RaycastBetween(Muzzle(m_life.launchIndex).Position(), m_life.aimPoint,
                                                 LayerHelper::GetLayerMaskForEnemyShotLOSTest()))
        return false;

    // Taken only once every check has passed, so refusals use up no numbers. The whole burst
    // shares this ID with its warning.
    m_life.attackID = TakeAttackID();
    return m_life.canFire = true;
}

void NPCWeapon::Fire() {
    // The owner is checked again because it may have died or begun a duel since CanFire.
    if (!m_life.canFire || !CanOwnerAttack()) return;
    m_life.shotTimer = 0;
    m_life.shotsFired = 0;
    // OnFrame switches off a ready weapon that has not shot yet, and without this its burst would
    // not advance.
    SetEnabled(true);
    if (GameFeatures::GetInstance().IsShieldAvailable() && m_life.threatDuration > 0) {
        BeginWarning();
    } else {
        BeginFiring();
    }
}

void NPCWeapon::BeginWarning() {
    ReleaseIndicator();
    m_life.state = EState::ThreatIndicator;
    m_life.threatTimer = m_life.threatDuration;
    HUD* hud = Game::GetInstance() ? Game::GetInstance()->GetHUD() : nullptr;
    // Without a HUD there is no indicator, but the warning still takes its time before the first
    // shot.
    m_life.indicator = hud ? hud->AllocThreatIndicator() : nullptr;
    if (m_life.indicator) m_life.indicator->OnThreatStart(m_life.attackID, m_life.threatDuration);
    UpdateIndicator();
    if (UseThreatIndicator) ZRAudio::Play(ThreatAudioID, Object().Position());
}

void NPCWeapon::BeginFiring() {
    m_life.state = EState::Firing;
    if (OneSoundPerBurst) ZRAudio::Play(ShotAudioID, Object().Position());
}

// Its frame

void NPCWeapon::OnFrame(float dt) {
    if (m_ParentAttackable && m_ParentAttackable->IsDead() && !IsReady()) {
        // A dead owner's burst is dropped without OnBurstFired, unlike that of a duelling one
        // below.
        m_life.state = EState::Ready;
        ReleaseIndicator();
        StopFiringContinuousBeam();
    }
    if (m_ParentAttackable && m_ParentAttackable->IsDuelling() && IsActive()) {
        // Comes before EndBurst, which then finds no indicator: it is told that the threat was
        // eliminated, not that it ended.
        ReleaseIndicator();
        EndBurst();  // whoever waits for its end, such as a cannon that throws out cases, hears of it
    }
    switch (m_life.state) {
    case EState::Ready:
        if (!m_life.hasShot) SetEnabled(false);
        break;
    case EState::Cooldown:
        if ((m_life.cooldownTimer -= dt) <= 0) m_life.state = EState::Ready;
        break;
    case EState::ThreatIndicator: UpdateWarning(dt); break;
    case EState::Firing: UpdateFiring(dt); break;
    }
    UpdateIndicator();
}

void NPCWeapon::UpdateWarning(float dt) {
    // The aim follows the target through the warning, and again before each shot.
    RefreshAimPoint();
    // Held at 0 so that the share shown by the indicator does not turn negative.
    m_life.threatTimer = std::max(m_life.threatTimer - dt, 0.f);
    if (m_life.threatTimer > 0) return;
    BeginFiring();
    PlayerShield* shield = npc_weapon::WalkersShield();
    // An attack that could still be blocked when the warning ran out counts as missed by the
    // shield.
    if (shield && m_life.indicator && m_life.indicator->IsStillBlockable()) shield->OnFailedToBlockAttack();
}

void NPCWeapon::UpdateFiring(float dt) {
    if (dt == 0) return;  // a shot that is due waits while the game stands still
    // A frame either counts down or shoots. The timer has to fall below 0, so the first shot comes
    // one frame after the countdown from 0.
    if (m_life.shotTimer >= 0) {
        m_life.shotTimer -= dt;
        return;
    }
    RefreshAimPoint();
    FireShot();
    if (m_life.state != EState::Firing) return;  // the shot has sent its own unit back to the pool

    if (++m_life.shotsFired < ShotsPerBurst) {
        // Added and not assigned, so time that was overshot shortens the next wait: with a delay
        // of 0.05, a timer of -0.02 becomes 0.03.
        m_life.shotTimer += DelayBetweenShots;
    } else {
        EndBurst();
    }
}

void NPCWeapon::EndBurst() {
    // State and timer are set before the event goes out, so a listener already finds the weapon
    // cooling down.
    m_life.state = EState::Cooldown;
    m_life.cooldownTimer = SharedRandom::Range(CooldownMin, CooldownMax);
    if (m_life.indicator) m_life.indicator->OnThreatEnded();
    OnBurstFired.Emit();
    StopFiringContinuousBeam();
}

void NPCWeapon::UpdateIndicator() {
    if (!m_life.indicator) return;
    // Also keeps the division below from a duration of 0. With 0.5 of 2 seconds left, the
    // indicator gets 0.25.
    if (m_life.threatDuration <= 0) return ReleaseIndicator();
    m_life.indicator->UpdateState(MiddleOfMuzzles(), m_life.threatTimer / m_life.threatDuration);
}

void NPCWeapon::ReleaseIndicator() {
    // The pointer is cleared before the call, so a second release finds nothing to do.
    if (HUDThreatIndicator* indicator = std::exchange(m_life.indicator, nullptr)) indicator->OnThreatEliminated();
}

void NPCWeapon::StopFiringContinuousBeam() {
    ProjectileLaser* beam = std::exchange(m_life.beam, nullptr);
    // Muzzle flashes are stopped only along with a beam; those of ordinary shots are left to
    // themselves.
    if (!beam) return;
    beam->StopFiring();
    for (const ShotLaunchData& muzzle : ShotLaunchDataList)
        if (muzzle.MuzzleFlash) muzzle.MuzzleFlash->Stop();
}

// One shot

void NPCWeapon::FireShot() {
    if (!m_ParentAttackable) return;
    const size_t index = m_life.launchIndex;
    Trajectory shot = AimShot(Muzzle(index).Position());
    // Shots at the walker go without the modifier; those at other units, or at no unit, have it.
    const bool applyDamageModifier = !npc_weapon::IsWalker(Target());

    if (!OneSoundPerBurst && (BulletDefinition || ProjectileTemplate)) ZRAudio::Play(ShotAudioID, shot.from);
    // A bullet definition goes before a projectile template if both are set.
    if (BulletDefinition) {
        BulletManager::Launch(BulletDefinition, shot.from, shot.at, *m_ParentAttackable, m_life.attackID,
                              applyDamageModifier, m_sourceFaction);
    } else if (ProjectileTemplate) {
        LaunchProjectile(shot, Muzzle(index), applyDamageModifier);
    }
    // The launch may have sent the weapon's own unit back to the pool. Its life has then been
    // reset, and the lines below would write into the new one.
    if (m_life.state != EState::Firing) return;

    if (index < ShotLaunchDataList.size() && ShotLaunchDataList[index].MuzzleFlash)
        ShotLaunchDataList[index].MuzzleFlash->Play(Math::Normalized(shot.at - shot.from));
    m_life.hasShot = true;
    // Three muzzles give 0, 1, 2, 0. With an empty list it stays at 0, where Muzzle falls back to
    // the weapon itself.
    m_life.launchIndex = index + 1 < ShotLaunchDataList.size() ? index + 1 : 0;
    OnShoot.Emit();
}

NPCWeapon::Trajectory NPCWeapon::AimShot(Vec3 from) {
    Trajectory shot{.from = from, .at = m_life.aimPoint};
    if (InaccuracyConeAngle > 0) {
        const auto stray = [half = InaccuracyConeAngle / 2] { return SharedRandom::Range(-half, half); };
        // Linked muzzles share the stray drawn at the first, so their shots go astray together. An
        // angle of 10 allows 5 degrees each way on each axis.
        if (!DualLinked || m_life.launchIndex == 0)
            m_life.inaccuracy = Math::FromEuler(Vec3{stray(), stray(), stray()});
        shot.at = from + m_life.inaccuracy * (shot.at - from);
    }
    if (m_bSnapToGround) {
        const float ground = GroundHeightUnder(shot.at);
        // Must be read before shot.at is lowered. With an aim at 6 over ground at 1 it is 5, which
        // LaunchProjectile passes on as the collision offset.
        shot.heightAboveGround = shot.at.y - ground;
        shot.at.y = ground + k_snapToGroundDist;
        shot.from.y = GroundHeightUnder(from) + k_snapToGroundDist;
    }
    return shot;
}

void NPCWeapon::LaunchProjectile(Trajectory& shot, SceneObject& muzzle, bool applyDamageModifier) {
    // A beam that is still firing is launched again for the next shot instead of taking another
    // from the pool.
    SceneObject& object =
        m_life.beam ? m_life.beam->Object()
                    : ZRPoolManager::AllocFromPool(*ProjectileTemplate, ZRPoolManager::EObjectType::Projectile);
    auto* projectile = object.Get<Projectile>();
    if (!projectile) return ZRPoolManager::ReturnToPool(object);

    // Null for anything but a laser, so other projectiles are not held on to after their launch.
    m_life.beam = projectile->As<ProjectileLaser>();
    if (auto* carried = object.Get<AttackableProjectile>()) carried->UnitID = m_ParentAttackable->UnitID;
    // Shifts the aim by the muzzle's own distance from the middle, so linked shots fly side by
    // side instead of meeting: muzzles at -1 and 1 aim 1 to either side. The caller's shot changes
    // too, and with it the direction of the muzzle flash.
    if (DualLinked) shot.at += muzzle.Position() - MiddleOfMuzzles();
    projectile->SetLaunchTransform(&muzzle);
    if (m_bSnapToGround) projectile->SetCollisionYOffset(shot.heightAboveGround);

    if (auto* missile = projectile->As<ProjectileHomingMissile>()) {
        missile->Launch(*m_ParentAttackable, m_life.target,
                        {.vFrom = shot.from,
                         .vDir = shot.at - shot.from,
                         .sourceFaction = m_sourceFaction,
                         .iNPCAttackID = m_life.attackID});
    } else {
        projectile->Launch(*m_ParentAttackable, {.vFrom = shot.from,
                                                 .vAt = shot.at,
                                                 .vTargetVel = Target() ? Target()->GetVelocity() : Vec3(),
                                                 .sourceFaction = m_sourceFaction,
                                                 .iNPCAttackID = m_life.attackID,
                                                 .bModifyDamage = applyDamageModifier});
    }
    OnProjectileShot.Emit(*projectile);
}

void NPCWeapon::RefreshAimPoint() {
    if (const AttackableObject* target = Target()) {
        // The stored point is in the target's own space, so it moves and turns with the unit. Once
        // the unit has gone, aimPoint keeps its last value and the burst goes on towards that
        // place.
        m_life.aimPoint = target->Object().PointToWorld(m_life.localAimPoint);
    } else {
        m_life.target = nullptr;  // it must not follow that unit into its next life
    }
}

AttackableObject* NPCWeapon::Target() const { return UnitOf(m_life.target); }

bool NPCWeapon::CanOwnerAttack() const {
    return m_ParentAttackable && !m_ParentAttackable->IsDead() && !m_ParentAttackable->IsDuelling();
}

SceneObject& NPCWeapon::Muzzle(size_t index) const {
    // An index past the list and an entry without a transform both lead to the weapon's own
    // object, so callers always get one.
    SceneObject* muzzle = index < ShotLaunchDataList.size() ? ShotLaunchDataList[index].LaunchTransform.Get() : nullptr;
    return muzzle ? *muzzle : Object();
}

Vec3 NPCWeapon::MiddleOfMuzzles() const {
    // At least 1, so an empty list gives the weapon's own position and not a division by 0.
    const size_t count = std::max<size_t>(ShotLaunchDataList.size(), 1);
    Vec3 sum;
    for (size_t index = 0; index < count; ++index) sum += Muzzle(index).Position();
    return sum / static_cast<float>(count);
}

float NPCWeapon::GroundHeightUnder(Vec3 point) const {
    // Looks only downwards from the point, for 50 metres. If nothing is hit, the ground is taken
    // to be at height 0.
    const auto hit = Physics::Raycast({point, -Math::kUp}, npc_weapon::kGroundProbe, m_snapToGroundRaycastLayerMask);
    return hit ? hit->point.y : 0;
}
