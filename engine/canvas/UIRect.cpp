#include "engine/canvas/UIRect.h"

#include <utility>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasBatcher.h"
#include "engine/canvas/RectPlace.h"
#include "engine/data/Fields.h"

namespace {

template <class Project>
Rect BoxAround(const std::array<Vec3, 4>& corners, Project project) {
    Vec2 min = project(corners[0]), max = min;
    for (size_t i = 1; i < corners.size(); ++i) {
        const Vec2 point = project(corners[i]);
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return Rect::FromMinMax(min, max);
}

}  // namespace

void UIRect::Describe(Fields<UIRect>& f) {
    f.Base<Component>();
    f.Shorthand("place", &UIRect::Place);
    f.Field("anchorMin", &UIRect::m_anchorMin);
    f.Field("anchorMax", &UIRect::m_anchorMax);
    f.Field("pivot", &UIRect::m_pivot);
    f.Field("position", &UIRect::m_position);
    f.Field("size", &UIRect::m_size);
    // Not for authors. A copy needs it to tell whether it was given a position of its own.
    f.Field("drivenPosition", &UIRect::m_drivenPosition);
}

UIRect& UIRect::Of(SceneObject& object) { return object.GetOrAdd<UIRect>(); }

UIRect& UIRect::Create(std::string_view name, SceneObject& parent, std::string_view place) {
    SceneObject& object = SceneObject::Create(std::string(name), &parent);
    object.SetLayer(parent.Layer());
    UIRect& rect = object.Add<UIRect>();
    if (!rect.Place(place)) Log::Error(object.Path() + ": not a place for a rectangle: " + std::string(place));
    return rect;
}

bool UIRect::Place(std::string_view text) {
    const std::optional<RectPlace> place = RectPlace::Parse(text);
    if (!place) return false;
    if (m_applied) Settle();
    m_anchorMin = place->anchorMin;
    m_anchorMax = place->anchorMax;
    m_pivot = place->pivot;
    m_position = place->position;
    m_size = place->size;
    // While a file is being read, the rectangles above may not have their values yet.
    if (m_applied) Apply();
    return true;
}

void UIRect::SetAnchors(Vec2 min, Vec2 max) {
    Settle();
    m_anchorMin = min;
    m_anchorMax = max;
    Apply();
}

void UIRect::SetPivot(Vec2 pivot) {
    Settle();
    m_pivot = pivot;
    Apply();
}

Vec2 UIRect::AnchoredPosition() const {
    Settle();
    return m_position;
}

void UIRect::SetAnchoredPosition(Vec2 position) {
    Settle();
    m_position = position;
    Apply();
}

void UIRect::SetSizeDelta(Vec2 size) {
    Settle();
    m_size = size;
    Apply();
}

Vec2 UIRect::OffsetMin() const { return AnchoredPosition() - m_size * m_pivot; }

Vec2 UIRect::OffsetMax() const { return OffsetMin() + m_size; }

void UIRect::SetOffsets(Vec2 min, Vec2 max) {
    Settle();
    m_size = max - min;
    m_position = min + m_size * m_pivot;
    Apply();
}

Rect UIRect::LocalRect() const {
    Settle();
    return m_rect;
}

void UIRect::SetSize(Axis axis, float size) {
    Settle();
    const int a = static_cast<int>(axis);
    const UIRect* parent = ParentRect();
    m_size[a] = size - (parent ? parent->Size()[a] * (m_anchorMax[a] - m_anchorMin[a]) : 0);
    Apply();
}

void UIRect::SetSpan(Axis axis, float inset, float size) {
    Settle();
    const int a = static_cast<int>(axis);
    const float anchor = axis == Axis::Horizontal ? 0 : 1;
    const float position = axis == Axis::Horizontal ? inset + size * m_pivot.x : -inset - size * (1 - m_pivot.y);
    if (m_anchorMin[a] == anchor && m_anchorMax[a] == anchor && m_size[a] == size && m_position[a] == position) return;
    m_anchorMin[a] = m_anchorMax[a] = anchor;
    m_size[a] = size;
    m_position[a] = position;
    Apply();
}

UIRect* UIRect::ParentRect() const {
    const SceneObject* parent = Object().Parent();
    return parent ? parent->Get<UIRect>() : nullptr;
}

std::array<Vec3, 4> UIRect::WorldCorners() const {
    const Rect rect = LocalRect();
    const Vec2 min = rect.Min(), max = rect.Max();
    const SceneObject& object = Object();
    return {object.PointToWorld({min, 0}), object.PointToWorld({min.x, max.y, 0}), object.PointToWorld({max, 0}),
            object.PointToWorld({max.x, min.y, 0})};
}

Rect UIRect::RectIn(const SceneObject& space) const {
    const std::array<Vec3, 4> corners = WorldCorners();
    const Mat4 toSpace = space.WorldToLocal();
    return BoxAround(corners, [&](Vec3 corner) { return Vec2(Math::TransformPoint(toSpace, corner)); });
}

std::optional<Vec3> UIRect::ScreenToWorld(Vec2 screenPoint) const {
    Settle();
    const Canvas* canvas = Canvas::RootOf(Object());
    if (!canvas) return Vec3(screenPoint, Object().Position().z);
    const Ray ray = canvas->ScreenToRay(screenPoint);
    const std::optional<float> distance = Plane::Through(Object().Position(), Object().Forward()).Raycast(ray);
    if (!distance) return std::nullopt;
    return ray.At(*distance);
}

std::optional<Vec2> UIRect::ScreenToLocal(Vec2 screenPoint) const {
    const std::optional<Vec3> point = ScreenToWorld(screenPoint);
    if (!point) return std::nullopt;
    return Vec2(Object().PointToLocal(*point));
}

Vec2 UIRect::LocalToScreen(Vec2 localPoint) const {
    Settle();
    const Vec3 point = Object().PointToWorld({localPoint, 0});
    const Canvas* canvas = Canvas::RootOf(Object());
    return canvas ? canvas->WorldToScreen(point) : Vec2(point);
}

bool UIRect::ContainsScreenPoint(Vec2 screenPoint) const {
    const std::optional<Vec2> point = ScreenToLocal(screenPoint);
    return point && m_rect.Contains(*point);
}

Rect UIRect::ScreenRect() const {
    const Canvas* canvas = Canvas::RootOf(Object());
    return BoxAround(WorldCorners(),
                     [&](Vec3 corner) { return canvas ? canvas->WorldToScreen(corner) : Vec2(corner); });
}

void UIRect::OnLoaded() {
    m_applied = false;
    Settle();
}

void UIRect::OnEnabled() {
    Settle();
    Layout::Mark(*this, Layout::kBothAxes);
}

void UIRect::OnReparented() { Settle(); }

void UIRect::OnChildrenChanged() {
    Layout::Mark(*this, Layout::kBothAxes);
    CanvasBatcher::MarkTreeChanged(Object());
}

void UIRect::OnFieldsWritten() {
    Settle();
    Apply();
}

// Catches up with what reaches no step: a move by hand, a new parent while hidden, the first question to a template.
void UIRect::Settle() const {
    auto& self = const_cast<UIRect&>(*this);
    const bool underNewParent = !m_applied || m_appliedUnder != Object().Parent();
    if (Vec2(Object().LocalPosition()) != m_drivenPosition) self.AdoptObjectPosition();
    if (underNewParent) self.Apply();
}

Vec2 UIRect::AnchorPoint(const Rect& parent) const {
    return parent.Min() + parent.Size() * (m_anchorMin + (m_anchorMax - m_anchorMin) * m_pivot);
}

Rect UIRect::ParentLocalRect() const {
    const UIRect* parent = ParentRect();
    return parent ? parent->LocalRect() : Rect();
}

void UIRect::AdoptObjectPosition() {
    const bool sameParent = m_applied && m_appliedUnder == Object().Parent();
    m_drivenPosition = Object().LocalPosition();
    m_position = m_drivenPosition - (sameParent ? m_anchorPoint : AnchorPoint(ParentLocalRect()));
}

void UIRect::Apply() {
    const Rect parent = ParentLocalRect();
    const Vec2 size = parent.Size() * (m_anchorMax - m_anchorMin) + m_size;
    const Rect before = std::exchange(m_rect, {-m_pivot.x * size.x, -m_pivot.y * size.y, size.x, size.y});
    const bool first = !std::exchange(m_applied, true);
    m_appliedUnder = Object().Parent();
    m_anchorPoint = AnchorPoint(parent);
    m_drivenPosition = m_anchorPoint + m_position;

    const Vec3 position = Object().LocalPosition();
    if (Vec2(position) != m_drivenPosition) Object().SetLocalPosition({m_drivenPosition, position.z});
    if (first || m_rect != before) TellResized(first || m_rect.width != before.width);
}

void UIRect::TellResized(bool widthChanged) {
    for (const SceneObject* child : Object().Children()) {
        UIRect* rect = child->Get<UIRect>();
        if (!rect || !rect->m_applied) continue;
        if (Vec2(child->LocalPosition()) != rect->m_drivenPosition) rect->AdoptObjectPosition();
        rect->Apply();
    }
    Layout::Mark(*this, widthChanged ? Layout::kBothAxes : Layout::kHeights);

    const std::vector<Component*>& components = Object().Components();
    for (size_t i = 0; i < components.size(); ++i) {
        IRectListener* listener = components[i]->IsRunning() ? components[i]->As<IRectListener>() : nullptr;
        if (listener) listener->OnRectChanged();
    }
}
