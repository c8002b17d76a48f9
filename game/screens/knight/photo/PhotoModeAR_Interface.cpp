/*
 * Carries the state of PhotoModeAR to the photo screen's events, texts, buttons and colours, and
 * requests for a change back to it. The two monitors emit an event when they are enabled and
 * afterwards go by the answer stored in the frame before. The toggle and activation buttons call
 * SetArEnabled and keep no state of their own. The held-button flag lives in PerRun, so that the
 * placement code can ask for it without a reference to a monitor.
 */
#include "game/screens/knight/photo/PhotoModeAR_Interface.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/presentation/rendering/ZRPhotoCapture.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/screens/UINavButton.h"

namespace photo_mode_ar_interface {

struct HeldButtons {
    // Overwritten by each monitor's OnFrame, so with several monitors the one that runs last
    // decides what readers see.
    bool s_arKitButtonPressed = false;
};

}  // namespace photo_mode_ar_interface

void PhotoModeAR_ActivationMonitor::Describe(Fields<PhotoModeAR_ActivationMonitor>& f) {
    f.Base<Component>();
    FIELD(OnArModeActivated);
    FIELD(OnArModeDeactivated);
}

void PhotoModeAR_ActivationMonitor::TriggerSceneEvent(bool active) {
    (active ? OnArModeActivated : OnArModeDeactivated).Emit();
}

void PhotoModeAR_ActivationMonitor::OnEnabled() {
    // Listeners start from the deactivated state each time, whatever they showed before. The
    // cleared flag also keeps the first OnLateFrame after this from emitting.
    m_previouslyActive = false;
    TriggerSceneEvent(false);
}

void PhotoModeAR_ActivationMonitor::OnLateFrame(float) {
    if (std::exchange(m_previouslyActive, PhotoModeAR::GetArEnabled())) TriggerSceneEvent(false);
}

void PhotoModeAR_AvailabilityMonitor::Describe(Fields<PhotoModeAR_AvailabilityMonitor>& f) {
    f.Base<Component>();
    FIELD(OnArModeAvailable);
    FIELD(OnArModeUnavailable);
}

void PhotoModeAR_AvailabilityMonitor::TriggerSceneEvent(bool available) {
    (available ? OnArModeAvailable : OnArModeUnavailable).Emit();
}

void PhotoModeAR_AvailabilityMonitor::OnEnabled() {
    m_previouslyActive = false;
    TriggerSceneEvent(false);
}

void PhotoModeAR_AvailabilityMonitor::OnFrame(float) {
    if (std::exchange(m_previouslyActive, PhotoModeAR::GetArAvailable())) TriggerSceneEvent(false);
}

void PhotoModeAR_ButtonActivation::Describe(Fields<PhotoModeAR_ButtonActivation>& f) {
    f.Base<Component>();
    OPERATION(EnableArMode);
    OPERATION(DisableArMode);
}

void PhotoModeAR_ButtonActivation::EnableArMode() { PhotoModeAR::SetArEnabled(true); }
void PhotoModeAR_ButtonActivation::DisableArMode() { PhotoModeAR::SetArEnabled(false); }

void PhotoModeAR_ButtonInteractionMonitor::Describe(Fields<PhotoModeAR_ButtonInteractionMonitor>& f) {
    f.Base<Component>();
    FIELD(m_buttons);
}

bool PhotoModeAR_ButtonInteractionMonitor::IsArKitButtonPressed() {
    return PerRun<photo_mode_ar_interface::HeldButtons>().s_arKitButtonPressed;
}

void PhotoModeAR_ButtonInteractionMonitor::OnFrame(float) {
    // An empty slot counts as not held, and with no buttons at all any_of yields false, which
    // clears the flag.
    const auto isHeld = [](const Ref<UINavButton>& button) { return button && button->IsButtonPressed(); };
    PerRun<photo_mode_ar_interface::HeldButtons>().s_arKitButtonPressed = std::ranges::any_of(m_buttons, isHeld);
}

void PhotoModeAR_ToggleButton::Describe(Fields<PhotoModeAR_ToggleButton>& f) {
    f.Base<Component>();
    FIELD(m_text);
    FIELD(m_button);
    FIELD(m_activeText);
    FIELD(m_inactiveText);
    OPERATION(OnPressed);
}

// Label and selection are not touched here. UpdateButtonState reads the mode again, so if the
// request has no effect the button goes on showing the state that really holds.
void PhotoModeAR_ToggleButton::OnPressed() { PhotoModeAR::SetArEnabled(!PhotoModeAR::GetArEnabled()); }

void PhotoModeAR_ToggleButton::UpdateButtonState() {
    if (m_text) m_text->SetText(GameText::Get(PhotoModeAR::GetArEnabled() ? m_activeText : m_inactiveText));
    if (m_button) m_button->SetSelected(PhotoModeAR::GetArEnabled());
}

void PhotoModeAR_StringSwitcher::Describe(Fields<PhotoModeAR_StringSwitcher>& f) {
    f.Base<Component>();
    FIELD(m_override);
    FIELD(m_text);
    FIELD(m_loc);
}

void PhotoModeAR_StringSwitcher::OnEnabled() {
    // Runs on enabling alone: a change of mode while this stays enabled reaches m_loc at the next
    // enabling.
    if (m_loc) m_loc->SetEnabled(!PhotoModeAR::GetArEnabled());
}

void PhotoModeAR_AssetIteractionToggle::Describe(Fields<PhotoModeAR_AssetIteractionToggle>& f) {
    f.Base<Component>();
    FIELD(m_labelColor);
    FIELD(m_labelList);
    FIELD(m_buttonList);
    FIELD(m_imageList);
    FIELD(m_hideWhenKnightOffscreen);
    FIELD(m_hideWhenKnightNotPlaced);
    FIELD(m_hideWhenTouchInteraction);
    FIELD(m_photoModeAr);
}

void PhotoModeAR_AssetIteractionToggle::SetPhotoModeArReference() {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    const ZRPhotoCapture* capture = frontEnd ? frontEnd->GetPhotoCapture() : nullptr;
    // If either link is missing the reference stays empty, and OnFrame tries again in the next
    // frame.
    if (capture) m_photoModeAr = capture->GetPhotoModeAR();
}

void PhotoModeAR_AssetIteractionToggle::OnFrame(float) {
    if (!m_photoModeAr) SetPhotoModeArReference();
    // Undoes an earlier Hide, so no control stays dimmed or locked once the mode is off.
    if (!PhotoModeAR::GetArEnabled()) Show();
}

void PhotoModeAR_AssetIteractionToggle::Set(Color color, bool interactable) {
    for (const Ref<TextLabel>& label : m_labelList)
        if (label) label->SetColor(color);
    for (const Ref<Image>& image : m_imageList)
        if (image) image->SetColor(color);
    for (const Ref<ZRUIScreenButton>& button : m_buttonList)
        if (button) button->SetInteractable(interactable);
}
