#include "game/enemies/infantry/AttackableSmallHumanoid.h"

#include <fmt/format.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/Steering.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/effects/Effects.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/infantry/SmallHumanoidManager.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/foundation/runtime/animation/ZRKeyframeAnim.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/scripting/CustomSpawnLocationData.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/SpawnerPathTracker.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/shell/Global.h"

namespace soldier {

constexpr float c_fAcceleration = 2;               // share of the missing speed, per second
constexpr float c_fStoppingRadius = 1;             // metres
constexpr float c_fSteeringTargetDistFowards = 3;  // metres
constexpr float c_fTurnRate = 150;                 // degrees per second
constexpr float kHoldTurnRate = 1.5f;              // turns into the hold, per second
constexpr float kTrackingRate = 4;                 // share of the way to his target's direction, per second

constexpr float kElbowRoom = 0.9f;   // metres between the middles of two soldiers
constexpr float kStepAsideRate = 4;  // share of what is missing of it, per second

constexpr float kPicksHalt = 8;          // metres before its waypoint
constexpr int kHaltSteps = 4;            // that he considers either way from there
constexpr float kHaltStep = 0.7f;        // metres
constexpr float kWorthGettingUp = 2;     // metres to go, for one who stands already
constexpr float kSeenFromAbove = 0.15f;  // share of the distance between two in file that the player sees

constexpr float kLeastIdleSpeed = 0.8f, kMostIdleSpeed = 1.2f;  // or a squad would breathe as one

constexpr float kBurstApartChance = 0.33f;
constexpr float kDeathTwist = 45;                    // degrees either way
constexpr int kLeastPush = 75, kPastMostPush = 175;  // newton seconds
constexpr float kDeathClipSpeed = 0.75f;
constexpr float kRestingSpeed = 1;    // metres per second
constexpr float kBloodDelay = 0.2f;   // seconds at rest
constexpr float kDissolveBegins = 3;  // seconds after his death
constexpr float kDissolveEnds = 5;
constexpr Color kCorpseShade{0.42f, 0.4f, 0.42f, 1};  // so that the living stand out among the dead
constexpr float kMarkFrom = 0.5f;                     // metres above him
constexpr float kMarkReach = 2.5f;                    // metres

// True in the one step in which it runs out, which for a delay of 0 is the first.
bool RunsOut(float& countdown, float dt, bool firstStep) {
    if (!firstStep && countdown <= 0) return false;
    countdown -= dt;
    return countdown <= 0;
}

bool Halts(const SpawnerWaypoint& waypoint, bool isLast) {
    using enum EWPCommand;
    bool halts = isLast;
    for (const WaypointCommand& command : waypoint.lWaypointCommand) {
        const EWPCommand kind = command.eWaypointCommand;
        if (kind == Jump || kind == Despawn) return false;
        if (kind != Pause && kind != PrimaryWeapon && kind != SecondaryWeapon) continue;
        if (command.bCommandObjParam) return false;  // he goes on into cover
        halts = true;
    }
    return halts;
}

}  // namespace soldier

void AttackableSmallHumanoid::Describe(Fields<AttackableSmallHumanoid>& f) {
    f.Base<AttackableWaypointNPC>();
    FIELD(PrimaryWeapon);
    FIELD(WeaponFireDelay);
    FIELD(AttackAnimDelay);
    FIELD(SecondaryWeapon);
    FIELD(SecondaryWeaponFireDelay);
    FIELD(SecondaryAttackAnimDelay);
    FIELD(WalkCycleSpeedScale);
    FIELD(MinWalkSpeed);
    FIELD(MaxWalkSpeed);
    FIELD(AttackCollider);
    FIELD(RigidBodyCollider);
    FIELD(ExplosionTemplate);
    FIELD(JumpAudioID);
    f.Operation<SceneObject*, const std::string&>("StopAttacking", &AttackableSmallHumanoid::StopAttacking);
}

void AttackableSmallHumanoid::Init(bool) {
    AttackableWaypointNPC::Init(false);
    m_NavMeshAgent = &Object().GetOrAdd<NavigationAgent>();
    m_body = &Object().GetOrAdd<RigidBody>();
    m_Animation = &Object().GetOrAdd<ZRKeyframeAnim>();
    m_Animation->SetMaterials(m_Materials.GetInstancedMaterials());
    if (m_clips.walk == kNoClip) FindClips();
    if (!PrimaryWeapon) PrimaryWeapon = Object().Get<NPCWeapon>();
    for (NPCWeapon* weapon : {PrimaryWeapon.Get(), SecondaryWeapon.Get()})
        if (weapon) weapon->Init(this);

    m_NavMeshAgent->SetEnabled(false);
    m_iOriginalLayer = Object().Layer();
    m_soldier = {};
    m_soldier.baseSpeed = m_soldier.currentSpeed = SharedRandom::Range(MinWalkSpeed, MaxWalkSpeed);
}

void AttackableSmallHumanoid::FindClips() {
    const auto required = [this](int index, std::string_view id) {
        if (index < 0) Log::Slip(Object().AuthoredAt(), fmt::format("a soldier's clip set needs \"{}\"", id));
        return index;
    };
    const auto clip = [&](std::string_view id) { return required(m_Animation->FindClip(id), id); };
    const auto bone = [&](std::string_view id) { return required(m_Animation->FindTrackedBone(id), id); };
    m_clips = {.walk = clip("Walk"),
               .secondaryAttack = m_Animation->FindClip("SecondaryAttack"),
               .jump = clip("Jump"),
               .standing = {.walkToAttack = clip("WalkToAttack"),
                            .attackIdle = clip("AttackIdle"),
                            .attack = clip("Attack"),
                            .flinch = m_Animation->FindClip("Flinch")},
               .deaths = {clip("Death")},
               .muzzleBone = bone("Muzzle"),
               .hipsBone = bone("Hips")};
    m_clips.kneeling = m_Animation->FindClip("KneelToAttack") == kNoClip
                           ? m_clips.standing
                           : Stance{.walkToAttack = clip("KneelToAttack"),
                                    .attackIdle = clip("KneelIdle"),
                                    .attack = clip("KneelAttack"),
                                    .flinch = m_Animation->FindClip("KneelFlinch")};
    for (const char* id : {"Death1", "Death2", "Death3"}) {
        const int death = m_Animation->FindClip(id);
        if (death == kNoClip) break;
        m_clips.deaths.push_back(death);
    }
}

void AttackableSmallHumanoid::OnSpawn(Spawner& spawner) {
    AttackableWaypointNPC::OnSpawn(spawner);
    if (RigidBodyCollider) RigidBodyCollider->SetEnabled(false);
    if (AttackCollider) AttackCollider->SetEnabled(CanTakeDamage());
    m_soldier.coverGroup = spawner.GetCoverPointGroup();
    const char* layer = IsFriendly() ? "Hitbox - FriendlySmallHumanoid" : "Hitbox - SmallHumanoid";
    SetLayerRecursively(Object(), Layers::Find(layer).value_or(m_iOriginalLayer));
}

void AttackableSmallHumanoid::OnFrame(float dt) {
    AttackableWaypointNPC::OnFrame(dt);
    if (!IsRunning()) return;  // a command has sent him back to the pool

    switch (m_soldier.behaviour) {
    case EBehaviourState::Attacking: Attack(dt); break;
    case EBehaviourState::Dying: return Die(dt);
    case EBehaviourState::Idle:
    case EBehaviourState::PrepareAttack: break;
    }
    Move(dt);
    if (AttackCollider && m_Animation->IsPlaying())
        AttackCollider->Object().SetLocalPosition(m_Animation->GetTrackedBoneTransform(m_clips.hipsBone).vPos);
}

void AttackableSmallHumanoid::PlayClip(int clip, float speed, bool reversed) {
    if (clip == kNoClip) return;
    m_Animation->Speed = speed;
    m_Animation->Play(clip, reversed);
}

bool AttackableSmallHumanoid::IsPlaying(int clip) const {
    return m_Animation->IsPlaying() && m_Animation->CurrentIndex == clip;
}

// Moving

void AttackableSmallHumanoid::Move(float dt) {
    if (Stands() || m_soldier.movement == EMovementState::WaypointFollowing) StepAside(dt);
    switch (m_soldier.movement) {
    case EMovementState::PreparingToMove: return PrepareToMove();
    case EMovementState::WaypointFollowing: return FollowWaypoints(dt);
    case EMovementState::Pathfinding: return FollowNavigation();
    case EMovementState::Holding: return Hold(dt);
    case EMovementState::Jumping: return JumpToWaypoint(dt);
    case EMovementState::StandingStillAtSpawn: return WaitInVehicle(dt);
    case EMovementState::JumpOutOfVehicle: return JumpOutOfVehicle(dt);
    case EMovementState::None: return;
    }
}

void AttackableSmallHumanoid::PrepareToMove() {
    if (m_Animation->IsPlaying() && !IsPlaying(m_clips.walk)) return;
    if (m_soldier.wantsCover) return SeekCover();
    if (!m_PathTracker) return EnterHold();
    EnterMovement(EMovementState::WaypointFollowing);
}

void AttackableSmallHumanoid::SeekCover() {
    const SmallHumanoidDestination* destination =
        m_soldier.destinationID.empty()
            ? SmallHumanoidManager::FindDestination(*this, m_soldier.destinationKind, m_soldier.coverGroup)
            : SmallHumanoidManager::FindDestinationById(*this, m_soldier.destinationID);
    const std::optional<Vec3> point = destination ? destination->GetTargetPoint(*this) : std::nullopt;
    if (!point) return;

    NavigationAgent& agent = *m_NavMeshAgent;
    agent.SetEnabled(true);
    agent.turnsObject = true;
    agent.SetDestination(*point);
    // One who has only just got up has no speed yet, and would never set off.
    agent.speed = std::max(m_soldier.currentSpeed, m_soldier.baseSpeed * std::min(m_soldier.speedMultiplier, 1.f));
    agent.SetVelocity(Math::Normalized(Math::Horizontal(Object().Forward())) * m_soldier.currentSpeed);
    m_soldier.coverPoint = *point;
    m_soldier.wantsCover = false;
    EnterMovement(EMovementState::Pathfinding);
}

void AttackableSmallHumanoid::FollowWaypoints(float dt) {
    using namespace soldier;
    if (!m_PathTracker || !m_Spawner) return EnterHold();
    if (!m_Animation->IsPlaying()) {
        PlayClip(m_clips.walk, 1);
        if (std::exchange(m_soldier.desyncWalkCycle, false)) m_Animation->JumpToRandomPos();
    }
    float& speed = m_soldier.currentSpeed;
    speed = Math::Lerp(speed, m_soldier.baseSpeed * m_soldier.speedMultiplier, c_fAcceleration * dt);
    m_Animation->Speed = speed * WalkCycleSpeedScale;

    // The tracker goes behind or before him by as much, and so passes the waypoint as he comes to where he halts.
    std::optional<Halt>& halt = m_soldier.halt;
    const auto late = [&] { return halt ? halt->late : 0; };
    Vec3 position = Object().Position();
    const float lookAhead = m_PathTracker->GetDistance() + late() + c_fSteeringTargetDistFowards;
    const SpawnerPathSample way = m_Spawner->SampleAtDistance(lookAhead, m_vSpawnOfs);
    SteerTowards(Object(), way.vPos - position, c_fTurnRate * dt);

    const int ahead = m_PathTracker->GetFurthestWaypointPassed() + 1;
    if (!halt || halt->waypoint != ahead) halt = PickHalt(ahead);
    m_PathTracker->Update(position - way.vDir * late());
    position += Math::Horizontal(Object().Forward()) * (speed * dt);
    position.y = m_Spawner->SampleAtDistance(m_PathTracker->GetDistance() + late(), m_vSpawnOfs).vPos.y;
    Object().SetPosition(position);

    if (m_PathTracker->EndReached()) FinishPath();
}

// A squad that comes from the side would halt in file before the knight: its player would see one man, and the rest
// fire through him. So each picks the place near the waypoint where those who stand there, or will, hide him least.
std::optional<AttackableSmallHumanoid::Halt> AttackableSmallHumanoid::PickHalt(int waypoint) const {
    using namespace soldier;
    const SpawnerWaypoint* next = m_Spawner->GetWayPoint(waypoint);
    if (!next || next->m_fDistance - m_PathTracker->GetDistance() > kPicksHalt) return {};
    if (!Halts(*next, waypoint + 1 == std::ssize(m_Spawner->GetWaypoints()))) return {};

    const auto placeAt = [&](float late) {
        return m_Spawner->SampleAtDistance(next->m_fDistance + late, m_vSpawnOfs).vPos;
    };
    const Vec3 middle = placeAt(0);
    const float here = m_PathTracker->GetDistance() + (m_soldier.halt ? m_soldier.halt->late : 0);
    const float earliest = here + kWorthGettingUp - next->m_fDistance;
    Halt best{.waypoint = waypoint, .place = middle};
    float mostSeen = earliest <= 0 && CanStandAt(middle, middle) ? SeenApart(middle) : 0;
    for (int step = -kHaltSteps; step <= kHaltSteps; ++step) {
        const float late = static_cast<float>(step) * kHaltStep;
        if (late < earliest) continue;
        const Vec3 place = placeAt(late);
        const float seen = SeenApart(place);
        if (seen <= mostSeen || !CanStandAt(place, middle)) continue;
        mostSeen = seen;
        best = {.waypoint = waypoint, .late = late, .place = place};
    }
    return best;
}

// How far from the nearest other soldier the player would see him there, in metres.
float AttackableSmallHumanoid::SeenApart(Vec3 place) const {
    const Camera* camera = Global::GetMainCamera();
    const Vec3 sight = camera ? Math::Normalized(Math::Horizontal(place - camera->Object().Position())) : Vec3();
    float nearest = std::numeric_limits<float>::max();
    for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects()) {
        const auto* other = unit->IsSmallInfantry() ? unit->As<AttackableSmallHumanoid>() : nullptr;
        if (!other || other == this) continue;
        const bool walks = other->m_soldier.movement == EMovementState::WaypointFollowing;
        if (!other->Stands() && !(walks && other->m_soldier.halt)) continue;
        const Vec3 apart = Math::Horizontal(place - (walks ? other->m_soldier.halt->place : other->GetPosition()));
        const float behind = glm::dot(apart, sight);
        nearest = std::min(nearest, glm::length(apart - sight * (behind * (1 - soldier::kSeenFromAbove))));
    }
    return nearest;
}

// Whether he gets there from the waypoint, and has bare ground all round him.
bool AttackableSmallHumanoid::CanStandAt(Vec3 place, Vec3 waypoint) const {
    constexpr float kShoulders = 0.6f, kKnee = 0.6f, kHead = 2.4f;  // metres from his middle and from the ground
    const LayerMask solid = LayerHelper::StaticEnvLayerMask() | LayerMask::Of(LayerHelper::GetSceneryLayer());
    const Vec3 knee = Math::kUp * kKnee;
    const auto isBare = [&](Vec3 way) {
        const Vec3 foot = place + way * kShoulders;
        if (Physics::RaycastBetween(place + knee, foot + knee, solid)) return false;  // a thin wall
        const auto below = Physics::RaycastBetween(foot + Math::kUp * kHead, foot - knee, solid);
        return below && below->point.y < foot.y + kKnee;
    };
    return !Physics::RaycastBetween(waypoint + knee, place + knee, solid) &&
           std::ranges::all_of(std::array{Math::kRight, -Math::kRight, Math::kForward, -Math::kForward}, isBare);
}

// Lanes can be narrow, and a later squad may halt where another stands. Nobody makes room for one who only passes him.
void AttackableSmallHumanoid::StepAside(float dt) {
    using namespace soldier;
    const Vec3 position = Object().Position();
    Vec3 step;
    for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects()) {
        const Vec3 apart = position - unit->Object().Position();
        if (std::abs(apart.x) >= kElbowRoom || std::abs(apart.z) >= kElbowRoom) continue;  // most of two hundred
        const float distance = glm::length(apart);
        if (distance >= kElbowRoom || distance == 0 || !unit->IsSmallInfantry()) continue;
        if (Stands() && !unit->As<AttackableSmallHumanoid>()->Stands()) continue;
        step += apart * (kElbowRoom / distance - 1);
    }
    if (step == Vec3()) return;
    Object().Move(Math::ClampLength(Math::Horizontal(step), kElbowRoom) * std::min(kStepAsideRate * dt, 0.5f));
}

void AttackableSmallHumanoid::FinishPath() {
    EnterMovement(EMovementState::PreparingToMove);
    m_iLastWaypointPassed = static_cast<int>(m_Spawner->GetWaypoints().size()) - 1;
    for (const WaypointCommand& command : m_Spawner->GetWaypoints().back().lWaypointCommand) {
        ProcessCommand(command);
        if (IsGone()) return;
    }
    m_PathTracker.reset();
}

void AttackableSmallHumanoid::FollowNavigation() {
    if (!m_Animation->IsPlaying()) PlayClip(m_clips.walk, 1);
    m_Animation->Speed = glm::length(m_NavMeshAgent->Velocity()) * WalkCycleSpeedScale;
    if (glm::length(Math::Horizontal(m_soldier.coverPoint - Object().Position())) >= soldier::c_fStoppingRadius) return;
    m_NavMeshAgent->turnsObject = false;
    EnterHold();
}

void AttackableSmallHumanoid::EnterHold() {
    const AttackableObject* target = SelectTarget();
    const Vec3 facing = Math::Horizontal(target ? target->GetPosition() - Object().Position() : Object().Forward());
    m_soldier.turnLeft = 1;
    m_soldier.turnFrom = Math::LookRotation(Math::Horizontal(Object().Forward()));
    m_soldier.turnTo = Math::LookRotation(facing);
    EnterMovement(EMovementState::Holding);
    PlayClip(AimingStance().walkToAttack, 1);
}

void AttackableSmallHumanoid::Hold(float dt) {
    LookedAt = true;
    FaceTarget(dt);
    m_soldier.timeToPause -= dt;

    if (m_soldier.timeToPause <= 0 && !HasBurstsLeft() && m_PathTracker && !m_PathTracker->EndReached()) {
        if (m_soldier.turnLeft <= 0 && m_soldier.behaviour != EBehaviourState::Attacking) LeaveHold();
        return;
    }
    if (!m_Animation->IsPlaying())
        PlayClip(AimingStance().attackIdle, SharedRandom::Range(soldier::kLeastIdleSpeed, soldier::kMostIdleSpeed));
    if (m_soldier.behaviour == EBehaviourState::PrepareAttack) TryToAttack();
}

void AttackableSmallHumanoid::FaceTarget(float dt) {
    using namespace soldier;
    const AttackableObject* target = SelectTarget();
    if (float& left = m_soldier.turnLeft; left > 0) {
        left = std::max(0.f, left - kHoldTurnRate * dt);
        Object().SetRotation(Math::Slerp(m_soldier.turnTo, m_soldier.turnFrom, Math::SmoothStep(0, 1, left)));
        if (left <= 0) m_NavMeshAgent->SetEnabled(false);
        return;
    }
    if (!target) return;
    const Vec3 toTarget = Math::Horizontal(target->GetPosition() - Object().Position());
    Object().LookAt(Object().Position() +
                    Math::Lerp(Math::Horizontal(Object().Forward()), toTarget, kTrackingRate * dt));
}

void AttackableSmallHumanoid::LeaveHold() {
    PlayClip(AimingStance().walkToAttack, 1, /*reversed*/ true);
    m_NavMeshAgent->SetEnabled(false);
    m_soldier.currentSpeed = 0;
    SmallHumanoidManager::RemoveHumanoid(*this);
    OnUnregisterCurrentWaypointEvents();
    EnterMovement(EMovementState::PreparingToMove);
}

// Jumping

void AttackableSmallHumanoid::BeginWaypointJump() {
    const std::optional<Leap> jump = Leap::ToNextWaypoint(*this);
    if (!jump) return;
    m_soldier.jump = *jump;
    m_soldier.currentSpeed = 0;
    PlayJumpClip();
    EnterMovement(EMovementState::Jumping);
}

void AttackableSmallHumanoid::PlayJumpClip() {
    if (m_clips.jump == kNoClip) return;
    PlayClip(m_clips.jump, m_Animation->m_AnimSet->Clips[m_clips.jump]->Duration / m_soldier.jump.duration);
}

void AttackableSmallHumanoid::LandIfDue(EMovementState next) {
    if (!m_soldier.jump.HasLanded()) return;
    ZRAudio::Play(JumpAudioID, Object().Position());
    EnterMovement(next);
}

void AttackableSmallHumanoid::JumpToWaypoint(float dt) {
    m_soldier.jump.CarryToWaypoint(Object(), dt);
    LandIfDue(EMovementState::WaypointFollowing);
}

void AttackableSmallHumanoid::SetUnitToWaitAtSpawn(CustomSpawnLocationData& location, int index, float zOffset) {
    m_soldier.seat = {.location = &location,
                      .index = location.SlotOf(index),
                      .zOffset = zOffset,
                      .delay = SharedRandom::Range(location.fMinMoveDelay, location.fMaxMoveDelay)};
    PlayClip(m_clips.jump, 1);
    m_Animation->Pause(true);
    EnterMovement(EMovementState::StandingStillAtSpawn);
}

void AttackableSmallHumanoid::WaitInVehicle(float dt) {
    constexpr float kShortestJump = 0.01f;  // seconds
    Seat& seat = m_soldier.seat;
    // A carrier that is back in its pool lets nobody out, and may turn up anywhere in its next life.
    const bool carried = seat.location && seat.location->Object().IsActiveInHierarchy();
    if (!seat.location || (!carried && !seat.mayLeave)) return DespawnNow();
    const CustomSpawnLocationData& location = *seat.location;
    const Vec3 shift = location.Object().Forward() * seat.zOffset;
    m_soldier.desyncWalkCycle = false;
    Object().SetPlace(location.GetWorldPositionOfSpawnLocation(seat.index) + shift, location.Object().Rotation());
    if (!seat.mayLeave) return;
    seat.delay -= dt;
    if (seat.delay > 0 && carried) return;

    m_soldier.jump = {.from = Object().Position(),
                      .to = location.GetWorldPositionOfJumpEndLocation(seat.index) + shift,
                      .duration = std::max(location.fJumpTime, kShortestJump)};
    PlayJumpClip();
    EnterMovement(EMovementState::JumpOutOfVehicle);
}

void AttackableSmallHumanoid::JumpOutOfVehicle(float dt) {
    Leap& jump = m_soldier.jump;
    const CustomSpawnLocationData* location = m_soldier.seat.location;
    const float flown = jump.Advance(dt);
    const float arc = location ? std::sin(Math::kPi * flown) * location->aJumpHeightCurve.Evaluate(flown) : 0;
    // A carrier on a slope, or a banking one, must not leave him leaning for good.
    Object().SetPlace(Math::Lerp(jump.from, jump.to, flown) + Math::kUp * arc,
                      Math::LookRotation(Math::Horizontal(Object().Forward())));
    LandIfDue(EMovementState::PreparingToMove);
}

// Orders

void AttackableSmallHumanoid::ProcessCommand(const WaypointCommand& command) {
    if (IsGone()) return;
    if (!std::exchange(m_bCancelCommands, false)) Obey(command);
    if (IsGone() || m_iLastWaypointPassed <= m_soldier.lastProcessedWaypoint) return;
    m_soldier.lastProcessedWaypoint = m_iLastWaypointPassed;
    ListenToWaypoint(m_iLastWaypointPassed);
}

void AttackableSmallHumanoid::Obey(const WaypointCommand& command) {
    const EWPCommand kind = command.eWaypointCommand;
    if (kind == EWPCommand::SetMovementSpeed) return OrderSpeed(command.fCommandParam);
    if (kind == EWPCommand::Pause) return OrderPause(command);
    if (kind == EWPCommand::Despawn) return HandleWaypointCommand_Despawn(command);
    if (kind == EWPCommand::Jump) return BeginWaypointJump();
    if (kind == EWPCommand::PrimaryWeapon) return OrderAttack(command, PrimaryWeapon);
    if (kind == EWPCommand::SecondaryWeapon) return OrderAttack(command, SecondaryWeapon);
    if (kind == EWPCommand::TertiaryWeapon || kind == EWPCommand::QuaternaryWeapon)
        OrderAttack(command, m_soldier.weapon);
}

void AttackableSmallHumanoid::OrderSpeed(float multiplier) {
    if (multiplier <= 0) return;
    if (m_soldier.movement == EMovementState::Holding) m_soldier.desyncWalkCycle = true;
    StopAttacking();
    m_soldier.timeToPause = 0;
    m_soldier.speedMultiplier = multiplier;
    if (m_iLastWaypointPassed == 0) m_soldier.currentSpeed = m_soldier.baseSpeed * multiplier;
}

void AttackableSmallHumanoid::OrderPause(const WaypointCommand& command) {
    if (command.fCommandParam <= 0) return;
    m_soldier.timeToPause = command.fCommandParam;
    HoldOrSeekCover(command);
}

void AttackableSmallHumanoid::OrderAttack(const WaypointCommand& command, NPCWeapon* weapon) {
    m_soldier.behaviour = EBehaviourState::PrepareAttack;
    m_soldier.timeToPause = 0;
    m_soldier.weapon = weapon;
    m_sTargetID = command.sTargetIDParam;
    HoldOrSeekCover(command);
    if (const int clip = AimingStance().walkToAttack; m_soldier.wantsCover && m_Animation->CurrentIndex == clip)
        PlayClip(clip, 1, /*reversed*/ true);
    SetStayOnTargetAttack(command.bCommandObjParam2);
    if (command.fCommandParam > 0 || command.fCommandParam == kEndlessBursts)
        m_soldier.burstsToFire = command.fCommandParam;
}

void AttackableSmallHumanoid::HoldOrSeekCover(const WaypointCommand& command) {
    m_soldier.wantsCover = command.bCommandObjParam;
    if (!m_soldier.wantsCover) return EnterHold();
    m_soldier.destinationID = command.sCommandObjParam;
    EnterMovement(EMovementState::PreparingToMove);
}

// Fighting

AttackableObject* AttackableSmallHumanoid::SelectTarget() {
    using Units = AttackableObjectManager;
    AttackableRef& target = m_soldier.target;
    if (target && !target->IsValid()) target = nullptr;  // or he would follow it into its next life
    if (GetStayOnTargetAttack() && Units::GetActiveObjectCountWithID(m_sTargetID) == 0) SetStayOnTargetAttack(false);

    if (!m_sTargetID.empty()) {
        if (!TargetHasChanged() && target) return UnitOf(target);
        if (AttackableRef named = Units::GetRandomObjectRefWithID(m_sTargetID)) return UnitOf(target = named);
        m_sTargetID.clear();
    }
    if (target && !UnitOf(target)->IsDead()) return UnitOf(target);
    if (IsFriendly()) {
        target =
            Units::GetRandomAttackableOfType(kClassId<AttackableWaypointNPC>, /*hostile*/ true, /*allowSubtypes*/ true);
    } else if (const Player* walker = Game::GetWalker()) {
        target = walker->GetRef();
    }
    return UnitOf(target);
}

void AttackableSmallHumanoid::TryToAttack() {
    if (!IsFreeToAttack() || !m_soldier.weapon) return;
    const AttackableObject* target = SelectTarget();
    if (!target || !m_soldier.weapon->CanFire(m_soldier.target, target->GetLocalTargetPoint())) return;
    const float warning = m_soldier.weapon->GetThreatIndicatorDuration();
    if (warning > 0 && !IsInSightAfter(warning)) return;
    m_soldier.sequence = {};
    m_soldier.behaviour = EBehaviourState::Attacking;
}

// A knight that walks past him would leave his warning behind, where nobody could see or block it.
bool AttackableSmallHumanoid::IsInSightAfter(float seconds) const {
    const CameraManager* cameras = CameraManager::GetInstance();
    const Player* walker = Game::GetWalker();
    return !cameras || !walker || cameras->FrustumCheck(GetCentre() - walker->GetVelocity() * seconds, 0);
}

void AttackableSmallHumanoid::Attack(float dt) {
    NPCWeapon* weapon = m_soldier.weapon;
    if (!weapon) return StopAttacking();
    PlaceMuzzle(*weapon);

    AttackSequence& sequence = m_soldier.sequence;
    if (sequence.attacked) {
        if (weapon->IsActive()) return;
        if (HasBurstsLeft()) {
            m_soldier.behaviour = EBehaviourState::PrepareAttack;
        } else {
            StopAttacking();
        }
        return EnterMovement(EMovementState::Holding);
    }

    const bool primary = weapon == PrimaryWeapon;
    const bool firstStep = !std::exchange(sequence.started, true);
    if (firstStep) {
        const bool warns = weapon->GetThreatIndicatorDuration() > 0 && GameFeatures::GetInstance().IsShieldAvailable();
        sequence.clipCountdown = primary ? AttackAnimDelay : SecondaryAttackAnimDelay;
        if (warns) sequence.clipCountdown += weapon->GetThreatIndicatorDuration();
        sequence.fireCountdown = primary ? WeaponFireDelay : SecondaryWeaponFireDelay;
        if (m_soldier.burstsToFire > 0) m_soldier.burstsToFire = std::max(m_soldier.burstsToFire - 1, 0.f);
    }
    if (soldier::RunsOut(sequence.fireCountdown, dt, firstStep)) weapon->Fire();
    if (soldier::RunsOut(sequence.clipCountdown, dt, firstStep))
        PlayClip(primary ? AimingStance().attack : m_clips.secondaryAttack, 1);
    sequence.attacked = sequence.fireCountdown <= 0 && sequence.clipCountdown <= 0;
}

// He has no joints in play, so the point that the shots leave from is put where the clip has the muzzle.
void AttackableSmallHumanoid::PlaceMuzzle(NPCWeapon& weapon) const {
    if (!m_Animation->IsPlaying() || weapon.ShotLaunchDataList.empty()) return;
    SceneObject* launchPoint = weapon.ShotLaunchDataList.front().LaunchTransform;
    if (launchPoint && launchPoint != &Object())
        launchPoint->SetPosition(Object().PointToWorld(m_Animation->GetTrackedBoneTransform(m_clips.muzzleBone).vPos));
}

void AttackableSmallHumanoid::StopAttacking() {
    if (m_soldier.behaviour != EBehaviourState::PrepareAttack && m_soldier.behaviour != EBehaviourState::Attacking)
        return;
    m_Animation->Speed = 1;
    if (m_soldier.movement == EMovementState::Holding) PlayClip(AimingStance().walkToAttack, 1, /*reversed*/ true);
    m_soldier.burstsToFire = 0;
    m_soldier.behaviour = EBehaviourState::Idle;
}

void AttackableSmallHumanoid::OnAttacked(AttackInfo& attack) {
    AttackableWaypointNPC::OnAttacked(attack);
    // Out of his idle clip only, for he acts by the ends of the others.
    if (IsPlaying(AimingStance().attackIdle)) PlayClip(AimingStance().flinch, 1);
    if (attack.SourceFaction == Faction) return;  // a stray shot
    if (m_soldier.movement != EMovementState::Holding || m_soldier.behaviour != EBehaviourState::Idle) return;
    m_soldier.behaviour = EBehaviourState::PrepareAttack;
    m_soldier.weapon = PrimaryWeapon;
    m_soldier.burstsToFire = kEndlessBursts;
    m_sTargetID = attack.SourceUnitID;
}

void AttackableSmallHumanoid::ApplyArmorBuff(AttackInfo& attack) {
    if (!IsCurrentlyInVehicle() || attack.DamageType == AttackDamageType::AOE)
        AttackableWaypointNPC::ApplyArmorBuff(attack);
}

// Dying

void AttackableSmallHumanoid::OnKilled(const AttackInfo* attack) {
    AttackableWaypointNPC::OnKilled(attack);
    if (!IsRunning()) return;
    LeaveMark("GroundBlood_Splat");
    SmallHumanoidManager::RemoveHumanoid(*this);
    if (!ExplosionTemplate || SharedRandom::Value() >= soldier::kBurstApartChance) return Fall(attack);
    ZRPoolManager::AllocFromPool(*ExplosionTemplate, ZRPoolManager::EObjectType::FX, Object().Position(), Quat());
    ZRPoolManager::ReturnToPool(Object());
}

void AttackableSmallHumanoid::Fall(const AttackInfo* attack) {
    using namespace soldier;
    SetFalling(true);
    Object().Turn(Math::AngleAxis(SharedRandom::Range(-kDeathTwist, kDeathTwist), Math::kUp));
    const Vec3 away = attack ? Math::Normalized(Object().Position() - attack->SourcePos) : Vec3();
    m_body->AddImpulse(Vec3(away.x, 1, away.z) * static_cast<float>(SharedRandom::Range(kLeastPush, kPastMostPush)));

    m_soldier.bloodCountdown = kBloodDelay;
    PlayClip(m_clips.deaths[SharedRandom::Range(0, static_cast<int>(m_clips.deaths.size()))], kDeathClipSpeed);
}

// Either way he is out of the fight until his next Init.
void AttackableSmallHumanoid::SetFalling(bool falling) {
    m_soldier.behaviour = EBehaviourState::Dying;
    EnterMovement(EMovementState::None);
    m_NavMeshAgent->SetEnabled(false);
    Object().SetLayer(falling ? LayerHelper::GetCorpseLayer() : m_iOriginalLayer);
    if (AttackCollider) AttackCollider->SetEnabled(!falling);
    if (RigidBodyCollider) RigidBodyCollider->SetEnabled(falling);
    m_body->SetKinematic(!falling);
    m_body->SetGravity(falling);
    m_body->SetDrag(0);
    if (Renderer* figure = Object().Get<Renderer>()) figure->color = falling ? soldier::kCorpseShade : Color::White();
}

void AttackableSmallHumanoid::Die(float dt) {
    using namespace soldier;
    m_soldier.timeDead += dt;
    if (glm::length(m_body->Velocity()) < kRestingSpeed && RunsOut(m_soldier.bloodCountdown, dt, false))
        LeaveMark("GroundBlood_Pool");
    if (m_soldier.timeDead > kDissolveEnds) return ZRPoolManager::ReturnToPool(Object());
    if (m_soldier.timeDead <= kDissolveBegins) return;
    if (!std::exchange(m_soldier.dissolving, true)) {
        m_Materials.UseInstancedMaterials();
        m_Materials.SetShaderVariant("_Dissolve");
    }
    m_Materials.SetFloat("_DissolveAmount", Math::InverseLerp(kDissolveBegins, kDissolveEnds, m_soldier.timeDead));
}

void AttackableSmallHumanoid::LeaveMark(std::string_view decal) const {
    DecalManager::SpawnDecal(decal, Object().Position() + Math::kUp * soldier::kMarkFrom, Math::kUp,
                             soldier::kMarkReach);
}

void AttackableSmallHumanoid::OnReturnToPool() {
    AttackableWaypointNPC::OnReturnToPool();
    if (!m_Animation) return;  // made ahead, and never used
    m_Animation->Stop();
    SmallHumanoidManager::RemoveHumanoid(*this);
    SetFalling(false);
}

void AttackableSmallHumanoid::HandleQuestEvent() {
    GameData::GetInstance().GetQuestSystem().HandleQuestEvent(EQuestEvent::Kill, EQuestKill::SmallHumanoid);
}
