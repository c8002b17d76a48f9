#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/foundation/data/DateTime.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"

class RawImage;
class TextLabel;
class ZRServerSettingsParser;

// Each of these tries one outside service by itself, in its scene of assets/scenes/dev/. The game never opens them.

class FacebookTest final : public Component {
public:
    static void Describe(Fields<FacebookTest>& f);

    void Login();
    void Logout();
    void InviteFriends();

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    void ShowButtons();

    Ref<SceneObject> m_loginButton, m_logoutButton, m_inviteFriendsButton;

    bool m_prevLogin = false;
};

// A social login, and then one at the game's server with its token.
class ServerLoginTest : public Component {
public:
    static constexpr size_t kMostLogLines = 31;

    static void Describe(Fields<ServerLoginTest>& f);

    void Login();
    void Logout();
    void RequestLogin() { m_requestLogin = true; }
    void HandleLog(std::string line);
    const std::string& GetLog() const { return m_myLog; }  // the newest line first

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

protected:
    static inline const ZRModuleLog s_Log{"GameSparksTest"};

private:
    virtual void LogIn(const std::string& accessToken) = 0;
    void ShowButtons();

    Ref<SceneObject> m_fbLoginButton, m_fbLogoutButton;
    Ref<TextLabel> m_logLabel;

    bool m_prevLogin = false;
    bool m_requestLogin = false;
    std::deque<std::string> m_myLogQueue;
    std::string m_myLog;
};

class NakamaTest final : public ServerLoginTest {
public:
    static void Describe(Fields<NakamaTest>& f);

private:
    void LogIn(const std::string& accessToken) override;
};

// Stops short of sending its request.
class GameSparksTest final : public ServerLoginTest {
public:
    static void Describe(Fields<GameSparksTest>& f);

private:
    void LogIn(const std::string& accessToken) override;
};

class GameSparksFriendsTest final : public Component {
public:
    static void Describe(Fields<GameSparksFriendsTest>& f);

    void OnFirstFrame() override { ScheduleRefresh(); }
    void OnFrame(float dt) override;

private:
    void ScheduleRefresh();

    std::vector<Ref<RawImage>> m_friendAvatars;
    std::vector<Ref<TextLabel>> m_friendNames;

    DateTime m_nextFriendsListRefresh;
};

class LeaderboardsTest final : public Component {
public:
    static void Describe(Fields<LeaderboardsTest>& f);

    void SubmitTestScore();
    void ShowLeaderboards();
};

class AchievementsTest final : public Component {
public:
    static void Describe(Fields<AchievementsTest>& f);

    void ShowAchievements();
    void UnlockAchievement();
    void ResetAchievement();
};

// Reads settings that differ by platform and region, and logs what it finds.
class AWSTest final : public Component {
public:
    struct SettingsTest {
        std::string type, setting, platform, region;
    };

    static void Describe(Fields<AWSTest>& f);
    static void TestSettings(const ZRServerSettingsParser& parser);

    void OnFirstFrame() override;

private:
    static inline const ZRModuleLog s_Log{"AWSTest"};
};

// Has nothing to try on this platform.
class GameCenterTest final : public Component {
public:
    static void Describe(Fields<GameCenterTest>& f);
};
