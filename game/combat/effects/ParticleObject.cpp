/*
 * Starts the sound and the particles on leaving the pool and checks each frame whether any emitter
 * is still live. Without emitters the object goes back in its first frame.
 */
#include "game/combat/effects/ParticleObject.h"

#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "game/combat/effects/Effects.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"

void ParticleObject::Describe(Fields<ParticleObject>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_Particles);
    FIELD(ZRAudioID);
}

void ParticleObject::OnAllocFromPool() {
    ZRAudio::Play(ZRAudioID, Object().Position());
    Effects::Play(m_Particles);
}

void ParticleObject::OnFrame(float /*dt*/) {
    if (!Effects::AnyPlaying(m_Particles)) ZRPoolManager::ReturnToPool(Object());
}
