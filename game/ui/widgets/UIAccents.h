#pragma once

#include <array>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class Image;
class ScrollArea;
class UIRect;
class ZRSpriteToggle;

// The small things that move on a screen, or show a state.

// A twinkle that comes at random moments, and in random sizes.
class UISparkle final : public Component {
public:
    static void Describe(Fields<UISparkle>& f);
    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void Rest();
    void BeginSparkle();

    Ref<Image> m_Sprite;
    float m_WaitMin = 0.5f, m_WaitMax = 5;  // seconds
    float m_ScaleMin = 0.5f, m_ScaleMax = 1;
    bool m_useRealtime = false;

    Vec3 m_vInitialScale{1};
    float m_fWaitTimer = 0;
    float m_fSparkleTimer = 1;  // runs down to 0
    float m_fScale = 1;
};

// An image that pulses ever faster as something nears its goal.
class ZRUIDistanceBasedFlash final : public Component {
public:
    enum class FlashFadeDir { Increase, Decrease };

    static void Describe(Fields<ZRUIDistanceBasedFlash>& f);

    void StartFlashing(SceneObject& movingTransform, Vec3 endPos);
    void StopFlashing();

    void OnFrame(float dt) override;

private:
    float m_FlashingRate = 1;  // alpha a second, at the goal
    Ref<Image> m_FlashingImg;

    bool m_isFlashing = false;
    Ref<SceneObject> m_movingTransform;
    Vec3 m_endPosition;
    float m_InitialMagnitudeFromPoint = 0;
    float m_flashTimer = 0;
    FlashFadeDir m_flashDir = FlashFadeDir::Increase;
};

// Eases a canvas group between shown and hidden. It begins hidden.
class CanvasGroupAlphaController final : public Component {
public:
    static void Describe(Fields<CanvasGroupAlphaController>& f);

    void Show(bool force) { SetTarget(1, force); }  // forced: at once
    void Hide(bool force) { SetTarget(0, force); }

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void SetTarget(float alpha, bool force);

    float m_animationBlendSpeed = 2.5f;  // alpha a second
    Ref<CanvasGroup> m_canvasGroup;      // none: the one on its object
    float m_targetAlpha = 0;
};

// Rolls the scroll area on its object upwards, and begins again at the end.
class ZRUICreditsScroll final : public Component {
public:
    static void Describe(Fields<ZRUICreditsScroll>& f);

    void Reset();

    void OnCreated() override;
    void OnLateFrame(float dt) override;

private:
    Ref<UIRect> m_scrollArea;  // what is scrolled
    float m_threshold = 20;    // canvas units before the end at which it begins again
    float m_scrollSpeed = 5;   // canvas units a second

    Ref<ScrollArea> m_scrollRect;
    float m_maxLimit = 0;
};

// A row of dots, one for each page, with the current one lit.
class PageNavigationDots final : public Component {
public:
    static void Describe(Fields<PageNavigationDots>& f);

    void SetNumDots(int numDots);
    void Refresh(int selectedDot, int numDots);

private:
    Ref<ZRSpriteToggle> m_dotTemplate;  // the dots are its siblings
    std::vector<Ref<ZRSpriteToggle>> m_dots;
};

// The badge of something new: two spiked wheels that turn against each other, in real time.
class NewIndicator final : public Component {
public:
    static void Describe(Fields<NewIndicator>& f);
    void OnFrame(float dt) override;

private:
    std::array<Ref<SceneObject>, 2> m_spikySpinner;
    float m_spikySpinSpeed = 0;  // degrees a second, of the first; the second is twice as fast
};

// Switches the button on its object between two colours.
class UIButtonColorSwapper final : public Component {
public:
    static void Describe(Fields<UIButtonColorSwapper>& f);

    void Swap(bool useSwappedCol);

private:
    Color m_normalCol = Color::White();
    Color m_swappedCol = {1, 0, 0, 1};
};
