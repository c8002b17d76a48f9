#pragma once

#include "engine/core/Ref.h"
#include "engine/input/Controls.h"
#include "engine/math/Math.h"

class SceneObject;

// One finger or mouse button, from the moment it comes until it goes. Positions are pixels from the lower left.
struct PointerEvent {
    int fingerId = 0;
    MouseButton button = MouseButton::Left;  // every finger is Left
    Vec2 position;
    Vec2 delta;  // in this frame
    Vec2 pressPosition;
    Vec2 wheel;                   // notches
    Ref<SceneObject> hit;         // the topmost under it now
    Ref<SceneObject> pressHit;    // and when it went down
    Ref<SceneObject> pressed;     // who took the press
    Ref<SceneObject> dragTarget;  // a handler may pass the rest of the gesture to another by setting this
    int clickCount = 0;           // 2 for a double click
    bool dragging = false;
    bool useDragThreshold = true;  // clear it in OnPotentialDrag to drag from the first pixel

    bool IsPrimary() const { return button == MouseButton::Left; }
};

// A component hears an event by deriving from its interface and naming that in Describe: f.Base<IDragHandler>().
// An event goes to the running handlers on the nearest object that has any, at or above the topmost hit.

// Enter and leave go to the hit and to everything above it.
class IPointerEnterHandler {
public:
    virtual ~IPointerEnterHandler() = default;
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};

class IPointerLeaveHandler {
public:
    virtual ~IPointerLeaveHandler() = default;
    virtual void OnPointerLeave(PointerEvent& event) = 0;
};

class IPointerDownHandler {
public:
    virtual ~IPointerDownHandler() = default;
    virtual void OnPointerDown(PointerEvent& event) = 0;
};

// Goes to who took the press, wherever the pointer is; early when another object's drag takes the gesture over.
class IPointerUpHandler {
public:
    virtual ~IPointerUpHandler() = default;
    virtual void OnPointerUp(PointerEvent& event) = 0;
};

// Down and up on the same handler.
class IPointerClickHandler {
public:
    virtual ~IPointerClickHandler() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};

// The nearest of these is the drag target, which also gets the three events below.
class IDragHandler {
public:
    virtual ~IDragHandler() = default;
    virtual void OnDrag(PointerEvent& event) = 0;
};

class IPotentialDragHandler {
public:
    virtual ~IPotentialDragHandler() = default;
    virtual void OnPotentialDrag(PointerEvent& event) = 0;
};

class IBeginDragHandler {
public:
    virtual ~IBeginDragHandler() = default;
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};

class IEndDragHandler {
public:
    virtual ~IEndDragHandler() = default;
    virtual void OnEndDrag(PointerEvent& event) = 0;
};

class IWheelHandler {
public:
    virtual ~IWheelHandler() = default;
    virtual void OnWheel(PointerEvent& event) = 0;
};

// These two are for the object that Selection holds. Submit is Return, or A on a pad.
class ISubmitHandler {
public:
    virtual ~ISubmitHandler() = default;
    virtual void OnSubmit() = 0;
};

class ISelectionHandler {
public:
    virtual ~ISelectionHandler() = default;
    virtual void OnDeselected() {}
};
