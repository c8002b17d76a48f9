#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/Math.h"
#include "game/enemies/BehaviourHandlerBase.h"

class AttackableWaypointNPC;
class SoundSource;
class Spawner;
class SpawnerPathTracker;
enum class EWPCommand;

enum class EBHMovementType { Forward, Reverse };  // in reverse the body faces backwards, and still follows the path
enum class EFaceDir { UnChanged, Forward, TowardsTarget };
enum class EAlignToTerrain { Off, OnePoint, FourPointWheeled, FourPointTank };
ENUM_NAMES(EAlignToTerrain, Off, OnePoint, FourPointWheeled, FourPointTank);

struct WaypointMovementLife {
    SpawnerPathTracker* m_PathTracker = nullptr;  // the unit's own
    Ref<Spawner> m_Spawner;
    int LastWaypointProcessed = -1;  // whose key events the unit listens to

    bool EnableMovement = true;
    EBHMovementType m_CurrentMovementType = EBHMovementType::Forward;
    float m_TargetSpeedMultiplier = 1;
    float m_CurrentSpeedMultiplier = 1;
    Vec3 TargetMoveDir;
    EFaceDir FaceTargetState = EFaceDir::Forward;
    Vec3 TargetFaceDir;

    float m_currentDiffSpeedMultiplier = 0;
    float m_chassisRot = 0;  // degrees of pitch
    Vec3 m_lastFrameOrientatedWheelEuler{0, 0, 1};
    bool m_groundPosValid = false;  // this frame
    Vec3 m_groundPos;
    Quat m_groundRot;
};

// Moves a unit along its spawner's path: steers, follows the ground, turns wheels, leans the chassis and runs the
// engine's sound. Commands and other handlers set its speed, as a multiple of BaseSpeed, and where it faces.
class BehaviourHandlerWaypointMovement : public BehaviourHandlerBase, public WaypointMovementLife {
public:
    static void Describe(Fields<BehaviourHandlerWaypointMovement>& f);

    void Init() override;
    void UnInit() override;
    void OnFrame(float dt) override;
    void OnComingOutOfPause() override { m_TargetSpeedMultiplier = 1; }
    void ProcessCommand(const WaypointCommand& command) override;
    virtual void OnSpawned() {}  // it has its spawner and tracker
    virtual Vec3 GetTargetMoveDir() const { return TargetMoveDir; }

    void SetSpawner(Spawner* spawner);
    Spawner* GetSpawner() const { return m_Spawner; }
    void SetPathTracker(SpawnerPathTracker* tracker) { m_PathTracker = tracker; }

    void SetTargetSpeedMultiplier(float multiplier);  // a halt sounds m_StopAudioID
    void StartMovingAfterDelay(float seconds);
    float CurrentSpeedMultiplier() const { return m_CurrentSpeedMultiplier; }
    void SetCurrentSpeedMultiplier(float multiplier) { m_CurrentSpeedMultiplier = std::max(multiplier, 0.f); }
    float Speed() const { return BaseSpeed * m_CurrentSpeedMultiplier; }  // metres per second
    bool IsSpeedingUp() const {
        return m_TargetSpeedMultiplier != 0 && m_CurrentSpeedMultiplier < m_TargetSpeedMultiplier;
    }
    bool IsSlowingDown() const { return m_TargetSpeedMultiplier < m_CurrentSpeedMultiplier; }
    bool IsUnderWay() const { return HasPath() && m_CurrentSpeedMultiplier > 0; }
    float GetCurrentDirectionMultiplier() const { return m_CurrentMovementType == EBHMovementType::Reverse ? -1 : 1; }

    void Face(Vec3 direction) { TargetFaceDir = direction, FaceTargetState = EFaceDir::TowardsTarget; }
    void SteerTowards(Vec3 direction, float dt, bool ignoreReverse);
    void SetIgnoreYInDirectionOrentation(bool ignore) { m_ignoreYInOrientationTowardMoveDir = ignore; }
    void UnInitAudio(bool dead);  // a dead engine stops at once, another fades

    static bool ContainsCommand(const std::vector<WaypointCommand>& commands, EWPCommand kind,
                                std::optional<float> parameter = {});

    float BaseSpeed = 1;              // metres per second
    float AccelerationFactor = 0.3f;  // share of the missing speed that it gains, per second
    float MaxRotationSpeed = 1;       // the same for turning and for following the ground

protected:
    virtual void Update_TargetMoveDirection();
    virtual void Update_Movement(float dt);
    virtual void HandleWaypointCommand_SetDirection(const WaypointCommand& command);
    virtual void HandleWaypointCommand_SetMovementSpeed(const WaypointCommand& command);
    virtual void HandleWaypointCommand_Pause(const WaypointCommand& command);

    void Drive(float dt);  // a frame's work, after the pause has been counted down
    bool HasPath() const { return m_PathTracker && m_Spawner; }
    Vec3 PathPointAhead(float metres) const;  // in the unit's own lane
    Vec3 DirectionOfTravel();                 // at the end of the path it also sets the speed to 0
    void UpdateAlignToTerrain();
    void SettleOnGround(float share);  // towards what that has found
    static void Roll(SceneObject* wheel, float degrees);

    Ref<AttackableWaypointNPC> AttackableWaypNPC;
    bool AnimatorDrivenMovement = false;              // its clips carry it, at the graph's "WalkSpeed"
    bool ApplyWalkSpeedToAnimatorController = false;  // they also play at its speed multiplier
    bool SteerOnXEnabled = false;                     // it points strictly along the path
    bool m_ignoreYInOrientationTowardMoveDir = false;

private:
    struct Footing {
        Vec3 point;
        Vec3 up;
    };

    std::optional<Footing> FindFooting() const;
    Vec3 SegmentDirection(int fromWaypoint, int toWaypoint) const;
    void LeanChassis(float dt);
    void TurnBody(float dt);
    void SteerHubs();
    void Update_BlendToTargetSpeed(float dt);
    void Update_EngineLoop(float dt);
    void StartEngineSound();
    Routine SlowDownAndResumeSpeedForReverse(EBHMovementType type);
    Routine StartMovingAfterDelayCo(float seconds);

    float m_fDistanceLookingForwardForOrientation = 4;  // metres
    bool StopAttackingWhenStartMoving = false;

    Ref<SceneObject> Chasis;
    float ChasisMovementAmount = 0;  // degrees of pitch for a difference of 1 between speed and target
    float ChasisRotLimit = 5;        // degrees

    EAlignToTerrain m_alignToTerrain = EAlignToTerrain::Off;
    float m_alignToTerrainHW = 3;  // metres: half the width and length of where it probes the ground
    float m_alignToTerrainHL = 4.5f;

    std::vector<Ref<SceneObject>> NotOrientatedWheels;
    std::vector<Ref<SceneObject>> OrientatedWheelsYTransforms;  // hubs that steer
    std::vector<Ref<SceneObject>> OrientatedWheelsXTransforms;  // the wheels on them

    std::string m_StopAudioID;
    std::string m_LoopingVehicleSound;
    float m_VehicleSoundPitch = 1;  // at a standstill

    Ref<SoundSource> m_AudioSrcLooping;
    float m_PresetAudioVolume = 1;
};
