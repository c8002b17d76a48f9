#pragma once

#include "game/enemies/large/AttackableLargeEnemy.h"

class BehaviourHandlerMovementHoverToLand;
class SoundSource;

// The large enemies that have a habit of their own.

// A giant with bubbling tanks, which spits a skull and grows another.
class AttackableAshcolossus final : public AttackableLargeEnemy {
public:
    static constexpr float c_zDistanceWeaponSkull = 0.6f;  // metres that the new skull slides forward

    static void Describe(Fields<AttackableAshcolossus>& f);

    void Init(bool forceReinitMaterials) override;
    void OnReturnToPool() override;
    void OnFrame(float dt) override;

private:
    void ResetSkull();
    void StopBloodSounds();

    Ref<SceneObject> m_weaponSkull;
    float m_weaponSkullMoveForwardSpeed = 1;  // metres per second
    std::string m_BloodAudioID;               // a loop for each tank
    std::vector<Ref<SceneObject>> m_BloodTanks;

    float m_timerToMoveSkullForward = 0;  // seconds since the last shot
    std::vector<Ref<SoundSource>> m_AudioSrcBlood;
    Subscription m_shotFired;
};

// A flyer, which falls to the ground when it is shot down.
class AttackablePyrewing final : public AttackableLargeEnemy {
public:
    static void Describe(Fields<AttackablePyrewing>& f);

    AttackableLockType BaseType() const override { return AttackableLockType::Flying; }
    void Init(bool forceReinitMaterials) override;
    void OnKilled(const AttackInfo* attack) override;

private:
    Ref<BehaviourHandlerMovementHoverToLand> m_hoverToLand;
};

// A carrier, whose passengers die with it.
class AttackableGargantuanMawbeast final : public AttackableLargeEnemy {
public:
    static void Describe(Fields<AttackableGargantuanMawbeast>& f);

    void OnKilled(const AttackInfo* attack) override;
};

// A winged one: told to jump, it takes off or lands instead (BehaviourHandlerMovementXalvorn).
class AttackableXalvorn final : public AttackableLargeEnemy {
public:
    static void Describe(Fields<AttackableXalvorn>& f);

private:
    void Prepare_Jump(const WaypointCommand&) override {}
};

// A saw that spins up while its owner is ready for a duel.
class GrindhulkSaw final : public Component {
public:
    static void Describe(Fields<GrindhulkSaw>& f);

    void OnDisabled() override { m_speed = 0; }
    void OnLateFrame(float dt) override;

private:
    Ref<AttackableLargeEnemy> m_largeEnemy;
    Ref<SceneObject> m_disc, m_blurredDisc;  // they turn about their own y
    float m_idleSpinSpeed = 720;             // degrees per second
    float m_maxSpinSpeed = 2400;             // degrees per second
    float m_blurSpinSpeedScale = 0.2f;       // the blurred disc turns slower, or it would flicker
    float m_blurSpeedThreshold = 0.8f;

    float m_speed = 0;  // 0 idle to 1 full
    float m_angle = 0;  // degrees
};
