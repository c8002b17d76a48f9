/*
 * Runs the turret's cycle from OnFrame: an idle turret picks up the walker, eases round to it,
 * orders the shot shortly before it arrives, follows while the weapon is active, and starts over.
 * The movement itself lives in TurretMount, whose state decides which step runs; the joints are
 * posed after the step. Without a weapon nothing moves.
 */
#include "game/enemies/Turret.h"

#include "engine/data/Fields.h"
#include "game/enemies/NPCWeapon.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"

void Turret::Describe(Fields<Turret>& f) {
    f.Base<Component>();
    f.Base<TurretMount>();
    OPERATION(Enable);
}

void Turret::Init() {
    m_Weapon = Object().Get<NPCWeapon>();
    if (m_Weapon) m_Weapon->Init(AttackableObject::FindParentAttackable(&Object()));
    Forget();
}

void Turret::Forget() {
    m_life = {};
    ResetMount();
}

// Disabling does not interrupt a turret that is tracking or firing; only an idle one turns back at
// once.
void Turret::Enable(bool enable) {
    if (std::exchange(m_life.enabled, enable) == enable) return;
    if (!enable && GetState() == EState::Idle) BeginRecentering();
}

void Turret::OnFrame(float dt) {
    if (!m_Weapon) return;
    switch (GetState()) {
    case EState::Idle: LookForTarget(); break;
    case EState::Tracking: Track(dt); break;
    case EState::Firing: FollowWhileFiring(); break;
    case EState::Recentering:
        if (Move(dt) || m_life.enabled) m_aim.state = EState::Idle;
        break;
    }
    Pose();
}

void Turret::LookForTarget() {
    const Player* walker = m_life.enabled ? Game::GetWalker() : nullptr;
    if (!walker || !UnitOf(walker->GetRef())) return;
    m_life.target = walker->GetRef();
    m_life.localAimPoint = walker->GetLocalTargetPoint();
    CalculateDesiredAngles(true);
    BeginTracking();
}

void Turret::Track(float dt) {
    CalculateDesiredAngles(false);
    const bool arrived = Move(dt);
    // Ordered once per movement, when less time is left than the warning takes: under 0.5 seconds
    // for a ThreatIndicatorSpeed of 2. If CanFire refuses, it is asked again each frame until
    // arrival.
    if (!m_aim.hasFired && SecondsToArrival() < m_Weapon->WarningSeconds() &&
        m_Weapon->CanFire(m_life.target, m_life.localAimPoint)) {
        m_Weapon->Fire();
        m_aim.hasFired = true;
    }
    if (arrived) m_aim.state = m_aim.hasFired ? EState::Firing : EState::Idle;
}

void Turret::FollowWhileFiring() {
    CalculateDesiredAngles(false);
    // No easing here: the joints stay locked on the walker, within their limits.
    m_aim.current = m_aim.target;
    if (m_Weapon->IsActive()) return;
    if (!m_life.enabled) return BeginRecentering();
    m_aim.state = EState::Idle;
}

void Turret::CalculateDesiredAngles(bool isNewMovement) {
    if (const AttackableObject* target = UnitOf(m_life.target))
        m_life.aimPoint = target->Object().PointToWorld(m_life.localAimPoint);
    const Vec3 direction = Math::Normalized(m_life.aimPoint - Object().Position());

    const SceneObject* cradle = XRotNode ? XRotNode->Parent() : nullptr;
    const Vec3 local = cradle ? cradle->DirectionToLocal(direction) : direction;
    // Measured against the level plane of the pitch joint's parent, so equal height and distance
    // give 45 degrees, which becomes a pitch of -45.
    const float elevation = std::atan2(local.y, std::hypot(local.x, local.z)) * Math::kDegreesPerRadian;
    SetDesiredAngles({.pitch = -elevation, .yaw = YawTowards(direction)}, isNewMovement);
}
