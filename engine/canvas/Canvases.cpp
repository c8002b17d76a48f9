#include "engine/canvas/Canvases.h"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasBatcher.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/core/PerRun.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugDraw.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr Color kRectColor = Color::FromRgb(0x40c8ff).WithAlpha(0.6f);
constexpr Color kPointerRectColor = Color::FromRgb(0x60ff70);

struct RunningCanvases {
    RecycledVector<Ref<Canvas>> canvases;  // as they were enabled
    std::shared_ptr<Material> plainMaterial = Material::FromShader("Canvas");
    Subscription cameraDrawing = Graphics::Instance().cameraDrawing.Listen(Canvases::Submit);
    Subscription overlayDrawing = Graphics::Instance().overlayDrawing.Listen(Canvases::Submit);
};

bool IsDrawnBy(const Canvas& canvas, const Camera* camera) {
    const Canvas::Mode mode = canvas.GetMode();
    if (!camera) return mode == Canvas::Mode::Overlay;
    return camera->layers.Has(canvas.Root().Object().Layer()) &&
           (mode == Canvas::Mode::World || canvas.GetCamera() == camera);
}

// The part of the screen in which it can be seen.
Rect ScreenAreaOf(const Canvas& canvas) {
    const Camera* camera = canvas.GetCamera();
    if (!IsDrawnBy(canvas, camera)) return {};
    if (!camera) return Screen::Area();
    return camera->IsRunning() && !camera->target ? camera->PixelRect() : Rect();
}

bool IsUnderRay(const Graphic& graphic, const Ray& ray) {
    const Mat4& toWorld = graphic.Object().LocalToWorld();
    const Vec3 right = toWorld[0], up = toWorld[1], normal = glm::cross(right, up);
    const float approach = glm::dot(normal, ray.direction);
    if (approach == 0) return false;  // seen edge on, or scaled to nothing
    const Vec3 toOrigin = Vec3(toWorld[3]) - ray.origin;
    const float distance = glm::dot(normal, toOrigin) / approach;
    const Vec3 offset = ray.direction * distance - toOrigin;
    const Vec2 local = Vec2(glm::dot(glm::cross(offset, up), normal), glm::dot(glm::cross(right, offset), normal)) /
                       glm::dot(normal, normal);
    return distance >= 0 && graphic.IsHitAt(local) && !CanvasBatcher::IsClippedAway(graphic, ray.At(distance));
}

bool TakesPointer(const Graphic& graphic) {
    for (const SceneObject* at = &graphic.Object(); at; at = at->Parent())
        if (const Canvas* canvas = at->Get<Canvas>(); canvas && !canvas->TakesPointer()) return false;
    return CanvasGroup::AllowsPointer(graphic.Object());
}

void DrawRects(const Canvas& root) {
    for (const UIRect* rect : root.Object().GetAllBelow<UIRect>()) {
        const Graphic* graphic = rect->Object().Get<Graphic>();
        const Color color = graphic && graphic->BlocksPointer() ? kPointerRectColor : kRectColor;
        const std::array<Vec3, 4> corners = rect->WorldCorners();
        for (size_t i = 0; i < corners.size(); ++i)
            DebugDraw::ScreenLine(root.WorldToScreen(corners[i]), root.WorldToScreen(corners[(i + 1) % 4]), color);
    }
}

}  // namespace

void Canvases::Add(Canvas& canvas) { PerRun<RunningCanvases>().canvases.push_back(&canvas); }

void Canvases::Remove(Canvas& canvas) { std::erase(PerRun<RunningCanvases>().canvases, &canvas); }

void Canvases::Update() {
    const RecycledVector<Ref<Canvas>> canvases = PerRun<RunningCanvases>().canvases;
    for (Canvas* canvas : canvases)
        if (canvas) canvas->FitToScreen();
    Layout::Update();

    if (!DebugDraw::IsShown("rects")) return;
    for (const Canvas* canvas : canvases)
        if (canvas && canvas->IsRoot() && ScreenAreaOf(*canvas).width > 0) DrawRects(*canvas);
}

RecycledVector<Canvas*> Canvases::InDrawOrder() {
    const auto rank = [](const Canvas* canvas) {
        const Camera* camera = canvas->GetCamera();
        const float distance =
            camera ? glm::distance(camera->Object().Position(), canvas->Root().Object().Position()) : 0;
        return std::tuple(!camera, camera ? camera->depth : 0, canvas->SortingOrder(), -distance, !canvas->IsRoot());
    };
    RecycledVector<Canvas*> ordered;
    for (Canvas* canvas : PerRun<RunningCanvases>().canvases)
        if (canvas && canvas->SortsApart() && canvas->IsShowing())
            ordered.insert(std::ranges::upper_bound(ordered, rank(canvas), {}, rank), canvas);
    return ordered;
}

void Canvases::Submit(DrawList& list) {
    const Material* plain = PerRun<RunningCanvases>().plainMaterial.get();
    for (Canvas* canvas : InDrawOrder()) {
        if (!IsDrawnBy(*canvas, list.GetCamera())) continue;
        for (const CanvasBatch& batch : canvas->Batches()) {
            list.Add({.mesh = &batch.mesh,
                      .material = batch.material ? batch.material.get() : plain,
                      .matrix = canvas->Object().LocalToWorld(),
                      .mainTexture = batch.texture,
                      .sortingOrder = canvas->SortingOrder(),
                      .queue = RenderQueue::kTransparent,
                      .sortPoint = canvas->Root().Object().Position(),
                      .receivesShadows = false,
                      .source = canvas});
        }
    }
}

std::vector<Graphic*> Canvases::Under(Vec2 screenPoint, bool pointerTakersOnly) {
    std::vector<Graphic*> found;
    const RecycledVector<Canvas*> canvases = InDrawOrder();
    for (Canvas* canvas : canvases | std::views::reverse) {
        if (!ScreenAreaOf(*canvas).Contains(screenPoint)) continue;
        const Ray ray = canvas->ScreenToRay(screenPoint);
        for (Graphic* graphic : canvas->m_batcher->Graphics() | std::views::reverse) {
            if (!graphic || (pointerTakersOnly && !graphic->BlocksPointer()) || !IsUnderRay(*graphic, ray)) continue;
            if (pointerTakersOnly ? TakesPointer(*graphic) : CanvasBatcher::MayBeSeen(*graphic))
                found.push_back(graphic);
        }
    }
    return found;
}

std::vector<Graphic*> Canvases::HitsAt(Vec2 screenPoint) { return Under(screenPoint, true); }

std::vector<Graphic*> Canvases::ShownAt(Vec2 screenPoint) { return Under(screenPoint, false); }

Graphic* Canvases::TopHitAt(Vec2 screenPoint) {
    const std::vector<Graphic*> hits = HitsAt(screenPoint);
    return hits.empty() ? nullptr : hits.front();
}

bool Canvases::IsShown(const Graphic& graphic) {
    Canvas* canvas = graphic.GetCanvas();
    if (!graphic.IsRunning() || !canvas || !canvas->IsShowing()) return false;
    while (!canvas->SortsApart()) canvas = canvas->Object().Parent()->GetAbove<Canvas>();
    canvas->m_batcher->Graphics();

    // A text may well stand in a rectangle without a size.
    const Rect rect = graphic.GetRect().ScreenRect();
    return CanvasBatcher::MayBeSeen(graphic) &&
           Rect::FromMinMax(rect.Min() - 0.5f, rect.Max() + 0.5f).Overlaps(ScreenAreaOf(*canvas));
}
