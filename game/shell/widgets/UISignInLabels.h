#pragma once

#include <optional>

#include "engine/scene/Component.h"

class TextLabel;

// On a button: says "sign in" or "sign out", as the platform's games service stands.
class UIGameServicesButton final : public Component {
public:
    static void Describe(Fields<UIGameServicesButton>& f);
    void OnEnabled() override;
    void OnFrame(float dt) override;

private:
    enum class GPGSState { Unknown, Connected, Disconnected };

    void Write() const;

    Ref<TextLabel> m_label;

    GPGSState m_state = GPGSState::Unknown;
};

// The same for the social network, on the label itself. It writes only when the login changes.
class UIFacebookButtonText final : public Component {
public:
    static void Describe(Fields<UIFacebookButtonText>& f);
    void OnEnabled() override;
    void OnFrame(float dt) override;

private:
    bool m_switchToInviteText = false;  // once logged in, it offers to invite friends

    Ref<TextLabel> m_label;
    std::optional<bool> m_loggedIn;  // as last written
};
