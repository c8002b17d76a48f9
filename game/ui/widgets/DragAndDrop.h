#pragma once

#include "engine/input/PointerHandlers.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class ZRUIDragReceiver;

// A hidden object that shows itself to follow the pointer until the button comes up. A subclass says what it stands
// for and what a drop does.
class ZRUIDraggable : public Component {
public:
    static void Describe(Fields<ZRUIDraggable>& f);
    static ZRUIDraggable* GetCurrentDraggable() { return s_currentObject; }
    static ZRUIDraggable* GetDroppedDraggable() { return s_lastDroppedObject; }  // for one frame

    void ActivateAndBeginDrag();
    void UpdatePosition();

    virtual void Begin() {}
    virtual void End() {}
    virtual void RespondToDrop(ZRUIDragReceiver& /*receiver*/) {}
    virtual void Highlight(bool /*overReceiver*/) {}

    void OnFrame(float dt) override;
    void OnDisabled() override;  // a drag whose screen has gone is over

protected:
    Ref<CanvasGroup> m_canvasGroup;  // lets the pointer through during the drag
    Vec2 m_offsetFromTouchPosition;
    Ref<SceneObject> m_offsetObject;  // is put there, out from under the finger

private:
    static inline Ref<ZRUIDraggable> s_currentObject;
    static inline Ref<ZRUIDraggable> s_lastDroppedObject;

    bool m_beingDragged = false;
};

// Where a draggable can be dropped.
class ZRUIDragReceiver : public Component, public IPointerEnterHandler, public IPointerLeaveHandler {
public:
    // A finger that lifts leaves in the same frame, and its drop must still count.
    enum class PointerCondition { Inactive, Active, Deactivating };

    static void Describe(Fields<ZRUIDragReceiver>& f);
    static constexpr int kStepOrder = 1;  // after the draggable has noticed its drop

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerLeave(PointerEvent& event) override;
    void OnFrame(float dt) override;

private:
    PointerCondition m_pointerCondition = PointerCondition::Inactive;
};
