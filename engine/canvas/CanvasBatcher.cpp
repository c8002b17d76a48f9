#include "engine/canvas/CanvasBatcher.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Mask.h"
#include "engine/core/PerRun.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr size_t kMostIndicesInABatch = 1536;  // a change rebuilds its whole batch
constexpr size_t kRunsLookedBack = 12;

struct Stamps {
    uint64_t last = 0;
};

uint64_t NewStamp() { return ++PerRun<Stamps>().last; }

Rect BoxAroundVertices(const std::vector<UIVertex>& vertices) {
    Vec2 min = vertices.front().position, max = min;
    for (const UIVertex& vertex : vertices) {
        min = glm::min(min, Vec2(vertex.position));
        max = glm::max(max, Vec2(vertex.position));
    }
    return Rect::FromMinMax(min, max);
}

template <class T>
T* GetRunning(const SceneObject& object) {
    T* component = object.Get<T>();
    return component && component->IsRunning() ? component : nullptr;
}

}  // namespace

void CanvasBatcher::MarkTreeChanged(const SceneObject& object) {
    if (Canvas* root = Canvas::RootOf(object)) root->m_treeVersion = NewStamp();
}

void CanvasBatcher::MarkGraphicChanged(Canvas& canvas) { canvas.m_batcher->m_changed = true; }

const std::vector<Ref<Graphic>>& CanvasBatcher::Graphics() {
    const uint64_t version = m_canvas.Root().m_treeVersion;
    if (std::exchange(m_treeVersion, version) == version) return m_graphics;

    m_changed = true;
    m_graphics.clear();
    const SceneObject& top = m_canvas.Object();
    if (m_canvas.IsShowing() && m_canvas.SortsApart())
        Collect(top, {top.Parent() ? CanvasGroup::AlphaOf(*top.Parent()) : 1, m_canvas.PixelsPerUnit()});
    return m_graphics;
}

void CanvasBatcher::Collect(const SceneObject& object, Inherited inherited) {
    const Canvas* nested = object.Get<Canvas>();
    if (nested && nested != &m_canvas && (!nested->IsRunning() || nested->m_overrideSorting)) return;

    if (const CanvasGroup* group = GetRunning<CanvasGroup>(object)) inherited.alpha *= Math::Clamp01(group->Alpha());
    const Mask* mask = GetRunning<Mask>(object);
    for (const Component* component : object.Components()) {
        Graphic* graphic = component->IsRunning() ? component->As<Graphic>() : nullptr;
        if (graphic)
            Enlist(*graphic,
                   mask && !mask->ShowsGraphic() ? Inherited{0, inherited.pixelsPerUnit, inherited.clip} : inherited);
    }

    if (mask) inherited.clip = Narrow(inherited.clip.get(), *mask);
    for (const SceneObject* child : object.Children())
        if (child->IsActive()) Collect(*child, inherited);
}

void CanvasBatcher::Enlist(Graphic& graphic, const Inherited& inherited) {
    m_graphics.push_back(&graphic);
    Graphic::Drawing& drawing = *graphic.m_drawing;
    const bool sameClip =
        drawing.clip && inherited.clip ? *drawing.clip == *inherited.clip : drawing.clip == inherited.clip;
    drawing.stale |= !sameClip || drawing.alpha != inherited.alpha;
    drawing.moved |= drawing.canvas != &m_canvas;
    drawing.canvas = &m_canvas;
    drawing.alpha = inherited.alpha;
    drawing.clip = inherited.clip;
    if (std::exchange(drawing.pixelsPerUnit, inherited.pixelsPerUnit) != inherited.pixelsPerUnit)
        graphic.MarkMeshDirty();
}

std::shared_ptr<const ClipRegion> CanvasBatcher::Narrow(const ClipRegion* region, const Mask& mask) const {
    auto narrowed = std::make_shared<ClipRegion>(region ? *region : ClipRegion());
    std::vector<Vec2> outline = mask.Outline();
    const Mat4 toCanvas = ToCanvas(mask.Object());
    for (Vec2& corner : outline) corner = Math::TransformPoint(toCanvas, {corner, 0});

    const float handedness = toCanvas[0].x * toCanvas[1].y - toCanvas[0].y * toCanvas[1].x;
    if (outline.empty() || handedness == 0) narrowed->push_back({{0, 0}, -1});
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 edge = outline[(i + 1) % outline.size()] - outline[i];
        narrowed->push_back(HalfPlane::Through(outline[i], Vec2(edge.y, -edge.x) * glm::sign(handedness)));
    }
    return narrowed;
}

// From the local places alone: far from the origin, those in the world are too coarse for a pixel.
Mat4 CanvasBatcher::ToCanvas(const SceneObject& object) const {
    object.PlacementVersion();  // read, so that its watchers hear of the next move
    Mat4 matrix;
    for (const SceneObject* at = &object; at && at != &m_canvas.Object(); at = at->Parent()) {
        if (at->LocalRotation() == Quat() && at->LocalScale() == Vec3(1)) {
            matrix[3] += Vec4(at->LocalPosition(), 0);
        } else {
            matrix = Math::Compose(at->LocalPosition(), at->LocalRotation(), at->LocalScale()) * matrix;
        }
    }
    return matrix;
}

bool CanvasBatcher::IsClippedAway(const Graphic& graphic, Vec3 worldPoint) {
    const Graphic::Drawing& drawing = *graphic.m_drawing;
    if (!drawing.clip || !drawing.canvas) return false;
    const Vec2 point = drawing.canvas->Object().PointToLocal(worldPoint);
    return std::ranges::any_of(*drawing.clip, [&](const HalfPlane& plane) { return plane.Depth(point) < 0; });
}

bool CanvasBatcher::MayBeSeen(const Graphic& graphic) {
    const Graphic::Drawing& drawing = *graphic.m_drawing;
    if (!drawing.canvas || drawing.alpha * graphic.GetColor().a * graphic.Tint().a <= 0) return false;
    if (!drawing.clip) return true;
    UIMesh box;
    box.AddRect(graphic.GetRect().RectIn(drawing.canvas->Object()), {}, {});
    ClipMesh(box, *drawing.clip);
    return !box.indices.empty();
}

const std::vector<CanvasBatch>& CanvasBatcher::Batches() {
    Graphics();
    if (!std::exchange(m_changed, false)) return m_batches;

    m_runCount = 0;
    for (Graphic* graphic : m_graphics) {
        if (!graphic) continue;
        const Graphic::Drawing& drawing = *graphic->m_drawing;
        if (drawing.stale || drawing.moved) Refresh(*graphic);
        for (const auto& piece : drawing.pieces) AddToRun({&drawing, &piece});
    }

    SetBatchCount(m_runCount);
    for (size_t i = 0; i < m_runCount; ++i) {
        const auto stampOf = [](const Member& member) { return member.piece->stamp; };
        if (!std::ranges::equal(m_batches[i].stamps, m_runs[i].members, {}, {}, stampOf)) Fill(m_batches[i], m_runs[i]);
    }
    return m_batches;
}

void CanvasBatcher::Refresh(Graphic& graphic) {
    Graphic::Drawing& drawing = *graphic.m_drawing;
    if (std::exchange(drawing.moved, false)) {
        const Mat4 toCanvas = ToCanvas(graphic.Object());
        drawing.stale |= std::exchange(drawing.toCanvas, toCanvas) != toCanvas;
    }
    if (std::exchange(drawing.stale, false)) Bake(graphic);
}

void CanvasBatcher::Bake(Graphic& graphic) {
    Graphic::Drawing& drawing = *graphic.m_drawing;
    drawing.pieces.clear();
    const Color own = graphic.Tint();
    drawing.brightness = std::max({1.f, own.r, own.g, own.b});
    const Color tint = (own * (1 / drawing.brightness)).WithAlpha(own.a * drawing.alpha);
    if (tint.a <= 0) return;

    const UIMesh& triangles = graphic.Triangles();
    UIMesh& baked = drawing.baked;
    if (drawing.clip) {  // room for the corners of a cut, so that a list scrolls without allocating
        drawing.pieces.reserve(triangles.parts.size());
        baked.vertices.reserve(2 * triangles.vertices.size());
        baked.indices.reserve(2 * triangles.indices.size());
    }
    baked = triangles;
    bool shows = false;
    for (UIVertex& vertex : baked.vertices) {
        vertex.position = Math::TransformPoint(drawing.toCanvas, vertex.position);
        if (tint != Color::White()) vertex.color = Color32::From(vertex.color.ToColor() * tint);
        shows |= vertex.color.a > 0;
    }
    if (drawing.clip) ClipMesh(baked, *drawing.clip);
    if (!shows || baked.indices.empty()) return;

    drawing.bounds = BoxAroundVertices(baked.vertices);
    for (uint32_t i = 0; i < baked.parts.size(); ++i) {
        if (baked.IndicesOf(i).empty()) continue;
        const UIMesh::Part& part = baked.parts[i];
        drawing.pieces.push_back({part.texture ? part.texture : graphic.MainTexture(),
                                  part.material ? part.material : graphic.MaterialForDrawing(), i, NewStamp()});
    }
}

// A piece may join an earlier run that looks like it, as long as it passes under nothing that it would have covered.
void CanvasBatcher::AddToRun(const Member& member) {
    const Rect& bounds = member.drawing->bounds;
    const size_t indexCount = member.drawing->baked.indices.size();
    for (size_t back = 1; back <= std::min(m_runCount, kRunsLookedBack); ++back) {
        Run& run = m_runs[m_runCount - back];
        const bool alike = run.look->texture == member.piece->texture && run.look->material == member.piece->material;
        if (alike && run.indexCount < kMostIndicesInABatch) {
            run.bounds =
                Rect::FromMinMax(glm::min(run.bounds.Min(), bounds.Min()), glm::max(run.bounds.Max(), bounds.Max()));
            run.indexCount += indexCount;
            return run.members.push_back(member);
        }
        if (alike || run.bounds.Overlaps(bounds)) break;
    }

    if (m_runCount == m_runs.size()) m_runs.emplace_back();
    Run& run = m_runs[m_runCount++];
    run.look = member.piece;
    run.bounds = bounds;
    run.indexCount = indexCount;
    run.members.assign(1, member);
}

void CanvasBatcher::SetBatchCount(size_t count) {
    for (; m_batches.size() > count; m_batches.pop_back()) {
        CanvasBatch& spare = m_spareBatches.emplace_back(std::move(m_batches.back()));
        spare.texture = nullptr;
        spare.material = nullptr;
        spare.stamps.clear();
    }
    for (; m_batches.size() < count && !m_spareBatches.empty(); m_spareBatches.pop_back())
        m_batches.push_back(std::move(m_spareBatches.back()));
    m_batches.resize(count);
}

void CanvasBatcher::Fill(CanvasBatch& batch, const Run& run) {
    batch.texture = run.look->texture;
    batch.material = run.look->material;
    batch.stamps.clear();
    for (const Member& member : run.members) batch.stamps.push_back(member.piece->stamp);
    batch.mesh = batch.meshes.Build([&](MeshData& data) { AddPieces(data, run); });
}

void CanvasBatcher::AddPieces(MeshData& data, const Run& run) {
    // In steps, so that a batch that grows a little in each frame of a scrolling list seldom needs new memory.
    const size_t room = std::bit_ceil(std::max(run.indexCount, kMostIndicesInABatch / 4));
    data.indices.reserve(room);
    data.vertices.reserve(room * 2 / 3);  // four corners for the six of a rectangle
    for (const auto& [drawing, piece] : run.members) {
        const std::span<const uint32_t> indices = drawing->baked.IndicesOf(piece->part);
        const auto [lowest, highest] = std::ranges::minmax(indices);
        const auto first = static_cast<uint32_t>(data.vertices.size());
        for (uint32_t index : indices) data.indices.push_back(first + index - lowest);
        for (uint32_t i = lowest; i <= highest; ++i) {
            const UIVertex& vertex = drawing->baked.vertices[i];
            data.vertices.push_back(
                {vertex.position, -Math::kForward, vertex.color, vertex.uv, vertex.uv2, drawing->brightness - 1});
        }
    }
}
