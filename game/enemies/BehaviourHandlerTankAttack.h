#pragma once

#include "engine/core/Signal.h"
#include "game/enemies/BehaviourHandlerAttack.h"

struct TankAttackLife {
    enum class EBehaviourState { Inactive, PreparingAttack, Attacking };

    EBehaviourState m_eBehaviourState = EBehaviourState::Inactive;
    float m_RotateCanonTimer = 0;  // how far the cannon has turned; 1 is there
    Vec3 m_CannonStartRotEuler;    // both are directions in the world
    Vec3 m_TargetCannonRotEuler;
};

// The attack of a tank without a turret: it turns its hull to the target, raises the cannon, and fires when both are
// near enough.
class BehaviourHandlerTankAttack : public BehaviourHandlerAttack, public TankAttackLife {
public:
    static void Describe(Fields<BehaviourHandlerTankAttack>& f);

    void OnLoaded() override;
    void Init() override;
    void UnInit() override;

protected:
    void Update_Attacking(float dt) override;
    void HandleWaypointCommand_Weapon(const WaypointCommand& command) override;
    void OnFinishShooting() override;
    virtual void Update_BehaviourState();
    virtual void Process_PreparingAttacking(float dt);
    virtual void OnBeginAttack() {}

private:
    void PrepareAttack();
    void OnShootBurst();
    void RestartCannonTurn();
    void CalculateCannonTargetXRotation();
    void UpdateWeaponXRot(float dt);
    bool WeaponXRotIsCorrect() const;

    bool stopWhenAttack = true;
    float acceptableAngleShot = 15;  // degrees to either side
    Ref<SceneObject> weaponXRotTransform;
    float weaponXRotMin = -5;  // degrees; below 0 is up. They bound the pitch, and also how far off it may be to fire.
    float weaponXRotMax = 5;
    bool shootingInArc = false;  // along the flight of the weapon's ProjectileBomb

    Ref<BehaviourHandlerWaypointMovement> m_MovementBehaviour;
    Quat m_cannonAtRest;
    Subscription m_burst;
};
