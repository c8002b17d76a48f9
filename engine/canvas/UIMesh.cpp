#include "engine/canvas/UIMesh.h"

void UIMesh::Clear() {
    vertices.clear();
    indices.clear();
    parts.assign(1, {});
}

void UIMesh::Use(std::shared_ptr<Texture> texture, std::shared_ptr<Material> material) {
    if (parts.back().texture == texture && parts.back().material == material) return;
    const auto first = static_cast<uint32_t>(indices.size());
    if (parts.back().firstIndex == first) parts.pop_back();
    parts.push_back({std::move(texture), std::move(material), first});
}

uint32_t UIMesh::AddVertex(const UIVertex& vertex) {
    vertices.push_back(vertex);
    return static_cast<uint32_t>(vertices.size() - 1);
}

void UIMesh::AddQuad(const UIVertex& a, const UIVertex& b, const UIVertex& c, const UIVertex& d) {
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), {a, b, c, d});
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void UIMesh::AddRect(const Rect& rect, const Rect& uv, Color32 color) {
    const auto corner = [&](float x, float y) {
        return UIVertex{Vec3(rect.Min() + rect.Size() * Vec2(x, y), 0), color, uv.Min() + uv.Size() * Vec2(x, y)};
    };
    AddQuad(corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0));
}

void UIMesh::GetTriangleStream(std::vector<UIVertex>& stream) const {
    stream.clear();
    for (uint32_t index : indices) stream.push_back(vertices[index]);
}

void UIMesh::SetTriangleStream(std::span<const UIVertex> stream) {
    vertices.assign(stream.begin(), stream.end());
    indices.resize(stream.size() / 3 * 3);
    for (size_t i = 0; i < indices.size(); ++i) indices[i] = static_cast<uint32_t>(i);
    parts.resize(1);
}

std::span<const uint32_t> UIMesh::IndicesOf(size_t part) const {
    const size_t end = part + 1 < parts.size() ? parts[part + 1].firstIndex : indices.size();
    return std::span(indices).subspan(parts[part].firstIndex, end - parts[part].firstIndex);
}
