#pragma once

#include <cstdint>

class SceneObject;
class UIRect;

enum class Axis { Horizontal, Vertical };

// What an element asks of a layout along one axis, in canvas units. A negative number leaves the answer to others.
struct SizeWish {
    float min = -1;
    float preferred = -1;
    float flexible = -1;  // its share of the room that is left over
};

// A component that knows how large its object would like to be. It calls Layout::MarkDirty when the answer changes.
class ILayoutElement {
public:
    // Widths are settled before heights are asked for, so a height may depend on the rectangle's width.
    virtual SizeWish Wish(Axis axis) = 0;
    virtual int LayoutPriority() const { return 0; }  // on one object the highest holds; among equals the largest wish

protected:
    ~ILayoutElement() = default;
};

// A component that sizes its own rectangle or places those of its children.
class ILayoutController {
public:
    virtual void Arrange(Axis axis) = 0;
    virtual bool ArrangesChildren() const = 0;

protected:
    ~ILayoutController() = default;
};

// Works out what has changed in the layouts, once a frame after the late steps, or when forced.
class Layout {
public:
    static void MarkDirty(const SceneObject& object);  // its wishes changed, or what it arranges
    static void Force(const SceneObject& object);  // it and all below have their final sizes on return, hidden or not
    static void Update();

    // All of an object's elements together: nothing is negative, and preferred is at least min.
    static SizeWish Measure(UIRect& rect, Axis axis);

private:
    friend class UIRect;

    using Axes = uint8_t;  // a bit for each
    static constexpr Axes kHeights = 2, kBothAxes = 3;
    struct Cache {
        SizeWish wishes[2];
        Axes measured = 0;
        Axes dirty = 0;
        bool queued = false;
    };

    static void Mark(UIRect& rect, Axes axes);
    static void Arrange(UIRect& rect, Axis axis);
};
