/*
 * Drives small screen effects that are independent of each other. Most work frame by frame: they
 * move a timer, an alpha, an angle or a position on by the time passed and write the result to an
 * image, a group or an object. The page dots and the button colour change on call instead and need
 * no frame updates.
 */
#include "game/ui/widgets/UIAccents.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/runtime/animation/SmallMotions.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void UISparkle::Describe(Fields<UISparkle>& f) {
    f.Base<Component>();
    FIELD(m_Sprite);
    FIELD(m_WaitMin);
    FIELD(m_WaitMax);
    FIELD(m_ScaleMin);
    FIELD(m_ScaleMax);
    FIELD(m_useRealtime);
}

void UISparkle::OnCreated() {
    // Taken once, as OnFrame() overwrites the local scale and each sparkle is sized from this one.
    m_vInitialScale = Object().LocalScale();
    Rest();
}

// The sprite's enabled flag tells the two states apart: off means waiting, on means that a sparkle
// is running.
void UISparkle::Rest() {
    m_fWaitTimer = SharedRandom::Range(m_WaitMin, m_WaitMax);
    if (m_Sprite) m_Sprite->SetEnabled(false);
}

void UISparkle::BeginSparkle() {
    m_fSparkleTimer = 1;
    m_fScale = SharedRandom::Range(m_ScaleMin, m_ScaleMax);
    m_Sprite->SetEnabled(true);
}

void UISparkle::OnFrame(float dt) {
    constexpr float kSparklesPerSecond = 1.5f;
    constexpr float kTurn = 40;  // degrees
    if (!m_Sprite) return;
    const float step = m_useRealtime ? Time::UnscaledDelta() : dt;
    if (!m_Sprite->IsEnabled()) {
        m_fWaitTimer -= step;
        if (m_fWaitTimer > 0) return;
        BeginSparkle();
    }
    // From 1 to 0 at 1.5 a second, a sparkle lasts about 0.67 seconds.
    m_fSparkleTimer -= kSparklesPerSecond * step;
    if (m_fSparkleTimer < 0) return Rest();
    // Half a sine wave: nothing at timer 1, full strength at 0.5, with the sprite turned by 20
    // degrees, and nothing again at 0.
    const float strength = std::sin(m_fSparkleTimer * Math::kPi);
    m_Sprite->SetAlpha(strength);
    Object().SetLocalScale(strength * m_fScale * m_vInitialScale);
    Object().SetLocalEuler({0, 0, m_fSparkleTimer * kTurn});
}

void ZRUIDistanceBasedFlash::Describe(Fields<ZRUIDistanceBasedFlash>& f) {
    f.Base<Component>();
    FIELD(m_FlashingRate);
    FIELD(m_FlashingImg);
    OPERATION(StopFlashing);
}

void ZRUIDistanceBasedFlash::StartFlashing(SceneObject& movingTransform, Vec3 endPos) {
    m_movingTransform = &movingTransform;
    m_endPosition = endPos;
    m_InitialMagnitudeFromPoint = glm::distance(movingTransform.Position(), endPos);
    m_isFlashing = true;
}

void ZRUIDistanceBasedFlash::StopFlashing() {
    m_isFlashing = false;
    if (m_FlashingImg) m_FlashingImg->SetRendererAlpha(1);
}

void ZRUIDistanceBasedFlash::OnFrame(float dt) {
    // Must come before the distance is taken: with no moving object it clears m_isFlashing, so
    // that the next line returns.
    if (!m_movingTransform) StopFlashing();
    if (!m_isFlashing) return;
    const float distance = glm::distance(m_movingTransform->Position(), m_endPosition);
    // Started 10 away and now 4 away, nearness is 0.6, and at a rate of 2 the alpha changes by 1.2
    // a second. A start at the goal itself counts as 1, which avoids dividing by zero.
    const float nearness = m_InitialMagnitudeFromPoint > 0 ? 1 - distance / m_InitialMagnitudeFromPoint : 1;
    m_flashTimer += nearness * dt * (m_flashDir == FlashFadeDir::Increase ? 1 : -1) * m_FlashingRate;
    // Tested before the clamp, since a clamped value is never below 0 or above 1 and the direction
    // would not turn.
    if (m_flashTimer < 0) m_flashDir = FlashFadeDir::Increase;
    if (m_flashTimer > 1) m_flashDir = FlashFadeDir::Decrease;
    m_flashTimer = std::clamp(m_flashTimer, 0.f, 1.f);
    if (m_FlashingImg) m_FlashingImg->SetRendererAlpha(m_flashTimer);
}

void CanvasGroupAlphaController::Describe(Fields<CanvasGroupAlphaController>& f) {
    f.Base<Component>();
    FIELD(m_animationBlendSpeed);
    FIELD(m_canvasGroup);
    OPERATION(Show);
    OPERATION(Hide);
}

void CanvasGroupAlphaController::OnCreated() {
    if (!m_canvasGroup) m_canvasGroup = Object().Get<CanvasGroup>();
    Hide(true);
}

void CanvasGroupAlphaController::SetTarget(float alpha, bool force) {
    // Set even when forced, or else OnFrame() would move the alpha back to the old target.
    m_targetAlpha = alpha;
    if (force && m_canvasGroup) m_canvasGroup->SetAlpha(alpha);
}

void CanvasGroupAlphaController::OnFrame(float dt) {
    if (!m_canvasGroup) return;
    m_canvasGroup->SetAlpha(Math::MoveTowards(m_canvasGroup->Alpha(), m_targetAlpha, m_animationBlendSpeed * dt));
}

void ZRUICreditsScroll::Describe(Fields<ZRUICreditsScroll>& f) {
    f.Base<Component>();
    FIELD(m_scrollArea);
    FIELD(m_threshold);
    FIELD(m_scrollSpeed);
    OPERATION(Reset);
}

void ZRUICreditsScroll::OnCreated() {
    m_scrollRect = Object().Get<ScrollArea>();
    if (m_scrollRect) m_scrollRect->SetVerticalPosition(1);
}

void ZRUICreditsScroll::Reset() {
    if (m_scrollRect) m_scrollRect->SetVerticalPosition(1);
    // The threshold as a fraction of the height, to compare with the normalized position: 20 of
    // 2000 gives 0.01. With no height the former limit stays.
    if (m_scrollArea && m_scrollArea->Height() > 0) m_maxLimit = m_threshold / m_scrollArea->Height();
}

void ZRUICreditsScroll::OnLateFrame(float dt) {
    if (!m_scrollArea || !m_scrollRect) return;
    m_scrollArea->SetAnchoredPosition(m_scrollArea->AnchoredPosition() + Vec2(0, m_scrollSpeed * dt));
    // The normalized position falls from 1 at the top, so dropping below the limit means that the
    // end is near.
    if (m_scrollRect->NormalizedPosition().y < m_maxLimit) m_scrollRect->SetVerticalPosition(1);
}

void PageNavigationDots::Describe(Fields<PageNavigationDots>& f) {
    f.Base<Component>();
    FIELD(m_dotTemplate);
    OPERATION(SetNumDots);
}

void PageNavigationDots::SetNumDots(int numDots) {
    if (!m_dotTemplate) return;
    m_dotTemplate->Object().SetActive(false);
    std::erase(m_dots, nullptr);
    while (std::ssize(m_dots) < numDots)
        m_dots.push_back(&CopyOf(*m_dotTemplate, {.parent = m_dotTemplate->Object().Parent()}));
    // Surplus dots stay hidden for reuse: after 5, a request for 3 hides two.
    for (int i = 0; i < std::ssize(m_dots); ++i) m_dots[i]->Object().SetActive(i < numDots);
}

void PageNavigationDots::Refresh(int selectedDot, int numDots) {
    SetNumDots(numDots);
    for (int i = 0; i < std::ssize(m_dots); ++i)
        if (m_dots[i]) m_dots[i]->Toggle(i == selectedDot);
}

void NewIndicator::Describe(Fields<NewIndicator>& f) {
    f.Base<Component>();
    FIELD(m_spikySpinner);
    FIELD(m_spikySpinSpeed);
}

void NewIndicator::OnFrame(float) {
    // Unscaled time in place of the frame's own keeps the wheels turning when game time is slowed
    // or stopped.
    const float degrees = Time::UnscaledDelta() * m_spikySpinSpeed;
    if (m_spikySpinner[0]) m_spikySpinner[0]->Turn(Math::FromEuler({0, 0, degrees}));
    if (m_spikySpinner[1]) m_spikySpinner[1]->Turn(Math::FromEuler({0, 0, -2 * degrees}));
}

void UIButtonColorSwapper::Describe(Fields<UIButtonColorSwapper>& f) {
    f.Base<Component>();
    FIELD(m_normalCol);
    FIELD(m_swappedCol);
    OPERATION(Swap);
}

void UIButtonColorSwapper::Swap(bool useSwappedCol) {
    // Without a button nothing happens, and the choice is not kept for later.
    if (auto* button = Object().Get<ZRUIScreenButton>())
        button->SetNormalColor(useSwappedCol ? m_swappedCol : m_normalCol);
}
