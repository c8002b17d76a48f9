#include "game/ui/widgets/ZRScrollPanelHintLayout.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/widgets/ScrollArea.h"

namespace {
constexpr float c_fadeTime = 0.3f;     // seconds
constexpr float c_scrollSpeed = 0.4f;  // share of the whole way, per second
}  // namespace

void ZRScrollPanelHintLayout::Describe(Fields<ZRScrollPanelHintLayout>& f) {
    f.Base<Component>();
    FIELD(InsetFromEdge);
}

void ZRScrollPanelHintLayout::Init(ScrollArea& view, char letter) {
    m_scrollRect = &view;
    m_scrollDirection = letter == 'U'   ? Direction::Up
                        : letter == 'D' ? Direction::Down
                        : letter == 'L' ? Direction::Left
                                        : Direction::Right;
    m_canvasGroup = Object().GetBelow<CanvasGroup>(Hidden::Include);
    if (!m_canvasGroup) m_canvasGroup = &Object().Add<CanvasGroup>();
    ResetAndHide();
}

void ZRScrollPanelHintLayout::Scroll() {
    if (!m_scrollRect) return;
    const Vec2 now = m_scrollRect->NormalizedPosition();
    const float step = c_scrollSpeed * Time::Delta();
    switch (m_scrollDirection) {
    case Direction::Up: return m_scrollRect->SetVerticalPosition(now.y + step);
    case Direction::Down: return m_scrollRect->SetVerticalPosition(now.y - step);
    case Direction::Left: return m_scrollRect->SetHorizontalPosition(now.x - step);
    case Direction::Right: return m_scrollRect->SetHorizontalPosition(now.x + step);
    }
}

void ZRScrollPanelHintLayout::Enter(AnimState state) {
    m_animState = state;
    Object().SetActive(state != AnimState::Hidden);
}

void ZRScrollPanelHintLayout::UpdateArrowStatus(bool active, bool immediate) {
    if (immediate) return Enter(active ? AnimState::Visible : AnimState::Hidden);
    if (active)
        StartFadeIn();
    else
        StartFadeOut();
}

void ZRScrollPanelHintLayout::StartFadeIn() {
    if (!IsVisible()) StartFade(AnimState::FadingIn);
}

void ZRScrollPanelHintLayout::StartFadeOut() {
    if (IsVisible()) StartFade(AnimState::FadingOut);
}

void ZRScrollPanelHintLayout::StartFade(AnimState fade) {
    const double now = Time::RealSinceStart();
    const bool reverses = m_animState == AnimState::FadingIn || m_animState == AnimState::FadingOut;
    m_fadeStartTime = reverses ? now - (m_fadeStartTime + c_fadeTime - now) : now;
    Enter(fade);
    UpdateFade();
}

void ZRScrollPanelHintLayout::UpdateFade() {
    if (m_animState != AnimState::FadingIn && m_animState != AnimState::FadingOut) return;
    const float progress = Math::Clamp01((Time::RealSinceStart() - m_fadeStartTime) / c_fadeTime);
    SetAlpha(IsVisible() ? progress : 1 - progress);
    if (progress == 1) Enter(IsVisible() ? AnimState::Visible : AnimState::Hidden);
}

void ZRScrollPanelHintLayout::ResetAndHide() {
    SetAlpha(1);
    HideImmediate();
}

void ZRScrollPanelHintLayout::SetAlpha(float alpha) {
    if (m_canvasGroup) m_canvasGroup->SetAlpha(alpha);
}
