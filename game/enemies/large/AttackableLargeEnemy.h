#pragma once

#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "game/enemies/AttackableWaypointNPC.h"
#include "game/enemies/Leap.h"

class Animator;
class BehaviourHandlerWaypointMovement;
class HUDThreatIndicator;
class MeleeEnemy;
class NPCWeapon;
class ParticleEmitter;

// A monster or a war machine. Its path's commands let it offer or force a duel, and jump to the next waypoint. It dies
// with a clip, and then explodes or dissolves.
class AttackableLargeEnemy : public AttackableWaypointNPC {
public:
    enum class EState { Active, Melee, Dying, Jumping };

    static constexpr float kDuelHitPoints = 300;  // which outside fire cannot take while it duels

    static void Describe(Fields<AttackableLargeEnemy>& f);

    AttackableLockType BaseType() const override { return AttackableLockType::LargeUnit; }
    void Init(bool forceReinitMaterials) override;
    void OnSpawn(Spawner& spawner) override;
    void ProcessCommand(const WaypointCommand& command) override;
    void OnAttacked_Internal(AttackInfo& attack, bool bAllowHitFlash, bool ResistancesAlreadyApplied,
                             bool ignoreArmorBuff) override;
    void OnKilled(const AttackInfo* attack) override;
    Vec3 GetPosition() const override;  // in a duel, that of its hips
    Vec3 GetExplosionPos() const;

    EState GetState() const { return m_life.state; }
    bool IsInMelee() const { return m_life.state == EState::Melee; }
    bool IsInMeleeOrMeleeable() const { return m_life.meleeIndicator || IsInMelee(); }
    HUDThreatIndicator* GetMeleeIndicator() const { return m_life.meleeIndicator; }
    MeleeEnemy* GetMeleeEnemy() const { return m_MeleeEnemy; }
    void EndMelee();  // by the duel; only now does it die of the duel's blows
    void ReleaseMeleeIndicator();
    void ResetParticlesOnMeleeCameraCut();

    void SetSmokeState(bool enabled);
    void HideObjectsOnDeath(bool hidden);
    static void SetColliderEnabledRecursively(const SceneObject& node, bool toggle);

    void OnReturnToPool() override;
    void OnDisabled() override;
    void OnFrame(float dt) override;

    Signal<> OnMeleeForceStart;

    Ref<NPCWeapon> m_PrimaryWeapon;
    Ref<SceneObject> m_MeleeIndicatorAttach;

protected:
    virtual void Prepare_Jump(const WaypointCommand& command);
    virtual float GetFuryPercentage() const { return 0; }

private:
    struct Life {
        EState state = EState::Active;
        Ref<HUDThreatIndicator> meleeIndicator;
        bool meleeAllowed = false;
        bool isJoustingMelee = false;
        bool forceMelee = false;
        float meleeIndicatorTimer = 1;  // seconds until it forces the duel

        Leap jump;
        float deathTimer = 0;  // from 1 down to 0
        bool dissolveOnDeath = false;
        bool explodeOnDeathAnimCompleted = false;
        std::string stateWhenKilled;   // of its animator
        float waitedForDeathAnim = 0;  // seconds
    };

    void HandleWaypointCommand_Melee(const WaypointCommand& command);
    void EnterMelee();
    void UpdateMeleeOffer(float dt);
    void UpdateForcing(float dt);
    void UpdateJump(float dt);
    void UpdateDying(float dt);
    bool HasDeathAnimEnded(float dt);
    void Dissolve();
    void Explode();
    void SetHandlersEnabled(bool enabled);

    std::string m_DeathDecal;
    Ref<SceneObject> m_ExplosionTemplate;   // without one the body lies for 4 s
    Ref<SceneObject> m_WreckageTemplate;    // a Wreckage, in which the body flies apart when it explodes
    bool m_ExplodeAfterDeathAnim = false;   // or else it dissolves
    bool m_ExplodeAfterMeleeDeath = false;  // the same, for a death in a duel
    Ref<SceneObject> m_ExplosionTransform;
    std::vector<Ref<ParticleEmitter>> m_SmokeParticles;  // while it lives
    std::vector<Ref<SceneObject>> m_HideObjectsOnDeath;

    Ref<Animator> m_Animator;
    Ref<MeleeEnemy> m_MeleeEnemy;
    Ref<BehaviourHandlerWaypointMovement> m_MovementBehaviour;
    Ref<SceneObject> m_Hips;
    bool m_disabledColliders = false;  // until its next Init
    Life m_life;
};
