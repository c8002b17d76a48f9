#pragma once

#include <optional>

#include "engine/widgets/Selectable.h"

class UIRect;

// The base of the widgets whose handle is dragged along a line.
class Track : public Selectable, public IPotentialDragHandler, public IDragHandler {
public:
    enum class Direction { LeftToRight, BottomToTop };
    friend ENUM_NAMES(Direction, LeftToRight, BottomToTop);

    static void Describe(Fields<Track>& f);

    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    bool OnNavigate(Vec2 direction) override;

protected:
    // A share is a place along the line, from 0 at its start to 1 at its end.
    virtual float HandleShare() const = 0;  // of the handle's middle
    virtual void DragHandleTo(float share) = 0;
    virtual void Nudge(int steps) = 0;
    virtual UIRect* Line() const;  // the handle's parent

    // Anchors `part` between two shares of its parent, and across all of the parent's breadth.
    void Span(UIRect* part, float from, float to) const;

    Ref<UIRect> m_handle;

private:
    int AxisIndex() const { return m_direction == Direction::LeftToRight ? 0 : 1; }
    std::optional<float> ShareAt(Vec2 screenPoint) const;

    Direction m_direction = Direction::LeftToRight;

    float m_grip = 0;  // the share by which the pointer holds the handle off its middle
};
