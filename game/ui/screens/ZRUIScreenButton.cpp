#include "game/ui/screens/ZRUIScreenButton.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/KeyNavigation.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/services/analytics/Analytics.h"
#include "game/shell/Global.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/dialogs/ZRUIToolTip.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace screen_button {

constexpr float kTimeToSee = 0.25f;  // seconds; whoever clicks sooner has not seen yet what came up

struct LastPress {
    int64_t frame = -1;
    Vec2 place;  // on the screen
};

}  // namespace screen_button

void ZRUIScreenButton::Describe(Fields<ZRUIScreenButton>& f) {
    f.Base<Button>();
    FIELD(m_UISound);
    FIELD(m_textLabel);
    FIELD(m_contentGroup);
    FIELD(m_toolTip);
    FIELD(m_scaleWhenPressed);
    FIELD(m_ignoresDoubleClick);
    OPERATION(Press);
}

void ZRUIScreenButton::PlaySound(EUIButtonAudio uiSound) {
    if (uiSound != EUIButtonAudio::None && ZRAudio::GetInstance()) ZRAudio::PlayUIButtonSound(uiSound);
}

void ZRUIScreenButton::Press() { PressAt(UIRect::Of(Object()).ScreenRect().Center()); }

void ZRUIScreenButton::PressAt(Vec2 place) {
    if (!CanAct()) return;
    PerRun<screen_button::LastPress>() = {Time::Frame(), place};
    PlaySound(m_UISound);
    Analytics::GetCastedInstance().RecordEvent_ButtonPress(Object().Name());
    onClick.Emit();
}

bool ZRUIScreenButton::IsClickDenied() {
    if (ZRUIScreen* screen = Object().GetAbove<ZRUIScreen>()) m_Screen = screen;
    if (m_Screen && m_Screen->GetState() != ZRUIScreenState::Active) return true;
    if (Global::IsScreenFadeActive()) return true;

    // Of two fingers that lift together only the first counts, since what it asked for does not show yet. The back key
    // is answered so late in a frame that the same holds in the next one.
    if (PerRun<screen_button::LastPress>().frame == Time::Frame()) return true;
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const bool isPageLeaving =
        m_Screen && m_Screen == screens.GetCurrentScreen() && m_Screen != screens.GetNextScreen();
    const bool isDialogComing = ZRUIDialogManager::IsDialogQueued() && !ZRUIDialogManager::IsDialogActive();
    return isPageLeaving || isDialogComing;
}

// By keys or pad, what comes up takes the selection wherever it lies.
bool ZRUIScreenButton::IsSecondClick() const {
    return m_ignoresDoubleClick && m_upFor < screen_button::kTimeToSee &&
           (KeyNavigation::HasFollowed() ||
            UIRect::Of(Object()).ContainsScreenPoint(PerRun<screen_button::LastPress>().place));
}

void ZRUIScreenButton::OnPointerClick(PointerEvent& event) {
    if (event.IsPrimary() && !IsClickDenied() && !IsSecondClick()) PressAt(event.position);
}

void ZRUIScreenButton::OnSubmit() {
    if (!IsClickDenied() && !IsSecondClick()) {
        if (m_toolTip && m_toolTip->IsEnabled()) m_toolTip->Show(InteractableFlag());
        Press();
    }
    if (CanAct()) FlashPressed();
}

void ZRUIScreenButton::OnPointerDown(PointerEvent& event) {
    const bool looksPressed = !m_toolTip || !m_toolTip->IsEnabled() || m_toolTip->Show(InteractableFlag());
    if (looksPressed) Button::OnPointerDown(event);
    m_pressed = true;
}

void ZRUIScreenButton::OnPointerUp(PointerEvent& event) {
    Button::OnPointerUp(event);
    m_pressed = false;
}

void ZRUIScreenButton::OnEnabled() {
    Button::OnEnabled();
    m_pressed = m_pressing = false;
    m_pressTimer = m_upFor = 0;
}

void ZRUIScreenButton::OnLateFrame(float) {
    if (m_ignoresDoubleClick) {
        // A dialog takes clicks while it still fades in, and nobody has read it by then.
        const bool isUp = CanAct() && !IsClickDenied() && CanvasGroup::AlphaOf(Object()) >= 1;
        m_upFor = isUp ? m_upFor + RealTime::deltaTime() : 0;
    }
    if (m_pressed && InteractableFlag()) {
        m_pressing = true;
    } else if (m_pressTimer >= 1) {
        m_pressing = false;
    }
    m_pressTimer = Math::Clamp01(m_pressTimer + RealTime::deltaTime() * (m_pressing ? 1 : -1) * k_fPressTimerRate);

    // Writing a scale, even the same one, makes the canvas place the button's triangles anew.
    const Vec3 scale(Math::Lerp(1.f, k_fMaxButtonScale, m_pressTimer));
    if (m_scaleWhenPressed && scale != Object().LocalScale()) Object().SetLocalScale(scale);
}

void ZRUIScreenButton::SetInteractable(bool interact) {
    if (!IsAlive()) return;
    Button::SetInteractable(interact);
    RefreshState();
}

void ZRUIScreenButton::SetNormalColor(Color c) {
    StateColors colors = Colors();
    colors.normal = colors.highlighted = c;
    SetColors(colors);
    if (m_textLabel) m_textLabel->SetColor(c);
}

void ZRUIScreenButton::RefreshState() {
    if (m_contentGroup) {
        m_contentGroup->SetAlpha(InteractableFlag() ? 1 : Colors().disabled.a);
    } else if (m_textLabel) {
        m_textLabel->SetColor(InteractableFlag() ? Colors().normal : Colors().disabled);
    }
}
