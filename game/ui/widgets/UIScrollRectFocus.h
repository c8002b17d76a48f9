#pragma once

#include "engine/core/EnumNames.h"
#include "engine/input/PointerHandlers.h"
#include "engine/scene/Component.h"

class GridLayout;
class ScrollArea;
class UIRect;

// Beside a scroll view: keeps a chosen child of its content in view, until the player scrolls.
class UIScrollRectFocus : public Component {
public:
    enum class Mode { CentreSelected, ContainSelected };
    friend ENUM_NAMES(Mode, CentreSelected, ContainSelected);

    static void Describe(Fields<UIScrollRectFocus>& f);

    void Initialise();
    // An instant one is put in view now, and again in the next two frames, while the layout settles.
    void SetSelectedItem(const SceneObject* item, bool instant);
    void UpdateScrolling(bool instant);

    void OnCreated() override { Initialise(); }
    void OnFrame(float dt) override;

protected:
    Ref<ScrollArea> m_scrollRect;

private:
    void UpdateLerp(float bound, float itemPosition, float currentPosition, float contentDifference, bool instant);

    float m_lerpSpeed = 5;  // share of the remaining way, per second
    bool m_vertical = false;
    Mode m_mode = Mode::ContainSelected;

    Ref<UIRect> m_selectedRectTransform;
    Vec2 m_prevNormalizedPosition;
    int m_instant = 0;  // frames
};

// When a drag ends, glides to the nearest page of a grid, or after a fling to the one beyond it.
class ZRUIScrollRectSnapper : public UIScrollRectFocus, public IDragHandler, public IEndDragHandler {
public:
    static void Describe(Fields<ZRUIScrollRectSnapper>& f);

    void DragEnd();
    // Positions run from 0 at the first page to 1 at the last; a speed below 0 is towards the last.
    int DetermineTargetSnapIndex(float position, float speed) const;
    int FindNearestSnapIndex(float position) const;

    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent&) override { DragEnd(); }

private:
    int PageCount() const;

    Ref<GridLayout> m_gridLayout;
    float m_minimumSpeed = 0;  // canvas units per second that make a fling
};
