#pragma once

#include "engine/scene/Component.h"

// What buttons do about the social network and the platform's games service.
class UIActions_GameServices final : public Component {
public:
    static void Describe(Fields<UIActions_GameServices>& f);
    static UIActions_GameServices* GetInstance() { return s_instance; }  // the first one made

    static void ConfigureFacebookLogin();  // in or out
    static void FacebookLoginOrInvite();
    static void InviteFBFriends();
    static void ConfigureGPGSLogin();  // in or out
    static void EnterAchievements();
    static void EnterLeaderboards();
    static void PromptGameCenterDisabled();
    static void ConfigureTwitterLogin();
    static void SignInOutOfPlatformServices();
    static void ReAuthenticateGameCenter() {}
    static void OpenDevicePlatformServices() {}

    void OnCreated() override;

private:
    static inline Ref<UIActions_GameServices> s_instance;
};
