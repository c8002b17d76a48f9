#pragma once

#include "game/enemies/BehaviourHandlerAnimatedAttack.h"

// The attack of a unit that aims with its whole body: it halts or goes on, turns to the target, and begins once that is
// in front of it.
class BehaviourHandlerFaceTargetAttack : public BehaviourHandlerAnimatedAttack {
public:
    static void Describe(Fields<BehaviourHandlerFaceTargetAttack>& f);

    bool IsInactive() const { return m_iNumBurstsToFire == 0; }
    bool TargetIsInsideFacingAngle() const { return IsTargetInsideCone(m_acceptableAngleShot); }

    // Events at the end of the attack clips. Every handler hears all four, and acts on that of its own slot.
    virtual void OnAttackAnimFinished() { FinishAnim(EBHWeaponType::Primary); }
    virtual void OnSecondaryAttackAnimFinished() { FinishAnim(EBHWeaponType::Secondary); }
    virtual void OnTertiaryAttackAnimFinished() { FinishAnim(EBHWeaponType::Tertiary); }
    virtual void OnQuaternaryAttackAnimFinished() { FinishAnim(EBHWeaponType::Quaternary); }

protected:
    void Update_Attacking(float dt) override;
    void HandleWaypointCommand_Weapon(const WaypointCommand& command) override;
    void OnFinishShooting() override;
    void Process_PreparingAttacking() override;
    void OnShootBurst() override;
    void UpdateTargetToFacePos();

private:
    void FinishAnim(EBHWeaponType slot);

    float m_acceptableAngleShot = 15;  // degrees to either side
};
