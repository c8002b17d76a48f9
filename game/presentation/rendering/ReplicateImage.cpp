/*
 * Multiplies the vertices of a small image into evenly spaced copies and dims those from the lit
 * count on. Changes only mark the graphic's mesh dirty; the copying happens in ModifyMesh, when
 * the mesh is handed over.
 */
#include "game/presentation/rendering/ReplicateImage.h"

#include "engine/canvas/Graphic.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void ReplicateImage::Describe(Fields<ReplicateImage>& f) {
    f.Base<Component>();
    f.Base<IMeshEffect>();
    FIELD(m_UnlitColor);
    FIELD(m_vOffset);
    FIELD(m_numCopies);
    FIELD(m_iLitCount);
    FIELD(m_centered);
}

void ReplicateImage::SetOffset(Vec2 step) {
    constexpr float kLongestStep = 256, kSameSquared = 1e-10f;
    step = glm::clamp(step, -kLongestStep, kLongestStep);
    if (Math::LengthSquared(step - m_vOffset) < kSameSquared) return;
    m_vOffset = step;
    Rebuild();
}

void ReplicateImage::Rebuild() {
    if (Graphic* image = Object().Get<Graphic>()) image->MarkMeshDirty();
}

void ReplicateImage::ModifyMesh(UIMesh& mesh) {
    mesh.GetTriangleStream(m_verts);
    if (ReplicateVertices()) mesh.SetTriangleStream(m_verts);
}

bool ReplicateImage::ReplicateVertices() {
    constexpr size_t kMostVertices = 64;
    const size_t count = m_verts.size();
    // The setter clamps the number of copies, but a value written as a field does not pass through
    // it, so the range is checked again. False leaves the mesh untouched.
    if (count == 0 || count > kMostVertices || m_numCopies < 1 || m_numCopies > kMaxCopies) return false;

    // Four copies 64 apart start at -96 and end at 96.
    const Vec2 start = m_centered ? m_vOffset * (-0.5f * (m_numCopies - 1)) : Vec2();
    const Color32 unlit = Color32::From(m_UnlitColor);
    const auto times = [](uint8_t a, uint8_t b) { return static_cast<uint8_t>(a * b / 255); };
    m_verts.resize(count * m_numCopies);
    // Copy 0 occupies the source vertices themselves, so going upwards would shift the source
    // before the others were made from it.
    for (int copy = m_numCopies - 1; copy >= 0; --copy) {  // the original is changed last
        for (size_t i = 0; i < count; ++i) {
            UIVertex& vertex = m_verts[copy * count + i] = m_verts[i];
            vertex.position += Vec3(start + m_vOffset * float(copy), 0);
            if (copy < m_iLitCount) continue;
            const Color32 lit = vertex.color;
            vertex.color = {times(lit.r, unlit.r), times(lit.g, unlit.g), times(lit.b, unlit.b), times(lit.a, unlit.a)};
        }
    }
    return true;
}
