/*
 * Shows groups of canvas elements in turn: the active group fades out, the next fades in and stays
 * for the wait time, then fades out itself. OnFrame steps one alpha value shared by the groups,
 * and the state changes when that value or the wait time reaches its limit. The active group
 * changes only at the end of a fade-out or on a reset, so two groups never fade together.
 */
#include "game/foundation/runtime/tweeners/ZRMultipleUIFadeTweener.h"

#include <utility>

#include "engine/canvas/Graphic.h"
#include "engine/data/Fields.h"

namespace {
void SetFadeGroupAlpha(const ZRMultipleUIFadeTweener::UIElementToFade& group, float alpha) {
    for (const Ref<SceneObject>& element : group.m_transformList)
        if (Graphic* graphic = element ? element->Get<Graphic>() : nullptr) graphic->SetRendererAlpha(alpha);
}
}  // namespace

void ZRMultipleUIFadeTweener::UIElementToFade::Describe(Fields<UIElementToFade>& f) { FIELD(m_transformList); }

void ZRMultipleUIFadeTweener::Describe(Fields<ZRMultipleUIFadeTweener>& f) {
    f.Base<Component>();
    FIELD(FadeSpeed);
    FIELD(m_WaitTime);
    FIELD(m_UIElementListToFade);
    FIELD(m_bReset);
}

void ZRMultipleUIFadeTweener::Reset() {
    m_activeElementAlphaValue = 1;
    m_indexUIGroupActive = 0;
    m_currentFadingState = FadeState::FadeOut;
    for (size_t i = 0; i < m_UIElementListToFade.size(); ++i)
        SetFadeGroupAlpha(m_UIElementListToFade[i], i == 0 ? 1 : 0);
}

// After the last group comes the first; a single group thus follows itself.
int ZRMultipleUIFadeTweener::GetNextUIGroupIndex() const {
    return m_indexUIGroupActive + 1 < std::ssize(m_UIElementListToFade) ? m_indexUIGroupActive + 1 : 0;
}

void ZRMultipleUIFadeTweener::TransitionToNextFadeStage() {
    switch (m_currentFadingState) {
    case FadeState::FadeOut:
        m_indexUIGroupActive = GetNextUIGroupIndex();
        m_currentFadingState = FadeState::FadeIn;
        break;
    case FadeState::FadeIn:
        m_currentWaitTime = 0;
        m_currentFadingState = FadeState::Wait;
        break;
    case FadeState::Wait: m_currentFadingState = FadeState::FadeOut; break;
    }
}

void ZRMultipleUIFadeTweener::OnFrame(float dt) {
    // The flag is cleared as it is read, so setting it once gives one Reset.
    if (std::exchange(m_bReset, false)) Reset();
    // Also covers an empty list, where index 0 is already out of range for Fade.
    if (m_indexUIGroupActive >= std::ssize(m_UIElementListToFade)) return;
    switch (m_currentFadingState) {
    case FadeState::Wait:
        m_currentWaitTime += dt;
        if (m_currentWaitTime >= m_WaitTime) TransitionToNextFadeStage();
        break;
    case FadeState::FadeIn:
        Fade(FadeSpeed * dt);
        if (m_activeElementAlphaValue >= 1) TransitionToNextFadeStage();
        break;
    case FadeState::FadeOut:
        Fade(-FadeSpeed * dt);
        if (m_activeElementAlphaValue <= 0) TransitionToNextFadeStage();
        break;
    }
}

void ZRMultipleUIFadeTweener::Fade(float change) {
    // The stored value may overshoot, and only the drawn alpha is clamped: 0.98 + 0.05 is kept as
    // 1.03, drawn as 1, and the later fade-out starts from 1.03.
    m_activeElementAlphaValue += change;
    SetFadeGroupAlpha(m_UIElementListToFade[m_indexUIGroupActive], Math::Clamp01(m_activeElementAlphaValue));
}
