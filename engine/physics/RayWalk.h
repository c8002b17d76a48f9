#pragma once

#include <span>
#include <vector>

#include "engine/math/Geometry.h"

struct btBroadphaseProxy;
struct btDbvtBroadphase;
struct btDbvtNode;

// Finds whose bounds a ray crosses in the library's trees, which also cuts an endless ray to the world. The library's
// own walk spends its time on branches that no processor can foresee; this one has hardly any.
class RayWalk {
public:
    struct Crossing {
        const btDbvtNode* leaf;
        float distance;  // at which the ray enters the bounds

        const btBroadphaseProxy& Entry() const;
    };

    // Nearest first. Valid until the next call.
    std::span<const Crossing> Crossings(const btDbvtBroadphase& broadphase, const Ray& ray, float length);

private:
    std::vector<const btDbvtNode*> m_forks;
    std::vector<Crossing> m_crossings;
};
