/*
 * Plays particles while game time stands still, or holds them back for some frames. The first
 * component steps its emitter by real time in each frame at scale zero, until the emitter is no
 * longer live. The second starts its emitters muted on each enabling and lets a routine unmute
 * them.
 */
#include "game/foundation/runtime/animation/ParticleHelpers.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/scene/Routine.h"
#include "game/foundation/runtime/RealTime.h"

void ZRPauseFriendlyParticleSystem::Describe(Fields<ZRPauseFriendlyParticleSystem>& f) {
    f.Base<Component>();
    OPERATION(Play);
}

void ZRPauseFriendlyParticleSystem::OnCreated() { m_pfx = Object().Get<ParticleEmitter>(); }

void ZRPauseFriendlyParticleSystem::Play() {
    m_playing = true;
    if (!m_pfx) m_pfx = Object().Get<ParticleEmitter>();
    if (!m_pfx) return;
    if (Time::Scale() != 0) return m_pfx->Play();

    constexpr float kHeadStart = 0.01f;  // seconds, so that its first burst shows in this very frame
    m_pfx->Restart();
    m_pfx->Advance(kHeadStart);
}

bool ZRPauseFriendlyParticleSystem::IsPlaying() const { return m_pfx && m_pfx->ParticleCount() > 0; }

void ZRPauseFriendlyParticleSystem::OnFrame(float) {
    if (!m_playing || !m_pfx) return;
    // Only at scale zero: at other scales the emitter runs by itself, and this step would come on
    // top.
    if (Time::Scale() == 0) m_pfx->Advance(RealTime::deltaTime());
    m_playing = m_pfx->IsLive();
}

void ZRDelayParticleEmission::Describe(Fields<ZRDelayParticleEmission>& f) {
    f.Base<Component>();
    FIELD(m_particleSystems);
    FIELD(m_delayFrameCount);
}

void ZRDelayParticleEmission::OnEnabled() { StartRoutine(EmitLater()); }

Routine ZRDelayParticleEmission::EmitLater() {
    for (ParticleEmitter* emitter : m_particleSystems) {
        if (!emitter) continue;
        // Muted before Play, so nothing is emitted during the wait; with a count of zero or less
        // the second loop follows at once.
        emitter->emitting = false;
        emitter->Play();
    }
    if (m_delayFrameCount > 0) co_await Wait::Frames(m_delayFrameCount);
    for (ParticleEmitter* emitter : m_particleSystems) {
        if (!emitter) continue;
        emitter->Object().SetActive(true);
        emitter->emitting = true;
    }
}
