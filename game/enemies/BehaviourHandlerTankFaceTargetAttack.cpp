/*
 * Runs a clip-driven attack that needs no aim cone: once the weapon is ready and able to fire, the
 * hull is told to stop and the attack begins. The countdown to clip and shot is held back until
 * the unit stands. After each burst the weapon is readied again or the attack finishes, and
 * listeners are told.
 */
#include "game/enemies/BehaviourHandlerTankFaceTargetAttack.h"

#include "engine/data/Fields.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/mission/scripting/WaypointCommand.h"

void BehaviourHandlerTankFaceTargetAttack::Describe(Fields<BehaviourHandlerTankFaceTargetAttack>& f) {
    f.Base<BehaviourHandlerAnimatedAttack>();
    OPERATION(OnAttackAnimFinished);
    OPERATION(OnSecondaryAttackAnimFinished);
}

void BehaviourHandlerTankFaceTargetAttack::HandleWaypointCommand_Weapon(const WaypointCommand& command) {
    BehaviourHandlerAnimatedAttack::HandleWaypointCommand_Weapon(command);
    if (command.fCommandParam == 0) return;  // preparing once more would turn the hull to the target for good

    m_eBehaviourState = EBehaviourState::PreparingAttack;
    if (!m_MovementBehaviour) return;
    // A unit that halts for a limited number of bursts keeps the facing mode it had.
    if (!StopWhenAttack) {
        m_MovementBehaviour->FaceTargetState = EFaceDir::TowardsTarget;
    } else if (command.fCommandParam == kEndlessBursts) {
        m_MovementBehaviour->FaceTargetState = EFaceDir::UnChanged;
    }
}

void BehaviourHandlerTankFaceTargetAttack::Update_Attacking(float dt) {
    switch (m_eBehaviourState) {
    case EBehaviourState::PreparingAttack: Process_PreparingAttacking(); break;
    case EBehaviourState::Attacking: TurnHullToTarget(m_MovementBehaviour); break;
    case EBehaviourState::Inactive: break;
    }
    // Only a unit that stops to attack waits here. One that fires on the move would otherwise
    // never get its countdown.
    const bool isBraking = StopWhenAttack && m_MovementBehaviour && m_MovementBehaviour->IsUnderWay();
    if (!isBraking) CountDownToClipAndShot(dt);
    Update_BehaviourState();
}

void BehaviourHandlerTankFaceTargetAttack::Process_PreparingAttacking() {
    TurnHullToTarget(m_MovementBehaviour);
    if (!IsReadyToShoot()) return;
    SelectTarget();
    if (!WeaponCanFire()) return;
    if (StopWhenAttack && m_MovementBehaviour) m_MovementBehaviour->SetTargetSpeedMultiplier(0);
    BeginAttack();
}

// The signal goes out last, so its listeners find the attack already finished or the weapon ready
// for the next burst.
void BehaviourHandlerTankFaceTargetAttack::OnShootBurst() {
    if (CountBurst()) {
        OnFinishShooting();
    } else {
        m_bWeaponActive = true;
        m_eWeaponState = EWeaponState::Idle;
    }
    OnShotFired.Emit();
}

void BehaviourHandlerTankFaceTargetAttack::FinishAnim(EBHWeaponType slot) {
    if (slot == WeaponType) m_eAnimState = EAnimState::Idle;
}
