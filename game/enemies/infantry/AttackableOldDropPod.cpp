/*
 * Takes a drop pod through its life: it falls, lands, waits, opens, lets its units out and, if
 * ordered, lifts off again, while being killed can end this at any stage. OnFrame advances the
 * clocks and runs the step of the current state, and Enter restarts the clock that the steps
 * measure by. During the fall the pod's own object already stands at the landing place and only
 * RenderableRoot is raised; on lift-off the object itself moves. The units come either from the
 * BehaviourHandlerSpawnUnits or from the pod's own spawners.
 */
#include "game/enemies/infantry/AttackableOldDropPod.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/effects/ExplosionPooled.h"
#include "game/enemies/BehaviourHandlerSpawnUnits.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/ObjectiveManager.h"
#include "game/mission/scripting/Spawner.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/services/analytics/Analytics.h"

namespace drop_pod {

constexpr float k_fTimeBeforeFullDespawn = 10;            // seconds of age that a wreck waits for
constexpr float c_fTimeToRewindDoorAnim = 2;              // seconds from the order to leave until it leaves
constexpr float c_fDelayBeforeActivatingBoosters = 1.5f;  // seconds from that order
constexpr int c_fExaustWeakParticleCount = 12;
constexpr int c_fExaustStrongParticleCount = 300;
constexpr float kClimbSpeed = 30;       // metres per second, for a LiftOffSpeed of 1
constexpr float kDebrisClimbSpeed = 7;  // likewise
constexpr float kScorchReach = 3;       // metres down, from one above the pod
constexpr int kSquadInside = 5;
constexpr float kSquadTimeAlive = 10;  // seconds: too long for a swift death's bonus

std::string InfantryOf(FactionType faction) {
    if (faction == FactionType::Zovov) return "ZivarIzezod";
    if (faction == FactionType::Duskwarden) return "DuskwardensTrooper";
    return faction == FactionType::Ulvek ? "UlvekGrunt" : "";
}

}  // namespace drop_pod

void AttackableOldDropPod::Describe(Fields<AttackableOldDropPod>& f) {
    f.Base<AttackableObject>();
    FIELD(RenderableRoot);
    FIELD(OpenAnimationName);
    FIELD(m_Collider);
    FIELD(m_ExaustsParent);
    FIELD(ImpactParticles);
    FIELD(ExplosionTemplate);
    FIELD(Spawners);
    FIELD(FallTime);
    FIELD(FallHeight);
    FIELD(OpeningDelay);
    FIELD(LiftOffSpeed);
    FIELD(m_LandAudioID);
    FIELD(m_LiftOffAudioID);
}

void AttackableOldDropPod::Init(bool) {
    AttackableObject::Init(false);
    m_pod = {};
    m_passengers = Object().Get<BehaviourHandlerSpawnUnits>();
    if (m_Collider) m_Collider->SetEnabled(true);
    for (Spawner* spawner : Spawners)
        if (spawner) spawner->ResetSpawning();
    SwitchExhausts(false);
    if (!RenderableRoot) return;

    RenderableRoot->SetActive(true);
    // Taken as the landing place for this life, so the root must be back at its authored position
    // by now; OnReturnToPool sees to that.
    m_vLandingPos = RenderableRoot->LocalPosition();
    m_Animation = RenderableRoot->Get<ClipPlayer>();
    if (!m_Animation) return;
    PlayDoors(1);
    m_Animation->Sample();  // shut, however the last life left them
    m_Animation->Stop();
}

void AttackableOldDropPod::OnSpawn(Spawner& spawner) {
    AttackableObject::OnSpawn(spawner);
    Fall();  // or it would show on the ground for a frame
    // With several Pause commands the last one counts. Without one the delay stays at -1 and the
    // pod never leaves.
    for (const WaypointCommand* pause : Orders(EWPCommand::Pause)) m_pod.delayBeforeTakeOff = pause->fCommandParam;
    if (m_passengers) m_passengers->OnSpawned(spawner);
    // With a FallTime of 0 the call to Fall above has already landed the pod, and its weakened
    // exhausts must not be turned up again. Local space makes the flames travel down with the pod.
    if (m_pod.state == EState::Falling) ThrottleExhausts(true, ParticleEmitter::Space::Local);
}

void AttackableOldDropPod::OnReturnToPool() {
    AttackableObject::OnReturnToPool();
    SwitchExhausts(false);
    if (!RenderableRoot) return;
    RenderableRoot->SetActive(true);
    RenderableRoot->SetLocalPosition(m_vLandingPos);  // one that was shot down has left it in the air
}

// Restarts timeInState, so anything that still needs the old state or its time has to read it
// before this call.
void AttackableOldDropPod::Enter(EState state) {
    m_pod.state = state;
    m_pod.timeInState = 0;
}

void AttackableOldDropPod::OnFrame(float dt) {
    m_pod.age += dt;
    m_pod.timeInState += dt;
    switch (m_pod.state) {
    case EState::Falling: Fall(); break;
    case EState::SpawnDelay:
        if (m_pod.timeInState >= OpeningDelay) Open();
        break;
    case EState::Spawning:
        if (!RunOwnSpawners()) Enter(EState::Idle);
        break;
    case EState::Idle: AwaitTakeOff(dt); break;
    // TakeOff and Dead leave here, since the units are either out by then or killed.
    case EState::TakeOff: return Climb(dt);
    case EState::Dead:
        // Age counts from Init and not from the death: a pod shot down after 4 seconds leaves a
        // wreck for about 6 more, while one shot down after 30 goes on its next frame.
        if (m_pod.age > drop_pod::k_fTimeBeforeFullDespawn) ZRPoolManager::ReturnToPool(Object());
        return;
    }
    LetUnitsOutOnceOpen();
}

void AttackableOldDropPod::Fall() {
    // The share of the fall still ahead, at constant speed. With a FallTime of 2 and a FallHeight
    // of 250, the pod is at 0.75, or 187.5 metres, after half a second. A FallTime of 0 lands it
    // at once.
    const float left = FallTime > 0 ? std::max(0.f, 1 - m_pod.timeInState / FallTime) : 0;
    if (RenderableRoot) RenderableRoot->SetLocalPosition(m_vLandingPos + Math::kUp * (left * FallHeight));
    if (!m_pod.exhaustsAreOn) SwitchExhausts(true);
    if (left <= 0) Land();
}

void AttackableOldDropPod::Land() {
    Enter(EState::SpawnDelay);
    Effects::ShakeCamera();
    const Vec3 position = Object().Position();
    ZRAudio::Play(m_LandAudioID, position);
    // The search starts a metre above the pod's origin, so it finds ground that lies level with
    // the origin and down to 2 metres below it.
    DecalManager::SpawnDecal("DropPodScorchMark", position + Math::kUp, Math::kUp, drop_pod::kScorchReach);
    for (ParticleEmitter* particles : ImpactParticles)
        if (particles) particles->Play();
    ThrottleExhausts(false, ParticleEmitter::Space::World);
}

void AttackableOldDropPod::Open() {
    SwitchExhausts(false);
    const std::vector<WaypointCommand*> orders = Orders(EWPCommand::SpawnUnits);
    const bool ordered = m_passengers && !orders.empty();
    if (ordered)
        for (const WaypointCommand* order : orders) m_passengers->ProcessCommand(*order);
    PlayDoors(1);
    m_pod.doorsAreOpening = true;
    // With orders the handler does the spawning and the pod can go straight to Idle; otherwise
    // Spawning keeps driving the pod's own spawners frame by frame. Either way the pod stays put
    // until unitsAreOut is set.
    Enter(ordered ? EState::Idle : EState::Spawning);
}

// Whether any of them is still at work.
bool AttackableOldDropPod::RunOwnSpawners() {
    bool anySpawning = false;
    for (Spawner* spawner : Spawners) {
        // A spawner with no template selected is passed over, so it cannot hold the pod in
        // Spawning.
        if (!spawner || !spawner->GetSelectedTemplate()) continue;
        if (spawner->GetState() == ESpawnerState::Ready) spawner->BeginSpawning();
        // The state is read again because BeginSpawning may just have changed it, and a spawner
        // that has started gets its first step in the same frame. One that finishes in that step
        // still counts as busy, so the pod goes Idle a frame later at the earliest.
        if (spawner->GetState() != ESpawnerState::Spawning) continue;
        spawner->ProcessSpawning();
        anySpawning = true;
    }
    return anySpawning;
}

void AttackableOldDropPod::LetUnitsOutOnceOpen() {
    // With no ClipPlayer, or no clip playing, the doors count as open already.
    if (!m_pod.doorsAreOpening || (m_Animation && m_Animation->IsPlaying())) return;
    // The release comes once: whoever was placed after it would stay inside for good.
    if (m_passengers && m_passengers->GetSpawningState() == BehaviourHandlerSpawnUnits::ESpawningState::Spawning)
        return;
    if (m_passengers) m_passengers->AllowSpawnedUnitsToMove();
    m_pod.doorsAreOpening = false;
    m_pod.unitsAreOut = true;
}

void AttackableOldDropPod::AwaitTakeOff(float dt) {
    // The countdown starts only after the release, so a Pause of 5 means 5 seconds from when the
    // units may move. A Pause of 0 lifts off on the first frame that takes any time.
    if (m_pod.delayBeforeTakeOff <= -1 || !m_pod.unitsAreOut) return;
    m_pod.delayBeforeTakeOff -= dt;
    if (m_pod.delayBeforeTakeOff >= 0) return;
    Enter(EState::TakeOff);
    // A negative speed plays the opening clip backwards, which shuts the doors.
    PlayDoors(-1);
}

void AttackableOldDropPod::Climb(float dt) {
    using namespace drop_pod;
    // The exhausts have been off since Open, so this runs once. They burn for half a second on the
    // ground, from 1.5 to 2 seconds after the order, before the pod moves.
    if (m_pod.timeInState > c_fDelayBeforeActivatingBoosters && !m_pod.exhaustsAreOn) {
        SwitchExhausts(true);
        ThrottleExhausts(true, ParticleEmitter::Space::World);
        ZRAudio::Play(m_LiftOffAudioID, Object().Position());
    }
    if (m_pod.timeInState <= c_fTimeToRewindDoorAnim) return;
    Object().Move(Object().Up() * (dt * LiftOffFactor() * kClimbSpeed));
    // This is height in the world and not above the landing place: with a FallHeight of 250, a pod
    // that stood at 40 climbs 210 metres.
    if (Object().Position().y > FallHeight) DespawnNow();
}

float AttackableOldDropPod::LiftOffFactor() const {
    // Reads the curve at the time since leaving the ground: 3.5 seconds after the order that is
    // 1.5. The absolute value keeps the argument from going below 0.
    return LiftOffSpeed.Evaluate(std::abs(m_pod.timeInState - drop_pod::c_fTimeToRewindDoorAnim));
}

void AttackableOldDropPod::PlayDoors(float speed) const {
    ClipState* doors = m_Animation ? m_Animation->State(OpenAnimationName) : nullptr;
    if (!doors) return;
    doors->speed = speed;
    m_Animation->Restart(OpenAnimationName);
}

void AttackableOldDropPod::OnKilled(const AttackInfo* attack) {
    AttackableObject::OnKilled(attack);
    if (m_passengers) {
        m_passengers->KillAllSpawnedUnits(AttackType::VehicleExplosion, AttackSource::Environment);
        // Only when spawning never began. Once it has, the squad is no longer wholly inside, and
        // crediting it here could count the same soldiers twice.
        if (m_passengers->GetSpawningState() == BehaviourHandlerSpawnUnits::ESpawningState::Not)
            CreditUnbornSquad(attack);
    }
    // Must come before Enter, which overwrites both the state and the time that LiftOffFactor
    // reads. Debris from a climbing pod carries on upwards at 7 metres per second for a factor of
    // 1; otherwise it gets no extra speed.
    const float climb = m_pod.state == EState::TakeOff ? LiftOffFactor() * drop_pod::kDebrisClimbSpeed : 0;
    Enter(EState::Dead);
    if (m_Collider) m_Collider->SetEnabled(false);
    Explode(Math::kUp * climb);
    if (RenderableRoot) RenderableRoot->SetActive(false);
    MarkForDespawn();
}

void AttackableOldDropPod::CreditUnbornSquad(const AttackInfo* attack) const {
    AttackableObject soldier;  // on no scene object: he never got out
    soldier.ScoreDefID = drop_pod::InfantryOf(Faction);
    soldier.UnitID = m_passengers->GetFirstSpawnerUnitID();
    soldier.Faction = Faction;
    soldier.m_iLevel = GetLevel();
    for (int i = 0; i < drop_pod::kSquadInside; ++i) {
        ScoreData::GetInstance().OnAttackableKilled(soldier, soldier.ScoreDefID, drop_pod::kSquadTimeAlive);
        GameData::GetInstance().GetQuestSystem().HandleQuestEvent(EQuestEvent::Kill, &soldier, attack);
        Analytics::GetStatsTracker().OnAttackableKilled(attack, nullptr);
        ObjectiveManager::GetInstance().OnAttackableObjectEvent(EObjectiveAttackableEvent::AttackableKilled, soldier);
    }
}

// Where it is seen, which for a falling pod is high above its own object.
void AttackableOldDropPod::Explode(Vec3 debrisVelocity) const {
    Effects::ShakeCamera();
    if (!ExplosionTemplate) return;
    const Vec3 position = RenderableRoot ? RenderableRoot->Position() : Object().Position();
    SceneObject& explosion = ZRPoolManager::AllocExplosionDebisWithCustomAdditionalVelocityFromPool(
        *ExplosionTemplate, ZRPoolManager::EObjectType::FX, debrisVelocity, position + Math::kUp, Quat());
    // The damage is centred on the visible pod, a metre below the effect. A template without an
    // ExplosionPooled gives only the effect.
    if (auto* blast = explosion.Get<ExplosionPooled>()) blast->ApplyBlastAOE(position, position, GetLevel());
}

std::vector<WaypointCommand*> AttackableOldDropPod::Orders(EWPCommand kind) const {
    std::vector<WaypointCommand*> orders;
    SpawnerWaypoint* first = m_Spawner ? m_Spawner->GetWayPoint(0) : nullptr;
    if (!first) return orders;
    // The pointers lead into the waypoint's own list, so they are good for immediate use and must
    // not be stored. Only the first waypoint is searched, and the commands keep their order.
    for (WaypointCommand& command : first->lWaypointCommand)
        if (command.eWaypointCommand == kind) orders.push_back(&command);
    return orders;
}

std::vector<ParticleEmitter*> AttackableOldDropPod::Exhausts() const {
    std::vector<ParticleEmitter*> exhausts;
    if (!m_ExaustsParent) return exhausts;
    for (const SceneObject* child : m_ExaustsParent->Children())
        if (auto* emitter = child->Get<ParticleEmitter>()) exhausts.push_back(emitter);
    return exhausts;
}

void AttackableOldDropPod::SwitchExhausts(bool on) {
    // Set even if there are no emitters, because Fall and Climb use it to switch the exhausts on
    // just once.
    m_pod.exhaustsAreOn = on;
    for (ParticleEmitter* exhaust : Exhausts()) {
        if (!on) exhaust->Stop();
        if (on && exhaust->Object().IsActive()) exhaust->Play();
    }
}

void AttackableOldDropPod::ThrottleExhausts(bool strong, ParticleEmitter::Space space) const {
    if (auto* animator = m_ExaustsParent ? m_ExaustsParent->Get<Animator>() : nullptr)
        animator->SetTrigger(strong ? "Increase" : "Decrease");
    for (ParticleEmitter* exhaust : Exhausts()) {
        exhaust->maxParticles = strong ? drop_pod::c_fExaustStrongParticleCount : drop_pod::c_fExaustWeakParticleCount;
        exhaust->SetSpace(space);
        // Turning up restarts each emitter under its new settings; turning down lets it run on
        // with the lower limit.
        if (!strong) continue;
        exhaust->Stop();
        exhaust->Play();
    }
}
