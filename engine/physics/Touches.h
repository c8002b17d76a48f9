#pragma once

#include "engine/core/Recycled.h"
#include "engine/core/Ref.h"
#include "engine/math/Math.h"

class Collider;

// Two colliders that meet in a fixed step. The rest is of contacts only, as the first sees it.
struct ColliderTouch {
    Ref<Collider> first;
    Ref<Collider> second;
    Vec3 point;
    Vec3 normal;
    Vec3 relativeVelocity;
};

// Remembers who met in the last fixed step, and tells the components of what has begun and ended since. A collider's
// own object hears of it, and that of its body.
class Touches {
public:
    void ReportContacts(RecycledVector<ColliderTouch> contacts);
    void ReportTriggerOverlaps(RecycledVector<ColliderTouch> overlaps);

private:
    RecycledVector<ColliderTouch> m_contacts;
    RecycledVector<ColliderTouch> m_overlaps;
};
