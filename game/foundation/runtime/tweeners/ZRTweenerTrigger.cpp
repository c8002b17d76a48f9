/*
 * Gives the triggers their effects: one plays a sound clip, the other starts a particle emitter if
 * it has one. Pending is left out of the described fields, as the tweener sets it while running.
 */
#include "game/foundation/runtime/tweeners/ZRTweenerTrigger.h"

#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "game/presentation/audio/ZRAudio.h"

void ZRTweenerTrigger::Describe(Fields<ZRTweenerTrigger>& f) { FIELD(AtProgress); }

void ZRTweenerTriggerSFX::Describe(Fields<ZRTweenerTriggerSFX>& f) {
    f.Base<ZRTweenerTrigger>();
    FIELD(m_clipID);
    FIELD(m_volume);
}

void ZRTweenerTriggerSFX::TriggerNow() { ZRAudio::Play2D(m_clipID, m_volume); }

void ZRTweenerTriggerPFX::Describe(Fields<ZRTweenerTriggerPFX>& f) {
    f.Base<ZRTweenerTrigger>();
    FIELD(m_particleSystem);
}

void ZRTweenerTriggerPFX::TriggerNow() {
    if (m_particleSystem) m_particleSystem->Play();
}
