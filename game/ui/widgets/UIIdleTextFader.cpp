/*
 * Fades a text label in after a time without touches, and out when the screen is touched or a
 * dialog or a given callout is up, as far as its flags ask for it. OnFrame() first decides on the
 * direction and then advances the running fade. The level moves evenly between 0 and 1, and
 * ShowLevel() puts it through the curve into an alpha.
 */
#include "game/ui/widgets/UIIdleTextFader.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/input/ZRTouchUtil.h"

void UIIdleTextFader::UserInteractionFlags::Describe(Fields<UserInteractionFlags>& f) { FIELD(ScreenIsTouched); }

void UIIdleTextFader::UIContextFlags::Describe(Fields<UIContextFlags>& f) {
    FIELD(ADialogIsVisible);
    FIELD(ThisCalloutIsVisible);
}

void UIIdleTextFader::Describe(Fields<UIIdleTextFader>& f) {
    f.Base<Component>();
    FIELD(m_textMesh);
    FIELD(m_waitTime);
    FIELD(m_fadedAlpha);
    FIELD(m_fullAlpha);
    FIELD(m_fadeInTime);
    FIELD(m_fadeOutTime);
    FIELD(m_fadeCurve);
    FIELD(m_hidesWhen);
    FIELD(m_blockedWhen);
    OPERATION(FadeIn);
    OPERATION(FadeOut);
    OPERATION(EnterIdle);
    OPERATION(BreakIdle);
    OPERATION(SetToBeginning);
    OPERATION(SetToEnd);
    OPERATION(StopFading);
}

void UIIdleTextFader::OnEnabled() {
    SetToBeginning();
    FadeIn();
}

void UIIdleTextFader::OnFrame(float) {
    const bool clear = CheckContextIsClear();
    if (!clear && m_targetVisibleOrFadingIn) FadeOut();
    ZRTouchUtil::Update();
    if (m_hidesWhen.ScreenIsTouched && ZRTouchUtil::GetNumTouches() > 0) BreakIdle();
    // Comes after the touch test, so that a touch in this frame restarts the wait before it is
    // measured.
    if (clear && Time::Now() - m_idleSinceTime > m_waitTime) EnterIdle();
    if (m_fading) AdvanceFade();
}

bool UIIdleTextFader::CheckContextIsClear() const {
    if (m_blockedWhen.ADialogIsVisible && ZRUIDialogManager::IsDialogActive()) return false;
    // An empty ID means that no callout blocks the text.
    const std::string& callout = m_blockedWhen.ThisCalloutIsVisible;
    return callout.empty() || callout != TutorialCallOut::CurrentlyDisplayedCalloutID();
}

void UIIdleTextFader::EnterIdle() {
    // Called every clear frame once the wait is over; the flag stops it from starting the fade
    // again.
    if (!m_targetVisibleOrFadingIn) FadeIn();
}

void UIIdleTextFader::BreakIdle() {
    m_idleSinceTime = Time::Now();
    if (m_targetVisibleOrFadingIn && !FadingOut()) FadeOut();
    m_targetVisibleOrFadingIn = false;
}

void UIIdleTextFader::BeginFade(bool in) {
    float done = 0;  // a fade that turns round goes on from the level reached
    if (in && FadingOut()) done = m_currentCurveFraction;
    if (!in && FadingIn()) done = 1 - m_currentCurveFraction;
    m_targetVisibleOrFadingIn = in;
    m_currentFadeDuration = in ? m_fadeInTime : m_fadeOutTime;
    // Turned round at level 0.25, a fade-in of 2 seconds starts 0.5 seconds in the past and has
    // 1.5 left; a fade-out has 0.75 of its time behind it.
    m_fadeStartTime = Time::Now() - done * m_currentFadeDuration;
    m_fadeDir = in ? 1 : -1;
    m_fading = true;
}

void UIIdleTextFader::AdvanceFade() {
    const float elapsed = Time::Now() - m_fadeStartTime;
    // Also catches a duration of 0 before the division.
    if (elapsed >= m_currentFadeDuration) return JumpTo(FadingIn());
    const float progress = elapsed / m_currentFadeDuration;
    ShowLevel(FadingIn() ? progress : 1 - progress);
}

void UIIdleTextFader::JumpTo(bool shown) {
    m_targetVisibleOrFadingIn = shown;
    ShowLevel(shown ? 1 : 0);
    StopFading();
}

void UIIdleTextFader::ShowLevel(float level) {
    m_currentCurveFraction = level;
    if (m_textMesh) m_textMesh->SetAlpha(Math::Lerp(m_fadedAlpha, m_fullAlpha, m_fadeCurve.Evaluate(level)));
}
