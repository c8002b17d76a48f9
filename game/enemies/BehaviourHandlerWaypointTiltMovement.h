#pragma once

#include <optional>

#include "game/enemies/BehaviourHandlerWaypointMovement.h"

struct TiltMovementLife {
    enum class EMovementState { Moving, Stop };

    EMovementState m_movementState = EMovementState::Moving;  // only the end of a pause leaves Stop
    float m_turnAmount = 0;                                   // degrees of lean; positive to the left
    float m_diffSteerDirMoveDir = 0;                          // degrees between its nose and where it steers
    float m_cornerSlowDownFactor = 1;
    Vec3 AdditionalForkRotation;  // degrees; only y counts
    std::optional<bool> m_forkRotationOverride;
};

// The movement of bikes and of banking aircraft: it heads for a point well ahead, leans into turns and loses some
// speed in them. It never reverses.
class BehaviourHandlerWaypointTiltMovement final : public BehaviourHandlerWaypointMovement, public TiltMovementLife {
public:
    static constexpr float c_steeringLookatDistanceForward = 10;  // metres
    static constexpr float c_maxTilt = 30;                        // degrees
    static constexpr float c_forkMaxRotationY = 20;               // degrees
    static constexpr float c_slowDownFactorMultiplier = 4;

    static void Describe(Fields<BehaviourHandlerWaypointTiltMovement>& f);

    void Init() override;
    void UnInit() override;
    void OnComingOutOfPause() override;

    float TurnDirection() const { return m_turnAmount / c_maxTilt; }  // -1 to 1
    bool ForkRotationEnabled() const { return m_forkRotationOverride.value_or(m_forkRotationEnabled); }
    void SetForkRotationEnabled(bool enabled) { m_forkRotationOverride = enabled; }  // for this life

private:
    void Update_TargetMoveDirection() override {}
    void Update_Movement(float dt) override;
    void HandleWaypointCommand_SetDirection(const WaypointCommand&) override {}
    void Update_TiltedMovement(float dt);
    void Update_Stop(float dt);
    void UpdateFaceTargetDirection(float dt);
    void Update_ForkRotation();
    void Update_Wheels(float dt);

    float m_tiltFactor = 2;                 // degrees of lean for each degree of steering and metre per second
    Ref<SceneObject> m_zRotationTransform;  // the part that leans
    Ref<SceneObject> m_forkTransform;
    bool m_forkRotationEnabled = true;
    bool m_hasWheels = true;
    Ref<SceneObject> m_frontWheelTransform;
    Ref<SceneObject> m_backWheelTransform;
    float m_wheelSpinSpeed = 30;  // degrees per metre
};
