#include "engine/canvas/Canvas.h"

#include <utility>

#include "engine/canvas/CanvasBatcher.h"
#include "engine/canvas/Canvases.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"

namespace {
constexpr float kOverlayRayStart = -10000;  // pixels; in front of anything that is tilted out of an overlay
}

void Canvas::Describe(Fields<Canvas>& f) {
    f.Base<Component>();
    f.Field("mode", &Canvas::m_mode);
    f.Field("camera", &Canvas::m_camera);
    f.Field("planeDistance", &Canvas::m_planeDistance);
    f.Field("referenceHeight", &Canvas::m_referenceHeight);
    f.Field("minimumWidth", &Canvas::m_minimumWidth);
    f.Field("sortingOrder", &Canvas::m_sortingOrder);
    f.Field("overrideSorting", &Canvas::m_overrideSorting);
    f.Field("takesPointer", &Canvas::m_takesPointer);
}

Canvas::Canvas() : m_batcher(std::make_unique<CanvasBatcher>(*this)) {}

Canvas::~Canvas() = default;

Canvas* Canvas::RootOf(const SceneObject& object) {
    Canvas* root = nullptr;
    for (const SceneObject* at = &object; at; at = at->Parent())
        if (Canvas* canvas = at->Get<Canvas>()) root = canvas;
    return root;
}

Canvas& Canvas::Root() const {
    Canvas* root = RootOf(Object());
    return root ? *root : const_cast<Canvas&>(*this);
}

bool Canvas::IsShowing() const {
    const Canvas* above = Object().Parent() ? Object().Parent()->GetAbove<Canvas>() : nullptr;
    return IsRunning() && (!above || above->IsShowing());
}

Canvas::Mode Canvas::GetMode() const {
    const Canvas& root = Root();
    return root.m_mode == Mode::Camera && !root.m_camera ? Mode::Overlay : root.m_mode;
}

Camera* Canvas::GetCamera() const {
    const Canvas& root = Root();
    if (root.m_mode == Mode::Overlay) return nullptr;
    return root.m_mode == Mode::World && !root.m_camera ? Camera::Main() : root.m_camera.Get();
}

float Canvas::PixelsPerUnit() const { return Root().m_pixelsPerUnit; }

Vec2 Canvas::WorldToScreen(Vec3 point) const {
    const Camera* camera = GetCamera();
    return camera ? camera->WorldToScreen(point) : point;
}

Ray Canvas::ScreenToRay(Vec2 screenPoint) const {
    const Camera* camera = GetCamera();
    return camera ? camera->ScreenToRay(screenPoint) : Ray{{screenPoint, kOverlayRayStart}};
}

void Canvas::SetCamera(Camera* camera) {
    m_camera = camera;
    FitToScreen();
}

void Canvas::SetReferenceHeight(float units) {
    m_referenceHeight = units;
    FitToScreen();
}

void Canvas::SetOverrideSorting(bool overrides) {
    m_overrideSorting = overrides;
    CanvasBatcher::MarkTreeChanged(Object());
}

const std::vector<CanvasBatch>& Canvas::Batches() { return m_batcher->Batches(); }

void Canvas::OnLoaded() { FitToScreen(); }

void Canvas::OnEnabled() {
    Canvases::Add(*this);
    OnReparented();
}

void Canvas::OnDisabled() {
    Canvases::Remove(*this);
    CanvasBatcher::MarkTreeChanged(Object());
}

void Canvas::OnReparented() {
    FitToScreen();
    CanvasBatcher::MarkTreeChanged(Object());
}

void Canvas::FitToScreen() {
    if (m_mode == Mode::World || !IsRoot()) return;
    const Camera* camera = GetCamera();
    const Vec2 pixels = glm::max(camera ? camera->PixelRect().Size() : Screen::Size(), Vec2(1));
    float pixelsPerUnit = m_referenceHeight >= 1 ? pixels.y / m_referenceHeight : 1;
    if (m_minimumWidth >= 1) pixelsPerUnit = std::min(pixelsPerUnit, pixels.x / m_minimumWidth);
    if (std::exchange(m_pixelsPerUnit, pixelsPerUnit) != pixelsPerUnit) CanvasBatcher::MarkTreeChanged(Object());

    UIRect& rect = UIRect::Of(Object());
    const Vec2 size = pixels / pixelsPerUnit;
    if (rect.Size() != size || rect.Pivot() != Vec2(0.5f)) {
        rect.SetPivot(Vec2(0.5f));
        rect.SetSize(size);
    }

    if (!camera) return StandAt({pixels / 2.f, 0}, Quat(), pixelsPerUnit);
    // From the projection itself, which may be orthographic or off centre.
    const Mat4 projection = camera->Projection();
    const Vec4 ahead = projection * Vec4(0, 0, m_planeDistance, 1);
    const Vec3 middle(-ahead.x / projection[0].x, -ahead.y / projection[1].y, m_planeDistance);
    const SceneObject& eye = camera->Object();
    StandAt(eye.Position() + eye.Rotation() * middle, eye.Rotation(), 2 * ahead.w / projection[1].y / size.y);
}

void Canvas::StandAt(Vec3 position, Quat rotation, float scale) {
    SceneObject& object = Object();
    if (m_stand == Stand{position, rotation, scale, object.PlacementVersion()}) return;
    const Vec3 parentScale = object.Parent() ? object.Parent()->WorldScale() : Vec3(1);
    object.SetPlace(position, rotation);
    object.SetLocalScale(parentScale.x * parentScale.y * parentScale.z != 0 ? scale / parentScale : Vec3(scale));
    m_stand = {position, rotation, scale, object.PlacementVersion()};
}
