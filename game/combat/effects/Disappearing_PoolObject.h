#pragma once

#include "game/foundation/runtime/ZRPoolable.h"

// Takes its object back to the pool after a while.
class Disappearing_PoolObject final : public ZRPoolable {
public:
    static void Describe(Fields<Disappearing_PoolObject>& f);

    void OnAllocFromPool() override { m_TimeLeftToLive = m_timeToLive; }
    void OnCreated() override { OnAllocFromPool(); }
    void OnFrame(float dt) override;

    float m_timeToLive = 5;  // seconds

private:
    float m_TimeLeftToLive = 0;
};
