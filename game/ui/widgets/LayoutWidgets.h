#pragma once

#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class UIRect;

// Pushes an element back inside a full-screen panel, at whose lower left it is anchored; its pivot is on its lower
// edge.
class ZRUIKeepOnScreen : public Component {
public:
    static void Describe(Fields<ZRUIKeepOnScreen>& f);

    void MoveObjectInsideScreen();  // in three frames, when the layout has settled
    void SetDesiredPosition(float x, float y) { CheckAndFixPositionObj(x, y); }
    void CheckAndFixPositionObj(float x, float y);

    void OnEnabled() override;

private:
    Routine FixObjectPos();

    Ref<UIRect> m_UiElement;
    Ref<UIRect> m_parentFullScreenPanel;
    bool m_FixPositionOnEnable = true;
};

// Centres some texts and images on its parent as one group, once for each time that it is switched on.
class ZRContentRectCenterer : public Component {
public:
    struct Extents {
        Vec2 min, max;
    };

    static void Describe(Fields<ZRContentRectCenterer>& f);

    Extents Update_TextBoxSizes() const;  // nothing but zeros when there is nothing to measure
    float GetContainerWidth() const;

    void OnFrame(float dt) override;

    std::vector<Ref<SceneObject>> ContentTransforms;
    Ref<SceneObject> m_boundsImage;  // is laid exactly behind them
};

// Spreads the shown buttons of a bar over its width. None gets more than a third, unless two are stretched.
class UIButtonBarLayout : public Component {
public:
    enum class OneButtonAlignment { Left, Right, Center };
    friend ENUM_NAMES(OneButtonAlignment, Left, Right, Center);
    enum class TwoButtonAlignment { Left, Right, Center, Split, Stretch };
    friend ENUM_NAMES(TwoButtonAlignment, Left, Right, Center, Split, Stretch);

    static void Describe(Fields<UIButtonBarLayout>& f);

    void Refresh();
    void OnLateFrame(float) override { Refresh(); }

private:
    float ShareOfSpareBefore(size_t buttons) const;

    OneButtonAlignment m_oneButtonAlign = OneButtonAlignment::Center;
    TwoButtonAlignment m_twoButtonAlign = TwoButtonAlignment::Center;

    std::vector<Ref<UIRect>> m_rects;
};

// Keeps the cells of its object's grid as wide, or as high, as the grid.
class SizeGridCellToFit : public Component {
public:
    static void Describe(Fields<SizeGridCellToFit>& f);
    void OnFrame(float dt) override;

    bool cellWidth = true;
    bool cellHeight = false;
};
