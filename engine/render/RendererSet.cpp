#include "engine/render/RendererSet.h"

#include "engine/core/PerRun.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

RendererSet& RendererSet::Current() { return PerRun<RendererSet>(); }

RendererSet::Cell RendererSet::CellAt(Vec3 position) {
    constexpr float kCellSide = 64;  // metres
    return {Math::FloorToInt(position.x / kCellSide), Math::FloorToInt(position.z / kCellSide)};
}

void RendererSet::Add(Renderer& renderer) {
    Insert(renderer, kUnsteady, {});
    renderer.BoundsChanged();
}

void RendererSet::Insert(Renderer& renderer, int groupIndex, const Bounds& bounds) {
    Group& group = m_groups[groupIndex];
    if (group.members.empty()) group.bounds = bounds;
    group.bounds.Encapsulate(bounds);
    renderer.m_listing.group = groupIndex;
    renderer.m_listing.index = static_cast<int>(group.members.size());
    group.members.push_back({&renderer, bounds});
}

void RendererSet::Remove(Renderer& renderer) {
    Renderer::Listing& listing = renderer.m_listing;
    if (listing.group < 0) return;
    std::vector<Member>& members = m_groups[listing.group].members;
    members.back().renderer->m_listing.index = listing.index;
    members[listing.index] = members.back();
    members.pop_back();
    listing.group = -1;
}

void RendererSet::NoteChanged(Renderer& renderer) {
    if (renderer.m_listing.group == kUnsteady && !renderer.HasSteadyBounds()) return;
    renderer.m_listing.stale = true;
    m_changed.push_back(&renderer);
}

void RendererSet::SettleChanged() {
    for (Renderer* renderer : std::exchange(m_changed, {})) {
        if (!renderer) continue;
        renderer->m_listing.stale = false;
        if (renderer->m_listing.group < 0) continue;
        Remove(*renderer);
        if (!renderer->HasSteadyBounds()) {
            Insert(*renderer, kUnsteady, {});
            continue;
        }
        renderer->Object().PlacementVersion();  // reading the place is what makes the next move heard
        const Bounds bounds = renderer->WorldBounds();
        const auto [cell, isNew] = m_groupOfCell.try_emplace(CellAt(bounds.center), m_groups.size());
        if (isNew) m_groups.emplace_back();
        Insert(*renderer, cell->second, bounds);
    }
}

RecycledVector<RendererSet::Found> RendererSet::Find(LayerMask layers, const Frustum& view, const Frustum* shadowView) {
    SettleChanged();
    RecycledVector<Found> found;
    for (const Group& group : m_groups) {
        const bool steady = &group != &m_groups[kUnsteady];
        const bool mayBeInView = !steady || view.Intersects(group.bounds);
        const bool mayShade = shadowView && (!steady || shadowView->Intersects(group.bounds));
        if (!mayBeInView && !mayShade) continue;

        for (const Member& member : group.members) {
            Renderer& renderer = *member.renderer;
            if (!layers.Has(renderer.Object().Layer())) continue;
            const Bounds bounds = steady ? member.bounds : renderer.WorldBounds();
            const bool inView = mayBeInView && view.Intersects(bounds);
            if (inView || (mayShade && renderer.castShadows && shadowView->Intersects(bounds)))
                found.push_back({&renderer, bounds, inView});
        }
    }
    return found;
}
