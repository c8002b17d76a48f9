#include "game/shell/ScreenFades.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"

namespace screen_fades {

constexpr float kLongestStep = 0.1f;  // seconds; the long frame of a load must not swallow the fade

void ShowVeil(SceneObject* veil, float alpha) {
    if (!veil) return;
    veil->SetActive(alpha > 0);
    if (Image* image = veil->GetBelow<Image>(Hidden::Include)) image->SetColor(Color::Black().WithAlpha(alpha));
}

}  // namespace screen_fades

void ScreenFades::Describe(Fields<ScreenFades>& f) {
    f.Base<Component>();
    FIELD(m_StandardFadeQuad);
    FIELD(m_FE3DFadeQuad);
    FIELD(m_LoadingIndicatorRoot);
    FIELD(m_LoadingIndicatorCanvasGroup);
}

void ScreenFades::OnCreated() {
    SceneUtil::SetActive(m_StandardFadeQuad, false);
    SceneUtil::SetActive(m_FE3DFadeQuad, false);
}

void ScreenFades::OnFrame(float) { Process(Time::UnscaledDelta()); }

// Both styles draw black.
void ScreenFades::StartScreenFade(Direction direction, Style, float rate, bool showLoadingIndicator) {
    m_eFadeDir = direction;
    m_fFadeRate = rate;
    // Gone before anything comes up where it turns.
    SceneUtil::SetActive(m_LoadingIndicatorRoot, direction == Direction::Out && showLoadingIndicator);
    m_fFadeAmount = direction == Direction::In ? 1 : 0;
    Process(0);
}

void ScreenFades::ForceToFadedOut(Style style) {
    StartScreenFade(Direction::Out, style, kUsualRate, false);
    m_fFadeAmount = 1;
    Process(0);
}

void ScreenFades::FinishScreenFade() {
    if (!IsScreenFadeActive()) return;
    m_fFadeAmount = m_eFadeDir == Direction::Out ? 1 : 0;
    Process(0);
}

void ScreenFades::SetFE3DFadeState(float alpha) { screen_fades::ShowVeil(m_FE3DFadeQuad, Math::Clamp01(alpha)); }

void ScreenFades::Process(float seconds) {
    if (!(m_fFadeRate > 0)) return;
    const float target = m_eFadeDir == Direction::Out ? 1 : 0;
    const float step = Math::Clamp(seconds, 0.f, screen_fades::kLongestStep) * m_fFadeRate;
    m_fFadeAmount = Math::MoveTowards(m_fFadeAmount, target, step);
    if (m_fFadeAmount == target) m_fFadeRate = 0;
    screen_fades::ShowVeil(m_StandardFadeQuad, m_fFadeAmount);
    if (m_LoadingIndicatorCanvasGroup) m_LoadingIndicatorCanvasGroup->SetAlpha(m_fFadeAmount);
}
