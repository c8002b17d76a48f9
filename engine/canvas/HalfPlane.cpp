#include "engine/canvas/HalfPlane.h"

#include <algorithm>

#include "engine/canvas/UIMesh.h"
#include "engine/core/Recycled.h"

namespace {

UIVertex VertexBetween(const UIVertex& a, const UIVertex& b, float t) {
    return {Math::Lerp(a.position, b.position, t), Color32::From(Math::Lerp(a.color.ToColor(), b.color.ToColor(), t)),
            Math::Lerp(a.uv, b.uv, t), Math::Lerp(a.uv2, b.uv2, t)};
}

void AddClippedTriangle(UIMesh& mesh, const uint32_t* corners, const HalfPlane& plane, RecycledVector<uint32_t>& kept) {
    uint32_t polygon[4];
    int count = 0;
    for (int i = 0; i < 3; ++i) {
        const uint32_t from = corners[i], to = corners[(i + 1) % 3];
        const float fromDepth = plane.Depth(mesh.vertices[from].position);
        const float toDepth = plane.Depth(mesh.vertices[to].position);
        if (fromDepth >= 0) polygon[count++] = from;
        if ((fromDepth >= 0) == (toDepth >= 0)) continue;
        const float t = fromDepth / (fromDepth - toDepth);
        polygon[count++] = mesh.AddVertex(VertexBetween(mesh.vertices[from], mesh.vertices[to], t));
    }
    for (int i = 2; i < count; ++i) kept.insert(kept.end(), {polygon[0], polygon[i - 1], polygon[i]});
}

void DropUnusedVertices(UIMesh& mesh) {
    constexpr uint32_t kUnused = ~0u;
    RecycledVector<uint32_t> newIndex(mesh.vertices.size(), kUnused);
    RecycledVector<UIVertex> used;
    for (uint32_t& index : mesh.indices) {
        if (newIndex[index] == kUnused) {
            newIndex[index] = static_cast<uint32_t>(used.size());
            used.push_back(mesh.vertices[index]);
        }
        index = newIndex[index];
    }
    mesh.vertices.assign(used.begin(), used.end());
}

}  // namespace

void ClipMesh(UIMesh& mesh, std::span<const HalfPlane> region) {
    for (const HalfPlane& plane : region) {
        const auto isInside = [&](const UIVertex& vertex) { return plane.Depth(vertex.position) >= 0; };
        if (std::ranges::all_of(mesh.vertices, isInside)) continue;
        if (std::ranges::none_of(mesh.vertices, isInside)) return mesh.Clear();

        RecycledVector<uint32_t> kept;
        for (size_t part = 0; part < mesh.parts.size(); ++part) {
            const std::span<const uint32_t> indices = mesh.IndicesOf(part);
            mesh.parts[part].firstIndex = static_cast<uint32_t>(kept.size());
            for (size_t i = 0; i + 2 < indices.size(); i += 3) AddClippedTriangle(mesh, &indices[i], plane, kept);
        }
        mesh.indices.assign(kept.begin(), kept.end());
        DropUnusedVertices(mesh);
    }
}
