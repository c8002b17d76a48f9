#include "engine/render/MeshRenderer.h"

#include <map>
#include <span>
#include <tuple>
#include <utility>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RendererSet.h"

namespace {

// A larger mesh is worth a call of its own, and copying it for each of its places would cost much memory.
constexpr size_t kMostBatchedVertices = 6000;

struct NewStatics {
    std::vector<Ref<MeshRenderer>> renderers;
};

// One sub-mesh with only the vertices that it uses.
MeshData ExtractSubMesh(const MeshData& whole, SubMesh range) {
    constexpr uint32_t kUnused = ~0u;
    MeshData piece;
    std::vector<uint32_t> moved(whole.vertices.size(), kUnused);
    for (uint32_t index : std::span(whole.indices).subspan(range.firstIndex, range.indexCount)) {
        if (moved[index] == kUnused) {
            moved[index] = static_cast<uint32_t>(piece.vertices.size());
            piece.vertices.push_back(whole.vertices[index]);
        }
        piece.indices.push_back(moved[index]);
    }
    return piece;
}

bool CanBeBatched(const MeshRenderer& renderer) {
    const Mesh* mesh = renderer.GetMesh().get();
    return renderer.Class().id == kClassId<MeshRenderer> && mesh && !mesh->IsEmpty() && !renderer.IsBatched() &&
           mesh->Data().topology == MeshData::Topology::Triangles &&
           mesh->Data().vertices.size() <= kMostBatchedVertices;
}

}  // namespace

void MeshRenderer::Describe(Fields<MeshRenderer>& f) {
    f.Base<Renderer>();
    f.Field("mesh", &MeshRenderer::m_mesh);
}

void MeshRenderer::SetMesh(std::shared_ptr<Mesh> mesh) {
    m_mesh = std::move(mesh);
    BoundsChanged();
}

void MeshRenderer::OnEnabled() {
    Renderer::OnEnabled();
    if (Object().IsStatic() && m_batched.pieces.empty()) PerRun<NewStatics>().renderers.push_back(this);
}

Bounds MeshRenderer::WorldBounds() const {
    return (m_mesh ? m_mesh->GetBounds() : Bounds()).Transformed(Object().LocalToWorld());
}

bool MeshRenderer::IsBatched() const {
    return m_mesh && m_batched.geometry == m_mesh->SharedGeometry() &&
           m_batched.placement == Object().PlacementVersion();
}

bool MeshRenderer::HasSteadyBounds() const {
    return IsBatched() || (Object().IsStatic() && m_mesh && !m_mesh->IsEmpty());
}

void MeshRenderer::Submit(DrawList& list) {
    if (!m_mesh) return;
    DrawItem item = Item(*m_mesh);
    if (!IsBatched()) return AddSubMeshes(list, item);

    item.matrix = Mat4();
    for (int index = 0; const BatchPiece& piece : m_batched.pieces) {
        item.mesh = piece.mesh.get();
        item.subMesh = piece.subMesh;
        item.material = MaterialToDraw(index++);
        // Opaque pieces sort by the middle of their batch, which keeps them together.
        const bool blends = item.material && item.material->Queue() > RenderQueue::kLastOpaque;
        item.sortPoint = blends ? std::optional(WorldBounds().center) : std::nullopt;
        list.Add(item);
    }
}

void MeshRenderer::BatchNewStatics() {
    std::vector<MeshRenderer*> renderers;
    for (MeshRenderer* renderer : std::exchange(PerRun<NewStatics>().renderers, {}))
        if (renderer) renderers.push_back(renderer);
    Batch(renderers);
}

void MeshRenderer::Batch(const std::vector<MeshRenderer*>& renderers) {
    struct Joined {
        std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>();
        MeshData data;
    };
    std::map<std::tuple<RendererSet::Cell, int, const Material*>, Joined> batches;

    for (MeshRenderer* renderer : renderers) {
        if (!CanBeBatched(*renderer)) continue;
        const SceneObject& object = renderer->Object();
        const MeshData& own = renderer->m_mesh->Data();
        const RendererSet::Cell cell = RendererSet::CellAt(renderer->WorldBounds().center);
        renderer->m_batched = {{}, renderer->m_mesh->SharedGeometry(), object.PlacementVersion()};
        for (int index = 0; SubMesh range : own.subMeshes) {
            Joined& batch = batches[{cell, object.Layer(), renderer->MaterialToDraw(index++)}];
            renderer->m_batched.pieces.push_back({batch.mesh, static_cast<int>(batch.data.subMeshes.size())});
            batch.data.Append(ExtractSubMesh(own, range), object.LocalToWorld());
            batch.data.EndSubMesh();
        }
        renderer->BoundsChanged();
    }
    for (auto& [key, batch] : batches) batch.mesh->Set(std::move(batch.data));
}
