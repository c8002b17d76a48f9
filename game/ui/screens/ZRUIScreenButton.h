#pragma once

#include "engine/widgets/Button.h"
#include "game/presentation/audio/EUIButtonAudio.h"

class CanvasGroup;
class TextLabel;
class ZRUIScreen;
class ZRUIToolTip;

// Every tappable button of the UI. It sounds, grows under the finger, can show a tooltip, and refuses while its screen
// comes or goes.
class ZRUIScreenButton : public Button {
public:
    static constexpr float k_fPressTimerRate = 8;  // share of the full press, per second
    static constexpr float k_fMaxButtonScale = 1.04f;

    static void Describe(Fields<ZRUIScreenButton>& f);
    static void PlaySound(EUIButtonAudio uiSound);

    void Press();  // as a click does, without asking IsClickDenied
    bool IsClickDenied();
    void SetInteractable(bool interact) override;
    void SetNormalColor(Color c);
    virtual void RefreshState();

    void OnEnabled() override;
    void OnLateFrame(float dt) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

    EUIButtonAudio m_UISound = EUIButtonAudio::Nav;
    Ref<TextLabel> m_textLabel;       // the caption
    Ref<CanvasGroup> m_contentGroup;  // faded while it is not interactable
    Ref<ZRUIToolTip> m_toolTip;
    bool m_scaleWhenPressed = true;
    bool m_ignoresDoubleClick = false;  // on what was in its place before; for what costs something and does not ask

protected:
    bool m_pressed = false;  // the pointer is down on it
    float m_pressTimer = 0;  // how far it has grown, 0 to 1

private:
    void PressAt(Vec2 place);  // on the screen
    bool IsSecondClick() const;

    Ref<ZRUIScreen> m_Screen;
    float m_upFor = 0;  // seconds since it came up, and since any button was pressed; kept for m_ignoresDoubleClick
    bool m_pressing = false;  // it is growing; a short tap still grows all the way
};
