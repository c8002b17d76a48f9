/*
 * Ties the explosion to the life of a pooled object: leaving the pool ignites it and plays its
 * sound, and the frame update returns it when nothing burns any more. Damage is dealt only when
 * ApplyBlastAOE is called.
 */
#include "game/combat/effects/ExplosionPooled.h"

#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"

void ExplosionPooled::Describe(Fields<ExplosionPooled>& f) {
    f.Base<ZRPoolable>();
    f.Base<Explosion>();
    FIELD(m_ZRAudioID);
}

void ExplosionPooled::ApplyBlastAOE(Vec3 start, Vec3 end, int level) { Blast(Object().Position(), start, end, level); }

void ExplosionPooled::OnAllocFromPool() {
    Ignite(Object());
    ZRAudio::Play(m_ZRAudioID, Object().Position());
}

void ExplosionPooled::OnFrame(float /*dt*/) {
    if (!IsBurning()) ZRPoolManager::ReturnToPool(Object());
}
