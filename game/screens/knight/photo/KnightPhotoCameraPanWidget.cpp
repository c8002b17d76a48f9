/*
 * Moves a knob within its parent rectangle and reads its offset as a pan value. Dragging places
 * the knob, GetValue scales its position, and the frame update recentres it once the button is up.
 */
#include "game/screens/knight/photo/KnightPhotoCameraPanWidget.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/ui/input/ZRMouse.h"

void KnightPhotoCameraPanWidget::Describe(Fields<KnightPhotoCameraPanWidget>& f) {
    f.Base<Component>();
    f.Base<IPotentialDragHandler>();
    f.Base<IDragHandler>();
    FIELD(MaxX);
    FIELD(MaxY);
    FIELD(SnapThreshold);
}

Vec2 KnightPhotoCameraPanWidget::GetValue() const {
    const Vec2 at = UIRect::Of(Object()).AnchoredPosition();
    // With MaxX at 84, an offset of 42 gives 0.5.
    return {Math::Clamp(at.x / MaxX, -1.f, 1.f), Math::Clamp(at.y / MaxY, -1.f, 1.f)};
}

void KnightPhotoCameraPanWidget::Reset() { UIRect::Of(Object()).SetAnchoredPosition({}); }

void KnightPhotoCameraPanWidget::OnDrag(PointerEvent& event) {
    UIRect& knob = UIRect::Of(Object());
    const UIRect* well = knob.ParentRect();
    const std::optional<Vec2> finger = well ? well->ScreenToLocal(event.position) : std::nullopt;
    if (!finger) return;
    const Vec2 at = *finger - well->LocalRect().Center();
    // Each axis is clamped on its own, so the knob's range is a rectangle and a corner gives full
    // value on both.
    knob.SetAnchoredPosition({Math::Clamp(at.x, -MaxX, MaxX), Math::Clamp(at.y, -MaxY, MaxY)});
}

void KnightPhotoCameraPanWidget::OnFrame(float) {
    // No snapping while the button is held, or small pans near the centre would be impossible.
    if (ZRMouse::GetButton(0)) return;
    const Vec2 at = UIRect::Of(Object()).AnchoredPosition();
    const auto isNear = [this](float offset) { return offset >= -SnapThreshold && offset < SnapThreshold; };
    if (isNear(at.x) && isNear(at.y)) Reset();
}
