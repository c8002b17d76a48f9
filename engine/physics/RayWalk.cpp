/*
 * Finds the leaves of Bullet's two broad phase trees whose boxes a ray crosses, nearest entry
 * first. The walk uses a growing list of inner nodes instead of recursion, and tests three axes at
 * once without branching on the result. Both lists keep their memory between calls, so the
 * returned span holds just until the next call.
 */
#include "engine/physics/RayWalk.h"

#include <BulletCollision/BroadphaseCollision/btDbvtBroadphase.h>

#include <algorithm>
#include <cstring>

namespace {

// x, y, z and a spare, worked on at once.
using Lanes = float __attribute__((vector_size(16)));

Lanes LanesOf(const btVector3& vector) {
    Lanes lanes;
    std::memcpy(&lanes, &vector, sizeof lanes);
    return lanes;
}

// A huge number in place of infinity avoids 0 times infinity, which is NaN. On such an axis a
// start between the planes gives a vast range around 0, and one outside gives a range far out of
// reach.
float Reciprocal(float value) { return value == 0 ? BT_LARGE_FLOAT : 1 / value; }

}  // namespace

const btBroadphaseProxy& RayWalk::Crossing::Entry() const { return *static_cast<const btDbvtProxy*>(leaf->data); }

std::span<const RayWalk::Crossing> RayWalk::Crossings(const btDbvtBroadphase& broadphase, const Ray& ray,
                                                      float length) {
    // A binary tree has fewer inner nodes than leaves, so neither list can outgrow the leaf count.
    // The extra slot takes the write that is made before knowing whether it will be kept.
    const size_t room = broadphase.m_sets[0].m_leaves + broadphase.m_sets[1].m_leaves + 1;
    if (room > m_forks.size()) {
        constexpr size_t kRoomToSpare = 2048;  // for the units and debris of a fight that has yet to begin
        m_forks.resize(room + kRoomToSpare);
        m_crossings.resize(room + kRoomToSpare);
    }
    size_t forks = 0, crossings = 0;

    const Lanes origin{ray.origin.x, ray.origin.y, ray.origin.z};
    const Lanes inverse{Reciprocal(ray.direction.x), Reciprocal(ray.direction.y), Reciprocal(ray.direction.z)};
    const Lanes begin{}, end = begin + length;
    // Each node is written to both lists, and stays in the one whose count goes up.
    const auto consider = [&](const btDbvtNode* node) {
        const Lanes low = (LanesOf(node->volume.Mins()) - origin) * inverse;
        const Lanes high = (LanesOf(node->volume.Maxs()) - origin) * inverse;
        Lanes in = low < high ? low : high, out = low > high ? low : high;
        in = in > begin ? in : begin;
        out = out < end ? out : end;
        // The fourth lane is ignored. As in was raised to 0, a ray that starts inside a box enters
        // it at 0.
        const float entry = std::max(std::max(in[0], in[1]), in[2]);
        const bool crossed = entry <= std::min(std::min(out[0], out[1]), out[2]);
        const bool leaf = node->isleaf();
        m_forks[forks] = node;
        forks += crossed & !leaf;
        m_crossings[crossings] = {node, entry};
        crossings += crossed & leaf;
    };
    for (const btDbvt& tree : broadphase.m_sets)
        if (tree.m_root) consider(tree.m_root);
    // The count grows while the loop runs, as consider appends further inner nodes behind i. It
    // ends when all of them have been opened.
    for (size_t i = 0; i < forks; ++i) {
        consider(m_forks[i]->childs[0]);
        consider(m_forks[i]->childs[1]);
    }

    const std::span found(m_crossings.data(), crossings);
    std::ranges::sort(found, {}, &Crossing::distance);
    return found;
}
