#include "engine/render/gl/GlRuns.h"

#include <algorithm>

#include "engine/render/RenderPass.h"
#include "engine/render/gl/GlLighting.h"

namespace {

constexpr float kSwayReach = 1;  // metres by which wind may move a vertex out of its patch
// Across a face up to this long, or up to this share of its distance, light and fog change almost evenly.
constexpr float kSmallFace = 24;  // metres
constexpr float kSmallFaceOfDistance = 0.3f;

bool DrawAlike(const DrawCall& a, const DrawCall& b) {
    return a.geometry == b.geometry && a.morphTarget == b.morphTarget && a.shader == b.shader &&
           a.material.IsSameAs(b.material) && a.values.IsSameAs(b.values) && a.mainTexture == b.mainTexture &&
           a.tint == b.tint && a.matrix == b.matrix && a.state == b.state && a.layer == b.layer &&
           a.receivesShadows == b.receivesShadows && a.lightmap == b.lightmap &&
           a.lightmapScaleOffset == b.lightmapScaleOffset && a.probe == b.probe;
}

void AddOrJoin(std::vector<GlRun>& runs, const GlRun& run) {
    GlRun* last = runs.empty() ? nullptr : &runs.back();
    if (!last || last->indexBuffer != run.indexBuffer || last->needs != run.needs ||
        last->range.firstIndex + last->range.indexCount != run.range.firstIndex || !DrawAlike(*last->call, *run.call))
        return runs.push_back(run);
    last->range.indexCount += run.range.indexCount;
    last->bounds.Encapsulate(run.bounds);
}

float DistanceFrom(Vec3 eye, const Bounds& bounds) { return glm::distance(bounds.ClosestPoint(eye), eye); }

bool IsSmallFace(float length, Vec3 eye, const Bounds& within) {
    return length <= std::max(kSmallFace, DistanceFrom(eye, within) * kSmallFaceOfDistance);
}

}  // namespace

GlRuns::GlRuns(const RenderPass& pass, GlContextLife context)
    : m_pass(pass), m_context(std::move(context)), m_view(Frustum::FromMatrix(pass.projection * pass.worldToView)) {}

std::vector<GlRun> GlRuns::Seen(std::span<const DrawCall* const> calls) const {
    std::vector<GlRun> runs, ofCall;
    for (const DrawCall* call : calls) {
        ofCall.clear();
        for (GlRun& piece : PiecesOf(*call, [&](const Bounds& bounds) { return m_view.Intersects(bounds); })) {
            const GlLighting light(m_pass.lighting, *call, piece.bounds);
            piece.needs.shadows = light.HasShadows();
            piece.needs.lamps = light.HasLamps();
            AddOrJoin(ofCall, piece);
        }
        // The near ones first, so that what they hide is not shaded.
        std::ranges::stable_sort(ofCall, {}, [&](const GlRun& run) { return DistanceFrom(m_pass.eye, run.bounds); });
        for (const GlRun& run : ofCall) AddOrJoin(runs, run);
    }
    return runs;
}

std::vector<GlRun> GlRuns::Casting(std::vector<const DrawCall*> calls) const {
    const PassLighting& lighting = m_pass.lighting;
    const Frustum mapped = Frustum::FromMatrix(lighting.shadows->worldToClip);
    const auto shades = [&](const Bounds& bounds) {
        return mapped.Intersects(bounds) && lighting.sun.MayShade(m_view, bounds);
    };
    for (const DrawCall& call : lighting.shadows->unseenCasters) calls.push_back(&call);
    std::erase_if(
        calls, [&](const DrawCall* call) { return !call->castsShadows || !call->IsOpaque() || !shades(call->bounds); });
    // Only depths are kept, so any order will do: this one lets the pieces of batches join.
    std::ranges::sort(calls, {},
                      [](const DrawCall* call) { return std::pair(call->geometry.get(), call->range.firstIndex); });

    std::vector<GlRun> runs;
    for (const DrawCall* call : calls) {
        for (GlRun& piece : PiecesOf(*call, shades)) {
            piece.needs = {};
            AddOrJoin(runs, piece);
        }
    }
    return runs;
}

std::vector<GlRun> GlRuns::PiecesOf(const DrawCall& call, const std::function<bool(const Bounds&)>& isWanted) const {
    GlMesh& mesh = GlMesh::Of(*call.geometry, m_context);
    if (m_pass.kind != RenderPass::Kind::Scene || call.queue <= RenderQueue::kBackground ||
        call.queue >= RenderQueue::kLastOpaque || call.morphTarget ||
        call.geometry->topology != MeshData::Topology::Triangles)
        return {{&call,
                 mesh.IndexBuffer(),
                 call.range,
                 call.bounds,
                 {.smallFaces = IsSmallFace(glm::length(call.bounds.Size()), m_pass.eye, call.bounds)}}};

    const auto& [sorted, indexBuffer] = mesh.PatchesOf(*call.geometry, call.range);
    // Bounds that were widened by hand tell of a shader that moves the vertices as far.
    const Vec3 leeway = glm::max(call.bounds.extents - sorted.bounds.Transformed(call.matrix).extents, kSwayReach);
    const float scale = std::max(
        {glm::length(Vec3(call.matrix[0])), glm::length(Vec3(call.matrix[1])), glm::length(Vec3(call.matrix[2]))});

    std::vector<GlRun> pieces;
    for (const MeshPatches::Patch& patch : sorted.patches) {
        Bounds bounds = call.bounds;
        if (sorted.patches.size() > 1) {
            bounds = patch.bounds.Transformed(call.matrix);
            bounds.extents += leeway;
            if (!isWanted(bounds)) continue;
        }
        const bool smallFaces = IsSmallFace(patch.longestEdge * scale, m_pass.eye, bounds);
        pieces.push_back({&call, indexBuffer, patch.range, bounds, {.smallFaces = smallFaces}});
    }
    return pieces;
}
