/*
 * Aims and fires a cannon that is fixed sideways to its hull. A weapon command selects a target
 * and starts a cannon turn; each update then turns the hull and, until both bearings fit, the
 * cannon. The shot moves the state from preparing to attacking, and the weapon's burst signal
 * brings it back to preparing or ends the attack. The cannon turn runs from a stored start
 * direction to a stored target direction, so both must be renewed whenever the target changes.
 */
#include "game/enemies/BehaviourHandlerTankAttack.h"

#include "engine/data/Fields.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/shots/ProjectileBomb.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/mission/scripting/WaypointCommand.h"

namespace tank_attack {
constexpr float kCannonTurnRate = 0.7f;  // share of its way, per second
}

void BehaviourHandlerTankAttack::Describe(Fields<BehaviourHandlerTankAttack>& f) {
    f.Base<BehaviourHandlerAttack>();
    FIELD(stopWhenAttack);
    FIELD(acceptableAngleShot);
    FIELD(weaponXRotTransform);
    FIELD(weaponXRotMin);
    FIELD(weaponXRotMax);
    FIELD(shootingInArc);
}

// Taken before the cannon has been turned, since UnInit puts it back to this pose for the next
// life.
void BehaviourHandlerTankAttack::OnLoaded() {
    if (weaponXRotTransform) m_cannonAtRest = weaponXRotTransform->LocalRotation();
}

void BehaviourHandlerTankAttack::Init() {
    m_eBehaviourState = EBehaviourState::Inactive;
    m_MovementBehaviour = Object().Get<BehaviourHandlerWaypointMovement>();
    if (Weapon) m_burst = Weapon->OnBurstFired.Listen([this] { OnShootBurst(); });
    BehaviourHandlerAttack::Init();
}

void BehaviourHandlerTankAttack::UnInit() {
    BehaviourHandlerAttack::UnInit();
    TankAttackLife::operator=({});
    if (weaponXRotTransform) weaponXRotTransform->SetLocalRotation(m_cannonAtRest);
}

// RestartCannonTurn comes last because it aims at the target that PrepareAttack has just selected.
// A parameter of 0 prepares nothing.
void BehaviourHandlerTankAttack::HandleWaypointCommand_Weapon(const WaypointCommand& command) {
    BehaviourHandlerAttack::HandleWaypointCommand_Weapon(command);
    if (command.fCommandParam != 0) {
        PrepareAttack();
        if (m_MovementBehaviour)
            m_MovementBehaviour->FaceTargetState = stopWhenAttack ? EFaceDir::TowardsTarget : EFaceDir::UnChanged;
    }
    RestartCannonTurn();
}

void BehaviourHandlerTankAttack::PrepareAttack() {
    m_eBehaviourState = EBehaviourState::PreparingAttack;
    SelectTarget();
}

void BehaviourHandlerTankAttack::Update_Attacking(float dt) {
    switch (m_eBehaviourState) {
    case EBehaviourState::PreparingAttack: Process_PreparingAttacking(dt); break;
    case EBehaviourState::Attacking: TurnHullToTarget(m_MovementBehaviour); break;
    case EBehaviourState::Inactive: break;
    }
    Update_BehaviourState();
}

// Catches bursts that are left while the state is Inactive. The new preparation is first processed
// on the next update, as the switch has already run.
void BehaviourHandlerTankAttack::Update_BehaviourState() {
    if (m_eBehaviourState == EBehaviourState::Inactive && HasBurstsLeft()) PrepareAttack();
}

// As long as either bearing is off, the cannon keeps turning and no shot is tried. If both fit but
// the weapon cannot fire yet, the cannon holds still and the test is repeated on the next frame.
// The hull turns in each of these cases.
void BehaviourHandlerTankAttack::Process_PreparingAttacking(float dt) {
    if (m_bWeaponActive && stopWhenAttack && m_MovementBehaviour) m_MovementBehaviour->SetTargetSpeedMultiplier(0);

    // It would wait for ever for a target that has died since it took aim.
    if (IsReadyToShoot() && !Target()) {
        SelectTarget();
        RestartCannonTurn();
    }
    if (IsReadyToShoot()) {
        if (!IsTargetInsideCone(acceptableAngleShot) || !WeaponXRotIsCorrect()) {
            UpdateWeaponXRot(dt);
        } else if (WeaponCanFire()) {
            Weapon->Fire();
            m_eBehaviourState = EBehaviourState::Attacking;
            OnBeginAttack();
        }
    }
    TurnHullToTarget(m_MovementBehaviour);
}

// After the last burst the attack ends; with bursts left it selects a target again. The cannon
// turn starts over in either case, because the target may have changed or moved.
void BehaviourHandlerTankAttack::OnShootBurst() {
    if (CountBurst()) {
        OnFinishShooting();
    } else if (HasBurstsLeft()) {
        m_bWeaponActive = true;
        PrepareAttack();
    }
    RestartCannonTurn();
}

void BehaviourHandlerTankAttack::OnFinishShooting() {
    BehaviourHandlerAttack::OnFinishShooting();
    m_eBehaviourState = EBehaviourState::Inactive;
    DriveOn(m_MovementBehaviour, stopWhenAttack);
}

// Starts from where the cannon points now, so a restart in mid-turn causes no jump.
void BehaviourHandlerTankAttack::RestartCannonTurn() {
    if (!weaponXRotTransform) return;
    m_RotateCanonTimer = 0;
    m_CannonStartRotEuler = weaponXRotTransform->Forward();
    CalculateCannonTargetXRotation();
}

// For a bomb the bearing is the launch velocity of its arc, otherwise the straight line to the aim
// point. Its length is left as it is, so users must normalise it where that matters. Without a
// target the last bearing stays.
void BehaviourHandlerTankAttack::CalculateCannonTargetXRotation() {
    const AttackableObject* target = Target();
    if (!target) return;
    const Vec3 from = weaponXRotTransform->Position(), at = AimPointOn(*target);
    const SceneObject* shell = Weapon->ProjectileTemplate;
    const ProjectileBomb* bomb = shootingInArc && shell ? shell->Get<ProjectileBomb>() : nullptr;
    m_TargetCannonRotEuler =
        bomb ? Projectile::GetVelocityForShot(from, at, target->GetVelocity(), bomb->Gravity, bomb->TargetHeightAdjust,
                                              bomb->BaseTrajectoryHeight, bomb->HeightScaleByRange)
                   .velocity
             : at - from;
}

// The timer grows by 0.7 per second, so a whole turn takes about 1.4 seconds however wide it is.
void BehaviourHandlerTankAttack::UpdateWeaponXRot(float dt) {
    if (!Target() || !weaponXRotTransform) return;
    m_RotateCanonTimer += tank_attack::kCannonTurnRate * dt;
    const Vec3 direction =
        Math::Slerp(m_CannonStartRotEuler, Math::Normalized(m_TargetCannonRotEuler), m_RotateCanonTimer);
    // DeltaAngle makes the angle signed, which the clamp needs: 350 degrees becomes -10, and
    // limits of -5 and 5 then make it -5. Unsigned, it would be clamped to 5, the wrong way.
    const float pitch = Math::DeltaAngle(0, Math::ToEuler(Math::LookRotation(direction)).x);
    weaponXRotTransform->SetLocalRotation(
        Math::AngleAxis(Math::Clamp(pitch, weaponXRotMin, weaponXRotMax), Math::kRight));

    // The turn is over, and either of the two has moved on since it began: the old bearing would never fit.
    if (m_RotateCanonTimer >= 1 && !WeaponXRotIsCorrect()) RestartCannonTurn();
}

// Measures how far the wanted bearing lies from the cannon's own forward, up or down only;
// sideways is left to the hull's cone test. With limits of -5 and 5 an error of 4 passes and one
// of exactly 5 does not. Without a cannon node only the hull decides.
bool BehaviourHandlerTankAttack::WeaponXRotIsCorrect() const {
    if (!weaponXRotTransform) return true;
    const float error =
        ZRMath::ZYAngleBetweenVectors(Math::kForward, weaponXRotTransform->DirectionToLocal(m_TargetCannonRotEuler));
    return error > weaponXRotMin && error < weaponXRotMax;
}
