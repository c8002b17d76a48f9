/*
 * Grows a tube mesh behind a moving front. Once the front is far enough from the newest ring,
 * OnFrame has PushNewIntersectionToMesh add another and join it to the one before, and RebuildMesh
 * sets the fade and gives the renderer a new mesh. The rings are also kept in world space, so that
 * RegenMeshData can build the tube again with another number of sides.
 */
#include "game/combat/shots/TubeTrail.h"

#include <cmath>
#include <utility>

#include "engine/data/Fields.h"
#include "engine/render/MeshRenderer.h"

void TubeTrail::Describe(Fields<TubeTrail>& f) {
    f.Base<Component>();
    FIELD(m_frontOfTrailTransform);
    FIELD(m_initialLocalPos);
    FIELD(m_meshRenderer);
    FIELD(m_sideCount);
    FIELD(m_radius);
    FIELD(m_intersectionSqrDistance);
    FIELD(m_tubeFullVisibleSegments);
    FIELD(m_tubeFadingOutSegments);
}

Color TubeTrail::GetColorIndex(int i) {
    constexpr uint32_t kColors[] = {0x0000ff, 0xff0000, 0x00ff00, 0x00ffff, 0xffff00, 0xff00ff, 0x000000, 0xffffff};
    return Color::FromRgb(kColors[static_cast<size_t>(i) % std::size(kColors)]);
}

void TubeTrail::OnFrame(float /*dt*/) {
    if (!m_frontOfTrailTransform || !m_meshRenderer) return;
    const SceneObject& front = *m_frontOfTrailTransform;
    if (m_intersectionWorldSpace.empty() ||
        Math::LengthSquared(m_intersectionWorldSpace.back().position - front.Position()) > m_intersectionSqrDistance)
        AddIntersection = true;

    // The first frame finds 0 sides here and takes up m_sideCount. This comes before a ring is
    // added, because the index arithmetic needs each ring in the mesh to have m_sideCountInternal
    // vertices.
    if (std::exchange(m_sideCountInternal, m_sideCount) != m_sideCount) RegenMeshData();
    if (std::exchange(AddIntersection, false)) {
        PushNewIntersectionToMesh({front.Position(), front.Up(), front.Right()});
        RebuildMesh();
    }
    // Last, so that a ring added in the same frame goes too.
    if (std::exchange(ClearIntersections, false)) ClearMesh();
}

void TubeTrail::ClearMesh() {
    if (m_frontOfTrailTransform) m_frontOfTrailTransform->SetLocalPosition(m_initialLocalPos);
    m_intersectionWorldSpace.clear();
    m_data.vertices.clear();
    m_data.indices.clear();
    if (m_meshRenderer) m_meshRenderer->SetMesh(nullptr);
}

void TubeTrail::RegenMeshData() {
    m_data = {};
    // The list is moved out first, since each push appends to m_intersectionWorldSpace during the
    // loop.
    for (const TubeIntersectionData& ring : std::exchange(m_intersectionWorldSpace, {}))
        PushNewIntersectionToMesh(ring);
    RebuildMesh();
}

void TubeTrail::PushNewIntersectionToMesh(const TubeIntersectionData& ring) {
    m_intersectionWorldSpace.push_back(ring);
    const int sides = m_sideCountInternal;
    const int current = static_cast<int>(m_data.vertices.size());
    const int previous = current - sides;
    for (int i = 0; i < sides; ++i) {
        const float angle = 2 * Math::kPi * static_cast<float>(i) / static_cast<float>(sides);
        const Vec3 outwards = ring.right * std::cos(angle) + ring.up * std::sin(angle);
        m_data.vertices.push_back(
            {.position = Object().PointToLocal(ring.position + outwards * m_radius), .normal = outwards});
        // The first ring has nothing to join. With 6 sides, the second has current 6 and previous
        // 0; its last side, i = 5, wraps to next = 0 and gives the triangles 5, 0, 11 and 11, 0,
        // 6.
        if (previous < 0) continue;
        const int next = (i + 1) % sides;
        for (const int index :
             {previous + i, previous + next, current + i, current + i, previous + next, current + next})
            m_data.indices.push_back(index);
    }
}

void TubeTrail::RebuildMesh() {
    if (!m_meshRenderer) return;
    UpdateUVs();
    const auto mesh = std::make_shared<Mesh>(m_data);
    mesh->SetAssetName("runtime_tube");
    m_meshRenderer->SetMesh(mesh);
}

void TubeTrail::UpdateUVs() {
    // With 10 rings, 5 full segments and 3 fading ones, firstFull is 4 and lastUnseen is 1: rings
    // 4 to 9 get 1, ring 3 gets 2/3, ring 2 gets 1/3 and ring 1 gets 0.
    const int firstFull = static_cast<int>(m_intersectionWorldSpace.size()) - m_tubeFullVisibleSegments - 1;
    const int lastUnseen = firstFull - m_tubeFadingOutSegments;
    for (int i = 0; i < std::ssize(m_data.vertices); ++i) {
        const int ring = i / m_sideCountInternal;
        m_data.vertices[i].uv.x = ring >= firstFull ? 1 : Math::InverseLerp(lastUnseen, firstFull, ring);
    }
}
