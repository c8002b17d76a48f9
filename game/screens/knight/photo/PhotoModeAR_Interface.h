/*
 * Ties buttons, labels and events of the photo screen to the static state of PhotoModeAR. None of
 * the components holds another, so each can be used alone. The activation monitor, the toggle
 * button and the asset toggle poll the mode every frame, while the string switcher looks only on
 * being enabled.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/data/Event.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Image;
class PhotoModeAR;
class TextLabel;
class UINavButton;
class ZRTextStringID;
class ZRUIScreenButton;

// Small parts of the photo screen's layout that follow the photo mode of the player's room. Here it is never available,
// and each does only what that calls for.

class PhotoModeAR_ActivationMonitor final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_ActivationMonitor>& f);

    void TriggerSceneEvent(bool active);

    void OnEnabled() override;
    void OnLateFrame(float dt) override;

    Event<> OnArModeActivated, OnArModeDeactivated;

private:
    // The answer stored by the last OnLateFrame. OnEnabled clears it, so nothing is carried over
    // from before the component was disabled.
    bool m_previouslyActive = false;
};

class PhotoModeAR_AvailabilityMonitor final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_AvailabilityMonitor>& f);

    void TriggerSceneEvent(bool available);

    void OnEnabled() override;
    void OnFrame(float dt) override;

    Event<> OnArModeAvailable, OnArModeUnavailable;

private:
    bool m_previouslyActive = false;
};

// Each operation asks for a fixed state, so calling one twice asks for the same again, unlike the
// toggle button.
class PhotoModeAR_ButtonActivation final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_ButtonActivation>& f);

    void EnableArMode();
    void DisableArMode();
};

// Keeps touches on its buttons from moving the knight.
class PhotoModeAR_ButtonInteractionMonitor final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_ButtonInteractionMonitor>& f);
    static bool IsArKitButtonPressed();

    void OnFrame(float dt) override;

private:
    std::vector<Ref<UINavButton>> m_buttons;
};

class PhotoModeAR_ToggleButton final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_ToggleButton>& f);

    void OnPressed();
    void UpdateButtonState();

    // Polled, so a change of mode made elsewhere shows on this button too.
    void OnFrame(float /*dt*/) override { UpdateButtonState(); }

private:
    Ref<TextLabel> m_text;
    Ref<UINavButton> m_button;
    std::string m_activeText, m_inactiveText;  // text ids
};

class PhotoModeAR_StringSwitcher final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_StringSwitcher>& f);

    void OnEnabled() override;

private:
    std::string m_override;
    Ref<TextLabel> m_text;
    Ref<ZRTextStringID> m_loc;
};

// Dims and locks controls while the knight cannot be posed.
class PhotoModeAR_AssetIteractionToggle final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_AssetIteractionToggle>& f);

    // Sets plain white rather than a remembered colour, so labels and images in the lists lose any
    // tint of their own.
    void Show() { Set(Color::White(), true); }
    void Hide() { Set(m_labelColor, false); }
    void SetPhotoModeArReference();

    void OnFrame(float dt) override;
    // OnFrame no longer runs after this, so a Hide still in force would otherwise last.
    void OnDisabled() override { Show(); }

private:
    void Set(Color color, bool interactable);

    Color m_labelColor = Color::White();  // while hidden
    std::vector<Ref<TextLabel>> m_labelList;
    std::vector<Ref<ZRUIScreenButton>> m_buttonList;
    std::vector<Ref<Image>> m_imageList;
    bool m_hideWhenKnightOffscreen = false;
    bool m_hideWhenKnightNotPlaced = false;
    bool m_hideWhenTouchInteraction = false;

    Ref<PhotoModeAR> m_photoModeAr;
};
