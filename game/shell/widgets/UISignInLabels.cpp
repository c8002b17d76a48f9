/*
 * Keeps two sign-in labels in step with the logins that they report. Both components ask their
 * service in each frame and write only when the answer differs from the one they noted last. On
 * being enabled, the games button forgets its state and writes at once, while the other one
 * fetches its label and rebuilds it.
 */
#include "game/shell/widgets/UISignInLabels.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRGPGServicesManager.h"

void UIGameServicesButton::Describe(Fields<UIGameServicesButton>& f) {
    f.Base<Component>();
    FIELD(m_label);
}

// A frame later the placeholder would have been seen.
void UIGameServicesButton::OnEnabled() {
    // Unknown differs from both states that OnFrame can find, so the call below is sure to write.
    m_state = GPGSState::Unknown;
    OnFrame(0);
}

void UIGameServicesButton::OnFrame(float) {
    const GPGSState state =
        ZRGPGServicesManager::GetInstance().IsAuthenticated() ? GPGSState::Connected : GPGSState::Disconnected;
    if (std::exchange(m_state, state) != state) Write();
}

void UIGameServicesButton::Write() const {
    if (!m_label) return;
    switch (m_state) {
    case GPGSState::Unknown: return m_label->SetText("## ANDROID-ONLY ##");
    case GPGSState::Connected: return m_label->SetText(GameText::Get("STR_SOCIAL_GPGS_SIGNOUT"));
    case GPGSState::Disconnected: return m_label->SetText(GameText::Get("STR_SOCIAL_GPGS_SIGNIN"));
    }
}

void UIFacebookButtonText::Describe(Fields<UIFacebookButtonText>& f) {
    f.Base<Component>();
    FIELD(m_switchToInviteText);
}

void UIFacebookButtonText::OnEnabled() {
    m_label = Object().Get<TextLabel>();
    if (m_label) m_label->Rebuild();
}

void UIFacebookButtonText::OnFrame(float) {
    // Looks again in case there was no label when the component was enabled.
    if (!m_label) m_label = Object().Get<TextLabel>();
    const bool loggedIn = ZRFacebook::IsLoggedIn();
    // The label is tested first: without one, the login is not noted as written. An empty optional
    // equals neither true nor false, so the first pass writes.
    if (!m_label || std::exchange(m_loggedIn, loggedIn) == loggedIn) return;
    const char* whenLoggedIn = m_switchToInviteText ? "STR_FB_INVITE_FRIENDS" : "STR_FBDISCONNECT";
    m_label->SetText(GameText::Get(loggedIn ? whenLoggedIn : "STR_FBCONNECT"));
}
