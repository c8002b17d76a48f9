#pragma once

#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"

// The pieces that an explosion throws.
class ExplosionDebris : public ZRPoolable {
public:
    Vec3 m_customAdditionalDebrisVelocity;  // on top of each piece's own, when they are thrown
};
