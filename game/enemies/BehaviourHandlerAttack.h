#pragma once

#include <memory>

#include "engine/math/Math.h"
#include "game/enemies/BehaviourHandlerBase.h"

class AttackableObjectReference;
class BehaviourHandlerWaypointMovement;
class NPCWeapon;
enum class EWPCommand;

struct AttackLife {
    static constexpr int kEndlessBursts = -1;

    std::shared_ptr<AttackableObjectReference> m_TargetObjRef;
    Vec3 m_vAttackPosOnTarget;  // in the target's space
    int m_iNumBurstsToFire = 0;
    bool m_bWeaponActive = false;  // a weapon command is being carried out
    bool m_bSeeksNamed = false;    // that command names another unit than the target
};

// Fires one weapon of a unit: as many bursts as the command of its slot asks for, whenever the weapon is ready, at the
// unit that the command names or else at the walker. A pause does not stop it. Without a weapon it does nothing.
class BehaviourHandlerAttack : public BehaviourHandlerBase, public AttackLife {
public:
    static void Describe(Fields<BehaviourHandlerAttack>& f);
    static EWPCommand GetEWPCommandForWeaponType(EBHWeaponType slot);

    void OnCreated() override;
    void Init() override;
    void UnInit() override;
    void OnFrame(float dt) override;
    void ProcessCommand(const WaypointCommand& command) override;

    void SetNPCWeapon(NPCWeapon* weapon);
    bool WeaponActive() const { return m_bWeaponActive; }

    Ref<NPCWeapon> Weapon;
    EBHWeaponType WeaponType = EBHWeaponType::Primary;

protected:
    virtual void SelectTarget();
    virtual void Update_Attacking(float dt);
    virtual void HandleWaypointCommand_Weapon(const WaypointCommand& command);
    virtual void OnFinishShooting() { m_bWeaponActive = false; }

    bool IsReadyToShoot() const;  // it has been told to, and its weapon has cooled down
    bool WeaponCanFire();         // at the target
    bool HasBurstsLeft() const { return m_iNumBurstsToFire > 0 || m_iNumBurstsToFire == kEndlessBursts; }
    bool CountBurst() { return m_iNumBurstsToFire > 0 && --m_iNumBurstsToFire == 0; }  // whether it was the last

    AttackableObject* Target() const;                       // none unless it is in play
    Vec3 AimPointOn(const AttackableObject& target) const;  // in the world
    bool IsTargetInsideCone(float halfAngle) const;         // degrees about the unit's forward, seen from above
    // A unit without a movement handler stays as it stands.
    void TurnHullToTarget(BehaviourHandlerWaypointMovement* movement) const;
    static void DriveOn(BehaviourHandlerWaypointMovement* movement, bool hadHalted);

private:
    void TargetPlayer();

    bool m_bUsesThreatIndicator = false;  // the weapon's own setting, which holds against the walker only
};
