/*
 * Drives a turret through bursts, each a cycle of tracking, firing and going idle again, with a
 * return to the centre once the weapon is no longer active. The aim is worked out as desired
 * angles, the mount moves towards them, and Pose applies the result at the end of each update. The
 * sub-turret adds a destroyed flag that shuts this cycle off.
 */
#include "game/enemies/BehaviourHandlerTurretAttack.h"

#include "engine/data/Fields.h"
#include "game/combat/AttackableDestructibleBodyPart.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/mission/scripting/WaypointCommand.h"

void BehaviourHandlerTurretAttack::Describe(Fields<BehaviourHandlerTurretAttack>& f) {
    f.Base<BehaviourHandlerAttack>();
    f.Base<TurretMount>();
    FIELD(StopWhenAttack);
}

// The movement handler is fetched only if the unit stops to attack. Elsewhere a null m_movementBH
// therefore also means that the turret fires on the move.
void BehaviourHandlerTurretAttack::Init() {
    BehaviourHandlerAttack::Init();
    m_TargetObjRef = nullptr;
    m_vAttackPosOnTarget = {};
    Forget();
    if (StopWhenAttack) m_movementBH = Object().Get<BehaviourHandlerWaypointMovement>();
}

void BehaviourHandlerTurretAttack::UnInit() {
    BehaviourHandlerAttack::UnInit();
    Forget();
}

void BehaviourHandlerTurretAttack::Forget() {
    m_sight = {};
    ResetMount();
}

void BehaviourHandlerTurretAttack::HandleWaypointCommand_Weapon(const WaypointCommand& command) {
    BehaviourHandlerAttack::HandleWaypointCommand_Weapon(command);
    if (m_movementBH && command.fCommandParam != 0) m_movementBH->ProcessCommand({EWPCommand::SetMovementSpeed, 0});
}

void BehaviourHandlerTurretAttack::OnFinishShooting() {
    BehaviourHandlerAttack::OnFinishShooting();
    if (m_movementBH) m_movementBH->SetTargetSpeedMultiplier(1);
}

void BehaviourHandlerTurretAttack::Update_Attacking(float dt) {
    switch (GetState()) {
    case EState::Idle: BeginBurst(); break;
    case EState::Tracking: Track(dt); break;
    case EState::Firing: FollowWhileFiring(); break;
    case EState::Recentering:
        if (Move(dt)) m_aim.state = EState::Idle;
        break;
    }
    Pose();
}

// The burst is counted when it begins, not when it has been fired, and only once there is a
// target. Without one, the next frame tries again.
void BehaviourHandlerTurretAttack::BeginBurst() {
    if (!IsReadyToShoot() || m_iNumBurstsToFire == 0) return;
    SelectTarget();  // it also draws the aim point
    if (!Target()) return;
    CountBurst();
    CalculateDesiredAngles(true);
    BeginTracking();
}

// The shot may come before the turret has arrived. If it arrives without having fired, because the
// target is out of its yaw range or the weapon cannot fire, the burst is given up, though it has
// been counted.
void BehaviourHandlerTurretAttack::Track(float dt) {
    CalculateDesiredAngles(false);
    const bool arrived = Move(dt);
    if (!m_aim.hasFired) {
        if (!m_bWeaponActive) return BeginRecentering();
        if (IsTimeToFire() && m_sight.ableToPointTowardTargetY && WeaponCanFire()) {
            Weapon->Fire();
            m_aim.hasFired = true;
        }
    }
    if (!arrived) return;
    if (!m_aim.hasFired) return EndBurst();
    m_aim.state = EState::Firing;
}

// With a threat indicator the weapon is fired early, so that its warning runs during the rest of
// the turn: a warning of 0.5 seconds starts once less than that is left.
bool BehaviourHandlerTurretAttack::IsTimeToFire() const {
    return Weapon->UseThreatIndicator ? SecondsToArrival() < Weapon->WarningSeconds() : SecondsToArrival() <= 0;
}

// From here on the turret is locked to the target and skips Move, until the weapon has finished.
void BehaviourHandlerTurretAttack::FollowWhileFiring() {
    CalculateDesiredAngles(false);
    m_aim.current = m_aim.target;
    if (!Weapon->IsActive()) EndBurst();
}

// The count is already 0 during the last burst, see BeginBurst. The weapon is tested after
// OnFinishShooting, so that its effect on the flag counts.
void BehaviourHandlerTurretAttack::EndBurst() {
    if (m_iNumBurstsToFire == 0) OnFinishShooting();
    if (!m_bWeaponActive) return BeginRecentering();
    m_aim.state = EState::Idle;
}

// If the target is gone, the last aim point stays in use. The direction is brought into the frame
// of the yawed base, where the angle to forward is the pitch. Up is negative: a target 10 degrees
// above gives -10.
void BehaviourHandlerTurretAttack::CalculateDesiredAngles(bool isNewMovement) {
    if (const AttackableObject* target = Target()) m_sight.aimPoint = AimPointOn(*target);
    const Vec3 direction = Math::Normalized(m_sight.aimPoint - (XRotNode ? *XRotNode : Object()).Position());
    const float yaw = YawTowards(direction);
    m_sight.ableToPointTowardTargetY = CanYawTo(yaw);

    const SceneObject& base = YRotNode && YRotNode->Parent() ? *YRotNode->Parent() : Object();
    const Vec3 local = glm::conjugate(Math::AngleAxis(yaw, Math::kUp) * base.Rotation()) * direction;
    const float pitch = Math::Angle(local, Math::kForward);
    SetDesiredAngles({.pitch = local.y > 0 ? -pitch : pitch, .yaw = yaw}, isNewMovement);
}

void BehaviourHandlerDestroyableSubTurret::Describe(Fields<BehaviourHandlerDestroyableSubTurret>& f) {
    f.Base<BehaviourHandlerTurretAttack>();
    FIELD(m_destructibleBodyPart);
}

void BehaviourHandlerDestroyableSubTurret::Init() {
    BehaviourHandlerTurretAttack::Init();
    m_isDestroyed = false;
    if (m_destructibleBodyPart) m_destructibleBodyPart->Initialize();
}

void BehaviourHandlerDestroyableSubTurret::SetDestroyed(bool destroyed) {
    m_isDestroyed = destroyed;
    if (destroyed && m_bWeaponActive) OnFinishShooting();  // a unit that halted for it drives on
}

// A destroyed turret stays in the pose it had, as Pose is not reached either.
void BehaviourHandlerDestroyableSubTurret::Update_Attacking(float dt) {
    if (!m_isDestroyed) BehaviourHandlerTurretAttack::Update_Attacking(dt);
}

// Ignored once destroyed, or the unit would halt for a turret that can no longer finish its
// bursts.
void BehaviourHandlerDestroyableSubTurret::HandleWaypointCommand_Weapon(const WaypointCommand& command) {
    if (!m_isDestroyed) BehaviourHandlerTurretAttack::HandleWaypointCommand_Weapon(command);
}
