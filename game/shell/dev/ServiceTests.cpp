#include "game/shell/dev/ServiceTests.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/RawImage.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/liveops/serversettings/ZRServerSettingsParser.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndFriend.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/online/legacy/NMessage.h"
#include "game/online/legacy/NTypedRequest.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/LeaderboardManager.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/shell/dev/DevLabel.h"

void FacebookTest::Describe(Fields<FacebookTest>& f) {
    f.Base<Component>();
    FIELD(m_loginButton);
    FIELD(m_logoutButton);
    FIELD(m_inviteFriendsButton);
    OPERATION(Login);
    OPERATION(Logout);
    OPERATION(InviteFriends);
}

void FacebookTest::Login() { ZRFacebook::Login(); }
void FacebookTest::Logout() { ZRFacebook::Logout(); }
void FacebookTest::InviteFriends() { ZRFacebook::InviteFriends(); }

void FacebookTest::OnFirstFrame() {
    ZRFacebook::Init(
        [](bool, bool) { Log::Info(fmt::format("CHECKING PERMISSION:{}", ZRFacebook::HasPermission("user_friends"))); },
        {}, {});
    ShowButtons();
}

void FacebookTest::OnFrame(float) {
    if (m_prevLogin != ZRFacebook::IsLoggedIn()) ShowButtons();
}

void FacebookTest::ShowButtons() {
    m_prevLogin = ZRFacebook::IsLoggedIn();
    SceneUtil::SetActive(m_loginButton, !m_prevLogin);
    SceneUtil::SetActive(m_logoutButton, m_prevLogin);
    SceneUtil::SetActive(m_inviteFriendsButton, m_prevLogin);
}

void ServerLoginTest::Describe(Fields<ServerLoginTest>& f) {
    f.Base<Component>();
    FIELD(m_fbLoginButton);
    FIELD(m_fbLogoutButton);
    FIELD(m_logLabel);
    OPERATION(Login);
    OPERATION(Logout);
    OPERATION(RequestLogin);
}

void ServerLoginTest::Login() { ZRFacebook::Login(); }
void ServerLoginTest::Logout() { ZRFacebook::Logout(); }

void ServerLoginTest::OnFirstFrame() {
    NMessageHandler::_AllMessages() = [self = Ref<ServerLoginTest>(this)](const NTypedResponse& message) {
        if (self) self->HandleLog("MSG:" + message.JSONString());
    };
    const auto onLogin = [self = Ref<ServerLoginTest>(this)](bool success, bool) {
        if (self && success) self->RequestLogin();
    };
    const auto onLogout = [](bool) {
        if (N::Available()) N::Disconnect();
    };
    ZRFacebook::Init(onLogin, onLogout, {});
    ShowButtons();
    if (ZRFacebook::IsLoggedIn()) RequestLogin();
}

void ServerLoginTest::OnFrame(float) {
    if (m_prevLogin != ZRFacebook::IsLoggedIn()) ShowButtons();
    if (!m_requestLogin || !N::Available() || !ZRFacebook::IsLoggedIn()) return;
    LogIn(ZRFacebook::AccessToken());
    m_requestLogin = false;
}

void ServerLoginTest::ShowButtons() {
    m_prevLogin = ZRFacebook::IsLoggedIn();
    SceneUtil::SetActive(m_fbLoginButton, !m_prevLogin);
    SceneUtil::SetActive(m_fbLogoutButton, m_prevLogin);
}

void ServerLoginTest::HandleLog(std::string line) {
    if (m_myLogQueue.size() == kMostLogLines) m_myLogQueue.pop_back();
    m_myLogQueue.push_front(std::move(line));
    m_myLog.clear();
    for (const std::string& held : m_myLogQueue) m_myLog += held + "\n\n";
    if (m_logLabel) m_logLabel->SetPlainText(m_myLog);
}

void NakamaTest::Describe(Fields<NakamaTest>& f) { f.Base<ServerLoginTest>(); }

void NakamaTest::LogIn(const std::string& accessToken) {
    FacebookConnectRequest().SetAccessToken(accessToken).Send([](const NAuthenticationResponse&) {
        s_Log.Write(fmt::format("authenticated: {}", N::Authenticated()));
    });
}

void GameSparksTest::Describe(Fields<GameSparksTest>& f) { f.Base<ServerLoginTest>(); }
void GameSparksTest::LogIn(const std::string& accessToken) { FacebookConnectRequest().SetAccessToken(accessToken); }

void GameSparksFriendsTest::Describe(Fields<GameSparksFriendsTest>& f) {
    f.Base<Component>();
    FIELD(m_friendAvatars);
    FIELD(m_friendNames);
}

void GameSparksFriendsTest::ScheduleRefresh() {
    BackEnd* backEnd = BackEnd::GetInstance();
    if (backEnd)
        m_nextFriendsListRefresh = DateTime::UtcNow() + backEnd->GetRefreshInterval(RefreshInterval::RetryLogin);
}

void GameSparksFriendsTest::OnFrame(float) {
    if (DateTime::UtcNow() < m_nextFriendsListRefresh) return;
    ScheduleRefresh();
    const BackEnd* backEnd = BackEnd::GetInstance();
    if (!backEnd) return;
    const std::vector<BackEndFriend>& friends = backEnd->TestGetBackEndFriends();
    for (size_t i = 0; i < std::min(friends.size(), m_friendAvatars.size()); ++i) {
        if (m_friendAvatars[i]) m_friendAvatars[i]->SetTexture(friends[i].texAvatar);
        if (i < m_friendNames.size() && m_friendNames[i]) m_friendNames[i]->SetPlainText(friends[i].GetSocialName());
    }
}

void LeaderboardsTest::Describe(Fields<LeaderboardsTest>& f) {
    f.Base<Component>();
    OPERATION(SubmitTestScore);
    OPERATION(ShowLeaderboards);
}

void LeaderboardsTest::SubmitTestScore() {
    constexpr int kScore = 100;
    LeaderboardManager::SubmitScore("Leaderboard_TotalKills", kScore);
}

void LeaderboardsTest::ShowLeaderboards() { LeaderboardManager::ShowLeaderboards(); }

void AchievementsTest::Describe(Fields<AchievementsTest>& f) {
    f.Base<Component>();
    OPERATION(ShowAchievements);
    OPERATION(UnlockAchievement);
    OPERATION(ResetAchievement);
}

void AchievementsTest::ShowAchievements() { AchievementManager::ShowAchievements(); }

void AchievementsTest::UnlockAchievement() {
    constexpr int kKills = 25;
    AchievementManager::IncrementAchievement("Achievement_KillUlvek1", kKills);
}

void AchievementsTest::ResetAchievement() { AchievementManager::GetInstance().ResetAchievements(); }

void AWSTest::Describe(Fields<AWSTest>& f) { f.Base<Component>(); }
void AWSTest::OnFirstFrame() { TestSettings(ZRServerSettingsParser()); }

void AWSTest::TestSettings(const ZRServerSettingsParser& parser) {
    const SettingsTest rows[] = {
        {"bool", "GameSparks.Active"},
        {"bool", "GameSparks.Active", "gp"},
        {"bool", "GameSparks.Active", "gp", "russia"},
        {"bool", "GameSparks.Active", "ios"},
        {"bool", "GameSparks.Active", "", "china"},
        {"bool", "GameSparks.Active", "wp8"},
        {"string", "stringtest"},
        {"date", "datetest"},
        {"float", "floattest"},
        {"int", "numbertest"},
        {"bool", "GameSparks.Active", std::string(ServerSettingsInterface::CurrentPlatform())},
        {"version", "LatestVersion", "ios"},
        {"version", "LatestVersion", "wp8"},
        {"version", "LatestVersion", "w8"},
    };
    for (const auto& [type, key, platform, region] : rows) {
        std::string value = "(not read)";
        if (type == "bool") value = fmt::to_string(parser.GetBool(key, false, platform, region));
        if (type == "string") value = parser.GetString(key, "d", platform, region);
        if (type == "int") value = fmt::to_string(parser.GetInt(key, -1, platform, region));
        if (type == "date") value = parser.GetDateTime(key, DateTime::Now(), platform, region).ToString();
        if (type == "version") value = parser.GetVersionNumber(key, {}, platform, region).ToString();
        s_Log.Write(fmt::format("{} [{}] [{}]: {}", key, platform, region, value));
    }
}

void GameCenterTest::Describe(Fields<GameCenterTest>& f) { f.Base<Component>(); }
