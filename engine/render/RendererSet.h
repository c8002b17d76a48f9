#pragma once

#include <map>
#include <utility>
#include <vector>

#include "engine/core/Recycled.h"
#include "engine/core/Ref.h"
#include "engine/math/Geometry.h"
#include "engine/scene/Layers.h"

class Renderer;

// The running renderers. Those with steady bounds are kept by squares of the ground, so that a square out of sight
// costs one test.
class RendererSet {
public:
    using Cell = std::pair<int, int>;

    struct Found {
        Renderer* renderer;
        Bounds bounds;
        bool inView;  // or else only its shadow may be
    };

    static RendererSet& Current();
    static Cell CellAt(Vec3 position);

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    void NoteChanged(Renderer& renderer);

    // Those of the layers that are in `view`, or that cast a shadow in `shadowView`.
    RecycledVector<Found> Find(LayerMask layers, const Frustum& view, const Frustum* shadowView);

private:
    static constexpr int kUnsteady = 0;  // the group that is in no square

    struct Member {
        Renderer* renderer;
        Bounds bounds;
    };
    struct Group {
        Bounds bounds;  // of all that have been in it since it was empty
        std::vector<Member> members;
    };

    void Insert(Renderer& renderer, int group, const Bounds& bounds);
    void SettleChanged();

    std::vector<Group> m_groups = std::vector<Group>(1);
    std::map<Cell, int> m_groupOfCell;
    RecycledVector<Ref<Renderer>> m_changed;
};
