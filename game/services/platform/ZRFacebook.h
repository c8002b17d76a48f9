#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/PerRun.h"

// The social network. Without one, nobody gets logged in.
class ZRFacebook {
public:
    static void Init(std::function<void()> /*onLogin*/, std::function<void()> /*onLogout*/) {}
    static bool IsLoggedIn() { return PerRun<ZRFacebook>().m_loggedIn; }
    static void SetLoggedIn(bool loggedIn) { PerRun<ZRFacebook>().m_loggedIn = loggedIn; }
    static bool HasPermission(std::string_view) { return false; }
    static std::string GetAccessToken() { return {}; }
    static void Login() {}
    static void Logout() { SetLoggedIn(false); }
    static void InviteFriends() {}

    struct GraphForm {
        std::map<std::string, std::string> fields;
        std::string fileField, fileName, file;
    };
    struct GraphResult {
        std::string error;  // empty when it went well
    };
    // To the network's graph. Without a network nobody answers.
    static void PostForm(std::string_view /*query*/, const GraphForm&, std::function<void(const GraphResult&)>) {}

private:
    bool m_loggedIn = false;
};

// Between the social network and the game server.
struct ZRFacebookInterface {
    using LoginCallback = std::function<void(bool success, bool firstLogin)>;
    struct AchievementInfo {
        std::string title, url;
    };

    static ZRFacebookInterface& GetInstance() { return PerRun<ZRFacebookInterface>(); }
    void CheckLoginStatusAndShare(std::function<void()> /*onLoggedIn*/) {}
    void GetAchievements(std::function<void(const std::vector<AchievementInfo>&)> /*onSuccess*/) {}

    LoginCallback m_facebookLoginCallback;
};

struct UIActions_GameServices {
    static void ConfigureFacebookLogin() {}
};
