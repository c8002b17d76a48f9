#pragma once

#include <vector>

#include "engine/canvas/LayoutElements.h"
#include "engine/canvas/Margins.h"

// The base of what places the shown children of its object.
class LayoutGroup : public LayoutComponent, public ILayoutElement, public ILayoutController {
public:
    enum class Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
    friend ENUM_NAMES(Align, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight);

    static void Describe(Fields<LayoutGroup>& f);
    static bool TakesPart(const SceneObject& child);  // shown, and not taken out by a LayoutElement

    virtual bool SizesChildren(Axis axis) const = 0;
    bool ArrangesChildren() const override { return true; }

protected:
    std::vector<UIRect*> Members() const;
    float PaddingAlong(Axis axis) const { return m_padding.Total()[static_cast<int>(axis)]; }
    float RoomAlong(Axis axis) const;            // inside the padding
    float AlignmentAlong(Axis axis) const;       // 0 at the left or top, 1 at the other end
    float StartOf(Axis axis, float size) const;  // the inset at which something that large is aligned

private:
    Margins m_padding;
    Align m_align = Align::TopLeft;
};

// Children in one line. Each keeps its own size, unless the group sizes that axis by their wishes.
class LineLayout : public LayoutGroup {
public:
    enum class Sizing {
        Own,
        Wish,  // at least their minimum; their preferred size if there is room; what is left goes to the flexible ones
        Fill,  // the same, with all of them flexible
    };
    friend ENUM_NAMES(Sizing, Own, Wish, Fill);

    static void Describe(Fields<LineLayout>& f);

    void SetSpacing(float spacing) { Change(m_spacing, spacing); }
    void SetSizing(Axis axis, Sizing sizing) { Change(axis == Axis::Horizontal ? m_widths : m_heights, sizing); }

    bool SizesChildren(Axis axis) const override { return SizingAlong(axis) != Sizing::Own; }
    SizeWish Wish(Axis axis) override { return WishOfAll(Members(), axis); }
    void Arrange(Axis axis) override;

protected:
    explicit LineLayout(Axis direction) : m_direction(direction) {}

private:
    Sizing SizingAlong(Axis axis) const { return axis == Axis::Horizontal ? m_widths : m_heights; }
    SizeWish WishOf(UIRect& member, Axis axis) const;
    SizeWish WishOfAll(const std::vector<UIRect*>& members, Axis axis) const;
    void ArrangeAlong(Axis axis);
    void ArrangeAcross(Axis axis);

    Axis m_direction;
    float m_spacing = 0;
    Sizing m_widths = Sizing::Own;
    Sizing m_heights = Sizing::Own;
    bool m_reversed = false;
};

class HorizontalLayout final : public LineLayout {
public:
    static void Describe(Fields<HorizontalLayout>& f);
    HorizontalLayout() : LineLayout(Axis::Horizontal) {}
};

class VerticalLayout final : public LineLayout {
public:
    static void Describe(Fields<VerticalLayout>& f);
    VerticalLayout() : LineLayout(Axis::Vertical) {}
};

// Children in cells of one size, from the top left.
class GridLayout final : public LayoutGroup {
public:
    static void Describe(Fields<GridLayout>& f);

    Vec2 CellSize() const { return m_cellSize; }
    void SetCellSize(Vec2 size) { Change(m_cellSize, size); }
    Vec2 Spacing() const { return m_spacing; }

    bool SizesChildren(Axis) const override { return true; }
    SizeWish Wish(Axis axis) override;
    void Arrange(Axis axis) override;

private:
    glm::ivec2 CellsFor(int count) const;  // columns and rows
    float Extent(Axis axis, int cells) const;

    Vec2 m_cellSize{100};
    Vec2 m_spacing;
    int m_columns = 0;            // 0: as the rows demand, or else as many as fit
    int m_rows = 0;               // 0: as many as are needed
    bool m_columnsFirst = false;  // fills downwards before it goes to the right
};
