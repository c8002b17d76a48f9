#include "engine/render/Mesh.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>

#include "engine/core/Log.h"

namespace {

bool IsWithinItself(const MeshData& data) {
    const auto pastVertices = [&](uint32_t index) { return index >= data.vertices.size(); };
    const auto pastIndices = [&](SubMesh sub) { return size_t{sub.firstIndex} + sub.indexCount > data.indices.size(); };
    return std::ranges::none_of(data.indices, pastVertices) && std::ranges::none_of(data.subMeshes, pastIndices);
}

Bounds BoundsOfVertices(const std::vector<Vertex>& vertices) {
    if (vertices.empty()) return {};
    Vec3 min = vertices.front().position, max = min;
    for (const Vertex& vertex : vertices) {
        min = glm::min(min, vertex.position);
        max = glm::max(max, vertex.position);
    }
    return Bounds::FromMinMax(min, max);
}

}  // namespace

void MeshData::AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), {a, b, c, d});
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void MeshData::AddRect(const Rect& rect, Color32 color, const Rect& uv) {
    const auto corner = [&](Vec2 at) {
        return Vertex{Vec3(rect.Min() + rect.Size() * at, 0), -Math::kForward, color, uv.Min() + uv.Size() * at};
    };
    AddQuad(corner({0, 0}), corner({0, 1}), corner({1, 1}), corner({1, 0}));
}

void MeshData::Append(const MeshData& other, const Mat4& matrix) {
    const Vec3 x(matrix[0]), y(matrix[1]), z(matrix[2]);
    const bool mirrored = glm::dot(glm::cross(x, y), z) < 0;
    // The inverse transposed, but for a factor, and without a division that a flattening matrix would spoil.
    const glm::mat3 normals = glm::mat3(glm::cross(y, z), glm::cross(z, x), glm::cross(x, y)) * (mirrored ? -1.f : 1.f);

    const auto firstVertex = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
    for (Vertex& vertex : std::span(vertices).subspan(firstVertex)) {
        vertex.position = Math::TransformPoint(matrix, vertex.position);
        vertex.normal = normals * vertex.normal;
        if (const float length = glm::length(vertex.normal); length > 0) vertex.normal /= length;
    }
    const size_t firstIndex = indices.size();
    indices.insert(indices.end(), other.indices.begin(), other.indices.end());
    for (uint32_t& index : std::span(indices).subspan(firstIndex)) index += firstVertex;
    if (!mirrored || other.topology != Topology::Triangles) return;
    for (size_t i = firstIndex; i + 2 < indices.size(); i += 3) std::swap(indices[i + 1], indices[i + 2]);
}

void MeshData::EndSubMesh() {
    const uint32_t first = subMeshes.empty() ? 0 : subMeshes.back().firstIndex + subMeshes.back().indexCount;
    subMeshes.push_back({first, static_cast<uint32_t>(indices.size()) - first});
}

Mesh::Mesh() { Clear(); }

void Mesh::Set(MeshData data) { Adopt(std::make_shared<Geometry>(Geometry{std::move(data), nullptr})); }

void Mesh::Adopt(std::shared_ptr<Geometry> geometry) {
    MeshData& data = *geometry;
    if (!IsWithinItself(data)) {
        Log::Error(fmt::format("mesh '{}': an index or a sub-mesh is out of range", AssetName()));
        data = {};
    }
    if (data.subMeshes.empty()) data.EndSubMesh();
    m_bounds = BoundsOfVertices(data.vertices);
    m_geometry = std::move(geometry);
}

void MeshRecycler::Reserve(size_t vertices, size_t indices) {
    constexpr size_t kInUse = 2;  // this frame's and the last one's
    while (m_built.size() < kInUse) m_built.push_back(std::make_shared<Mesh::Geometry>());
    for (const std::shared_ptr<Mesh::Geometry>& geometry : m_built) {
        if (geometry.use_count() > 1) continue;
        geometry->vertices.reserve(vertices);
        geometry->indices.reserve(indices);
        geometry->subMeshes.reserve(1);
    }
}

std::shared_ptr<Mesh::Geometry> MeshRecycler::TakeEmpty() {
    constexpr size_t kMostKept = 4;  // this frame's and the last one's, for two cameras
    auto unused = std::ranges::find_if(m_built, [](const auto& built) { return built.use_count() == 1; });
    if (unused == m_built.end()) {
        if (m_built.size() == kMostKept) m_built.erase(m_built.begin());
        unused = m_built.insert(m_built.end(), std::make_shared<Mesh::Geometry>());
    }
    Mesh::Geometry& geometry = **unused;
    geometry.isForOneFrame = true;
    geometry.vertices.clear();
    geometry.indices.clear();
    geometry.subMeshes.clear();
    geometry.topology = MeshData::Topology::Triangles;
    geometry.gpu = nullptr;
    return *unused;
}
