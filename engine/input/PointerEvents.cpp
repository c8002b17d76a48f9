#include "engine/input/PointerEvents.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/Canvases.h"
#include "engine/canvas/Graphic.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/Selection.h"

namespace {

constexpr float kDoubleClickGap = 0.3f;  // seconds from one press to the next

}  // namespace

std::vector<SceneObject*> PointerEvents::HitsAt(Vec2 screenPoint) {
    std::vector<SceneObject*> hits;
    for (const Graphic* graphic : Canvases::HitsAt(screenPoint)) hits.push_back(&graphic->Object());
    return hits;
}

SceneObject* PointerEvents::TopHitAt(Vec2 screenPoint) {
    const Graphic* graphic = Canvases::TopHitAt(screenPoint);
    return graphic ? &graphic->Object() : nullptr;
}

SceneObject* PointerEvents::FindHandler(SceneObject* from, ClassId handler) {
    const auto handles = [handler](const Component* component) {
        return component->IsRunning() && component->As(handler);
    };
    while (from && std::ranges::none_of(from->Components(), handles)) from = from->Parent();
    return from;
}

void PointerEvents::Process() {
    for (const Touch& touch : Input::Touches()) ProcessTouch(touch);
    ProcessHover();
    ProcessMouseButton(MouseButton::Right);
    ProcessMouseButton(MouseButton::Middle);
}

PointerEvents::Pointer& PointerEvents::PointerOf(int fingerId, MouseButton button) {
    for (Pointer& pointer : m_pointers)
        if (pointer.event.fingerId == fingerId && pointer.event.button == button) return pointer;
    return m_pointers.emplace_back(Pointer{.event = {.fingerId = fingerId, .button = button}});
}

void PointerEvents::ProcessTouch(const Touch& touch) {
    Pointer& pointer = PointerOf(touch.fingerId, MouseButton::Left);
    MoveTo(pointer, touch.position, touch.delta);
    Enter(pointer, pointer.event.hit);
    if (touch.phase == TouchPhase::Began) return Press(pointer);

    Drag(pointer);
    if (!touch.IsOver()) return;
    Release(pointer, touch.phase == TouchPhase::Canceled);
    if (!touch.fromMouse) Enter(pointer, nullptr);
}

void PointerEvents::ProcessHover() {
    Pointer& mouse = PointerOf(0, MouseButton::Left);
    if (Input::FindTouch(0) || Input::MouseDelta() != Vec2()) m_isHoverHidden = false;
    if (!Input::FindTouch(0)) {
        if (!Input::IsHovering()) return Enter(mouse, nullptr);
        MoveTo(mouse, Input::MousePosition(), Input::MouseDelta());
        Enter(mouse, m_isHoverHidden ? nullptr : mouse.event.hit.Get());
    }
    if (Input::Wheel() == Vec2()) return;

    PointerEvent turn = mouse.event;
    turn.wheel = Input::Wheel();
    Deliver(FindHandler<IWheelHandler>(turn.hit), &IWheelHandler::OnWheel, turn);
}

void PointerEvents::ProcessMouseButton(MouseButton button) {
    if (!Input::IsHeld(button) && !Input::WentUp(button)) return;

    Pointer& pointer = PointerOf(0, button);
    MoveTo(pointer, Input::MousePosition(), Input::MouseDelta());
    if (Input::WentDown(button)) {
        Press(pointer);
    } else {
        Drag(pointer);
    }
    if (Input::WentUp(button)) Release(pointer, false);
}

void PointerEvents::MoveTo(Pointer& pointer, Vec2 position, Vec2 delta) {
    pointer.event.position = position;
    pointer.event.delta = delta;
    pointer.event.hit = TopHitAt(position);
}

void PointerEvents::Enter(Pointer& pointer, SceneObject* hit) {
    std::vector<Ref<SceneObject>> chain;
    for (SceneObject* object = hit; object; object = object->Parent()) chain.emplace_back(object);
    const std::vector<Ref<SceneObject>> before = std::exchange(pointer.entered, chain);

    for (SceneObject* object : before)
        if (std::ranges::count(chain, object, &Ref<SceneObject>::Get) == 0)
            Deliver(object, &IPointerLeaveHandler::OnPointerLeave, pointer.event);
    for (SceneObject* object : chain)
        if (std::ranges::count(before, object, &Ref<SceneObject>::Get) == 0)
            Deliver(object, &IPointerEnterHandler::OnPointerEnter, pointer.event);
}

void PointerEvents::Press(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    event.pressPosition = event.position;
    event.pressHit = event.hit;
    event.useDragThreshold = true;
    pointer.clickTarget = FindHandler<IPointerClickHandler>(event.hit);
    event.pressed = FindHandler<IPointerDownHandler>(event.hit);
    if (!event.pressed) event.pressed = pointer.clickTarget;
    if (!event.pressed) event.pressed = FindHandler<IPointerUpHandler>(event.hit);
    event.dragTarget = FindHandler<IDragHandler>(event.hit);

    const bool repeats = event.pressed && event.pressed.Get() == m_lastPress.target &&
                         Time::UnscaledNow() - m_lastPress.time < kDoubleClickGap;
    event.clickCount = repeats ? m_lastPress.count + 1 : 1;
    m_lastPress = {event.pressed, Time::UnscaledNow(), event.clickCount};

    if (FindHandler<ISelectionHandler>(event.hit) != Selection::Current()) Selection::Clear();
    Deliver(event.pressed, &IPointerDownHandler::OnPointerDown, event);
    Deliver(event.dragTarget, &IPotentialDragHandler::OnPotentialDrag, event);
}

void PointerEvents::Drag(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    if (!event.dragTarget || event.delta == Vec2()) return;

    if (!event.dragging) {
        if (event.useDragThreshold && glm::distance(event.position, event.pressPosition) < m_dragThreshold) return;
        event.dragging = true;
        pointer.clickTarget = nullptr;
        Deliver(event.dragTarget, &IBeginDragHandler::OnBeginDrag, event);
    }
    if (event.pressed.Get() != event.dragTarget) {
        Deliver(event.pressed, &IPointerUpHandler::OnPointerUp, event);
        event.pressed = nullptr;
    }
    Deliver(event.dragTarget, &IDragHandler::OnDrag, event);
}

void PointerEvents::Release(Pointer& pointer, bool canceled) {
    PointerEvent& event = pointer.event;
    Deliver(event.pressed, &IPointerUpHandler::OnPointerUp, event);
    if (!canceled && FindHandler<IPointerClickHandler>(event.hit) == pointer.clickTarget)
        Deliver(pointer.clickTarget, &IPointerClickHandler::OnPointerClick, event);
    if (event.dragging) Deliver(event.dragTarget, &IEndDragHandler::OnEndDrag, event);

    event.dragging = false;
    event.pressed = event.dragTarget = pointer.clickTarget = nullptr;
}
