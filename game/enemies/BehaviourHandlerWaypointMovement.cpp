/*
 * Drives a unit along its spawner's path, one Drive call a frame. The tracker is first brought up
 * to the unit's position, the direction of travel is chosen from it, the body is moved and turned,
 * and last the speed is blended and the engine's sound follows it. Commands move nothing
 * themselves: they set speed and gear, and the following frames act on them. The state of one life
 * is in WaypointMovementLife, which UnInit resets as a whole, so spawner and tracker must be set
 * again before the unit can drive.
 */
#include "game/enemies/BehaviourHandlerWaypointMovement.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/Physics.h"
#include "game/combat/Steering.h"
#include "game/enemies/AttackableWaypointNPC.h"
#include "game/enemies/BehaviourHandlerAttack.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/SpawnerPathTracker.h"
#include "game/presentation/audio/ZRAudio.h"

namespace waypoint_movement {

constexpr float kSpeedSnap = 0.1f;        // a multiplier this near to its goal jumps there
constexpr float kReverseHalt = 0.5f;      // seconds, before and after the change of gear
constexpr float kWheelSpin = 45;          // degrees per metre
constexpr float kHubLookAhead = 4;        // metres
// Blends per frame do not scale with dt: after 10 frames 0.8^10, about 11% of the gap, is left,
// however long those frames took.
constexpr float kHubBlend = 0.2f;         // per frame
constexpr float kMaxHubYaw = 45;          // degrees
constexpr float kSpeedDiffBlend = 0.3f;   // per frame
constexpr float kChassisBlendRate = 6;    // per second
constexpr float kEnginePitchRise = 0.3f;  // at a speed multiplier of 1
constexpr float kSteerRate = 250;         // degrees per second
constexpr float kProbeLength = 4;         // in heights of the unit

}  // namespace waypoint_movement

// Holds just the settings and the scene's parts; what changes during a life is left to Init and
// UnInit.
void BehaviourHandlerWaypointMovement::Describe(Fields<BehaviourHandlerWaypointMovement>& f) {
    f.Base<BehaviourHandlerBase>();
    FIELD(BaseSpeed);
    FIELD(AccelerationFactor);
    FIELD(MaxRotationSpeed);
    FIELD(AnimatorDrivenMovement);
    FIELD(ApplyWalkSpeedToAnimatorController);
    FIELD(SteerOnXEnabled);
    FIELD(m_ignoreYInOrientationTowardMoveDir);
    FIELD(m_fDistanceLookingForwardForOrientation);
    FIELD(StopAttackingWhenStartMoving);
    FIELD(Chasis);
    FIELD(ChasisMovementAmount);
    FIELD(ChasisRotLimit);
    FIELD(m_alignToTerrain);
    FIELD(m_alignToTerrainHW);
    FIELD(m_alignToTerrainHL);
    FIELD(NotOrientatedWheels);
    FIELD(OrientatedWheelsYTransforms);
    FIELD(OrientatedWheelsXTransforms);
    FIELD(m_StopAudioID);
    FIELD(m_LoopingVehicleSound);
    FIELD(m_VehicleSoundPitch);
}

void BehaviourHandlerWaypointMovement::Init() {
    BehaviourHandlerBase::Init();
    TargetMoveDir = TargetFaceDir = Object().Forward();
    m_CurrentMovementType = EBHMovementType::Forward;
    AttackableWaypNPC = Object().Get<AttackableWaypointNPC>();
    EnableMovement = true;
    FaceTargetState = EFaceDir::Forward;
    LastWaypointProcessed = -1;
    // Both start at 1, so the unit enters at full speed, without a run-up.
    m_TargetSpeedMultiplier = m_CurrentSpeedMultiplier = 1;
    m_chassisRot = 0;
    StartEngineSound();
    // Roll adds to the angle that a wheel has, so these start at random angles and do not turn in
    // step.
    for (const auto* wheels : {&NotOrientatedWheels, &OrientatedWheelsXTransforms})
        for (SceneObject* wheel : *wheels) Roll(wheel, SharedRandom::Range(-180.f, 180.f));
}

void BehaviourHandlerWaypointMovement::UnInit() {
    BehaviourHandlerBase::UnInit();
    // Drops the path along with speed, gear and facing. The engine's sound is not in this struct
    // and plays on until UnInitAudio.
    WaypointMovementLife::operator=({});
    if (Chasis && ChasisMovementAmount > 0) Chasis->SetLocalRotation({});
    for (SceneObject* hub : OrientatedWheelsYTransforms)
        if (hub) hub->SetLocalRotation({});
    // The animator would otherwise keep the last multiplier, which is 0 after a halt and would
    // freeze its clips.
    if (m_Animator && AnimatorDrivenMovement && ApplyWalkSpeedToAnimatorController) m_Animator->speed = 1;
}

void BehaviourHandlerWaypointMovement::SetSpawner(Spawner* spawner) { m_Spawner = spawner; }

void BehaviourHandlerWaypointMovement::OnFrame(float dt) {
    BehaviourHandlerBase::OnFrame(dt);
    if (HasPath()) Drive(dt);
}

void BehaviourHandlerWaypointMovement::Drive(float dt) {
    if (dt <= 0) return;  // some of its turns are by the frame, and would go on while the game is paused
    // The movement needs the direction found just before it, and uses the speed blended in the
    // last frame; a new target speed thus shows one frame later.
    Update_TargetMoveDirection();
    Update_Movement(dt);
    Update_BlendToTargetSpeed(dt);
    Update_EngineLoop(dt);
}

// The way

Vec3 BehaviourHandlerWaypointMovement::PathPointAhead(float metres) const {
    return m_Spawner->SampleAtDistance(m_PathTracker->GetDistance() + metres, m_Attackable->m_vSpawnOfs).vPos;
}

// Both ends get the same spawn offset, so the result runs along the unit's lane. Both numbers must
// be those of existing waypoints, as nothing here checks them.
Vec3 BehaviourHandlerWaypointMovement::SegmentDirection(int fromWaypoint, int toWaypoint) const {
    const auto place = [this](int waypoint) {
        const float distance = m_Spawner->GetPoints()[m_Spawner->WaypointToPathPoint(waypoint)].m_fDistance;
        return m_Spawner->SampleAtDistance(distance, m_Attackable->m_vSpawnOfs).vPos;
    };
    return Math::Normalized(place(toWaypoint) - place(fromWaypoint));
}

Vec3 BehaviourHandlerWaypointMovement::DirectionOfTravel() {
    const int passed = m_PathTracker->GetFurthestWaypointPassed();
    if (m_PathTracker->EndReached()) {
        // Set anew in each frame, so a speed command given at the end of the path does not get the
        // unit going again.
        m_TargetSpeedMultiplier = 0;
        return SegmentDirection(passed - 1, passed);
    }

    // It must not cut the corner of a waypoint at which it is to halt.
    const SpawnerWaypoint* next = m_Spawner->GetWayPoint(passed + 1);
    // A segment needs a waypoint behind and one ahead. Of the changes of direction, just the one
    // to reverse, -1, counts here.
    if (passed >= 0 && next &&
        (ContainsCommand(next->lWaypointCommand, EWPCommand::Pause) ||
         ContainsCommand(next->lWaypointCommand, EWPCommand::SetDirection, -1.f)))
        return SegmentDirection(passed, passed + 1);

    // Measured from the unit and not from the path, so one that has strayed is drawn back to its
    // lane.
    return Math::Normalized(PathPointAhead(m_fDistanceLookingForwardForOrientation) - Object().Position());
}

bool BehaviourHandlerWaypointMovement::ContainsCommand(const std::vector<WaypointCommand>& commands, EWPCommand kind,
                                                       std::optional<float> parameter) {
    return std::ranges::any_of(commands, [&](const WaypointCommand& command) {
        return command.eWaypointCommand == kind && (!parameter || command.fCommandParam == *parameter);
    });
}

void BehaviourHandlerWaypointMovement::Update_TargetMoveDirection() {
    // Must come first: the distance, the waypoint passed and the end of the path are all read from
    // the tracker.
    m_PathTracker->Update(Object().Position());
    TargetMoveDir = DirectionOfTravel();
}

// The body

void BehaviourHandlerWaypointMovement::Update_Movement(float dt) {
    // Here the path's slope and the spawner's up give the whole rotation; the lean, the ground and
    // FaceTargetState play no part.
    if (SteerOnXEnabled) {
        const float ahead = m_PathTracker->GetDistance() + m_fDistanceLookingForwardForOrientation;
        const Vec3 direction = m_Spawner->SampleAtDistance(ahead, m_Attackable->m_vSpawnOfs).vDir;
        Object().SetLocalRotation(Math::LookRotation(direction, m_Spawner->Object().Up()));
    } else {
        LeanChassis(dt);
    }

    // The sign is for wheels and clips alone, as TargetMoveDir already points along the path. At 3
    // metres per second in reverse the wheels roll at -135 degrees per second, while the body
    // still moves 3 metres onwards.
    const float signedSpeed = Speed() * GetCurrentDirectionMultiplier();
    if (!AnimatorDrivenMovement) {
        Object().Move(Math::Normalized(TargetMoveDir) * (Speed() * dt));
    } else if (m_Animator) {
        m_Animator->SetFloat("WalkSpeed", signedSpeed);
        if (ApplyWalkSpeedToAnimatorController) m_Animator->speed = m_CurrentSpeedMultiplier;
    }

    // After the move, so that the ground is probed below the new position.
    if (!SteerOnXEnabled) TurnBody(dt);
    for (const auto* wheels : {&NotOrientatedWheels, &OrientatedWheelsXTransforms})
        for (SceneObject* wheel : *wheels) Roll(wheel, waypoint_movement::kWheelSpin * signedSpeed * dt);
    SteerHubs();
}

void BehaviourHandlerWaypointMovement::Roll(SceneObject* wheel, float degrees) {
    if (wheel && degrees != 0) wheel->Turn(Math::AngleAxis(degrees, Math::kRight));
}

// Pitches the chassis by how far the speed lags behind its target, smoothed twice. From a
// standstill to a target of 1, with a ChasisMovementAmount of 8 and a limit of 5, the goal nears
// -8 and is held at -5; braking gives the opposite sign.
void BehaviourHandlerWaypointMovement::LeanChassis(float dt) {
    using namespace waypoint_movement;
    if (!Chasis || ChasisMovementAmount <= 0) return;
    m_currentDiffSpeedMultiplier =
        Math::Lerp(m_currentDiffSpeedMultiplier, m_TargetSpeedMultiplier - m_CurrentSpeedMultiplier, kSpeedDiffBlend);
    const float goal =
        Math::Clamp(-m_currentDiffSpeedMultiplier * ChasisMovementAmount, -ChasisRotLimit, ChasisRotLimit);
    m_chassisRot = Math::Lerp(m_chassisRot, goal, dt * kChassisBlendRate);
    Chasis->SetRotation(Object().Rotation() * Math::AngleAxis(m_chassisRot, Math::kRight));
}

void BehaviourHandlerWaypointMovement::TurnBody(float dt) {
    UpdateAlignToTerrain();
    // On the ground, position and rotation come from the footing, whose facing was chosen in
    // UpdateAlignToTerrain; the switch below serves a unit without one.
    if (m_groundPosValid) return SettleOnGround(dt * MaxRotationSpeed);

    Vec3 facing;
    switch (FaceTargetState) {
    case EFaceDir::UnChanged: return;
    case EFaceDir::Forward:
        facing = TargetMoveDir;
        if (m_ignoreYInOrientationTowardMoveDir) facing.y = 0;
        break;
    case EFaceDir::TowardsTarget: facing = TargetFaceDir; break;
    }
    facing = Math::Normalized(facing);
    // A zero vector gives no heading, as when y is dropped from a direction that points straight
    // up.
    if (facing == Vec3()) return;
    Object().SetRotation(Math::Slerp(Object().Rotation(), Math::LookRotation(facing), dt * MaxRotationSpeed));
}

void BehaviourHandlerWaypointMovement::SettleOnGround(float share) {
    // The footing lies straight below or above the unit, so the blend changes its height and not
    // its way along the path.
    Object().SetPlace(Math::Lerp(Object().Position(), m_groundPos, share),
                      Math::Slerp(Object().Rotation(), m_groundRot, share));
}

void BehaviourHandlerWaypointMovement::UpdateAlignToTerrain() {
    const std::optional<Footing> footing = FindFooting();
    // When this is false, m_groundPos and m_groundRot still hold an earlier frame's values, so
    // test it before using them.
    m_groundPosValid = footing.has_value();
    if (!footing) return;

    Vec3 facing;
    switch (FaceTargetState) {
    case EFaceDir::UnChanged: facing = Object().Forward(); break;
    case EFaceDir::Forward: facing = TargetMoveDir * GetCurrentDirectionMultiplier(); break;
    case EFaceDir::TowardsTarget: facing = TargetFaceDir; break;
    }
    m_groundPos = footing->point;
    // The facing is laid into the slope first, so that the body points along the ground and stands
    // upright on it.
    m_groundRot = Math::LookRotation(Math::Normalized(Math::ProjectOnPlane(facing, footing->up)), footing->up);
}

// None when it does not follow the ground, or there is none below it.
std::optional<BehaviourHandlerWaypointMovement::Footing> BehaviourHandlerWaypointMovement::FindFooting() const {
    if (m_alignToTerrain == EAlignToTerrain::Off) return {};
    const float height = m_Attackable->ApproxHeight;
    // Starts one height above the point, so ground that has risen past the unit is still found. At
    // a height of 2 the ray spans 8 metres, from 2 above to 6 below.
    const auto rayDownAt = [height](Vec3 point) { return Ray{point + Math::kUp * height, -Math::kUp}; };
    const auto probe = [&](Vec3 point) {
        return Physics::Raycast(rayDownAt(point), waypoint_movement::kProbeLength * height,
                                LayerHelper::TerrainAlignmentLayerMask());
    };
    const Vec3 position = Object().Position();
    const std::optional<RayHit> centre = probe(position);
    if (!centre) return {};
    const Footing onMiddle{centre->point, centre->normal};
    if (m_alignToTerrain == EAlignToTerrain::OnePoint) return onMiddle;

    const Vec3 ahead = Object().Forward() * m_alignToTerrainHL, aside = Object().Right() * m_alignToTerrainHW;
    const auto right = probe(position + ahead + aside), left = probe(position + ahead - aside);
    const auto rear = probe(position - ahead);
    // The plane needs all three corners; with one over a drop, the ground under the middle decides
    // alone.
    if (!right || !left || !rear) return onMiddle;

    // The order of the factors makes the normal point up; swapped, the unit would be turned over.
    const Vec3 up = Math::Normalized(glm::cross(left->point - rear->point, right->point - rear->point));
    const Ray down = rayDownAt(position);
    // With the rear at height 0 and both front corners at 2, the plane is at 1 below the middle.
    // If the ground there is at 1.5, wheels stand at 1 and tracks at 1.5.
    const std::optional<float> distance = Plane::Through(rear->point, up).Raycast(down);
    if (!distance) return onMiddle;
    const Footing onCorners{down.At(*distance), up};
    // Tracks ride over a crest on their middle, where wheels would straddle it.
    const bool onCrest = m_alignToTerrain == EAlignToTerrain::FourPointTank && onCorners.point.y < onMiddle.point.y;
    return onCrest ? onMiddle : onCorners;
}

void BehaviourHandlerWaypointMovement::SteerHubs() {
    using namespace waypoint_movement;
    if (OrientatedWheelsYTransforms.empty()) return;
    const Vec3 wanted = (PathPointAhead(kHubLookAhead) - Object().Position()) * GetCurrentDirectionMultiplier();
    const Vec3 goal = Math::ToEuler(Math::LookRotation(wanted));

    // The short way round, or the wheels would flip whenever an angle goes from 359 to 0.
    Vec3& angles = m_lastFrameOrientatedWheelEuler;
    for (int axis = 0; axis < 3; ++axis) angles[axis] = Math::LerpAngle(angles[axis], goal[axis], kHubBlend);
    const float ownYaw = Object().Euler().y;
    // Limits the yaw against the body's and keeps the result for the next frame. With the body at
    // 350 and the wheels at 40 the difference is 50, so they are held at 395, which is 35.
    angles.y = ownYaw + Math::Clamp(Math::DeltaAngle(ownYaw, angles.y), -kMaxHubYaw, kMaxHubYaw);

    for (SceneObject* hub : OrientatedWheelsYTransforms)
        if (hub) hub->SetEuler(angles);
}

void BehaviourHandlerWaypointMovement::SteerTowards(Vec3 direction, float dt, bool ignoreReverse) {
    // In reverse the direction is flipped, so the tail is turned to it, unless the caller wants
    // the nose there.
    if (!ignoreReverse) direction *= GetCurrentDirectionMultiplier();
    ::SteerTowards(Object(), direction, waypoint_movement::kSteerRate * dt, MaxRotationSpeed);
}

// Speed

void BehaviourHandlerWaypointMovement::Update_BlendToTargetSpeed(float dt) {
    // A pause or a disabled movement overrides the target without changing it.
    const float goal = EnableMovement && !IsPaused() ? m_TargetSpeedMultiplier : 0;
    float& current = m_CurrentSpeedMultiplier;
    current = Math::Lerp(current, goal, dt * AccelerationFactor);
    // The blend alone would never arrive. At the default factor it takes about 7.7 seconds from 0
    // to 0.9 and then jumps to 1. The test also holds for a speed above the goal, so a drop to a
    // lower speed other than 0 is immediate, while a halt eases out.
    if (goal > 0 && current + waypoint_movement::kSpeedSnap > goal) current = goal;
    if (goal == 0 && current < waypoint_movement::kSpeedSnap) current = 0;
}

void BehaviourHandlerWaypointMovement::SetTargetSpeedMultiplier(float multiplier) {
    // Sounds on the change to 0 only; a repeated halt is silent.
    if (multiplier == 0 && m_TargetSpeedMultiplier != 0) PlaySound(m_StopAudioID);
    m_TargetSpeedMultiplier = multiplier;
}

void BehaviourHandlerWaypointMovement::StartMovingAfterDelay(float seconds) {
    StartRoutine(StartMovingAfterDelayCo(seconds));
}

Routine BehaviourHandlerWaypointMovement::StartMovingAfterDelayCo(float seconds) {
    co_await Wait::Seconds(seconds);
    // Replaces whatever target was set during the wait.
    SetTargetSpeedMultiplier(1);
}

Routine BehaviourHandlerWaypointMovement::SlowDownAndResumeSpeedForReverse(EBHMovementType type) {
    // Stops dead, past the blend and without the stop sound, so that the gear changes at a
    // standstill. The whole halt takes 1 second, and the target afterwards is 1, whatever it was
    // before.
    m_TargetSpeedMultiplier = m_CurrentSpeedMultiplier = 0;
    co_await Wait::Seconds(waypoint_movement::kReverseHalt);
    m_CurrentMovementType = type;
    co_await Wait::Seconds(waypoint_movement::kReverseHalt);
    SetTargetSpeedMultiplier(1);
}

// The engine's sound

void BehaviourHandlerWaypointMovement::StartEngineSound() {
    // A loop that was not ended by UnInitAudio is kept, so two never play at once.
    if (m_AudioSrcLooping) return;
    m_AudioSrcLooping = ZRAudio::Play(m_LoopingVehicleSound, Vec3(), 1, true, &Object());
    if (!m_AudioSrcLooping) return;
    // Starts silent; Update_EngineLoop raises the volume to the preset one kept here.
    m_PresetAudioVolume = std::exchange(m_AudioSrcLooping->volume, 0.f);
    m_AudioSrcLooping->pitch = m_VehicleSoundPitch;
}

void BehaviourHandlerWaypointMovement::Update_EngineLoop(float dt) {
    SoundSource* engine = m_AudioSrcLooping;
    if (!engine) return;
    engine->pitch = m_VehicleSoundPitch + m_CurrentSpeedMultiplier * waypoint_movement::kEnginePitchRise;
    // Covers about 63% of the missing volume in the first second.
    engine->volume = Math::Lerp(engine->volume, m_PresetAudioVolume, dt);
}

void BehaviourHandlerWaypointMovement::UnInitAudio(bool dead) {
    // Let go before it ends, so that no later frame changes it and the next Init can start a new
    // one.
    SoundSource* engine = std::exchange(m_AudioSrcLooping, nullptr);
    if (dead) {
        ZRAudio::StopLoopingSound(engine);
    } else {
        ZRAudio::FadeOutLoopingSound(engine);
    }
}

// Commands

void BehaviourHandlerWaypointMovement::ProcessCommand(const WaypointCommand& command) {
    BehaviourHandlerBase::ProcessCommand(command);
    if (command.eWaypointCommand == EWPCommand::Pause) HandleWaypointCommand_Pause(command);
    if (command.eWaypointCommand == EWPCommand::SetMovementSpeed) HandleWaypointCommand_SetMovementSpeed(command);
    if (command.eWaypointCommand == EWPCommand::SetDirection) HandleWaypointCommand_SetDirection(command);
    // Any command may be the first since a waypoint was passed, and that one reports it; further
    // commands at the same waypoint do not. If two were passed since the last command, just the
    // later one is reported.
    if (!HasPath() || LastWaypointProcessed >= m_PathTracker->GetFurthestWaypointPassed()) return;
    LastWaypointProcessed = m_PathTracker->GetFurthestWaypointPassed();
    AttackableWaypNPC->ListenToWaypoint(LastWaypointProcessed);
}

void BehaviourHandlerWaypointMovement::HandleWaypointCommand_SetMovementSpeed(const WaypointCommand& command) {
    // A new speed also ends a pause without a time limit.
    m_bIndefinitePause = false;
    if (command.fCommandParam > 0 && StopAttackingWhenStartMoving) {
        // The commands go through the unit, since the weapons belong to other handlers.
        for (EBHWeaponType slot : EnumValues<EBHWeaponType>())
            m_Attackable->ProcessCommand({BehaviourHandlerAttack::GetEWPCommandForWeaponType(slot), 0});
    }
    if (command.fCommandParam == 0) PlaySound(m_StopAudioID);
    m_TargetSpeedMultiplier = command.fCommandParam;
}

void BehaviourHandlerWaypointMovement::HandleWaypointCommand_Pause(const WaypointCommand&) {
    // Stays 0 after the wait; OnComingOutOfPause sets it to 1, not to the earlier speed.
    m_TargetSpeedMultiplier = 0;
    PlaySound(m_StopAudioID);
}

void BehaviourHandlerWaypointMovement::HandleWaypointCommand_SetDirection(const WaypointCommand& command) {
    // Parameters other than 1 and -1 do nothing.
    if (command.fCommandParam == 1) StartRoutine(SlowDownAndResumeSpeedForReverse(EBHMovementType::Forward));
    if (command.fCommandParam == -1) StartRoutine(SlowDownAndResumeSpeedForReverse(EBHMovementType::Reverse));
}
