/*
 * Moves a unit that drifts, by steering nose, travel and front wheels separately towards points at
 * different distances along the path. The parent's Drive still runs the frame, but Update_Movement
 * is replaced: it brings the tracker up to date, picks driving or skidding to a halt from
 * m_MovementState, and then sets the wheels. Driving leaves behind the facing, travel and skid
 * direction from which a halt starts, and a halt leaves values from which driving can resume.
 */
#include "game/enemies/BehaviourHandlerWaypointSlideMovement.h"

#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/SpawnerPathTracker.h"

namespace slide_movement {

// Metres along the path: the wheels look furthest, then the nose, and the travel follows last.
constexpr float kWheelsLookAhead = 20;
constexpr float kNoseLookAhead = 15;
constexpr float kTravelLookAhead = 10;
constexpr float kStepWithoutGround = 1;
constexpr float kBlendRate = 6;      // per second, of the slide and of the tilt of the ground
constexpr float kGripAfterStop = 1;  // seconds of driving before it slides again

}  // namespace slide_movement

void BehaviourHandlerWaypointSlideMovement::Describe(Fields<BehaviourHandlerWaypointSlideMovement>& f) {
    f.Base<BehaviourHandlerWaypointMovement>();
    FIELD(m_exagerationTurnFactor);
    FIELD(m_steeringSpeed);
    FIELD(m_velocityRotationSpeed);
    FIELD(m_endOfPathRotationSpeed);
    FIELD(m_backwheelsTransform);
    FIELD(m_frontLeftWheelTransform);
    FIELD(m_frontRightWheelTransform);
    FIELD(m_wheelSpinSpeed);
}

void BehaviourHandlerWaypointSlideMovement::Init() {
    BehaviourHandlerWaypointMovement::Init();
    m_MovementState = EMovementState::Normal;
}

void BehaviourHandlerWaypointSlideMovement::UnInit() {
    BehaviourHandlerWaypointMovement::UnInit();
    SlideMovementLife::operator=({});
}

void BehaviourHandlerWaypointSlideMovement::OnSpawned() {
    // Needs spawner and tracker. TargetFaceDir is written directly, here and below: Face would
    // change FaceTargetState, and the ground's rotation would then contain a heading of its own.
    TargetFaceDir = Math::Normalized(PathPointAhead(slide_movement::kNoseLookAhead) - Object().Position());
    Object().SetRotation(Math::LookRotation(TargetFaceDir));
    // The travel is turned from its last value, so it needs a direction before the first frame.
    m_velocity = Object().Forward();
}

void BehaviourHandlerWaypointSlideMovement::HandleWaypointCommand_Pause(const WaypointCommand& command) {
    BehaviourHandlerWaypointMovement::HandleWaypointCommand_Pause(command);
    m_MovementState = EMovementState::Pause;
}

void BehaviourHandlerWaypointSlideMovement::OnComingOutOfPause() {
    BehaviourHandlerWaypointMovement::OnComingOutOfPause();
    m_MovementState = EMovementState::Normal;
}

void BehaviourHandlerWaypointSlideMovement::OnFrame(float dt) {
    // Passes over the parent's OnFrame, which would drive a second time whenever there is a path.
    BehaviourHandlerBase::OnFrame(dt);
    Drive(dt);  // without a path it skids to a halt
}

void BehaviourHandlerWaypointSlideMovement::Update_Movement(float dt) {
    if (HasPath()) m_PathTracker->Update(Object().Position());
    // Overrides a pause as well, and is tested again each frame, so OnComingOutOfPause cannot set
    // a unit going at the end of its path.
    if (!HasPath() || m_PathTracker->EndReached()) m_MovementState = EMovementState::EndOfSpline;

    switch (m_MovementState) {
    case EMovementState::Normal: Update_SlidingMovement(dt); break;
    case EMovementState::Pause: Update_GoToStop(dt); break;
    case EMovementState::EndOfSpline:
        m_TargetSpeedMultiplier = 0;
        Update_GoToStop(dt);
        break;
    }
    UpdateWheels(dt);
}

void BehaviourHandlerWaypointSlideMovement::Update_SlidingMovement(float dt) {
    using namespace slide_movement;
    const auto towards = [this](float metres) {
        return Math::Normalized(PathPointAhead(metres) - Object().Position());
    };
    // Kept for UpdateWheels; during a halt the wheels go on looking at this last point.
    m_endTargetSteerPos = PathPointAhead(kWheelsLookAhead);
    // The share grows with the speed, so the nose does not turn at a standstill. At full speed and
    // a dt of 0.02 it covers 5% of the way.
    TargetFaceDir =
        Math::Slerp(TargetFaceDir, towards(kNoseLookAhead), m_CurrentSpeedMultiplier * m_steeringSpeed * dt);
    m_velocity = Math::Horizontal(Math::Slerp(m_velocity, towards(kTravelLookAhead), m_velocityRotationSpeed * dt));
    const Vec3 step = m_velocity * (Speed() * dt);
    Object().Move(step);

    // A step of zero has no direction to measure an angle from.
    const float slide = step == Vec3() ? 0 : ZRMath::XZAngleBetweenVectors(step, TargetFaceDir);
    // After a halt the timer starts at -1: for one second the factor is 0, and over the next it
    // rises to 1. It also scales the stored amount in every frame, which keeps the slide small
    // until the factor is full.
    m_slidingAmount = Math::Clamp01(m_slideEnableTimer) * Math::Lerp(m_slidingAmount, slide, dt * kBlendRate);
    m_slideEnableTimer += dt;
    m_invDiffVelAndSteerVecDir = -1;
    // Exaggerates the drift: a slide of 2 degrees at 5 metres per second, with a factor of 2,
    // turns the nose by a further -20 degrees.
    const Quat heading = Math::LookRotation(TargetFaceDir) *
                         Math::AngleAxis(-m_slidingAmount * m_exagerationTurnFactor * Speed(), Math::kUp);

    // TargetMoveDir is still the +z that Init saw, so what the ground gives is a tilt without a heading.
    UpdateAlignToTerrain();
    m_groundRot = glm::normalize(m_groundRot * heading);
    // The ground's height is taken at once, without the parent's easing. With no ground, the unit
    // is put on the path 1 metre ahead, without its spawn offset.
    const Vec3 position = m_groundPosValid
                              ? m_groundPos
                              : m_Spawner->SampleAtDistance(m_PathTracker->GetDistance() + kStepWithoutGround, {}).vPos;
    Object().SetPlace(position, Math::Slerp(heading, m_groundRot, dt * kBlendRate));
}

void BehaviourHandlerWaypointSlideMovement::Update_GoToStop(float dt) {
    using namespace slide_movement;
    if (m_CurrentSpeedMultiplier <= 0) return;
    const float metres = Speed() * dt;
    // Turns by distance and not by time, so the skid dies away with the speed: 0.2 metres in a
    // frame give -4 degrees. A unit that has never driven has a direction of 0 and stops straight.
    Object().SetRotation(Math::LookRotation(Object().Forward()) *
                         Math::AngleAxis(m_invDiffVelAndSteerVecDir * m_endOfPathRotationSpeed * metres, Math::kUp));
    // Still follows the path while the nose swings away from it, which makes it slip sideways.
    const Vec3 onwards = HasPath() ? PathPointAhead(kTravelLookAhead) - Object().Position() : Object().Forward();
    Object().Move(Math::Normalized(onwards) * metres);

    // Driving resumes from where the skid left the nose, or it would jump back to the old facing.
    TargetFaceDir = Object().Forward();
    m_velocity = Math::Horizontal(TargetFaceDir);
    m_slidingAmount = 0;
    m_slideEnableTimer = -kGripAfterStop;
}

void BehaviourHandlerWaypointSlideMovement::UpdateWheels(float dt) {
    using namespace slide_movement;
    m_wheelRot += Speed() * dt * m_wheelSpinSpeed;
    if (m_wheelRot > 360) m_wheelRot = 0;
    const Quat spin = Math::AngleAxis(m_wheelRot, Math::kRight);

    const Vec3 nose = Math::Horizontal(Object().Forward()),
               wanted = Math::Horizontal(m_endTargetSteerPos - Object().Position());
    // A point beside or behind the unit gives no useful angle, so the wheels keep their last one.
    // Ahead, 30 degrees become 45, and 50 become 75 and are held at 60.
    if (glm::dot(nose, wanted) > 0) {
        const float angle = ZRMath::XZAngleBetweenVectors(nose, wanted) * c_fSteeringAngleScale;
        m_wheelSteering = Math::AngleAxis(-Math::Clamp(angle, -c_fMaxSteeringAngle, c_fMaxSteeringAngle), Math::kUp);
    }
    // The spin is applied first, about the axle, and then the steering; the other way round, the
    // steering axis would roll with the wheel.
    if (m_frontLeftWheelTransform) m_frontLeftWheelTransform->SetLocalRotation(m_wheelSteering * spin);
    if (m_frontRightWheelTransform) m_frontRightWheelTransform->SetLocalRotation(m_wheelSteering * spin);
    if (m_backwheelsTransform) m_backwheelsTransform->SetLocalRotation(spin);
}
