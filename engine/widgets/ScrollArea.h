#pragma once

#include <optional>

#include "engine/data/Event.h"
#include "engine/input/PointerHandlers.h"
#include "engine/math/Geometry.h"
#include "engine/scene/Component.h"

class ScrollBar;
class UIRect;

// Moves its content within a viewport, by dragging, the wheel or a scroll bar, in unscaled time. It needs a graphic to
// be hit on and a mask to clip: <ScrollArea content="Rows" verticalBar="Bar"/>. Code may move the content itself.
class ScrollArea : public Component,
                   public IPotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IWheelHandler {
public:
    enum class Ends { Elastic, Clamped };
    friend ENUM_NAMES(Ends, Elastic, Clamped);

    static void Describe(Fields<ScrollArea>& f);

    UIRect* Content() const { return m_content; }
    UIRect& Viewport() const;
    bool IsHorizontal() const { return m_horizontal; }
    bool IsVertical() const { return m_vertical; }
    void SetHorizontal(bool scrolls) { m_horizontal = scrolls; }

    // 0 shows the left or bottom end, 1 the right or top end; beyond them while it is pulled. Content that fits is at
    // the left and the top.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position) { SetHorizontalPosition(position.x), SetVerticalPosition(position.y); }
    void SetHorizontalPosition(float position) { SetPositionOn(0, position); }
    void SetVerticalPosition(float position) { SetPositionOn(1, position); }
    void Reveal(const UIRect& item);  // glides the shortest way until it is in view
    static Vec2 WayInto(const Rect& view, const Rect& place);

    Vec2 Velocity() const { return m_velocity; }  // of the content, in canvas units per second
    void SetVelocity(Vec2 velocity) { m_velocity = velocity; }
    void StopMovement() { m_velocity = m_glide = {}; }
    bool IsDragged() const { return m_drag.has_value(); }
    bool IsMoving() const { return m_velocity != Vec2() || m_glide != Vec2(); }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame(float dt) override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;

    Event<Vec2> onValueChanged;  // with the normalised position, after each frame in which anything moved or grew

private:
    struct Drag {
        int fingerId;
        Vec2 pointerStart;  // in the viewport
        Vec2 contentStart;
        Vec2 contentLastFrame;
    };
    struct Placing {
        Rect view, content;
        bool operator==(const Placing&) const = default;
    };

    Vec2 Axes() const { return Vec2(m_horizontal, m_vertical); }
    Placing Measure() const;
    Vec2 WayBack(Vec2 shift = {}) const;
    void Shift(Vec2 by);
    void SetPositionOn(int axis, float position);
    void GlideBy(Vec2 distance);
    void GlideToRest();
    void Coast(float dt);
    void TellOfChange();

    Ref<UIRect> m_content;
    Ref<UIRect> m_viewport;  // none: its own rectangle
    bool m_horizontal = false;
    bool m_vertical = true;
    Ends m_ends = Ends::Elastic;
    float m_wheelStep = 120;       // canvas units a notch
    float m_restStep = 0;          // canvas units between the places where it rests after a drag; 0: anywhere
    Ref<ScrollBar> m_verticalBar;  // hidden while everything fits

    std::optional<Drag> m_drag;
    Vec2 m_velocity;
    Vec2 m_glide;  // the way that is still to go
    Placing m_told;
    Subscription m_barMoved;
};
