/*
 * Carries out the weapon commands of one slot. ProcessCommand picks out the slot's command, which
 * sets the number of bursts and the target's ID; from then on each frame goes through
 * Update_Attacking, which waits for the weapon, chooses a target, asks whether the weapon can fire
 * at it, fires and counts. The target ID and the stay-on-target flag belong to the unit, so its
 * attack handlers share them, while each handler keeps its own target reference.
 */
#include "game/enemies/BehaviourHandlerAttack.h"

#include "engine/data/Fields.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "game/player/Player.h"

void BehaviourHandlerAttack::Describe(Fields<BehaviourHandlerAttack>& f) {
    f.Base<BehaviourHandlerBase>();
    FIELD(Weapon);
    FIELD(WeaponType);
}

EWPCommand BehaviourHandlerAttack::GetEWPCommandForWeaponType(EBHWeaponType slot) {
    switch (slot) {
    case EBHWeaponType::Primary: break;
    case EBHWeaponType::Secondary: return EWPCommand::SecondaryWeapon;
    case EBHWeaponType::Tertiary: return EWPCommand::TertiaryWeapon;
    case EBHWeaponType::Quaternary: return EWPCommand::QuaternaryWeapon;
    }
    // Primary comes here, and so does a value outside the enum.
    return EWPCommand::PrimaryWeapon;
}

void BehaviourHandlerAttack::OnCreated() { m_Attackable = Object().Get<AttackableObject>(); }

void BehaviourHandlerAttack::Init() {
    BehaviourHandlerBase::Init();
    if (Weapon) Weapon->Init(m_Attackable);
    m_iNumBurstsToFire = 0;
    m_bWeaponActive = false;
    SetNPCWeapon(Weapon);
}

void BehaviourHandlerAttack::UnInit() {
    BehaviourHandlerBase::UnInit();
    AttackLife::operator=({});
    // Targeting switches the weapon's flag on and off. Init reads it as the weapon's own setting,
    // so it has to be put back before the next life.
    if (Weapon) Weapon->UseThreatIndicator = m_bUsesThreatIndicator;
}

void BehaviourHandlerAttack::SetNPCWeapon(NPCWeapon* weapon) {
    Weapon = weapon;
    m_bUsesThreatIndicator = weapon && weapon->UseThreatIndicator;
}

void BehaviourHandlerAttack::OnFrame(float dt) {
    BehaviourHandlerBase::OnFrame(dt);
    // The check lets Update_Attacking and what it calls use Weapon without testing it again.
    if (Weapon) Update_Attacking(dt);
}

void BehaviourHandlerAttack::ProcessCommand(const WaypointCommand& command) {
    BehaviourHandlerBase::ProcessCommand(command);
    if (Weapon && command.eWaypointCommand == GetEWPCommandForWeaponType(WeaponType))
        HandleWaypointCommand_Weapon(command);
}

void BehaviourHandlerAttack::HandleWaypointCommand_Weapon(const WaypointCommand& command) {
    m_iNumBurstsToFire = Math::RoundToInt(command.fCommandParam);
    // The count is already 0 here, so an override of OnFinishShooting finds no bursts left. The
    // unit's target ID stays as it was.
    if (command.fCommandParam == 0) return OnFinishShooting();

    m_bWeaponActive = true;
    // The unit tells of a new target only once, and it may have other weapons, which ask first.
    const AttackableObject* target = Target();
    // If this handler aims at a unit called A and the command names B, the flag makes SelectTarget
    // look for B even when another weapon has already used up the news. Without a current target
    // it is not needed, since SelectTarget then searches anyway.
    m_bSeeksNamed = target && !command.sTargetIDParam.empty() && target->UnitID != command.sTargetIDParam;
    m_Attackable->SetTargetID(command.sTargetIDParam);
    m_Attackable->SetStayOnTargetAttack(command.bCommandObjParam2);
    const bool atPlayer = !m_Attackable->IsFriendly() && command.sTargetIDParam.empty();
    Weapon->UseThreatIndicator = atPlayer && m_bUsesThreatIndicator;
}

void BehaviourHandlerAttack::Update_Attacking(float) {
    if (!IsReadyToShoot()) return;
    SelectTarget();
    if (!WeaponCanFire()) return;
    Weapon->Fire();
    // Only bursts that were fired are counted. A count of 2 goes to 1 and then to 0, which
    // finishes; -1 is not counted down and lasts until another command.
    if (CountBurst()) OnFinishShooting();
}

void BehaviourHandlerAttack::SelectTarget() {
    AttackableObject& unit = *m_Attackable;
    const std::string& targetID = unit.TargetID();
    // With no active unit of that ID left, there is nothing to stay on.
    if (unit.GetStayOnTargetAttack() && AttackableObjectManager::GetActiveObjectCountWithID(targetID) == 0)
        unit.SetStayOnTargetAttack(false);

    if (targetID.empty()) {
        if (unit.IsFriendly()) {
            Weapon->UseThreatIndicator = false;
        } else {
            // Asked for before each burst, so the reference follows a change of walker. A friendly
            // unit without a named target keeps the reference it has.
            TargetPlayer();
        }
    } else if (!Target() || unit.TargetHasChanged() || m_bSeeksNamed) {
        m_bSeeksNamed = false;
        if (AttackableRef named = AttackableObjectManager::GetRandomObjectRefWithID(targetID)) {
            m_TargetObjRef = std::move(named);
            Weapon->UseThreatIndicator = false;
        } else if (!unit.IsFriendly()) {
            // The walker then counts as a valid target, so the name is not looked up again until
            // one of the conditions above holds.
            TargetPlayer();
        }
    }
    if (const AttackableObject* target = Target()) {
        // Kept in the target's own space, so that AimPointOn still follows it when it moves or
        // turns between shots.
        m_vAttackPosOnTarget = target->GetLocalTargetPoint();
    } else {
        m_TargetObjRef = nullptr;  // or it would come back to life as whatever the pool makes of it next
    }
}

void BehaviourHandlerAttack::TargetPlayer() {
    const Player* walker = Game::GetWalker();
    m_TargetObjRef = walker ? walker->GetRef() : nullptr;
    // Brings back the weapon's own setting, which a named target may have switched off.
    Weapon->UseThreatIndicator = m_bUsesThreatIndicator;
}

bool BehaviourHandlerAttack::IsReadyToShoot() const { return m_bWeaponActive && Weapon && Weapon->IsReady(); }

bool BehaviourHandlerAttack::WeaponCanFire() { return Weapon->CanFire(m_TargetObjRef, m_vAttackPosOnTarget); }

AttackableObject* BehaviourHandlerAttack::Target() const { return UnitOf(m_TargetObjRef); }

Vec3 BehaviourHandlerAttack::AimPointOn(const AttackableObject& target) const {
    return target.Object().PointToWorld(m_vAttackPosOnTarget);
}

bool BehaviourHandlerAttack::IsTargetInsideCone(float halfAngle) const {
    const AttackableObject* target = Target();
    if (!target) return false;
    const Vec3 toTarget = target->GetPosition() - Object().Position();
    // The angle is taken to either side, so a halfAngle of 30 spans 60 degrees in all; exactly 30
    // is outside.
    return std::abs(ZRMath::XZAngleBetweenVectors(Object().Forward(), toTarget)) < halfAngle;
}

void BehaviourHandlerAttack::TurnHullToTarget(BehaviourHandlerWaypointMovement* movement) const {
    const AttackableObject* target = Target();
    if (!target || !movement) return;
    // Flattened to the horizontal, so that a higher or lower target does not tilt the hull.
    movement->Face(Math::Normalized(Math::ProjectOnPlane(AimPointOn(*target) - Object().Position(), Math::kUp)));
}

void BehaviourHandlerAttack::DriveOn(BehaviourHandlerWaypointMovement* movement, bool hadHalted) {
    if (!movement) return;
    // A unit that did not halt keeps the multiplier it has, which something else may have set.
    if (hadHalted) movement->SetTargetSpeedMultiplier(1);
    movement->FaceTargetState = EFaceDir::Forward;
}
