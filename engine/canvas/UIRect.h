#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "engine/canvas/Layout.h"
#include "engine/math/Geometry.h"
#include "engine/scene/Component.h"

// For a component that must know when the UIRect of its object changes size or pivot. Reaches running ones only.
class IRectListener {
public:
    virtual void OnRectChanged() = 0;

protected:
    ~IRectListener() = default;
};

// The rectangle of a UI element, in canvas units, hung between two anchors in its parent's rectangle. It drives the x
// and y of its object's local position, which is where its pivot is; moving the object by hand moves the rectangle.
// In files it is the object's attribute `rect`: see docs/canvas.md.
class UIRect final : public Component {
public:
    static void Describe(Fields<UIRect>& f);

    static UIRect& Of(SceneObject& object);  // adds one when it has none
    static UIRect& Create(std::string_view name, SceneObject& parent, std::string_view place = "fill");

    bool Place(std::string_view place);  // "fill 20", "top-left 40 -40 300 80"; false for a text that is no place

    // Fractions of the parent's rectangle, and of its own, from the lower left.
    Vec2 AnchorMax() const { return m_anchorMax; }
    Vec2 Pivot() const { return m_pivot; }
    void SetAnchors(Vec2 min, Vec2 max);
    void SetAnchorMax(Vec2 max) { SetAnchors(m_anchorMin, max); }
    void SetPivot(Vec2 pivot);

    Vec2 AnchoredPosition() const;             // of the pivot, from its place between the anchors
    Vec2 SizeDelta() const { return m_size; }  // beyond the span of the anchors: the size itself when they coincide
    void SetAnchoredPosition(Vec2 position);
    void SetSizeDelta(Vec2 size);

    Vec2 OffsetMin() const;  // the lower left corner from the lower left anchor
    Vec2 OffsetMax() const;  // the upper right corner from the upper right anchor
    void SetOffsets(Vec2 min, Vec2 max);

    Rect LocalRect() const;  // in the object's own space, so around the pivot
    Vec2 Size() const { return LocalRect().Size(); }
    float Width() const { return LocalRect().width; }
    float Height() const { return LocalRect().height; }
    void SetSize(Axis axis, float size);  // the real size, whatever the anchors
    void SetSize(Vec2 size) { SetSize(Axis::Horizontal, size.x), SetSize(Axis::Vertical, size.y); }
    // Anchors it to the parent's left or top edge, `inset` from there: how layouts put their children.
    void SetSpan(Axis axis, float inset, float size);

    UIRect* ParentRect() const;
    std::array<Vec3, 4> WorldCorners() const;     // lower left, upper left, upper right, lower right
    Rect RectIn(const SceneObject& space) const;  // the box around it in another object's local space

    // Screen points are pixels from the lower left, seen through the camera of the canvas that it is on.
    std::optional<Vec2> ScreenToLocal(Vec2 screenPoint) const;  // none when the point misses the rectangle's plane
    std::optional<Vec3> ScreenToWorld(Vec2 screenPoint) const;
    Vec2 LocalToScreen(Vec2 localPoint) const;
    bool ContainsScreenPoint(Vec2 screenPoint) const;
    Rect ScreenRect() const;  // the box around it

    void OnLoaded() override;
    void OnEnabled() override;
    void OnReparented() override;
    void OnChildrenChanged() override;
    void OnFieldsWritten() override;

private:
    friend class Layout;

    void Settle() const;
    Rect ParentLocalRect() const;
    Vec2 AnchorPoint(const Rect& parent) const;
    void AdoptObjectPosition();
    void Apply();
    void TellResized(bool widthChanged);

    Vec2 m_anchorMin{0.5f};
    Vec2 m_anchorMax{0.5f};
    Vec2 m_pivot{0.5f};
    Vec2 m_position;
    Vec2 m_size{100};
    Vec2 m_drivenPosition;  // the local position as last written: any other was set by hand

    Rect m_rect;
    Vec2 m_anchorPoint;  // in the parent's space
    Ref<SceneObject> m_appliedUnder;
    bool m_applied = false;
    Layout::Cache m_layout;
};
