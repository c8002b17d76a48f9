/*
 * Passes the pointer's enter and leave calls on as two events, so that listeners need no pointer
 * handling of their own. It does not remember whether the pointer is inside.
 */
#pragma once

#include "engine/data/Event.h"
#include "engine/input/PointerHandlers.h"
#include "engine/scene/Component.h"

// Makes events of the pointer's coming and going.
class ZROnButtonHover final : public Component, public IPointerEnterHandler, public IPointerLeaveHandler {
public:
    static void Describe(Fields<ZROnButtonHover>& f);

    void OnPointerEnter(PointerEvent&) override { m_OnHoverEnterAction.Emit(); }
    void OnPointerLeave(PointerEvent&) override { m_OnHoverExitAction.Emit(); }

    Event<> m_OnHoverEnterAction;
    Event<> m_OnHoverExitAction;
};
