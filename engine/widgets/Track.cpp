#include "engine/widgets/Track.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/input/PointerEvents.h"

void Track::Describe(Fields<Track>& f) {
    f.Base<Selectable>();
    f.Base<IPotentialDragHandler>();
    f.Base<IDragHandler>();
    f.Field("direction", &Track::m_direction);
    f.Field("handle", &Track::m_handle);
}

UIRect* Track::Line() const { return m_handle ? m_handle->ParentRect() : nullptr; }

std::optional<float> Track::ShareAt(Vec2 screenPoint) const {
    const UIRect* line = Line();
    const std::optional<Vec2> local = line ? line->ScreenToLocal(screenPoint) : std::nullopt;
    const int axis = AxisIndex();
    if (!local || line->Size()[axis] <= 0) return std::nullopt;
    return (*local - line->LocalRect().Min())[axis] / line->Size()[axis];
}

void Track::Span(UIRect* part, float from, float to) const {
    if (!part) return;
    Vec2 min{0}, max{1};
    min[AxisIndex()] = from;
    max[AxisIndex()] = to;
    part->SetAnchors(min, max);
}

void Track::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    const std::optional<float> share = ShareAt(event.position);
    if (!share || !event.IsPrimary() || !CanAct()) return;

    const bool onHandle = m_handle && m_handle->ContainsScreenPoint(event.position);
    m_grip = onHandle ? *share - HandleShare() : 0;
    if (!onHandle) DragHandleTo(*share);
}

void Track::OnPotentialDrag(PointerEvent& event) {
    if (CanAct()) {
        event.useDragThreshold = false;
        return;
    }
    // One that only shows progress must not keep the list that it is in from scrolling.
    event.dragTarget = PointerEvents::FindHandler<IDragHandler>(Object().Parent());
    PointerEvents::Deliver(event.dragTarget, &IPotentialDragHandler::OnPotentialDrag, event);
}

void Track::OnDrag(PointerEvent& event) {
    const std::optional<float> share = ShareAt(event.position);
    if (share && event.IsPrimary() && CanAct()) DragHandleTo(*share - m_grip);
}

bool Track::OnNavigate(Vec2 direction) {
    const float along = direction[AxisIndex()];
    if (along == 0) return false;
    Nudge(along > 0 ? 1 : -1);
    return true;
}
