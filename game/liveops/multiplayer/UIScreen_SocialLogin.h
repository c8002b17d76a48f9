#pragma once

#include <string>
#include <string_view>

#include "engine/core/PerRun.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class TextLabel;
class UINavButton;
class ZRUIDialogDefinition;

// The gate before the events and the season: the player signs in to one of the services, and goes on once the game's
// server knows who is there.
class UIScreen_SocialLogin final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_SocialLogin>& f);
    static bool RequiresLoginPopup();
    // Where the player goes on to. Without one, back to where the player came from.
    static void SetDestinationScreen(std::string_view name) { Destination().s_destinationScreen = name; }
    static const std::string& GetDestinationScreen() { return Destination().s_destinationScreen; }

    void ContinueButtonPressed();
    void FBConnectPressed();
    void GPGSConnectPressed();
    void GCConnectPressed();
    void GoToGameCenter() {}

    void Enter() override;
    void Exit() override;
    void Process(float fTimeStep) override;

private:
    static constexpr float k_fTimeoutDuration = 5;  // seconds

    struct Target {
        std::string s_destinationScreen;
    };
    static Target& Destination() { return PerRun<Target>(); }
    static bool IsAllowedToContinueToDestinationScreen();

    struct Logins {
        static Logins Now();
        bool operator==(const Logins&) const = default;

        bool m_NConnected = false;  // to the game's server
        bool m_FBConnected = false, m_FBConnecting = false;
        bool m_GCConnected = false;  // a service that this platform lacks
        bool m_GPGSConnected = false;
    };
    void Refresh(bool force);
    void RefreshSocialNetworkPanel();

    Ref<SceneObject> m_FBRoot, m_FBConnectRoot, m_FBConnectedRoot;
    Ref<TextLabel> m_FBMessage;
    Ref<SceneObject> m_GCConnectRoot, m_GCConnectedRoot;  // the whole panel stays hidden here
    Ref<TextLabel> m_GCMessage;
    Ref<SceneObject> m_GPGSConnectRoot, m_GPGSConnectedRoot;
    Ref<TextLabel> m_GPGSMessage;
    Ref<UINavButton> m_ContinueButton;
    Ref<ZRUIDialogDefinition> m_goToGCDialogDef, m_failedToConnectDialogDef;

    Logins m_logins;

    // Of one visit.
    struct Visit {
        bool m_FBLoginAttempted = false, m_GCLoginAttempted = false, m_GPGSLoginAttempted = false;
        float m_connectionTimeout = 0;  // seconds with a service, but without the game's server
        bool isLeaving = false;
    };
    Visit m_visit;
};
