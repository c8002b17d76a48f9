/*
 * Counts down from the full time set at each allocation and gives the object back once nothing is
 * left.
 */
#include "game/combat/effects/Disappearing_PoolObject.h"

#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRPoolManager.h"

void Disappearing_PoolObject::Describe(Fields<Disappearing_PoolObject>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_timeToLive);
}

void Disappearing_PoolObject::OnFrame(float dt) {
    if ((m_TimeLeftToLive -= dt) <= 0) ZRPoolManager::ReturnToPool(Object());
}
