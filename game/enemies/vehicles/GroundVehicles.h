#pragma once

#include <optional>

#include "engine/core/Signal.h"
#include "engine/math/Curve.h"
#include "game/enemies/vehicles/AttackableGroundVehicle.h"

class Animator;
class BehaviourHandlerTurretAttack;
class BehaviourHandlerWaypointTiltMovement;
class NPCWeapon;

// A gun too big for its carriage: each shot throws the hull back, and the cannon further.
class AttackableMortarTank final : public AttackableGroundVehicle {
public:
    static void Describe(Fields<AttackableMortarTank>& f);

    NPCWeapon* GetMainWeapon() const { return m_mainNPCWeapon; }
    void Init(bool forceReinitMaterials) override;
    void OnReturnToPool() override;
    void OnFrame(float dt) override;

private:
    struct Recoil {
        Vec3 hullStart;
        Vec3 cannonStart;
        float timer = 0;  // seconds
    };

    void OnShotFired();
    void EndRecoil();
    void LowerCannon() const;

    Ref<NPCWeapon> m_mainNPCWeapon;
    Ref<SceneObject> m_canonTransform;  // at its parent's origin
    Curve m_shotMoveAnimCurve;          // metres back from where it was at the shot, over the recoil from 0 to 1
    Curve m_canonShotMoveAnimCurve;     // the same for the cannon; both should end at 0
    float m_ShotMoveAnimDuration = 1;   // seconds

    std::optional<Recoil> m_recoil;
    Subscription m_shot;
};

// A bike with a gun on its fork. It tells its Animator "Speed", "SpeedingUp", "Direction" and "Wheelie", and while it
// stands the gunner has the fork.
class AttackableMotorbike final : public AttackableGroundVehicle {
public:
    static void Describe(Fields<AttackableMotorbike>& f);

    AttackableLockType BaseType() const override { return AttackableLockType::GroundFastMover; }
    void Init(bool forceReinitMaterials) override;
    void OnFrame(float dt) override;

private:
    void Animate(const BehaviourHandlerWaypointTiltMovement& ride);
    void ShareFork(BehaviourHandlerWaypointTiltMovement& ride) const;
    void UpdateForkLocalAngle(BehaviourHandlerWaypointTiltMovement& ride) const;

    Ref<BehaviourHandlerWaypointTiltMovement> m_tiltMovementBehaviour;
    Ref<BehaviourHandlerTurretAttack> m_turretAttackBehaviour;
    bool m_ForceWheelie = false;

    Ref<Animator> m_animator;
    std::optional<bool> m_wheelie;  // decided at its first stop, for all its lives
};

// A buggy, whose front wheels fly off when it blows up.
class AttackableWarBuggy final : public AttackableGroundVehicle {
public:
    static void Describe(Fields<AttackableWarBuggy>& f);

    AttackableLockType BaseType() const override { return AttackableLockType::GroundFastMover; }
    void Init(bool forceReinitMaterials) override;
    void OnKilled(const AttackInfo* attack) override;

private:
    void ThrowWheel(SceneObject* wheel, Vec3 force) const;

    Ref<SceneObject> m_wheelTemplate;  // with a RigidBody and a Disappearing_PoolObject
    Ref<SceneObject> m_frontWheelLeft;
    Ref<SceneObject> m_frontWheelRight;
    float m_ExplosionForceMultiplier = 2;  // newtons for each point of the killing damage
    float m_explosionRandomMinFactor = 0.8f;
    float m_explosionRandomMaxFactor = 1.2f;
};
