#pragma once

#include <memory>

#include "engine/scene/Component.h"

class ZRPool;

// The base of every component of a pooled object. A subclass keeps what it must forget between two lives in one struct,
// and assigns it anew in one of the two steps below.
class ZRPoolable : public Component {
public:
    static void Describe(Fields<ZRPoolable>& f);

    virtual void OnAllocFromPool() {}  // it is active and in its place
    virtual void OnReturnToPool() {}   // before it is hidden

    void SetPool(std::shared_ptr<ZRPool> pool) { m_Pool = std::move(pool); }
    const std::shared_ptr<ZRPool>& GetPool() const { return m_Pool; }

    int MadeAhead = 4;  // copies that a mission makes before it begins: as many as a hard fight uses at once

private:
    std::shared_ptr<ZRPool> m_Pool;  // the one it was last taken from
};
