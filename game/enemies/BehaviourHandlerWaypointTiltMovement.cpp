/*
 * Steers a unit towards a point ahead of it on its path and works out how far it leans while doing
 * so. The angle between nose and heading becomes a smoothed lean in m_turnAmount, which then
 * decides the loss of speed in corners and the yaw of the fork, so the movement step runs before
 * the fork's. At the end of the path the unit runs out its speed before it changes to Stop.
 */
#include "game/enemies/BehaviourHandlerWaypointTiltMovement.h"

#include "engine/data/Fields.h"
#include "game/mission/scripting/SpawnerPathTracker.h"

namespace tilt_movement {

constexpr float kLeanBlend = 0.2f;      // per frame
constexpr float kCornerBlend = 0.1f;    // per frame
constexpr float kAimBlend = 0.15f;      // per frame
constexpr float kTurnRate = 4;          // share of the way per second
constexpr float kSlowestCorner = 0.8f;  // of its speed
constexpr float kForkYawPerLean = 0.8f;

}  // namespace tilt_movement

void BehaviourHandlerWaypointTiltMovement::Describe(Fields<BehaviourHandlerWaypointTiltMovement>& f) {
    f.Base<BehaviourHandlerWaypointMovement>();
    FIELD(m_tiltFactor);
    FIELD(m_zRotationTransform);
    FIELD(m_forkTransform);
    FIELD(m_forkRotationEnabled);
    FIELD(m_hasWheels);
    FIELD(m_frontWheelTransform);
    FIELD(m_backWheelTransform);
    FIELD(m_wheelSpinSpeed);
}

void BehaviourHandlerWaypointTiltMovement::Init() {
    BehaviourHandlerWaypointMovement::Init();
    // Update_ForkRotation is skipped while the fork is switched off, so a yaw left from an earlier
    // life would otherwise stay.
    if (m_forkTransform) m_forkTransform->SetLocalRotation({});
    m_movementState = EMovementState::Moving;
}

void BehaviourHandlerWaypointTiltMovement::UnInit() {
    BehaviourHandlerWaypointMovement::UnInit();
    // Assigns the whole base at once, so a field added to TiltMovementLife is reset as well, the
    // fork override included.
    TiltMovementLife::operator=({});
}

void BehaviourHandlerWaypointTiltMovement::OnComingOutOfPause() {
    BehaviourHandlerWaypointMovement::OnComingOutOfPause();
    m_movementState = EMovementState::Moving;
}

void BehaviourHandlerWaypointTiltMovement::Update_Movement(float dt) {
    m_PathTracker->Update(Object().Position());
    if (m_PathTracker->EndReached()) m_TargetSpeedMultiplier = 0;
    // Both must be 0: a unit that stands but has a target speed is about to start, and one past
    // the end still has speed to lose.
    if (m_CurrentSpeedMultiplier == 0 && m_TargetSpeedMultiplier == 0) m_movementState = EMovementState::Stop;

    switch (m_movementState) {
    case EMovementState::Stop: Update_Stop(dt); break;
    case EMovementState::Moving:
        Update_TiltedMovement(dt);
        Update_Wheels(dt);
        break;
    }
    if (ForkRotationEnabled()) Update_ForkRotation();
}

void BehaviourHandlerWaypointTiltMovement::Update_TiltedMovement(float dt) {
    using namespace tilt_movement;
    const Vec3 heading = Math::Normalized(PathPointAhead(c_steeringLookatDistanceForward) - Object().Position());
    const Vec3 nose = Object().Forward();
    const float cosine = glm::dot(nose, heading);
    // Rounding can carry the dot product of two unit vectors just past 1, where acos gives NaN.
    // The last angle then stays.
    if (std::abs(cosine) <= 1) m_diffSteerDirMoveDir = std::acos(cosine) * Math::kDegreesPerRadian;

    const float side = glm::sign(glm::cross(nose, heading).y);
    // With a tilt factor of 2 at 5 metres per second, 2 degrees off course ask for a lean of 20,
    // and anything from 3 degrees up for the full 30.
    const float lean = Math::Clamp(-side * m_diffSteerDirMoveDir * m_tiltFactor * Speed(), -c_maxTilt, c_maxTilt);
    m_turnAmount = Math::Lerp(m_turnAmount, lean, kLeanBlend);
    UpdateFaceTargetDirection(dt);

    // The lean counts up to 29 of 30, so this stays above 0. A steady lean of 15 gives 0.5, times
    // 4 is 2, which the clamp below cuts to full speed; slowing starts past 22.5 degrees and
    // reaches its floor of 0.8 at 24.
    const float upright = 1 - std::min(std::abs(m_turnAmount), c_maxTilt - 1) / c_maxTilt;
    m_cornerSlowDownFactor = Math::Lerp(m_cornerSlowDownFactor, upright * c_slowDownFactorMultiplier, kCornerBlend);
    Object().Move(heading * (Speed() * Math::Clamp(m_cornerSlowDownFactor, kSlowestCorner, 1.f) * dt));
}

void BehaviourHandlerWaypointTiltMovement::Update_Stop(float dt) {
    m_turnAmount = Math::Lerp(m_turnAmount, 0.f, tilt_movement::kLeanBlend);
    UpdateFaceTargetDirection(dt);
}

void BehaviourHandlerWaypointTiltMovement::UpdateFaceTargetDirection(float dt) {
    using namespace tilt_movement;
    const auto turnTo = [this](Vec3 direction, float share) {
        Object().SetRotation(Math::Lerp(Object().Rotation(), Math::LookRotation(Math::Normalized(direction)), share));
    };
    switch (FaceTargetState) {
    case EFaceDir::UnChanged: return;
    case EFaceDir::Forward:
        // Update_TargetMoveDirection is overridden to do nothing, so the direction of travel is
        // taken here, before it is used to turn.
        TargetMoveDir = DirectionOfTravel();
        UpdateAlignToTerrain();
        return m_groundPosValid ? SettleOnGround(dt * kTurnRate) : turnTo(TargetMoveDir, dt * kTurnRate);
    case EFaceDir::TowardsTarget:
        return SteerOnXEnabled ? turnTo(TargetFaceDir, kAimBlend) : SteerTowards(TargetFaceDir, dt, true);
    }
}

void BehaviourHandlerWaypointTiltMovement::Update_ForkRotation() {
    if (!m_forkTransform) return;
    const float yaw =
        Math::Clamp(m_turnAmount * tilt_movement::kForkYawPerLean, -c_forkMaxRotationY, c_forkMaxRotationY);
    // The additional yaw gets only the room that the lean leaves. A lean of -10 gives a yaw of -8,
    // so 12 degrees remain: an addition of 15 is cut to 12, and the fork turns by 12 + 8 = 20.
    const float extra = std::min(c_forkMaxRotationY - std::abs(yaw), AdditionalForkRotation.y);
    const SceneObject& frame = m_zRotationTransform ? *m_zRotationTransform : Object();
    m_forkTransform->SetRotation(frame.Rotation() * Math::AngleAxis(extra - yaw, Math::kUp));
}

// Runs only while Moving, so the wheels stand still in Stop. At 5 metres per second and 30 degrees
// per metre, a frame of 0.02 seconds rolls them by 3 degrees.
void BehaviourHandlerWaypointTiltMovement::Update_Wheels(float dt) {
    if (!m_hasWheels) return;
    Roll(m_frontWheelTransform, Speed() * dt * m_wheelSpinSpeed);
    Roll(m_backWheelTransform, Speed() * dt * m_wheelSpinSpeed);
}
