#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/enemies/AttackableWaypointNPC.h"
#include "game/enemies/Leap.h"
#include "game/enemies/infantry/SmallHumanoidDestination.h"

class Collider;
class CustomSpawnLocationData;
class NavigationAgent;
class NPCWeapon;
class RigidBody;
class ZRKeyframeAnim;

// A foot soldier. He has no behaviour handlers: he follows his spawner's path, takes cover, aims and fires by himself,
// with one state for his feet and one for his weapon. docs/infantry.md lists the clips and bones that he needs.
class AttackableSmallHumanoid : public AttackableWaypointNPC {
public:
    enum class EMovementState {
        PreparingToMove,  // waits for his clip to end, and for a place in cover if he wants one
        WaypointFollowing,
        Pathfinding,
        Holding,
        Jumping,
        StandingStillAtSpawn,  // in a carrier
        JumpOutOfVehicle,
        None,  // dying, or in the pool
    };
    enum class EBehaviourState { Idle, PrepareAttack, Attacking, Dying };

    static void Describe(Fields<AttackableSmallHumanoid>& f);

    void Init(bool forceReinitMaterials) override;
    void OnSpawn(Spawner& spawner) override;
    void OnFrame(float dt) override;
    void ProcessCommand(const WaypointCommand& command) override;
    void OnAttacked(AttackInfo& attack) override;
    void ApplyArmorBuff(AttackInfo& attack) override;
    void OnKilled(const AttackInfo* attack) override;
    void OnReturnToPool() override;
    void HandleQuestEvent() override;
    AttackableLockType BaseType() const override { return AttackableLockType::GroundTroop; }
    bool IsSmallInfantry() const override { return true; }
    bool BurstsOnDeath() const override { return ExplosionTemplate != nullptr; }

    void StopAttacking();
    void StopAttacking(SceneObject* /*target*/, const std::string& /*data*/) { StopAttacking(); }  // on a key event
    EMovementState GetMovementState() const { return m_soldier.movement; }
    EBehaviourState GetBehaviourState() const { return m_soldier.behaviour; }
    bool HasBurstsLeft() const { return m_soldier.burstsToFire > 0 || m_soldier.burstsToFire == kEndlessBursts; }

    // As a carrier's passenger; the first comes before OnSpawn.
    void SetUnitToWaitAtSpawn(CustomSpawnLocationData& location, int index, float zOffset);
    void SetAllowedToStartMovingFromSpawn(bool allowed) { m_soldier.seat.mayLeave = allowed; }
    bool GetAllowedToStartMovingFromSpawn() const { return m_soldier.seat.mayLeave; }
    void SetTimeBeforeMovingFromSpawn(float seconds) { m_soldier.seat.delay = seconds; }
    bool IsCurrentlyInVehicle() const { return m_soldier.inVehicle; }  // then a buff shields him from blasts only
    void SetCurrentlyInVehicle(bool inVehicle) { m_soldier.inVehicle = inVehicle; }

    Ref<NPCWeapon> PrimaryWeapon;  // none: the one on his own object
    float WeaponFireDelay = 0;     // seconds from the start of an attack to the shot, or to its warning
    float AttackAnimDelay = 0;     // seconds from the start of an attack, or the end of its warning, to the clip
    Ref<NPCWeapon> SecondaryWeapon;
    float SecondaryWeaponFireDelay = 0;  // seconds
    float SecondaryAttackAnimDelay = 0;  // seconds
    float WalkCycleSpeedScale = 2;       // the walk clip's speed for each metre per second
    float MinWalkSpeed = 4.5f;           // metres per second; each life draws its own
    float MaxWalkSpeed = 6;
    Ref<Collider> AttackCollider;        // on an object of its own, which follows his hips
    Ref<Collider> RigidBodyCollider;     // what his body falls on
    Ref<SceneObject> ExplosionTemplate;  // takes the body's place in a third of all deaths
    std::string JumpAudioID;             // on landing

protected:
    static constexpr int kNoClip = -1;
    static constexpr int kEndlessBursts = -1;

    // On his feet, or on one knee as every second man of a squad. A kind without clips for that has the same for both.
    struct Stance {
        int walkToAttack = kNoClip, attackIdle = kNoClip, attack = kNoClip, flinch = kNoClip;
    };

    struct Clips {
        int walk = kNoClip, secondaryAttack = kNoClip, jump = kNoClip;
        Stance standing, kneeling;
        std::vector<int> deaths;
        int muzzleBone = -1, hipsBone = -1;
    };

    // One warning, clip and burst.
    struct AttackSequence {
        bool started = false;
        bool attacked = false;
        float clipCountdown = 0;  // seconds
        float fireCountdown = 0;
    };

    struct Seat {
        Ref<CustomSpawnLocationData> location;
        int index = 0;
        float zOffset = 0;  // metres
        bool mayLeave = false;
        float delay = 0;  // seconds from then until he jumps
    };

    // Where he is about to halt, near the next waypoint.
    struct Halt {
        int waypoint = 0;
        float late = 0;  // metres past it; negative: before it
        Vec3 place;
    };

    struct Life {
        EMovementState movement = EMovementState::PreparingToMove;
        EBehaviourState behaviour = EBehaviourState::Idle;
        int lastProcessedWaypoint = -1;  // whose key events he listens to

        float baseSpeed = 0;  // metres per second
        float currentSpeed = 0;
        float speedMultiplier = 1;
        bool desyncWalkCycle = true;  // or a squad would march in step
        std::optional<Halt> halt;

        bool wantsCover = false;
        std::string destinationID;  // empty: the best that is free
        EDestination destinationKind = EDestination::NearestCover;
        ECoverPointGroup coverGroup = ECoverPointGroup::None;
        Vec3 coverPoint;

        float timeToPause = 0;  // seconds
        float turnLeft = 0;     // of the turn into the hold, from 1 to 0
        Quat turnFrom, turnTo;

        Ref<NPCWeapon> weapon;
        AttackableRef target;
        float burstsToFire = 0;
        AttackSequence sequence;

        Leap jump;  // to the next waypoint, or out of a carrier
        Seat seat;
        bool inVehicle = false;

        float timeDead = 0;  // seconds
        float bloodCountdown = 0;
        bool dissolving = false;
    };

    void EnterMovement(EMovementState state) { m_soldier.movement = state; }
    void PlayClip(int clip, float speed, bool reversed = false);  // nothing for one that he lacks
    bool IsPlaying(int clip) const;
    bool Stands() const {
        return m_soldier.movement == EMovementState::Holding || m_soldier.movement == EMovementState::PreparingToMove;
    }
    const Stance& AimingStance() const { return m_GroupNumber % 2 == 1 ? m_clips.kneeling : m_clips.standing; }
    bool IsGone() const { return m_soldier.movement == EMovementState::None; }
    virtual bool IsFreeToAttack() const { return !IsPlaying(AimingStance().walkToAttack); }

    Life m_soldier;
    Clips m_clips;
    Ref<ZRKeyframeAnim> m_Animation;

private:
    void FindClips();
    void Move(float dt);
    void PrepareToMove();
    void SeekCover();
    void FollowWaypoints(float dt);
    std::optional<Halt> PickHalt(int waypoint) const;  // none as long as he is far from it, or if he passes it
    bool CanStandAt(Vec3 place, Vec3 waypoint) const;
    float SeenApart(Vec3 place) const;
    void StepAside(float dt);
    void FinishPath();
    void FollowNavigation();
    void EnterHold();
    void Hold(float dt);
    void FaceTarget(float dt);
    void LeaveHold();
    void BeginWaypointJump();
    void JumpToWaypoint(float dt);
    void WaitInVehicle(float dt);
    void JumpOutOfVehicle(float dt);
    void PlayJumpClip();
    void LandIfDue(EMovementState next);

    void Obey(const WaypointCommand& command);
    void OrderSpeed(float multiplier);
    void OrderPause(const WaypointCommand& command);
    void OrderAttack(const WaypointCommand& command, NPCWeapon* weapon);
    void HoldOrSeekCover(const WaypointCommand& command);

    AttackableObject* SelectTarget();
    void TryToAttack();
    bool IsInSightAfter(float seconds) const;  // of the knight's walk
    void Attack(float dt);
    void PlaceMuzzle(NPCWeapon& weapon) const;

    void Fall(const AttackInfo* attack);
    void Die(float dt);
    void SetFalling(bool falling);
    void LeaveMark(std::string_view decal) const;

    Ref<NavigationAgent> m_NavMeshAgent;
    Ref<RigidBody> m_body;
    int m_iOriginalLayer = 0;
};
