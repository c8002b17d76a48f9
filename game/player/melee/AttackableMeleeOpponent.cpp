/*
 * Steers a spawned unit along its spawner's path, then towards a point in front of the walker.
 * With fewer than two waypoints it makes for that point at once. OnFrame turns it, sets its walk
 * speed and starts its death.
 */
#include "game/player/melee/AttackableMeleeOpponent.h"

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "game/combat/Steering.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/Spawner.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRAudio.h"

void AttackableMeleeOpponent::Describe(Fields<AttackableMeleeOpponent>& f) {
    f.Base<AttackableObject>();
    FIELD(TargetDistanceFromPlayer);
    OPERATION(PlaySoundEvent);
}

void AttackableMeleeOpponent::Init(bool) {
    AttackableObject::Init(false);
    m_Animator = Object().Get<Animator>();
    // Init drops the path, so it has to run before OnSpawn, which makes a new one.
    m_PathTracker.reset();
}

void AttackableMeleeOpponent::OnSpawn(Spawner& spawner) {
    AttackableObject::OnSpawn(spawner);
    if (spawner.GetWaypoints().size() > 1) m_PathTracker.emplace().Init(spawner);
    m_eState = EState::WaypointFollowing;
}

void AttackableMeleeOpponent::OnReturnToPool() {
    AttackableObject::OnReturnToPool();
    m_eState = EState::Idle;
}

void AttackableMeleeOpponent::PlaySoundEvent(const std::string& soundID) { ZRAudio::Play(soundID, GetPosition()); }

void AttackableMeleeOpponent::OnFrame(float dt) {
    if (m_eState == EState::WaypointFollowing) Walk(dt);
    // The Dying state lets the trigger through once and ends the walking.
    if (m_eState == EState::Dying || !IsDead()) return;
    m_eState = EState::Dying;
    if (!m_Animator) return;
    m_Animator->speed = 1;
    m_Animator->SetTrigger("Dead");
}

void AttackableMeleeOpponent::Walk(float dt) {
    const Player* player = Game::GetWalker();
    if (!player) return;
    const SceneObject& walker = player->GetTransform();

    Vec3 goal = walker.Position() + walker.Forward() * TargetDistanceFromPlayer;
    if (m_PathTracker && m_Spawner && !m_PathTracker->EndReached()) {
        m_PathTracker->Update(GetPosition());
        // The goal runs ahead of the unit: from 20 metres along the path it steers for the point
        // at 28.
        goal =
            m_Spawner->SampleAtDistance(m_PathTracker->GetDistance() + c_fSteeringTargetDistFowards, m_vSpawnOfs).vPos;
    }
    SteerTowards(Object(), goal - GetPosition(), c_fTurnRate * dt);

    // This holds on the path too: at the default distance, a unit 9 metres from the walker stops
    // walking.
    const bool tooClose = glm::distance(GetPosition(), walker.Position()) < TargetDistanceFromPlayer;
    if (m_Animator) m_Animator->SetFloat("WalkSpeed", tooClose ? 0 : 1);
}
