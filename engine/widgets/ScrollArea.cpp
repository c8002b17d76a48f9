#include "engine/widgets/ScrollArea.h"

#include <cmath>
#include <utility>

#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/widgets/ScrollBar.h"

namespace {

constexpr float kScrollRestSpeed = 1;         // canvas units per second
constexpr float kScrollRestDistance = 0.05f;  // canvas units
constexpr float kScrollStretch = 0.55f;       // how far the content follows the first unit of a pull past its end
constexpr float kScrollSpringTime = 0.1f;     // seconds to spring back
constexpr float kScrollSpeedKept = 0.135f;    // the share that is left after a second
constexpr float kScrollGlideRate = 18;        // share of the remaining way, per second
constexpr float kFlingFollowRate = 20;        // per second; how quickly the fling's speed follows the finger's

// How far the content follows a pull past its end: ever less, and never by the whole view.
float Stretched(float pull, float viewSize) {
    if (viewSize <= 0) return 0;
    return std::copysign(viewSize * (1 - 1 / (std::abs(pull) * kScrollStretch / viewSize + 1)), pull);
}

}  // namespace

void ScrollArea::Describe(Fields<ScrollArea>& f) {
    f.Base<Component>();
    f.Base<IPotentialDragHandler>();
    f.Base<IBeginDragHandler>();
    f.Base<IDragHandler>();
    f.Base<IEndDragHandler>();
    f.Base<IWheelHandler>();
    f.Field("content", &ScrollArea::m_content);
    f.Field("viewport", &ScrollArea::m_viewport);
    f.Field("horizontal", &ScrollArea::m_horizontal);
    f.Field("vertical", &ScrollArea::m_vertical);
    f.Field("ends", &ScrollArea::m_ends);
    f.Field("wheelStep", &ScrollArea::m_wheelStep);
    f.Field("restStep", &ScrollArea::m_restStep);
    f.Field("verticalBar", &ScrollArea::m_verticalBar);
    FIELD(onValueChanged);
    OPERATION(SetHorizontalPosition);
    OPERATION(SetVerticalPosition);
    OPERATION(StopMovement);
}

UIRect& ScrollArea::Viewport() const { return m_viewport ? *m_viewport : UIRect::Of(Object()); }

// Content that is smaller than the view counts as grown to it around its pivot, so that it rests there.
ScrollArea::Placing ScrollArea::Measure() const {
    const Rect view = Viewport().LocalRect();
    if (!m_content) return {view, view};

    const Rect content = m_content->RectIn(Viewport().Object());
    const Vec2 lack = glm::max(view.Size() - content.Size(), Vec2());
    const Vec2 min = content.Min() - lack * m_content->Pivot();
    return {view, Rect::FromMinMax(min, min + content.Size() + lack)};
}

// The move that would bring the content back within its ends after `shift`.
Vec2 ScrollArea::WayBack(Vec2 shift) const {
    const auto [view, content] = Measure();
    return Axes() * (glm::min(view.Min() - content.Min() - shift, Vec2()) +
                     glm::max(view.Max() - content.Max() - shift, Vec2()));
}

void ScrollArea::Shift(Vec2 by) {
    if (m_content && by != Vec2()) m_content->SetAnchoredPosition(m_content->AnchoredPosition() + by);
}

Vec2 ScrollArea::NormalizedPosition() const {
    const auto [view, content] = Measure();
    const Vec2 travel = content.Size() - view.Size();
    Vec2 position{0, 1};
    for (int axis : {0, 1})
        if (travel[axis] > kScrollRestDistance) position[axis] = (view.Min() - content.Min())[axis] / travel[axis];
    return position;
}

void ScrollArea::SetPositionOn(int axis, float position) {
    if (!std::isfinite(position)) return;
    Layout::Update();
    const auto [view, content] = Measure();
    Vec2 shift;
    shift[axis] = (view.Min() - position * (content.Size() - view.Size()) - content.Min())[axis];
    Shift(shift);
    m_velocity[axis] = m_glide[axis] = 0;
}

void ScrollArea::Reveal(const UIRect& item) {
    Layout::Update();
    GlideBy(WayInto(Viewport().LocalRect(), item.RectIn(Viewport().Object())));
}

Vec2 ScrollArea::WayInto(const Rect& view, const Rect& place) {
    return glm::max(view.Min() - place.Min(), Vec2()) + glm::min(view.Max() - place.Max(), Vec2());
}

void ScrollArea::GlideBy(Vec2 distance) {
    m_velocity = {};
    m_glide = Axes() * distance + WayBack(distance);
}

void ScrollArea::OnEnabled() {
    if (m_verticalBar) m_barMoved = m_verticalBar->moved.Listen([this](float to) { SetVerticalPosition(to); });
}

void ScrollArea::OnDisabled() {
    m_barMoved.End();
    m_drag.reset();
    StopMovement();
}

void ScrollArea::OnLateFrame(float) {
    const float dt = Time::UnscaledDelta();
    if (!m_content || dt <= 0) return;

    Layout::Update();
    if (m_drag) {
        const Vec2 position = m_content->AnchoredPosition();
        const Vec2 moved = position - std::exchange(m_drag->contentLastFrame, position);
        m_velocity = Math::Lerp(m_velocity, moved / dt, dt * kFlingFollowRate);
    } else if (m_glide != Vec2()) {
        const bool arrives = glm::length(m_glide) < kScrollRestSpeed;
        const Vec2 step = arrives ? m_glide : m_glide * (1 - std::exp(-kScrollGlideRate * dt));
        Shift(step);
        m_glide -= step;
    } else {
        Coast(dt);
    }
    TellOfChange();
}

void ScrollArea::Coast(float dt) {
    const Vec2 back = WayBack();
    Vec2 shift;
    for (int axis : {0, 1}) {
        float& speed = m_velocity[axis];
        const float keptSpeed = speed * std::pow(kScrollSpeedKept, dt);
        if (m_ends == Ends::Elastic && std::abs(back[axis]) > kScrollRestDistance) {
            shift[axis] = Math::SmoothDamp(0, back[axis], speed, kScrollSpringTime, dt);
        } else {
            speed = std::abs(keptSpeed) < kScrollRestSpeed ? 0 : keptSpeed * Axes()[axis];
            shift[axis] = speed * dt;
        }
    }
    if (m_ends == Ends::Clamped) {
        const Vec2 excess = WayBack(shift);
        for (int axis : {0, 1}) {
            if (std::abs(excess[axis]) <= kScrollRestDistance) continue;
            shift[axis] += excess[axis];
            m_velocity[axis] = 0;
        }
    }
    Shift(shift);
}

void ScrollArea::TellOfChange() {
    const Placing placing = Measure();
    if (std::exchange(m_told, placing) == placing) return;

    const Vec2 position = NormalizedPosition();
    if (m_verticalBar) {
        const float viewHeight = placing.view.height, contentHeight = placing.content.height;
        const bool fits = contentHeight - viewHeight <= kScrollRestDistance;
        m_verticalBar->Object().SetActive(!fits);
        if (!fits) m_verticalBar->Show(position.y, viewHeight / contentHeight);
    }
    onValueChanged.Emit(position);
}

void ScrollArea::OnPotentialDrag(PointerEvent& event) {
    if (event.IsPrimary()) StopMovement();
}

void ScrollArea::OnBeginDrag(PointerEvent& event) {
    const std::optional<Vec2> pointer = Viewport().ScreenToLocal(event.position);
    if (!event.IsPrimary() || !IsRunning() || !m_content || !pointer) return;
    m_glide = {};
    m_drag = Drag{event.fingerId, *pointer, m_content->AnchoredPosition(), m_content->AnchoredPosition()};
}

void ScrollArea::OnDrag(PointerEvent& event) {
    const std::optional<Vec2> pointer = Viewport().ScreenToLocal(event.position);
    if (!m_drag || m_drag->fingerId != event.fingerId || !event.IsPrimary() || !m_content || !pointer) return;

    Vec2 shift = Axes() * (m_drag->contentStart + *pointer - m_drag->pointerStart - m_content->AnchoredPosition());
    const Vec2 back = WayBack(shift);
    shift += back;
    if (m_ends == Ends::Elastic)
        shift -= Vec2(Stretched(back.x, Viewport().Width()), Stretched(back.y, Viewport().Height()));
    Shift(shift);
}

void ScrollArea::OnEndDrag(PointerEvent& event) {
    if (!m_drag || m_drag->fingerId != event.fingerId || !event.IsPrimary()) return;
    m_drag.reset();
    if (m_restStep > 0) GlideToRest();
}

// To the place of rest that is nearest to where it would coast.
void ScrollArea::GlideToRest() {
    const auto [view, content] = Measure();
    const Vec2 scrolled(content.Min().x - view.Min().x, content.Max().y - view.Max().y);
    const Vec2 coast = m_velocity / -std::log(kScrollSpeedKept);
    GlideBy(glm::round((scrolled + coast) / m_restStep) * m_restStep - scrolled);
}

void ScrollArea::OnWheel(PointerEvent& event) {
    if (m_drag) return;
    // A plain wheel also moves a row that only scrolls sideways.
    const Vec2 notches = m_vertical ? event.wheel : Vec2(event.wheel.x - event.wheel.y, 0);
    GlideBy(m_glide - notches * m_wheelStep);
}
