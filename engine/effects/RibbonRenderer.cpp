#include "engine/effects/RibbonRenderer.h"

#include <algorithm>
#include <ranges>

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"

void RibbonRenderer::Describe(Fields<RibbonRenderer>& f) {
    f.Base<Renderer>();
    FIELD(width);
    FIELD(widthAlong);
    FIELD(colorAlong);
    FIELD(picture);
}

Bounds RibbonRenderer::WorldBounds() const {
    const RecycledVector<Vec3> points = WorldPoints();
    Bounds bounds{points.empty() ? Object().Position() : points.front(), {}};
    for (const Vec3& point : points) bounds.Encapsulate(point);
    float widest = 0;
    for (const Curve::Key& key : widthAlong.Keys()) widest = std::max(widest, key.value);
    bounds.extents += std::abs(width) * widest / 2;
    return bounds;
}

void RibbonRenderer::PrepareFor(size_t pointCount) {
    m_meshes.Reserve(2 * pointCount, 6 * pointCount);
    SharedMaterial();
    TextureOf(picture);
}

void RibbonRenderer::Submit(DrawList& list) {
    RecycledVector<Vec3> points = WorldPoints();
    points.erase(std::unique(points.begin(), points.end()), points.end());
    const Camera* camera = list.GetCamera();
    if (points.size() < 2 || !camera) return;

    RecycledVector<float> distances{0};
    for (size_t i = 1; i < points.size(); ++i)
        distances.push_back(distances.back() + glm::distance(points[i - 1], points[i]));
    if (!(distances.back() > 0)) return;

    const Mesh band = m_meshes.Build([&](MeshData& data) {
        for (uint32_t i = 0; i < points.size(); ++i) {
            const float share = distances[i] / distances.back();
            const Vec3 along = points[std::min<size_t>(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
            const Vec3 toViewer = camera->orthographic ? -camera->Object().Forward()
                                                       : Math::Normalized(camera->Object().Position() - points[i]);
            const Vec3 side = Math::Normalized(glm::cross(along, toViewer)) * (width * widthAlong.Evaluate(share) / 2);
            const Color32 tint = Color32::From(colorAlong.Evaluate(share));
            data.vertices.push_back({points[i] - side, toViewer, tint, {share, 0}});
            data.vertices.push_back({points[i] + side, toViewer, tint, {share, 1}});
            if (i > 0)
                data.indices.insert(data.indices.end(), {2 * i - 2, 2 * i - 1, 2 * i + 1, 2 * i - 2, 2 * i + 1, 2 * i});
        }
    });
    DrawItem item = Item(band);
    item.matrix = Mat4();
    item.mainTexture = TextureOf(picture);
    list.Add(item);
}

void LineRenderer::Describe(Fields<LineRenderer>& f) {
    f.Base<RibbonRenderer>();
    FIELD(points);
}

RecycledVector<Vec3> LineRenderer::WorldPoints() const {
    RecycledVector<Vec3> placed(points.begin(), points.end());
    for (Vec3& point : placed) point = Object().PointToWorld(point);
    return placed;
}

void TrailRenderer::Describe(Fields<TrailRenderer>& f) {
    f.Base<RibbonRenderer>();
    FIELD(life);
    FIELD(spacing);
    OPERATION(Clear);
}

void TrailRenderer::OnLoaded() {
    constexpr float kMarksPerSecond = 60;  // one in a frame at most; at higher frame rates the lists grow once
    constexpr float kLongestPreparedLife = 10;
    constexpr size_t kBeyondItsLife = 3;  // the head, the newest mark, and the one that is too old
    const size_t count =
        Math::CeilToInt(Math::Clamp(life, 0.f, kLongestPreparedLife) * kMarksPerSecond) + kBeyondItsLife;
    m_marks.reserve(count);
    PrepareFor(count);
}

void TrailRenderer::OnDisabled() {
    RibbonRenderer::OnDisabled();
    Clear();
}

void TrailRenderer::OnLateFrame(float dt) {
    for (Mark& mark : m_marks) mark.age += dt;
    // One mark that is too old stays, so that the tail slides towards the next instead of jumping to it.
    const auto young = std::ranges::find_if(m_marks, [this](const Mark& mark) { return mark.age < life; });
    if (young != m_marks.begin()) m_marks.erase(m_marks.begin(), young == m_marks.end() ? young : young - 1);

    const Vec3 position = Object().Position();
    if (m_marks.empty() || glm::distance(m_marks.back().position, position) > std::max(spacing, 0.f))
        m_marks.push_back({position});
}

RecycledVector<Vec3> TrailRenderer::WorldPoints() const {
    RecycledVector<Vec3> points{Object().Position()};
    for (const Mark& mark : std::views::reverse(m_marks)) points.push_back(mark.position);
    if (m_marks.size() > 1)
        points.back() = Math::Lerp(m_marks[0].position, m_marks[1].position,
                                   Math::InverseLerp(m_marks[0].age, m_marks[1].age, life));
    return points;
}
