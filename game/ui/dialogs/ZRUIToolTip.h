#pragma once

#include "engine/scene/Component.h"
#include "game/foundation/runtime/tweeners/ZRValueTweener.h"

class TextLabel;
class UIRect;

// A tooltip that belongs to one button, and pops open when that is pressed. The next tap, key or button closes it.
class ZRUIToolTip : public Component {
public:
    static constexpr float Margin = 65;        // canvas units
    static constexpr float MinTextSize = 120;  // canvas units

    static void Describe(Fields<ZRUIToolTip>& f);

    bool Show(bool buttonInteractable);  // true when it stayed closed: the button is to look pressed instead
    void Hide();
    void AdjustSizeToFitText();
    void UpdateScale(float scaleValue);
    SceneObject* GetToolTipTextGO() const;

    void OnCreated() override { Initialise(); }
    void OnFirstFrame() override;
    void OnFrame(float dt) override;

protected:
    virtual bool SetUpPositionAndText() { return true; }  // false keeps it closed

    Ref<TextLabel> m_text;
    Ref<UIRect> m_rt;

private:
    static constexpr float kPopRate = 5;  // share of the full size, per second

    void Initialise();
    Routine ResizeOnceLaidOut();

    static inline Ref<ZRUIToolTip> s_last;

    Ref<UIRect> m_rtLeft, m_rtRight;  // the end pieces of one that lies on its side
    bool m_onlyShowWhenNotInteractable = false;
    bool m_showOnAwake = false;
    bool m_dontCloseOthers = false;  // it stays open when another opens

    ZRValueTweener m_tweener{kPopRate, false, false};
    float m_xScale = 1, m_yScale = 1;  // -1 where it is mirrored
    bool m_resizeHorizontally = false;
    bool m_justActivated = false;
    bool m_initialised = false;
    bool m_mustResize = false;
};
