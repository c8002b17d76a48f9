#pragma once

#include "engine/scene/Component.h"

class CanvasGroup;
class ScrollArea;

// One arrow at an edge of a scroll view. It fades in real time, and scrolls the view while the virtual cursor holds it.
// Its template points left.
class ZRScrollPanelHintLayout : public Component {
public:
    enum class AnimState { Unset, FadingIn, Visible, FadingOut, Hidden };
    enum class Direction { Up, Down, Left, Right };

    static void Describe(Fields<ZRScrollPanelHintLayout>& f);

    void Init(ScrollArea& view, char letter);  // 'U', 'D', 'L' or 'R'
    void Scroll();

    void UpdateArrowStatus(bool active, bool immediate);
    void StartFadeIn();  // both go on from the alpha that a fade the other way has reached
    void StartFadeOut();
    void HideImmediate() { Enter(AnimState::Hidden); }
    void ResetAndHide();
    void SetAlpha(float alpha);
    bool IsVisible() const { return m_animState == AnimState::FadingIn || m_animState == AnimState::Visible; }

    void OnFrame(float) override { UpdateFade(); }

    float InsetFromEdge = 0;  // canvas units

private:
    void Enter(AnimState state);
    void StartFade(AnimState fade);
    void UpdateFade();

    AnimState m_animState = AnimState::Unset;
    double m_fadeStartTime = 0;
    Ref<CanvasGroup> m_canvasGroup;
    Ref<ScrollArea> m_scrollRect;
    Direction m_scrollDirection = Direction::Up;
};
