#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "game/enemies/BehaviourHandlerAttack.h"

struct AnimatedAttackLife {
    enum class EBehaviourState { Inactive, PreparingAttack, Attacking };
    enum class EAnimState { Idle, PrepareAnimation, Active };
    enum class EWeaponState { Idle, PreparingShooting, Active };

    EBehaviourState m_eBehaviourState = EBehaviourState::Inactive;
    EAnimState m_eAnimState = EAnimState::Idle;
    EWeaponState m_eWeaponState = EWeaponState::Idle;
    float m_fAnimDelayTimer = 0;    // seconds
    float m_fWeaponDelayTimer = 0;  // seconds
};

// The base of attacks with a clip. It starts warning, clip and weapon so that the shot leaves WeaponDelay into the
// clip, and prepares the next attack when both the burst and the clip are over. The clip must say so with the event of
// the handler's slot.
class BehaviourHandlerAnimatedAttack : public BehaviourHandlerAttack, public AnimatedAttackLife {
public:
    static void Describe(Fields<BehaviourHandlerAnimatedAttack>& f);

    void Init() override;
    void UnInit() override;

    std::string AnimTrigger = "Attack";
    float WeaponDelay = 0;  // seconds from the start of the clip to the shot
    bool StopWhenAttack = true;

protected:
    void OnFinishShooting() override;
    virtual void Update_BehaviourState();
    virtual void Process_PreparingAttacking() = 0;
    virtual void OnBeginAttack() {}
    virtual void OnBeginAttackAnim();
    virtual void OnShootBurst() = 0;  // the weapon has fired its last shot

    void BeginAttack();  // after the weapon has agreed to fire
    void CountDownToClipAndShot(float dt);

    Ref<BehaviourHandlerWaypointMovement> m_MovementBehaviour;  // none on a unit that stands where it was put

private:
    Subscription m_burst;
};
