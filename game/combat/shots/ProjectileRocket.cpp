#include "game/combat/shots/ProjectileRocket.h"

#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Renderer.h"
#include "game/combat/effects/Effects.h"
#include "game/presentation/audio/ZRAudio.h"

namespace {
constexpr int kRocketSmokeDelay = 3;  // frames
constexpr float kPointBlank = 0.1f;   // seconds of flight
}  // namespace

void ProjectileRocket::Describe(Fields<ProjectileRocket>& f) {
    f.Base<Projectile>();
    FIELD(Speed);
    FIELD(SmokeParticles);
    FIELD(m_extraParticleSystems);
    FIELD(m_delayParticleEmission);
    FIELD(MainRenderer);
    FIELD(ExtraRenderers);
    FIELD(Glows);
    FIELD(TrailAudioID);
}

void ProjectileRocket::Launch(AttackableObject& parent, const Shot& shot) {
    Projectile::Launch(parent, shot);
    Begin(shot.vFrom, Math::Normalized(shot.vAt - shot.vFrom));
    m_framesUntilSmoke = 0;
    SetVisible(true);
    ZRAudio::Play(TrailAudioID, shot.vFrom, 1, /*Looping=*/false, &Object());
    // What passes right in front of the player's muzzle would drive on before his shell got there.
    if (m_flight.parentIsPlayer) CheckForHit(shot.vFrom, shot.vFrom + m_flight.direction * (Speed * kPointBlank));
}

void ProjectileRocket::OnFrame(float dt) {
    if (m_framesUntilSmoke > 0 && --m_framesUntilSmoke == 0) SetSmokeEmission(true);
    switch (m_flight.state) {
    case EState::Active: return Fly(dt);
    case EState::Dead: return WaitToReturn(dt, k_fTimeBeforeDespawn);
    }
}

void ProjectileRocket::Fly(float dt) {
    const Vec3 next = Object().Position() + m_flight.direction * (Speed * dt);
    if (CheckStep(next, Math::kUp * m_flight.yOffsetToCollision)) return;
    Object().SetPosition(next);
    Age(dt, MainRenderer, k_fFlightTimeBeforeDespawn);
}

void ProjectileRocket::SetVisible(bool enable) {
    Effects::SetPlaying({&SmokeParticles, 1}, enable);
    if (enable && m_delayParticleEmission) {
        Effects::Play(m_extraParticleSystems);
        SetSmokeEmission(false);
        m_framesUntilSmoke = kRocketSmokeDelay;
    }
    if (MainRenderer) MainRenderer->SetEnabled(enable);
    if (!enable) Effects::SetPlaying(m_extraParticleSystems, false);
    for (Renderer* renderer : ExtraRenderers)
        if (renderer) renderer->SetEnabled(enable);
    for (SceneObject* glow : Glows)
        if (glow) glow->SetActive(enable);
}

void ProjectileRocket::SetSmokeEmission(bool on) {
    const auto set = [on](ParticleEmitter* emitter) {
        if (!emitter) return;
        if (on) emitter->Object().SetActive(true);
        emitter->emitting = on;
    };
    set(SmokeParticles);
    for (ParticleEmitter* emitter : m_extraParticleSystems) set(emitter);
}

void ProjectileRocket::OnReturnToPool() {
    Projectile::OnReturnToPool();
    Effects::StopAndClear({&SmokeParticles, 1});
    Effects::StopAndClear(m_extraParticleSystems);
}
