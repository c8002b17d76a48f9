#pragma once

#include "engine/scene/Component.h"

class Button;
class Image;

// The pause button, which lessons, matches and a victory take away, and the Escape key that does the same.
class HUDPause final : public Component {
public:
    enum class EHUDPauseState { Enabled, Enabling, Disabled, Disabling };

    static void Describe(Fields<HUDPause>& f);

    bool IsEnabled() const;          // the button, not the component
    void ToggleButton(bool enable);  // takes a frame, in which a further call is ignored

    void OnFrame(float dt) override;

private:
    void SetInteractable(bool interactable);
    void WatchEscape();

    Ref<Button> m_button;
    Ref<Image> m_ButtonImage;

    EHUDPauseState m_currentState = EHUDPauseState::Enabled;
    bool m_wasInPlay = false;  // in the last frame
    bool m_escapePressedInPlay = false;
};
