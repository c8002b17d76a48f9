#include "engine/render/MeshPatches.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

namespace {

constexpr size_t kFewTriangles = 192;  // are drawn sooner than they are sorted out
constexpr float kSmallPatch = 12;      // metres across; what is smaller is seen whole or not at all

struct PatchTriangle {
    std::array<uint32_t, 3> corners;
    Vec3 min, max;
    float longestEdge;
};

std::vector<PatchTriangle> TrianglesIn(const MeshData& mesh, SubMesh range) {
    std::vector<PatchTriangle> triangles;
    triangles.reserve(range.indexCount / 3);
    for (uint32_t at = 0; at + 3 <= range.indexCount; at += 3) {
        const uint32_t* index = &mesh.indices[range.firstIndex + at];
        const Vec3 a = mesh.vertices[index[0]].position, b = mesh.vertices[index[1]].position,
                   c = mesh.vertices[index[2]].position;
        if (!std::isfinite(Math::LengthSquared(a + b + c))) continue;  // would upset the sorting, and shows nothing
        triangles.push_back({{index[0], index[1], index[2]},
                             glm::min(a, glm::min(b, c)),
                             glm::max(a, glm::max(b, c)),
                             std::max({glm::distance(a, b), glm::distance(b, c), glm::distance(c, a)})});
    }
    return triangles;
}

// Halves them across their longest side until each heap is a patch of no more than `most`.
void SortIntoPatches(std::span<PatchTriangle> triangles, size_t most, MeshPatches& into) {
    Vec3 min = triangles.front().min, max = triangles.front().max;
    float longestEdge = 0;
    for (const PatchTriangle& triangle : triangles) {
        min = glm::min(min, triangle.min);
        max = glm::max(max, triangle.max);
        longestEdge = std::max(longestEdge, triangle.longestEdge);
    }

    const Vec3 size = max - min;
    const int axis = size.x >= std::max(size.y, size.z) ? 0 : size.y > size.z ? 1 : 2;
    if (triangles.size() <= most || size[axis] <= kSmallPatch) {
        const SubMesh range{static_cast<uint32_t>(into.indices.size()), static_cast<uint32_t>(triangles.size() * 3)};
        into.patches.push_back({range, Bounds::FromMinMax(min, max), longestEdge});
        for (const PatchTriangle& triangle : triangles)
            into.indices.insert(into.indices.end(), triangle.corners.begin(), triangle.corners.end());
        return;
    }

    const size_t half = triangles.size() / 2;
    std::ranges::nth_element(triangles, triangles.begin() + half, {},
                             [&](const PatchTriangle& triangle) { return triangle.min[axis] + triangle.max[axis]; });
    SortIntoPatches(triangles.first(half), most, into);
    SortIntoPatches(triangles.subspan(half), most, into);
}

}  // namespace

MeshPatches::MeshPatches(const Mesh::Geometry& mesh, SubMesh range) {
    std::vector<PatchTriangle> triangles = TrianglesIn(mesh, range);
    if (triangles.empty()) return;
    SortIntoPatches(triangles, mesh.isForOneFrame ? triangles.size() : kFewTriangles, *this);
    bounds = patches.front().bounds;
    for (const Patch& patch : patches) bounds.Encapsulate(patch.bounds);
    if (patches.size() > 1) return;
    patches.front().range = range;
    indices = {};
}
