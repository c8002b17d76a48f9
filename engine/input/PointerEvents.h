#pragma once

#include <list>
#include <vector>

#include "engine/core/Service.h"
#include "engine/input/PointerHandlers.h"
#include "engine/scene/SceneObject.h"

struct Touch;

// Turns fingers and the mouse into events for what the canvases show. The topmost hit shuts off all beneath it, so a
// graphic over the whole screen makes a dialog modal.
class PointerEvents : public Service<PointerEvents> {
public:
    static std::vector<SceneObject*> HitsAt(Vec2 screenPoint);  // topmost first
    static SceneObject* TopHitAt(Vec2 screenPoint);

    static float DragThreshold() { return Instance().m_dragThreshold; }  // pixels
    static void SetDragThreshold(float pixels) { Instance().m_dragThreshold = pixels; }

    // Until the mouse moves, nothing looks pointed at.
    static void HideHover() { Instance().m_isHoverHidden = true; }

    // The nearest object at or above `from` with a running Handler.
    template <class Handler>
    static SceneObject* FindHandler(SceneObject* from) {
        return FindHandler(from, kClassId<Handler>);
    }

    // Hands an event to the running handlers of that one object: Deliver(list, &IDragHandler::OnDrag, event).
    template <class Handler, class... Event>
    static void Deliver(SceneObject* target, void (Handler::*handle)(Event&...), Event&... event) {
        if (!target) return;
        target->ForEachRunning([&](Component& component) {
            if (Handler* handler = component.As<Handler>()) (handler->*handle)(event...);
        });
    }

    void Process();

private:
    struct Pointer {
        PointerEvent event;
        std::vector<Ref<SceneObject>> entered;
        Ref<SceneObject> clickTarget;
    };
    struct LastPress {
        Ref<SceneObject> target;
        double time = 0;
        int count = 0;
    };

    static SceneObject* FindHandler(SceneObject* from, ClassId handler);

    Pointer& PointerOf(int fingerId, MouseButton button);
    void ProcessTouch(const Touch& touch);
    void ProcessMouseButton(MouseButton button);
    void ProcessHover();
    void Press(Pointer& pointer);
    void Drag(Pointer& pointer);
    void Release(Pointer& pointer, bool canceled);
    static void MoveTo(Pointer& pointer, Vec2 position, Vec2 delta);
    static void Enter(Pointer& pointer, SceneObject* hit);

    std::list<Pointer> m_pointers;
    LastPress m_lastPress;
    float m_dragThreshold = 8;
    bool m_isHoverHidden = false;
};
