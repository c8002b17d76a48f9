#pragma once

#include "engine/input/PointerHandlers.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// The knob of the stick that pans the photo camera. It stays where it is let go, except near the centre.
class KnightPhotoCameraPanWidget final : public Component, public IPotentialDragHandler, public IDragHandler {
public:
    static void Describe(Fields<KnightPhotoCameraPanWidget>& f);

    Vec2 GetValue() const;  // -1 to 1 each
    void Reset();

    void OnPotentialDrag(PointerEvent& event) override { event.useDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    void OnFrame(float dt) override;

private:
    float MaxX = 84, MaxY = 84;  // canvas units from the centre that give a full value
    float SnapThreshold = 15;    // canvas units within which it returns to the centre
};
