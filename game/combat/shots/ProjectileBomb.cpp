#include "game/combat/shots/ProjectileBomb.h"

#include "engine/audio/SoundSource.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/effects/Effects.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/shell/Global.h"

namespace projectile_bomb {
namespace {

constexpr float kSlowest = 0.1f;          // metres per second
constexpr float kRollRate = 360;          // degrees per second
constexpr Vec3 kTumbleRate{0, 500, 200};  // degrees per second
constexpr float kMarkerTurnRate = 180;    // degrees per second
constexpr float kMarkerFadeShare = 0.3f;  // of the flight

void SetAlpha(Renderer& marker, float alpha) {
    Material& material = marker.OwnMaterial();
    material.SetMainColor(material.MainColor().WithAlpha(alpha));
}

}  // namespace
}  // namespace projectile_bomb

void ProjectileBomb::Describe(Fields<ProjectileBomb>& f) {
    f.Base<Projectile>();
    FIELD(MainRenderer);
    FIELD(SmokeParticles);
    FIELD(ShotDownExplosionTemplate);
    FIELD(ThreatIndicator);
    FIELD(Gravity);
    FIELD(BaseTrajectoryHeight);
    FIELD(HeightScaleByRange);
    FIELD(TargetHeightAdjust);
    FIELD(m_clampVelocity);
    FIELD(FreefallBomb);
    FIELD(Skull);
    FIELD(ZRAudioID);
    FIELD(LoopingAudioID);
}

void ProjectileBomb::Launch(AttackableObject& parent, const Shot& shot) {
    Projectile::Launch(parent, shot);
    Begin(shot.vFrom, Math::Normalized(shot.vAt - shot.vFrom));
    Ballistics arc = GetVelocityForShot(shot.vFrom, shot.vAt, shot.vTargetVel, Gravity, TargetHeightAdjust,
                                        BaseTrajectoryHeight, HeightScaleByRange);
    if (m_clampVelocity > 0)
        arc.velocity = Math::Normalized(arc.velocity) *
                       Math::Clamp(glm::length(arc.velocity), projectile_bomb::kSlowest, m_clampVelocity);
    StopLoop();
    m_arc = {.velocity = arc.velocity,
             .expectedFlightTime = arc.flightTime,
             .marker = ThreatIndicator ? ThreatIndicator->Get<Renderer>() : nullptr};
    SetVisible(true);
    SetTargetable(true);
    if (m_arc.marker) {
        m_arc.marker->SetEnabled(true);
        projectile_bomb::SetAlpha(*m_arc.marker, 0);
    }

    ZRAudio::Play(ZRAudioID, shot.vFrom);
    m_arc.loop = ZRAudio::Play(LoopingAudioID, shot.vFrom, 1, /*Looping=*/true, &Object());
    if (const auto* unit = Object().Get<AttackableObject>()) m_flight.passesFaction = unit->Faction;
}

void ProjectileBomb::OnFrame(float dt) {
    if (m_flight.state == EState::Active) return Fly(dt);
    if ((m_flight.despawnTimer += dt) > k_fTimeBeforeDespawn) ZRPoolManager::ReturnToPool(Object());
}

void ProjectileBomb::Fly(float dt) {
    const Vec3 next = Object().Position() + m_arc.velocity * dt;
    m_arc.velocity.y -= Gravity * dt;
    if (CheckStep(next)) return;
    Object().SetPosition(next);
    m_arc.flightTime += dt;
    UpdateOrientation();
    if (m_arc.marker) UpdateThreatIndicator();
    // Without gravity it has no arc, and would hang there for ever.
    if (next.y < k_fOffScreenYThreshold || Gravity <= 0) Die();
}

void ProjectileBomb::UpdateOrientation() {
    using namespace projectile_bomb;
    if (!FreefallBomb && !Skull) return Object().SetEuler(kTumbleRate * m_arc.flightTime);
    const float roll = FreefallBomb ? kRollRate * m_arc.flightTime : 0;
    Object().SetRotation(Math::LookRotation(m_arc.velocity) * Math::AngleAxis(roll, Math::kForward));
}

void ProjectileBomb::UpdateThreatIndicator() {
    using namespace projectile_bomb;
    const Player* walker = Game::GetWalker();
    m_arc.marker->SetEnabled(!walker || !walker->IsDuelShown());  // there a tap strikes the opponent
    const float fadeTime = m_arc.expectedFlightTime * kMarkerFadeShare;
    SetAlpha(*m_arc.marker, m_arc.flightTime < fadeTime ? m_arc.flightTime / fadeTime : 1);
    const Camera* camera = Global::GetMainCamera();
    if (!camera) return;
    ThreatIndicator->LookAt(camera->Object().Position());
    ThreatIndicator->Turn(Math::AngleAxis(m_arc.flightTime * kMarkerTurnRate, Math::kForward));
}

void ProjectileBomb::OnKilled(const AttackInfo* /*attack*/) {
    Die();
    Effects::Spawn(ShotDownExplosionTemplate, Object().Position());
}

void ProjectileBomb::OnDeath() {
    SetVisible(false);
    SetTargetable(false);
    if (m_arc.marker) m_arc.marker->SetEnabled(false);
    StopLoop();
}

void ProjectileBomb::SetVisible(bool enable) {
    if (MainRenderer) MainRenderer->SetEnabled(enable);
    Effects::SetPlaying({&SmokeParticles, 1}, enable);
}

void ProjectileBomb::SetTargetable(bool targetable) {
    if (auto* unit = Object().Get<AttackableObject>()) unit->SetEnabled(targetable);
    for (Collider* collider : m_colliders)
        if (collider) collider->SetEnabled(targetable);
}

void ProjectileBomb::StopLoop() {
    if (m_arc.loop) ZRAudio::StopLoopingSound(m_arc.loop.Get());
    m_arc.loop = nullptr;
}

void ProjectileBomb::OnReturnToPool() {
    Projectile::OnReturnToPool();
    StopLoop();
    m_arc = {};
}

void ProjectileBomb::OnCreated() {
    Renderer* marker = ThreatIndicator ? ThreatIndicator->Get<Renderer>() : nullptr;
    if (marker) marker->OwnMaterial();  // copied now, and not at its first launch
    const std::vector<Collider*> colliders = Object().GetAllBelow<Collider>(Hidden::Include);
    m_colliders.assign(colliders.begin(), colliders.end());
}
