#pragma once

#include "engine/core/Signal.h"
#include "game/enemies/BehaviourHandlerAnimatedAttack.h"

// The attack of a heavy hull with an attack clip: it comes to a standstill first, and fires wherever it points by then.
class BehaviourHandlerTankFaceTargetAttack : public BehaviourHandlerAnimatedAttack {
public:
    static void Describe(Fields<BehaviourHandlerTankFaceTargetAttack>& f);

    // Events at the end of the attack clips of the first two slots.
    void OnAttackAnimFinished() { FinishAnim(EBHWeaponType::Primary); }
    void OnSecondaryAttackAnimFinished() { FinishAnim(EBHWeaponType::Secondary); }

    Signal<> OnShotFired;  // after each burst

protected:
    void Update_Attacking(float dt) override;
    void HandleWaypointCommand_Weapon(const WaypointCommand& command) override;
    void Process_PreparingAttacking() override;
    void OnShootBurst() override;

private:
    void FinishAnim(EBHWeaponType slot);
};
