#pragma once

#include "game/enemies/BehaviourHandlerWaypointMovement.h"

struct SlideMovementLife {
    enum class EMovementState { Normal, EndOfSpline, Pause };

    EMovementState m_MovementState = EMovementState::Normal;
    Vec3 m_velocity;  // the level direction of travel
    Vec3 m_endTargetSteerPos;
    float m_slidingAmount = 0;             // degrees
    float m_invDiffVelAndSteerVecDir = 0;  // which way it skids to a halt; -1 once it has driven
    float m_slideEnableTimer = 0;          // seconds; the slide fades in from 0 to 1
    float m_wheelRot = 0;                  // degrees
    Quat m_wheelSteering;
};

// The movement of buggies: the nose turns sooner than the travel does, so they drift through corners, and they skid
// round when they stop. It needs an m_alignToTerrain, and never reverses.
class BehaviourHandlerWaypointSlideMovement final : public BehaviourHandlerWaypointMovement, public SlideMovementLife {
public:
    static constexpr float c_fMaxSteeringAngle = 60;  // degrees
    static constexpr float c_fSteeringAngleScale = 1.5f;

    static void Describe(Fields<BehaviourHandlerWaypointSlideMovement>& f);

    void Init() override;
    void UnInit() override;
    void OnFrame(float dt) override;
    void OnComingOutOfPause() override;
    void OnSpawned() override;

    Vec3 Velocity() const { return m_velocity; }
    float SlideAmount() const { return m_slidingAmount; }
    float SlideDirection() const { return m_invDiffVelAndSteerVecDir; }

    float m_exagerationTurnFactor = 2;  // degrees of extra yaw for each degree of slide and metre per second

private:
    void Update_TargetMoveDirection() override {}
    void Update_Movement(float dt) override;
    void HandleWaypointCommand_SetDirection(const WaypointCommand&) override {}
    void HandleWaypointCommand_Pause(const WaypointCommand& command) override;
    void Update_SlidingMovement(float dt);
    void Update_GoToStop(float dt);
    void UpdateWheels(float dt);

    float m_steeringSpeed = 2.5f;         // share of the way that the nose turns, per second
    float m_velocityRotationSpeed = 3;    // the same for the travel
    float m_endOfPathRotationSpeed = 20;  // degrees per metre of the skid
    Ref<SceneObject> m_backwheelsTransform;
    Ref<SceneObject> m_frontLeftWheelTransform;
    Ref<SceneObject> m_frontRightWheelTransform;
    float m_wheelSpinSpeed = 30;  // degrees per metre
};
