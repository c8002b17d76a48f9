#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/data/JsonValue.h"
#include "game/foundation/data/ZRData.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/transport/NData.h"
#include "game/services/platform/LeaderboardManager.h"
#include "game/services/platform/NotificationsManager.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/services/platform/ZRNotificationResponder.h"
#include "game/services/platform/ZRNotificationVariants.h"
#include "game/services/platform/ZRRating.h"
#include "game/services/simulated/SimulatedCloud.h"
#include "game/services/simulated/SimulatedGamesService.h"
#include "game/services/simulated/SimulatedNotifications.h"
#include "game/services/simulated/SimulatedSocialNetwork.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/FakeNotifications.h"
#include "tests/support/TestGame.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// Answers when the test says so, with what it says.
struct FakeSocialNetwork final : SocialNetwork {
    void Start(std::function<void()> onStarted) override { onStarted(); }
    bool IsLoggedIn() const override { return loggedIn; }
    std::optional<AccessToken> CurrentAccessToken() const override { return AccessToken{"secret", "42"}; }
    void LogIn(const std::vector<std::string>& permissions, std::function<void()> onDone) override {
        EXPECT_THAT(permissions, ElementsAre("user_friends"));
        loggedIn = accepts;
        onDone();
    }
    void LogOut() override { loggedIn = false; }
    void Send(Request request, Reply reply) override {
        asked.push_back(request.path);
        reply(answer);
    }
    void OpenFriendFinder(Reply reply) override { reply(answer); }
    void OpenShareDialog(std::string_view, std::string_view, std::string_view, std::string_view, Reply) override {}

    bool loggedIn = false, accepts = true;
    Result answer;
    std::vector<std::string> asked;
};

struct Social : TestGame {
    Social() {
        Hub();
        ZRFacebook::Init(
            [this](bool in, bool first) {
                heard.push_back({in, first});
            },
            {},
            [this](int number, const std::vector<int64_t>& ids) {
                EXPECT_EQ(number, static_cast<int>(ids.size()));
                invited = ids;
            });
        world.Step(2);
    }
    std::vector<std::pair<bool, bool>> TakeHeard() { return std::exchange(heard, {}); }

    FakeSocialNetwork network;
    std::vector<std::pair<bool, bool>> heard;  // logged in, for the first time
    std::vector<int64_t> invited;
};

struct GamesAccount : TestGame {
    GamesAccount() { Hub(); }
    void Start() {
        ZRGPGServicesManager::GetInstance().Initialise([this](bool in) { heard.push_back(in); });
        world.Step();
    }

    std::vector<bool> heard;
};

}  // namespace

TEST_F(Social, TheServerHearsOnceAtTheStartAndAfterEachLogin) {
    using Heard = std::vector<std::pair<bool, bool>>;
    EXPECT_EQ(TakeHeard(), (Heard{{false, true}}));
    network.accepts = false;
    ZRFacebook::Login();
    world.Step(2);
    EXPECT_THAT(TakeHeard(), IsEmpty());

    network.accepts = true;
    network.answer.reply = *JsonValue::Parse(R"({"data": [{"permission": "user_friends", "status": "declined"}]})");
    ZRFacebook::Login();
    world.Step(2);
    EXPECT_EQ(TakeHeard(), (Heard{{true, true}})) << "without the permission it is a login too";
    EXPECT_TRUE(ZRFacebook::IsLoggedIn());
    EXPECT_FALSE(ZRFacebook::HasPermission("user_friends"));
    ZRFacebook::Logout();
    ZRFacebook::Login();
    world.Step(2);
    EXPECT_EQ(TakeHeard(), (Heard{{true, false}}));

    network.answer = {.error = "out of order"};
    ZRFacebookInterface::GetInstance().ForceUpdatePermissions();
    EXPECT_FALSE(ZRFacebook::IsLoggedIn());
}

TEST_F(Social, TheAccessTokenStandsInNoAddress) {
    ZRFacebook::Login();
    world.Step(2);
    ZRFacebook::RequestFriendAvatar("7");
    ZRFacebook::PublishActiveChallenge(12);
    EXPECT_GE(network.asked.size(), 4u);
    for (const std::string& path : network.asked) EXPECT_EQ(path.find("secret"), std::string::npos) << path;
}

TEST_F(Social, FriendsAlreadyKnownGetTheirPicturesAsSoonAsThePlayerLogsIn) {
    FakeBackEnd server;
    BackEndFriends friends;
    friends.OnFriendsReceived({*NData::Parse(R"({"userId": "ana", "facebookId": "7"})")});
    friends.Update();
    EXPECT_THAT(network.asked, IsEmpty());
    ZRFacebook::Login();
    world.Step(2);
    friends.Update();
    EXPECT_THAT(network.asked, Contains(StartsWith("7/picture")));
}

TEST_F(Social, InvitedFriendsAreReadFromAListOrFromOneText) {
    ZRFacebook::Login();
    world.Step(2);
    const std::pair<const char*, std::vector<int64_t>> cases[] = {{R"({"to": "12,abc,34"})", {12, 34}},
                                                                  {R"({"to": ["5", "", "x6", "7"]})", {5, 7}},
                                                                  {R"({"to": "9", "error": "no"})", {}},
                                                                  {R"({"cancelled": true})", {}}};
    for (const auto& [reply, ids] : cases) {
        invited = {1};
        network.answer = {.reply = *JsonValue::Parse(reply)};
        ZRFacebook::InviteFriends();
        EXPECT_EQ(invited, ids) << reply;
    }
}

TEST_F(Social, AnInvitedFriendIsPaidForOnce) {
    FakeBackEnd server;
    const int before = Profile().GetCurrency(ECurrencyType::Hard);
    const int each = CoreValues::Get().SocialValues.HardCurrencyPerRewardedFBInvite;
    server.OnFriendsInvited(2, {5, 6});
    server.OnFriendsInvited(3, {5, 6, 7});
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Hard), before + 3 * each);
    EXPECT_EQ(ZRFacebook::GetNumFriendsInvited(), 3);
}

TEST_F(GamesAccount, ADeployedServerKnowsNobodyByASimulatedName) {
    SimulatedSocialNetwork network;
    network.Order("accept", 0);
    const auto isLetIn = [&] {
        network.LogIn({}, [] {});
        world.Step();
        return network.IsLoggedIn();
    };
    EXPECT_TRUE(isLetIn());
    ZRData::GetInstance().SetValue("host", "play.example.org");
    EXPECT_FALSE(isLetIn());
}

TEST_F(GamesAccount, WhoeverDeclinesIsNotAskedAgainUntilTheySignInThemselves) {
    SimulatedGamesService service;
    const std::string id = service.PlayerID();
    EXPECT_EQ(id.size(), 36u);
    service.Order("refuse", 0);
    Start();
    EXPECT_THAT(heard, ElementsAre(false));
    EXPECT_TRUE(Profile().GetHasEverCancelledGPGSLogin());
    ZRGPGServicesManager::GetInstance().Authenticate(false);
    world.Step();
    EXPECT_EQ(heard.size(), 1u);

    service.Order("accept", 0);
    ZRGPGServicesManager::GetInstance().Authenticate(true);
    world.Step();
    EXPECT_THAT(heard, ElementsAre(false, true));
    EXPECT_FALSE(Profile().GetHasEverCancelledGPGSLogin());
    EXPECT_EQ(ZRGPGServicesManager::GetInstance().GetLocalPlayerID(), id);
    ZRGPGServicesManager::GetInstance().SignOut();
    ZRGPGServicesManager::GetInstance().SignOut();
    EXPECT_THAT(heard, ElementsAre(false, true, false));
}

TEST_F(GamesAccount, KeepsThePlayerAndTheirDeedsForTheNextStart) {
    std::string id;
    {
        SimulatedGamesService service;
        id = service.PlayerID();
        Start();
        ZRGPGServicesManager::GetInstance().UnlockAchievement("A");
    }
    SimulatedGamesService next;
    EXPECT_EQ(next.PlayerID(), id);
    EXPECT_TRUE(next.IsUnlocked("A"));
    EXPECT_FALSE(next.IsUnlocked("B"));
}

TEST_F(GamesAccount, PostsScoresInHundredthsWhileSignedIn) {
    SimulatedGamesService service;
    LeaderboardManager::GetInstance().Init();
    const auto posted = [] {
        const auto account = JsonValue::Parse(Files::Read(SimulatedCloud::PathOf("account.json")).value());
        return account->Find("scores")->ToJson();
    };
    LeaderboardManager::SubmitScore("Leaderboard_TotalKills", 99.f);
    EXPECT_EQ(posted(), "{}");
    Hub().GetStatTracker().Increment("KillUlvekGrunt", 8);
    Start();
    LeaderboardManager::ShowLeaderboards();
    EXPECT_THAT(posted(), testing::EndsWith("L1\":8}")) << "of the time before the sign-in";
    LeaderboardManager::SubmitScore("Leaderboard_TotalKills", 12.345f);
    LeaderboardManager::SubmitScore("Leaderboard_Unknown", 5000);
    EXPECT_THAT(posted(), testing::EndsWith("L1\":1234}"));
}

TEST_F(GamesAccount, WhoeverComesAfterTheAttemptHearsOfIt) {
    SimulatedGamesService service;
    ZRGPGServicesManager::GetInstance().Initialise({});
    world.Step();
    Start();
    EXPECT_THAT(heard, ElementsAre(true));
}

TEST(Notifications, TheVariantsScheduleWithTheDeviceAndTheBaseKeepsTheNewest) {
    TestWorld world;
    SimulatedNotifications device;
    const auto remind = [](ZRNotifications& service, const std::string& key, float seconds) {
        service.CreateNotification("test", "Title", "Body", "", DateTime::UtcNow() + TimeSpan::FromSeconds(seconds),
                                   {{key, "now"}}, key);
    };
    ZRNotificationsAndroid android;
    remind(android, "Forge", 90.6f);
    remind(android, "Forge", 120.6f);
    remind(android, "Patrol", 0.5f);
    ASSERT_EQ(device.Pending().size(), 1u) << "one a key, and none that is due at once";
    EXPECT_EQ(device.Pending()[0].delay, 121);
    android.CancelNotification("Forge", "");
    EXPECT_TRUE(device.Pending().empty());

    ZRNotifications& base = ZRNotifications::GetInstance();
    remind(base, "First", 60);
    remind(base, "Second", 60);
    EXPECT_TRUE(device.Pending().empty());

    ZRPluginNotifications package;
    package.CreateNotification("test", "", "", "", DateTime::UtcNow() + TimeSpan::FromSeconds(9),
                               {{"DeliveryID", "77"}, {"Other", "1"}}, "DeliveryID");
    package.CancelNotification("DeliveryID", "78");
    EXPECT_EQ(device.Pending().size(), 1u);
    package.CancelNotification("DeliveryID", "77");
    EXPECT_TRUE(device.Pending().empty());
}

TEST(Notifications, WhoeverStaysAwayIsRemindedAfterTwoDaysAndAfterAWeek) {
    TestWorld world;
    FakeNotifications device;
    NotificationsManager::Create48hNotification();
    NotificationsManager::Create1WeekNotification();
    ASSERT_EQ(device.pending.size(), 2u);
    const DateTime now = BackEndTime::GetCurrentSyncedUTCTime();
    const std::tuple<const char*, const char*, int> reminders[] = {{"48HR_Callback", "GameOpenedWith_48HRNotif", 2},
                                                                   {"1Week_Callback", "GameOpenedWith_1WeekNotif", 7}};
    for (size_t i = 0; i < 2; ++i) {
        const auto& [key, analyticsID, days] = reminders[i];
        const FakeNotifications::Pending& reminder = device.pending[i];
        EXPECT_NEAR((reminder.fireTime - now).TotalDays(), days, 0.001);
        EXPECT_EQ(reminder.info.at(key), reminder.fireTime.ToString());
        EXPECT_EQ(reminder.info.at("AnalyticsID"), analyticsID);
        EXPECT_NE(reminder.body, ZRText::kMissing);
    }
    SceneObject::Create("Reminders").Add<NotificationsManager>().OnApplicationResumed();
    EXPECT_TRUE(device.pending.empty()) << "the player is back, and a desktop shows none";
}

TEST(Notifications, TokensAndOpenedOnesAreRead) {
    TestWorld world;
    EXPECT_EQ(ZRNotificationResponder::ParseUserInfoString("a=1&b&c=2=3&d=4"),
              (ZRNotifications::Info{{"a", "1"}, {"d", "4"}}));
    EXPECT_EQ(ZRNotifications::CleanDeviceToken("AB-cd-0F"), "abcd0f");
    const uint8_t bytes[] = {0xAB, 0x0F};
    EXPECT_EQ(ZRNotifications::CleanDeviceToken(bytes), "ab0f");
}

TEST_F(GamesAccount, ARatingGivenOrDeclinedStartsTheCountOfMissionsAnew) {
    int& missions = Hub().GetSettings().MissionCompletedCountSinceLastReviewGameDialogPrompted;
    for (const auto answer : {&ZRRating::SetUserHasRated, &ZRRating::OnUserDeclinedToRate}) {
        missions = 9;
        (ZRRating::GetInstance().*answer)();
        EXPECT_EQ(missions, 0);
    }
    Hub().LoadGame(true);
    ZRRating::GetInstance().OnUserDeclinedToRate();
    EXPECT_EQ(Hub().GetSettings().PlayerDeclinedToRateGameCount, 1) << "another game's answers do not count";
}
