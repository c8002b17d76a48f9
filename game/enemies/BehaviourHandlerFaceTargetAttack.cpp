/*
 * Runs an attack for which the whole unit turns. A weapon command puts it into the preparing
 * state, and each update then turns it to the target until the weapon is ready and the target is
 * inside the cone. The end of a burst either readies the weapon for the next one or finishes the
 * attack. The clip-end events tell the waypoint sequencer that the command is done, once no bursts
 * remain.
 */
#include "game/enemies/BehaviourHandlerFaceTargetAttack.h"

#include "engine/data/Fields.h"
#include "game/enemies/AttackableWaypointNPC.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/mission/scripting/WaypointCommandSequencer.h"

void BehaviourHandlerFaceTargetAttack::Describe(Fields<BehaviourHandlerFaceTargetAttack>& f) {
    f.Base<BehaviourHandlerAnimatedAttack>();
    FIELD(m_acceptableAngleShot);
    OPERATION(OnAttackAnimFinished);
    OPERATION(OnSecondaryAttackAnimFinished);
    OPERATION(OnTertiaryAttackAnimFinished);
    OPERATION(OnQuaternaryAttackAnimFinished);
}

// The facing set here is a start value: straight ahead, or towards a freshly selected target if
// the unit halts. While it prepares, the updates replace it as long as there is a target.
void BehaviourHandlerFaceTargetAttack::HandleWaypointCommand_Weapon(const WaypointCommand& command) {
    BehaviourHandlerAnimatedAttack::HandleWaypointCommand_Weapon(command);
    if (command.fCommandParam == 0) return;

    m_eBehaviourState = EBehaviourState::PreparingAttack;
    if (!m_MovementBehaviour) return;
    Vec3 facing = Object().Forward();
    if (StopWhenAttack) {
        m_MovementBehaviour->SetTargetSpeedMultiplier(0);
        SelectTarget();
        if (const AttackableObject* target = Target())
            facing = Math::Normalized(target->GetPosition() - Object().Position());
    }
    m_MovementBehaviour->Face(facing);
}

void BehaviourHandlerFaceTargetAttack::Update_Attacking(float dt) {
    switch (m_eBehaviourState) {
    case EBehaviourState::PreparingAttack: Process_PreparingAttacking(); break;
    case EBehaviourState::Attacking: UpdateTargetToFacePos(); break;
    case EBehaviourState::Inactive:
        if (HasBurstsLeft()) UpdateTargetToFacePos();
        break;
    }
    CountDownToClipAndShot(dt);
    Update_BehaviourState();
}

// The target is selected before the cone test, so that the test judges the new target and not the
// last one. Turning goes on even while the weapon is not ready.
void BehaviourHandlerFaceTargetAttack::Process_PreparingAttacking() {
    if (IsReadyToShoot()) {
        SelectTarget();
        if (WeaponCanFire() && TargetIsInsideFacingAngle()) BeginAttack();
    }
    UpdateTargetToFacePos();
}

void BehaviourHandlerFaceTargetAttack::UpdateTargetToFacePos() {
    const AttackableObject* target = Target();
    if (target && m_MovementBehaviour)
        m_MovementBehaviour->Face(Math::Normalized(AimPointOn(*target) - Weapon->Object().Position()));
}

void BehaviourHandlerFaceTargetAttack::OnShootBurst() {
    if (CountBurst()) return OnFinishShooting();
    if (m_iNumBurstsToFire == 0) return;
    m_bWeaponActive = true;
    m_eWeaponState = EWeaponState::Idle;
}

void BehaviourHandlerFaceTargetAttack::OnFinishShooting() {
    BehaviourHandlerAnimatedAttack::OnFinishShooting();
    const AttackableObject* target = Target();
    if (target && m_MovementBehaviour)
        m_MovementBehaviour->TargetFaceDir = Math::Normalized(AimPointOn(*target) - Object().Position());
}

// The clip may end between two bursts. The slot then goes idle, but the command is reported as
// finished only at a burst count of 0, or the sequence would move on too early.
void BehaviourHandlerFaceTargetAttack::FinishAnim(EBHWeaponType slot) {
    if (slot != WeaponType) return;
    m_eAnimState = EAnimState::Idle;
    auto* unit = Object().Get<AttackableWaypointNPC>();
    if (auto* sequence = unit && IsInactive() ? unit->GetWaypointCommandSequencer() : nullptr)
        sequence->OnCurrentWaypointCommandFinished(GetEWPCommandForWeaponType(slot));
}
