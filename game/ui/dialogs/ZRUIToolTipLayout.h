#pragma once

#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/core/Signal.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Button;
class TextLabel;
class UIRect;
class ZRTweenerExtended;

// The root of a tooltip template: a box beside a button, with an arrow that points at it. The button's click opens it,
// the next tap, key or move of the selection closes it. A ZRUIToolTipNew on the button makes and places it.
class ZRUIToolTipLayout final : public Component {
public:
    enum class AnchorTypes { Left, Right, Top, Bottom, Center };  // a point of the trigger
    friend ENUM_NAMES(AnchorTypes, Left, Right, Top, Bottom, Center);
    enum class ExpansionTypes { Left, Right, Up, Down };  // where the box lies from that point
    friend ENUM_NAMES(ExpansionTypes, Left, Right, Up, Down);

    static constexpr float DEFAULT_TOOLTIP_WIDTH = 500;  // canvas units

    static void Describe(Fields<ZRUIToolTipLayout>& f);

    void Initialise(ExpansionTypes direction, AnchorTypes anchor, float slide, Vec2 positionalOffset,
                    Button* triggerButton, float textWidth, SceneObject* triggerRect, SceneObject* holderRect);
    void Show();  // not while it moves, nor without a text
    void Hide();
    void SetText(std::string_view text);
    void Enable() { m_enabled = true; }
    void Disable() { m_enabled = false; }

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    void SetUp();
    void LayOut();
    float LateralPivot(bool alongHeight) const;
    bool IsAnimating() const;
    void FinishHiding();

    static inline Ref<ZRUIToolTipLayout> s_currentlyOpen;

    Ref<UIRect> m_tooltipContent;  // the box
    Ref<TextLabel> m_text;
    Ref<SceneObject> m_arrow_left, m_arrow_right, m_arrow_top, m_arrow_bottom;
    float m_padding = 0;  // canvas units between the anchor point and the box

    ExpansionTypes m_expansion = ExpansionTypes::Left;
    AnchorTypes m_anchor = AnchorTypes::Left;
    float m_slide = 0.5f;  // of the arrow along the box's side, 0 to 1
    Vec2 m_extraOffset;
    float m_width = -1;  // of the text; 10 or less is the default
    Ref<Button> m_triggerButton;
    Ref<SceneObject> m_triggerRect;  // its parent while it is hidden
    Ref<SceneObject> m_holderRect;   // its parent while it is shown, to escape a mask

    Ref<UIRect> m_myTransform;
    Ref<ZRTweenerExtended> m_tweener;
    Ref<SceneObject> m_selectedWhenShown;
    Subscription m_triggerClicked;
    bool m_initialised = false;
    bool m_enabled = true;
    bool m_currentlyShown = false;
    bool m_hiding = false;
    bool m_layoutNextFrame = false;
};
