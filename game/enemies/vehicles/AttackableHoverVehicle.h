#pragma once

#include "engine/scene/Layers.h"
#include "game/enemies/vehicles/AttackableVehicle.h"

class Animator;
class BehaviourHandlerFaceTargetAttack;
class BehaviourHandlerWaypointTiltMovement;

// A craft that hangs in the air. Guns send it spinning down nearby; shells and missiles throw it away, tumbling. It
// blows up where it lands.
class AttackableHoverVehicle : public AttackableVehicle {
public:
    enum class EDyingState { Not, Crashing_LightDamage, Crashing_HeavyDamage, Dead };

    static void Describe(Fields<AttackableHoverVehicle>& f);
    static bool IsHeavyDamage(const AttackInfo& attack);

    AttackableLockType BaseType() const override { return AttackableLockType::Flying; }
    EDyingState GetDyingState() const { return m_life.state; }
    void Init(bool forceReinitMaterials) override;
    void OnKilled(const AttackInfo* attack) override;
    void OnReturnToPool() override;
    void OnFrame(float dt) override;

    // Events of its clips.
    void OnAirDead() { m_life.state = EDyingState::Dead; }
    void Update_Dead() { DespawnNow(); }

protected:
    Ref<SceneObject> m_FirstExplosionTemplate;  // when it is hit

private:
    struct Life {
        EDyingState state = EDyingState::Not;
        Vec3 killedPosition;
        Vec3 crashPos;
        Vec3 spinAxis = Math::kUp;  // in its own axes
        float timeFallen = 0;       // seconds
    };

    void SetupLightCrash();
    void SetupHeavyCrash(const AttackInfo& attack);
    void Fall(float dt);
    void OnCrashDead();

    Ref<SceneObject> m_SecondExplosionTemplate;  // where it lands, with a blast
    LayerMask m_CollisionMask;                   // what it can land on
    bool m_EnableCrash = true;                   // or else it is gone at once
    float m_LightImpactCrashSpeed = 10;          // metres per second, both
    float m_HeavyImpactCrashSpeed = 20;
    float m_fCrashingRotationSpeed = 15;  // degrees per frame

    Life m_life;
    float m_fCrashingTotalTimer = 3;  // seconds; a fall that finds no ground takes as long as the last one did
};

// The Zovov strike craft. It banks through its Animator's "Direction", holds level while it attacks, and never falls:
// it bursts in the air, and the pieces fly on.
class AttackableSkyrazor final : public AttackableHoverVehicle {
public:
    static void Describe(Fields<AttackableSkyrazor>& f);

    void Init(bool forceReinitMaterials) override;
    void OnKilled(const AttackInfo* attack) override;
    void OnReturnToPool() override;
    void OnFrame(float dt) override;

private:
    void Bank();
    void LevelOut(float dt);

    float m_explosionDebrisVelocityForce = 3;

    Ref<Animator> m_animator;
    Ref<BehaviourHandlerFaceTargetAttack> m_attackBehaviour;
    Ref<BehaviourHandlerWaypointTiltMovement> m_tiltMovementBehaviour;
};
