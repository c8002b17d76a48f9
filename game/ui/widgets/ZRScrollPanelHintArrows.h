#pragma once

#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class ScrollArea;
class ZRScrollPanelHintLayout;

// Beside a scroll view: arrows at its edges, shown while more lies beyond them.
class ZRScrollPanelHintArrows : public Component {
public:
    enum class InitModes { WhenCreated, FirstFrame, FirstFramePlusOne, WhenEnabled, WhenEnabledPlusOne };
    friend ENUM_NAMES(InitModes, WhenCreated, FirstFrame, FirstFramePlusOne, WhenEnabled, WhenEnabledPlusOne);

    static void Describe(Fields<ZRScrollPanelHintArrows>& f);

    void InitOrReset();
    void Refresh();  // stops the view and measures it again
    void Hide();     // for good
    void HideArrows();

    void OnCreated() override;
    void OnEnabled() override { InitAt(InitModes::WhenEnabled, InitModes::WhenEnabledPlusOne); }
    void OnFirstFrame() override { InitAt(InitModes::FirstFrame, InitModes::FirstFramePlusOne); }
    void OnFrame(float dt) override;

    InitModes InitMode = InitModes::FirstFramePlusOne;
    int DeadZone = 100;  // canvas units that must lie beyond an edge
    Ref<ZRScrollPanelHintLayout> m_templateOrNone;
    bool HideOnMove = false;  // from the player's first drag until the next reset

    Ref<ZRScrollPanelHintLayout> LeftArrow, RightArrow, TopArrow, BottomArrow;  // those that the view has a use for

private:
    void InitAt(InitModes now, InitModes inAFrame);
    Routine InitInAFrame();
    void SetupArrows();
    ZRScrollPanelHintLayout* CreateArrow(const ZRScrollPanelHintLayout& source, char letter);
    void CalculateScrollingLimits();
    void RefreshArrowVis();
    void OnScroll();

    std::vector<Ref<ZRScrollPanelHintLayout>> m_ArrowsInUse;
    Ref<ScrollArea> m_scrollRect;  // once the arrows are set up
    Vec2 m_lastKnownContentSize, m_lastKnownViewSize;
    Vec2 m_limitMin, m_limitMax;  // of the content's position, beyond which an arrow shows
    bool m_hiddenByRequest = false;
    bool m_hiddenByMovement = false;
    bool m_beingReset = true;  // arrows do not fade
};
