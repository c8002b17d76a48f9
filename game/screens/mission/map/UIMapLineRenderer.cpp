#include "game/screens/mission/map/UIMapLineRenderer.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace map_line {

const ShaderName kRevealV = "_RevealV";

}  // namespace map_line

void UIMapLineRenderer::Describe(Fields<UIMapLineRenderer>& f) {
    f.Base<Graphic>();
    FIELD(m_Texture);
    FIELD(m_width);
    FIELD(m_vScale);
}

void UIMapLineRenderer::MarkAllDirty() {
    MarkMeshDirty();
    MarkMaterialDirty();
}

void UIMapLineRenderer::SetTexture(std::shared_ptr<Texture> texture) {
    if (m_Texture == texture) return;
    m_Texture = std::move(texture);
    MarkAllDirty();
}

void UIMapLineRenderer::SetPoints(std::vector<Vec2> points) {
    if (m_points == points) return;
    m_points = std::move(points);
    MarkAllDirty();
}

void UIMapLineRenderer::SetRevealPercentage(float fraction) {
    if (m_revealPercentage == fraction) return;
    m_revealPercentage = fraction;
    MarkMaterialDirty();
}

void UIMapLineRenderer::OnFirstFrame() {
    if (m_points.empty()) SetPoints({{0, 0}, {250, 0}});
}

void UIMapLineRenderer::CalcNormals() {
    m_normals.clear();
    const int last = static_cast<int>(m_points.size()) - 1;
    if (last < 1) return;
    for (int i = 0; i <= last; ++i) {
        const Vec2 in = Math::Normalized(m_points[i] - m_points[std::max(i - 1, 0)]);
        const Vec2 out = Math::Normalized(m_points[std::min(i + 1, last)] - m_points[i]);
        const Vec2 along = Math::Normalized(in + out);
        Vec2 normal(-along.y, along.x);
        const float mitre = glm::dot(in, along);  // keeps the strip's width through a corner
        if (i > 0 && i < last && mitre > 0) normal /= mitre;
        m_normals.push_back(normal);
    }
}

void UIMapLineRenderer::BuildMesh(UIMesh& mesh) {
    CalcNormals();
    const Color32 color = Color32::From(GetColor());
    float v = 0;
    for (size_t i = 1; i < m_points.size(); ++i) {
        const Vec2 from = m_points[i - 1], to = m_points[i];
        const Vec2 fromEdge = m_normals[i - 1] * m_width, toEdge = m_normals[i] * m_width;
        const float nextV = v + glm::distance(from, to) * m_vScale;
        const auto corner = [&](Vec2 at, Vec2 uv) {
            return UIVertex{.position = Vec3(at, 0), .color = color, .uv = uv};
        };
        mesh.AddQuad(corner(from + fromEdge, {0, v}), corner(to + toEdge, {0, nextV}), corner(to - toEdge, {1, nextV}),
                     corner(from - fromEdge, {1, v}));
        v = nextV;
    }
    if (m_maxV == v) return;
    m_maxV = v;
    MarkMaterialDirty();
}

std::shared_ptr<Material> UIMapLineRenderer::MaterialForDrawing() {
    const std::shared_ptr<Material>& material = GetMaterial();
    if (material) material->SetFloat(map_line::kRevealV, m_revealPercentage * m_maxV);
    return material;
}

Vec2 UIMapLineRenderer::GetPositionOnLine(float fraction) const {
    if (m_points.empty()) return {};
    float length = 0;
    for (size_t i = 1; i < m_points.size(); ++i) length += glm::distance(m_points[i - 1], m_points[i]);
    float target = length * fraction;
    for (size_t i = 1; i < m_points.size() && target >= 0; ++i) {
        const float segment = glm::distance(m_points[i - 1], m_points[i]);
        if (target <= segment)
            return segment > 0 ? Math::Lerp(m_points[i - 1], m_points[i], target / segment) : m_points[i - 1];
        target -= segment;
    }
    return m_points.back();
}
