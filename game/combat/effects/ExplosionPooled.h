#pragma once

#include <string>

#include "game/combat/effects/Explosion.h"
#include "game/foundation/runtime/ZRPoolable.h"

// An explosion. It goes off when it is taken from its pool, so take it in its place (Effects::Spawn), and goes back
// when particles, shells, trails and the debris beside it are all done.
class ExplosionPooled final : public ZRPoolable, public Explosion {
public:
    static void Describe(Fields<ExplosionPooled>& f);

    // Hurts those around it, as the Ulveks would. What a ray from `start` through `end` meets is hit directly.
    void ApplyBlastAOE(Vec3 start, Vec3 end, int level);

    void OnAllocFromPool() override;
    void OnReturnToPool() override { Quench(); }
    void OnFrame(float dt) override;

    std::string m_ZRAudioID;
};
