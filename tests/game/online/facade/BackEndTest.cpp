/*
 * Plays the game against a simulated server and checks what the back end facade makes of logins,
 * server settings, the server's time, scores, friends, timed events and rewards. Most tests go the
 * same way: faults are queued under the name of a call, the game asks, the world is played for
 * some seconds, and the outcome is read from the facade. A queued fault is used up by the call it
 * is meant for, so several tests look at whether it is still there to learn if a call was made.
 * The reward tests at the end put a small fake in place of the facade and drive the reward manager
 * by hand, step by step.
 */
#include "game/online/facade/BackEnd.h"

#include <fmt/format.h>

#include "engine/platform/Preferences.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/multiplayer/FriendsListPanel.h"
#include "game/liveops/multiplayer/UIScreen_Multiplayer_SelectOpponent.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEndDebug.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/online/server/GameServer.h"
#include "game/screens/knight/customisation/KnightProfile.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/services/platform/ZRNotificationVariants.h"
#include "game/services/simulated/SimulatedNotifications.h"
#include "game/services/simulated/SimulatedService.h"
#include "game/services/simulated/SimulatedServices.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/FullDisk.h"
#include "tests/support/OnlineGame.h"
#include "tests/support/SessionLines.h"

namespace back_end_test {

using Kind = ServerFault::Kind;

using Online = OnlineGame;

// Three stages follow each other: blocked for want of progress and without a client, logged in
// once HB01 is reached, and logged in again after a restart. The user ID carried across the
// restart proves that the second login found the same account and did not open a new one.
TEST_F(Online, ThePlayerIsLoggedInAsSoonAsEventsOpenAndStaysTheSameAfterARestart) {
    Open("");
    world.Play(3);
    EXPECT_EQ(NManager::GetActivationStatus(), NakamaActivationStatus::Blocked_FromProgress);
    EXPECT_FALSE(NManager::IsInstantiated()) << "a new player is not in touch with any server";

    Reach("HB01");
    Facade().UpdateBackEndSupported(false, false);
    EXPECT_FALSE(Facade().IsNakamaLockedOut());
    // A login does not yet bring the time, which comes with an answer of its own, so both are
    // awaited together.
    ASSERT_TRUE(world.PlayUntil([] { return BackEnd::IfLoggedIn() && Facade().IsSyncedTimeValid(); }, 5));
    const std::string userID = Facade().NakamaUserID();
    EXPECT_FALSE(userID.empty());
    ASSERT_TRUE(world.PlayUntil([] { return Facade().GetPlayerFriendsEntry() != nullptr; }, 5));
    // The addresses are compared, not the contents: the player's own entry is the first element of
    // the friends list itself. Only a count above one therefore means that there is a friend
    // besides the player.
    EXPECT_EQ(Facade().GetPlayerFriendsEntry(), &Facade().GetFriends().GetFriends().front());
    EXPECT_EQ(Facade().GetPlayerFriendsEntry()->strUID, userID);
    EXPECT_GT(Facade().GetFriends().GetNumFriends(), 1);

    SaveAndRestart();
    Open("");
    ASSERT_TRUE(world.PlayUntil([] { return BackEnd::IfLoggedIn() != nullptr; }, 5));
    EXPECT_EQ(Facade().NakamaUserID(), userID);
}

TEST_F(Online, WhoLeavesTheGamesServiceIsLoggedOutAndComesBackToTheSameAccount) {
    LogIn();
    const std::string userID = Facade().NakamaUserID();
    ZRGPGServicesManager::GetInstance().SignOut();
    world.Play(1);
    EXPECT_FALSE(BackEnd::IfLoggedIn());
    EXPECT_EQ(Facade().GetCurrentLoginType(), NakamaLoginType::None);
    // Zero means that the player's own entry has gone too, not just those of the friends.
    EXPECT_EQ(Facade().GetFriends().GetNumFriends(), 0);

    ZRGPGServicesManager::GetInstance().Authenticate(true);
    ASSERT_TRUE(world.PlayUntil([] { return BackEnd::IfLoggedIn() != nullptr; }, 5));
    EXPECT_EQ(Facade().NakamaUserID(), userID);
}

TEST_F(Online, ALoginCountsForTheServiceThatItCameFromWhateverHasHappenedSince) {
    GameServerClient::Start();
    // The login through the games service gets its answer only after 15 seconds, which leaves time
    // for the one through Facebook to begin one second later and to overlap with it.
    Faults().Arrange({.call = "AuthenticateEmail", .kind = Kind::Slow, .seconds = 15});
    Open();
    world.Play(1);
    SimulatedServices::Find("social")->Order("accept", 0);
    ZRFacebook::Login();  // while the one through the games service is under way, which is given up later
    ASSERT_TRUE(world.PlayUntil([] { return BackEnd::IfLoggedIn() != nullptr; }, 60));
    EXPECT_EQ(Facade().GetCurrentLoginType(), NakamaLoginType::Facebook);

    // The games service is still signed in, so the game has to fall back on it by itself; nothing
    // here asks for a new login.
    ZRFacebook::Logout();
    ASSERT_TRUE(world.PlayUntil([] { return Facade().GetCurrentLoginType() == NakamaLoginType::Google; }, 30));
    // The answer takes five seconds, but the player signs out about one second after asking. It
    // thus arrives for a service that has been left, and the 30 seconds played below give it ample
    // time to do so. It must not log anybody in.
    Faults().Arrange({.call = "AuthenticateEmail", .kind = Kind::Slow, .seconds = 5});
    ZRGPGServicesManager::GetInstance().SignOut();
    world.Play(1);
    ZRGPGServicesManager::GetInstance().Authenticate(true);
    world.Play(1);
    ZRGPGServicesManager::GetInstance().SignOut();  // before the answer to this login
    world.Play(30);
    EXPECT_FALSE(BackEnd::IfLoggedIn());
}

TEST_F(Online, AClockThatIsSetBackDoesNotHoldUpTheNextTryToLogIn) {
    GameServerClient::Start();
    Faults().Arrange({.call = "AuthenticateEmail", .kind = Kind::Refused});
    Open();
    world.Play(2);
    EXPECT_FALSE(BackEnd::IfLoggedIn());
    // The clock jumps back a whole day after the refusal. If the next try were bound to a moment
    // of that clock, it would now lie a day ahead and the 30 seconds would pass without a login.
    Pass(TimeSpan::FromDays(-1));
    EXPECT_TRUE(world.PlayUntil([] { return BackEnd::IfLoggedIn() != nullptr; }, 30));
    world.TakeErrors();
}

TEST_F(Online, ATokenOfTheFormerServiceHoldsTheLoginBackForTenSeconds) {
    // The token has to be in the preferences before the game opens, because the login would
    // otherwise start without the delay.
    Preferences::SetString("gamesparks.authtoken", "old");
    Open();
    // Stops half a second short of the ten, and the wait below allows five more, so the login has
    // to fall between 9.5 and 14.5 seconds.
    world.Play(9.5f);
    EXPECT_FALSE(BackEnd::IfLoggedIn());
    EXPECT_TRUE(world.PlayUntil([] { return BackEnd::IfLoggedIn() != nullptr; }, 5));
}

TEST_F(Online, TheFirstSignInAtTheSocialNetworkIsPaidFor) {
    LogIn();
    SimulatedServices::Find("social")->Order("accept", 0);
    const int before = Profile().GetCurrency(ECurrencyType::Hard);
    // Both rounds expect the same balance. With 100 before and an incentive of 20, say, it is 120
    // after the first sign-in and still 120 after the second, not 140.
    for (int i = 0; i < 2; ++i) {
        ZRFacebook::Login();
        ASSERT_TRUE(world.PlayUntil([] { return ZRFacebook::IsLoggedIn(); }, 5));
        world.Play(1);
        EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Hard), before + Tuning().FacebookIncentiveHardCurrency);
        ZRFacebook::Logout();
        world.Play(1);
    }
}

TEST_F(Online, AnAccountWithoutANamedKnightGetsANumberAndKeepsIt) {
    LogIn();
    world.Play(3);
    const std::string name = Facade().NakamaDisplayName();
    // The last six characters are the number, which cannot be known beforehand, so they are cut
    // off and the rest is compared. For a name shorter than six the subtraction wraps round and
    // substr gives the whole name, so nothing is thrown.
    EXPECT_EQ(name.substr(0, name.size() - 6), GameDataPlayer::GetDefaultKnightName() + " #");
    // Two full intervals make sure that the regular check has run at least once and has left the
    // number alone.
    world.Play(2 * BackEnd::USER_NAME_UPGRADE_CHECK_TIME);
    EXPECT_EQ(Facade().NakamaDisplayName(), name);
    Profile().SetKnightName("Odo");
    // One second more than the interval, so that a check falls after the change of name wherever
    // in its interval the game was.
    world.Play(BackEnd::USER_NAME_UPGRADE_CHECK_TIME + 1);
    EXPECT_EQ(Facade().NakamaDisplayName(), "Odo");
}

TEST_F(Online, TheLeaderboardsCountAsSynchronisedOnceTheServerHasAnswered) {
    GameServerClient::Start();
    // Enough lost answers are queued to cover the tries that fall into the 40 seconds below. Those
    // left over are taken out again before the second login, which would otherwise run into them.
    for (int i = 0; i < 5; ++i) Faults().Arrange({.call = "SyncLeaderboards", .kind = Kind::Lost});
    LogIn();
    world.Play(40);
    EXPECT_FALSE(world.TakeErrors().empty());
    EXPECT_FALSE(Profile().HasSyncedLeaderboards());

    while (Faults().Take("SyncLeaderboards").kind != Kind::None) continue;
    ZRGPGServicesManager::GetInstance().SignOut();
    world.Play(1);
    // The new login sends the leaderboards again, and now an answer comes back.
    ZRGPGServicesManager::GetInstance().Authenticate(true);
    EXPECT_TRUE(world.PlayUntil([] { return Profile().HasSyncedLeaderboards(); }, 10));
}

TEST_F(Online, LeaderboardsThatTheServerRefusedAreNotSynchronised) {
    GameServerClient::Start();
    // Unlike the lost answers in the test above, a refusal does come back from the server. The
    // flag must tell the two kinds of answer apart and stay off for this one.
    Faults().Arrange({.call = "SyncLeaderboards", .kind = Kind::Refused});
    LogIn();
    world.Play(5);
    world.TakeErrors();
    EXPECT_FALSE(Profile().HasSyncedLeaderboards());
}

TEST_F(Online, ALoginWithoutAnAnswerIsTriedAgainAfterTenSecondsAndThenLater) {
    GameServerClient::Start();
    Faults().SetOffline(true);
    Open();
    // A minute offline uses up the early retry after ten seconds, and the pause between tries has
    // grown since. That is why the wait after the connection returns is 130 seconds and not ten.
    world.Play(60);
    EXPECT_FALSE(BackEnd::IfLoggedIn());
    world.TakeErrors();
    Faults().SetOffline(false);
    EXPECT_TRUE(world.PlayUntil([] { return BackEnd::IfLoggedIn() != nullptr; }, 130));
}

TEST_F(Online, TheSettingsSayWhetherTheServerMayBeUsed) {
    Open();
    // Each row is blocked for a reason of its own, and the last is free of them all. "5.0" lacks a
    // third part and is no valid version, 99.0.0 asks for a newer client than this one, and a
    // server at 5.0.1 while clients need 5.0.0 counts as maintenance.
    const struct {
        const char *active, *server, *required;
        NakamaActivationStatus status;
    } cases[] = {
        {"false", "5.0.0", "5.0.0", NakamaActivationStatus::Blocked_FromServerSettings},
        {"true", "5.0", "5.0.0", NakamaActivationStatus::Blocked_InvalidVersionOrNoServerSettings},
        {"true", "99.0.0", "99.0.0", NakamaActivationStatus::Blocked_ClientTooOld},
        {"true", "5.0.1", "5.0.0", NakamaActivationStatus::Blocked_ServerMaintenance},
        {"true", "5.0.0", "5.0.0", NakamaActivationStatus::Active},
    };
    // One second lies below the least interval and is raised to two minutes, as checked further
    // down, while the hour for the friends list is above it and stays as given.
    ServerSettingsInterface::Set("KnightProfile.RefreshTimeSpan", "0:0:1");
    ServerSettingsInterface::Set("FriendsList.RefreshTimeSpan", "1:0:0");
    for (const auto& [active, server, required, status] : cases) {
        ServerSettingsInterface::Set("GameSparks.Active", active);
        ServerSettingsInterface::Set("GameSparks.ServerVersion", server);
        ServerSettingsInterface::Set("GameSparks.RequiredClientVersion", required);
        // The status is judged from the three settings together, so they are all in place before
        // this call.
        Facade().UpdateBackEndSupported(false, false);
        EXPECT_EQ(NManager::GetActivationStatus(), status) << active << " " << server << " " << required;
    }
    EXPECT_EQ(Facade().GetRefreshInterval(RefreshInterval::KnightProfile), TimeSpan(0, 2, 0)) << "the least";
    EXPECT_EQ(Facade().GetRefreshInterval(RefreshInterval::FriendsList), TimeSpan(1, 0, 0));
    // The last row has left the status active, so nothing but the ban can block now. It takes
    // effect with the flag itself, without another call to UpdateBackEndSupported().
    ServerSettingsInterface::Set("Nakama.BlockBannedUsers", "true");
    Facade().FlagAsBanned();
    EXPECT_EQ(NManager::GetActivationStatus(), NakamaActivationStatus::Blocked_FromBeingBanned);
}

TEST_F(Online, WithABrokenSettingsTextTheServerStaysClosed) {
    // The element is well formed, but the JSON in its attribute ends right after a colon and
    // cannot be parsed. The file is added before Open() so that the game starts with it.
    world.AddFile("data/ServerSettings.asset", R"(<ZRServerSettings m_LocalConfigOverride='{"GameSparks.Active": '/>)");
    Open();
    EXPECT_FALSE(ServerSettingsInterface::HasValidSettings());
    // The broken text names this very key. A fallback of true can be told from the false that a
    // half-read setting might give.
    EXPECT_TRUE(ServerSettingsInterface::GetBool("GameSparks.Active", true)) << "every look-up gives its fallback";
    EXPECT_TRUE(ServerSettingsInterface::GetCheckStatus().starts_with("(Download failed"));
    EXPECT_FALSE(NManager::IsInstantiated());
    EXPECT_TRUE(Facade().IsNakamaLockedOut());
}

TEST_F(Online, TheSettingsOfTheReleaseCountAsNewHoweverOftenTheyAreProcessed) {
    Open();
    // A status with this beginning belongs to settings that were accepted. Rejected ones read
    // "(Download failed", as in the tests before and after.
    EXPECT_TRUE(ServerSettingsInterface::GetCheckStatus().starts_with("(Next Check in"));
    EXPECT_EQ(ServerSettingsInterface::GetActiveAnalyticsSystems().size(), 2u);
    // The fallbacks here are false and an empty time span, so a key missing from the release's
    // settings would be noticed instead of passing by its default.
    for (const char* open : {"DailyRewards.Enabled", "Sharing.PhotoSharing"})
        EXPECT_TRUE(ServerSettingsInterface::GetBool(open, false)) << open;
    EXPECT_EQ(ServerSettingsInterface::GetTimeSpan("FreeSupplyDrops.EpicTimeSpan", {}), TimeSpan(96, 0, 0));
}

TEST_F(Online, SettingsThatCountAsOldAreRetriedEverLater) {
    // The forced flag makes the settings count as old, so each Init() below is one more failed
    // download. The pauses before the next try go 1, 1, 2 and 4 seconds.
    world.AddFile("data/ServerSettings.asset", R"(<ZRServerSettings m_forceLoadCachedSettings="true"
        m_LocalConfigOverride='{\"Analytics.ActiveSystems\": {\"d\": \"UGS,,nothing,appsflyer,ugs\"}}'/>)");
    for (const char* due : {"#1 due in 00:00:01", "#2 due in 00:00:01", "#3 due in 00:00:02", "#4 due in 00:00:04"}) {
        ServerSettingsInterface::Init();
        EXPECT_EQ(ServerSettingsInterface::GetCheckStatus(), fmt::format("(Download failed, Retry {})", due));
    }
    using enum Analytics::AnalyticsSystems;
    // Five entries shrink to two: the empty and the unknown one are dropped, and "UGS" and "ugs"
    // are the same system whatever their case. It comes second here although it stands first in
    // the text.
    EXPECT_EQ(ServerSettingsInterface::GetActiveAnalyticsSystems(), (std::vector{appsflyer, ugs}));
}

TEST_F(Online, ALostTimeIsAskedForAgainAndUntilThenTheDevicesClockHolds) {
    GameServerClient::Start();
    // With the server five hours ahead, the lead measured by the lambda below shows which clock is
    // in force: close to zero it is the device's, close to five hours the server's.
    GameServer::GetInstance()->MoveClock(TimeSpan(5, 0, 0));
    // The first request gets no answer and the second a text that is no time, so the third is the
    // earliest that can succeed. The 20 seconds played below are too short for that.
    Faults().Arrange({.call = "GetTime", .kind = Kind::Lost});
    Faults().Arrange({.call = "GetTime", .kind = Kind::Garbled, .text = R"({"utc":"soon"})"});
    LogIn();
    const auto ahead = [] { return BackEndTime::GetCurrentSyncedUTCTime() - DateTime::UtcNow(); };
    world.Play(20);
    EXPECT_FALSE(Facade().IsSyncedTimeValid());
    EXPECT_LT(ahead(), TimeSpan(0, 0, 1));
    world.TakeErrors();
    ASSERT_TRUE(world.PlayUntil([] { return Facade().IsSyncedTimeValid(); }, 120));
    world.TakeErrors();
    // The lead is reckoned between UTC times, so a change of zone must not move it to four or six
    // hours. The bounds leave a minute either way for the time played.
    WallClock::SetZoneOffset(std::chrono::hours(1));  // summer time begins
    EXPECT_GT(ahead(), TimeSpan(4, 59, 0));
    EXPECT_LT(ahead(), TimeSpan(5, 1, 0));
    ZRNotificationsAndroid notifications;
    // The moment is given by the server's clock, so the delay has to be reckoned by that clock
    // too. Against the device's clock it would come to five hours and a minute, 18060 seconds
    // instead of 60.
    notifications.CreateNotification("", "", "", "", BackEndTime::GetCurrentSyncedUTCTime().AddMinutes(1), {}, "Forge");
    const auto& pending = dynamic_cast<SimulatedNotifications&>(NotificationScheduler::Instance()).Pending();
    ASSERT_FALSE(pending.empty());
    EXPECT_EQ(pending.back().delay, 60) << "a wrong clock does not put it off";

    // Pausing gives up the server's time at once and leaves the device's clock in force; resuming
    // fetches it anew within two seconds.
    Facade().OnApplicationPaused();
    EXPECT_LT(ahead(), TimeSpan(0, 0, 1));
    Facade().OnApplicationResumed();
    world.Play(2);
    EXPECT_GT(ahead(), TimeSpan(4, 59, 0));

    // The answer would take one second, but two hours go by between question and answer. Nobody
    // can tell at which point of that span the server read its clock, so the answer is not used,
    // and the time is valid again only after another request.
    Faults().Arrange({.call = "GetTime", .kind = Kind::Slow, .seconds = 1});
    Facade().CheckTime();
    world.Step(2);
    Pass(TimeSpan(2, 0, 0));  // the game is put aside, and then finds the answer
    world.Play(2);
    EXPECT_FALSE(Facade().IsSyncedTimeValid());
    ASSERT_TRUE(world.PlayUntil([] { return Facade().IsSyncedTimeValid(); }, 40));
    EXPECT_GT(ahead(), TimeSpan(4, 59, 0));
}

TEST_F(Online, AScoreWithoutAnAnswerIsSentAgainAndAnAnsweredOneIsNot) {
    LogIn();
    // PostScore() is given nothing but the number, so the level and challenge that it belongs to
    // have to be selected first.
    Hub().SetSelectedLevelByID("RS02");
    Hub().SetSelectedChallenge(Level("RS02").GetChallenges()[0].get());
    const auto arrange = [](Kind kind) {
        Faults().Arrange({.call = "PostScoreWithFriendPush", .kind = kind, .text = R"({"score":50000})"});
    };
    // Traced through: the first sending does not reach the server, the second loses its answer,
    // and the third receives the text above, which counts as an answer. The refusal queued after
    // that is still there a minute later, so there was no fourth.
    arrange(Kind::NotReached);
    arrange(Kind::Lost);
    arrange(Kind::Garbled);
    Facade().PostScore(50'000);
    world.Play(60);
    world.TakeErrors();
    arrange(Kind::Refused);
    world.Play(60);
    EXPECT_EQ(Faults().Take("PostScoreWithFriendPush").kind, Kind::Refused) << "sent a third time, and no more";

    // The same trick the other way round: this refusal must be gone afterwards, because the next
    // login sends the leaderboards and uses it up.
    Faults().Arrange({.call = "SyncLeaderboards", .kind = Kind::Refused});
    ZRGPGServicesManager::GetInstance().SignOut();
    world.Play(1);
    ZRGPGServicesManager::GetInstance().Authenticate(true);
    world.Play(10);
    world.TakeErrors();
    EXPECT_EQ(Faults().Take("SyncLeaderboards").kind, Kind::None) << "the next login did not send it along";
}

TEST_F(Online, AnEventsScoreIsSentAgainAlsoWhenTheQuestionAfterItWasAnswered) {
    LogIn();
    world.Play(3);
    const int index = Hub().GetPeriodicChallengeCollection().GetChallengeByID("DailyChallenge")->ChallengeIndex();
    int best = 0;
    const auto send = [&](int score) {
        Facade().RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(
            "DailyChallenge", index, [&best](int counted, int, int, int) { best = counted; }, score);
    };
    // The fault strikes the first request, the one that carries the score. The second carries none
    // and is answered, but that must not pass for a receipt of the first: best becomes 50000 only
    // when the score has been sent again.
    Faults().Arrange({.call = "GetPCRankAndTierAndParticipantCountAndOptionallyPostScore",
                      .kind = Kind::Refused,
                      .text = "timeout"});
    send(50'000);
    send(-1);
    EXPECT_TRUE(world.PlayUntil([&] { return best == 50'000; }, 10));
}

TEST_F(Online, AFriendsRowOnABoardShowsWhatIsKnownOfThem) {
    LogIn();
    world.Play(3);
    ASSERT_GT(Facade().GetFriends().GetNumFriends(), 1);
    // The player's own entry is the first, and the list has more than one, so the last is a real
    // friend. The reference points into the list and shows in the row what was changed here.
    BackEndFriend& known = Facade().GetFriends().GetFriends().back();
    // Differs from the level 3 in the server's answer, so the row reveals which of the two sources
    // it uses.
    known.iLevel = 99;
    Faults().Arrange(
        {.call = "LeaderboardDataRequest",
         .kind = Kind::Garbled,
         .text = fmt::format(R"({{"data":[{{"userId":"{}","userName":"Nettle","level":3}}]}})", known.strUID)});
    LeaderboardUsers rows;
    Facade().RequestLeaderboardData("RS01_Story", "", "", 50, LeaderboardView::Friends,
                                    [&](const LeaderboardUsers& given) { rows = given; });
    world.Step(3);
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_EQ(rows[0].strDisplayName, known.strFacebookName) << "not the knight's name, which the server tells";
    EXPECT_TRUE(rows[0].bIsFriend);
    EXPECT_EQ(rows[0].iLevel, 99);
    EXPECT_TRUE(rows[0].texAvatar) << "at least the plain picture";
}

TEST_F(Online, AKnightThatDoesNotComeLeavesTheLastOneInPlace) {
    LogIn();
    using enum BackEnd::KnightProfileState;
    // The state has to be Waiting within the call itself, before any step is played, also when a
    // profile from an earlier request is at hand.
    const auto ask = [&] {
        Facade().RequestKnightProfile("rival-007", {});
        EXPECT_EQ(Facade().GetDownloadedKnightProfileState(), Waiting);
    };
    ask();
    world.Step(3);
    ASSERT_EQ(Facade().GetDownloadedKnightProfileState(), Success);
    const auto profile = Facade().GetDownloadedKnightProfile();
    Faults().Arrange({.call = "RequestKnightProfile", .kind = Kind::Refused});
    ask();
    world.Step(3);
    EXPECT_EQ(Facade().GetDownloadedKnightProfileState(), Failure);
    // The same pointer as before: a failure changes the state but does not touch the knight that
    // was downloaded earlier.
    EXPECT_EQ(Facade().GetDownloadedKnightProfile(), profile);
    ask();
    // Clears while the request is still under way. Its answer comes during the steps that follow
    // and must neither change the state nor bring a profile back.
    Facade().ClearDownloadedKnightProfile();
    world.Step(3);
    EXPECT_EQ(Facade().GetDownloadedKnightProfileState(), Idle) << "whoever had asked is gone";
    EXPECT_FALSE(Facade().GetDownloadedKnightProfile());
}

TEST_F(Online, AKnightThatComesAfterItsListWasLeftDoesNotOpenAtTheNextVisit) {
    LogIn();
    world.Load(R"(<object name="List"><Canvas/><FriendsListPanel m_listEntryTemplate="Row" m_listEntryParent="Rows"/>
        <template src="profiles/FriendRow" name="Row" active="false"/><object name="Rows" rect="fill"/></object>)");
    world.Step();
    auto& list = world.Get<FriendsListPanel>("List");
    list.OnEntryTapped("rival-007");
    // The list is switched off between its question and the answer, and on again after it. If it
    // still felt responsible for the request, it would take the profile now and the state would no
    // longer be Success.
    list.Object().SetActive(false);
    world.Step(3);
    list.Object().SetActive(true);
    list.ProcessKnightProfileRequests();
    EXPECT_EQ(Facade().GetDownloadedKnightProfileState(), BackEnd::KnightProfileState::Success) << "the list took it";
}

TEST_F(Online, AKnightThatComesAsItsPageIsLeftDoesNotOpen) {
    LogIn();
    PlayLines(
        "set player past HB02 \n scene FrontEnd \n wait screen Home \n go to screen Multiplayer_SelectOpponent \n "
        "wait object Cards/Second/Chosen active \n wait 3");
    UIScreen_Multiplayer_SelectOpponent::GetInstance()->OnTapOnPlayerKnight();
    ASSERT_EQ(Facade().GetDownloadedKnightProfileState(), BackEnd::KnightProfileState::Waiting);
    UIActions::GoToPreviousScreen();
    // The answer is handed over directly, so that it falls into the very moment in which the page
    // is being left. Home has to remain the screen afterwards.
    Facade().OnRecieveKnightProfile(
        std::make_shared<KnightProfile>(std::make_shared<KnightState>(), KnightProfileStats(), NData()));
    PlayLines("wait 2 \n expect screen Home");
}

TEST_F(Online, OthersMeetTheKnightOfTheCloudsGameAsSoonAsItIsTaken) {
    LogIn();
    world.Play(3);
    Hub().SaveGameNow();
    // The cloud's copy is made from the game just saved, so taking it changes nothing but the fact
    // that it was taken.
    Store().LoadMemoryStreamIntoCloudData(*Store().ConvertKeyValueDataToMemoryStream());
    // Serves as a marker: sending the profile uses it up, and Take() then finds nothing.
    Faults().Arrange({.call = "SendKnightProfile", .kind = Kind::Refused});
    Hub().OnSetUseCloudData(true);
    world.Play(1);
    EXPECT_EQ(Faults().Take("SendKnightProfile").kind, Kind::None) << "it was not sent";
}

TEST_F(Online, AnEventThatTheServerOpensLastsUntilItsTimeAlsoAfterARestart) {
    LogIn();
    using enum NakamaSalesManager::TimedEventTypes;
    // One refresh asks three times. The answers for i = 0 and 1 are empty objects, and the one for
    // i = 2 holds the event, made of a fixed beginning and the members passed in.
    const auto tell = [&](std::string_view members) {
        for (int i = 0; i < 3; ++i)  // it is asked about sales first
            Faults().Arrange({.call = "RequestDecisionPoint",
                              .kind = Kind::Garbled,
                              .text = i < 2 ? "{}" : fmt::format(R"({{"textHeader":"x","event":"1",{}}})", members)});
        NakamaSalesManager::RefreshSalesData();
        world.Play(2);
    };
    // Counts from the device's UTC time and writes it in the format that the manager reads;
    // negative hours give an end that is already past.
    const auto inAnHour = [](int hours) {
        return DateTime::UtcNow().AddHours(hours).ToString(NakamaSalesManager::c_dateFormat);
    };
    const auto isOn = [](auto type) { return NakamaSalesManager::IsServerTimedEventActive(type); };
    world.Play(3);

    tell(fmt::format(R"("eventName":"nothing","endDate":"{}")", inAnHour(2)));
    tell(fmt::format(R"("eventName":"XJPhotoComp","endDate":"{}")", inAnHour(-2)));
    EXPECT_FALSE(isOn(XJPhotoComp) || isOn(XJPhotoCompAR));
    // Case does not matter in the name, but the whole of it does: XJPhotoCompAR begins with the
    // same letters and stays off.
    tell(fmt::format(R"("eventName":"xjphotocomp","endDate":"{}")", inAnHour(2)));
    EXPECT_TRUE(isOn(XJPhotoComp));
    EXPECT_FALSE(isOn(XJPhotoCompAR));
    tell(fmt::format(R"("eventName":"XJPhotoComp","endDate":"{}")", inAnHour(20)));
    // The end was set two hours ahead, and the announcement above asks for twenty. Less than three
    // hours left shows that the first end stands.
    TimeSpan left;
    NakamaSalesManager::IsServerTimedEventActive(XJPhotoComp, &left);
    EXPECT_LT(left, TimeSpan(3, 0, 0)) << "a running event is not made longer";
    tell(fmt::format(R"("eventName":"XJPhotoCompAR","endDate":"{}","unlockMission":"hb02")", inAnHour(2)));
    EXPECT_FALSE(isOn(XJPhotoCompAR)) << "its mission is still locked";

    // Of the event's two hours one goes by with the restart and the other after it, so it is still
    // on at the first look and over at the second.
    SaveAndRestart(TimeSpan(1, 0, 0));
    EXPECT_TRUE(isOn(XJPhotoComp));
    Pass(TimeSpan(1, 0, 0));
    EXPECT_FALSE(isOn(XJPhotoComp));
}

TEST_F(Online, TheTestersOverlayShowsNamesAsTheyWereTyped) {
    LogIn();
    world.Load(R"(<object name="Debug" layer="UI"><Canvas/><BackEndDebug m_label="Text"/>
        <template src="ui/Text" name="Text"/></object>)");
    // Holds a markup tag and a format placeholder, which a label or a formatter would swallow or
    // replace if the name were not treated as plain text.
    Profile().SetKnightName("<b>{0}");
    Facade().CheckForUserNameUpdate(false);
    world.Play(1);
    const TextLabel& label = world.Get<TextLabel>("/Debug/Text");
    EXPECT_EQ(label.ShownText(), "");
    BackEndDebug::ShowBackEndDebug() = true;
    world.Step(2);
    EXPECT_NE(label.ShownText().find("GS Display Name: <b>{0}\n"), std::string::npos) << label.ShownText();
}

TEST(ServerMessages, LinesHaveAKeyAndAValueThatMayHoldColons) {
    // The flag says whether the whole text was sound, the lines what was kept of it. Blanks are
    // trimmed, empty lines skipped, and the first colon divides, so " b :2:3 " gives b and "2:3".
    // A line without a value or a colon is left out and reading goes on, but a repeated key ends
    // it, which is why b is missing in the last row.
    const struct {
        const char* text;
        bool good;
        NakamaSalesManager::Message lines;
    } cases[] = {
        {"", true, {}},
        {"a: 1\n\n b :2:3 \n", true, {{"a", "1"}, {"b", "2:3"}}},
        {"a:\nb:2", false, {{"b", "2"}}},
        {"none\nb:2", false, {{"b", "2"}}},
        {"a:1\na:2\nb:3", false, {{"a", "1"}}},
    };
    for (const auto& [text, good, lines] : cases) {
        // Starts with an old entry to show that the former contents go in each case, even for an
        // empty text.
        NakamaSalesManager::Message read{{"old", "x"}};
        EXPECT_EQ(NakamaSalesManager::TryParseTSON(text, read), good) << text;
        EXPECT_EQ(read, lines) << text;
    }
    // A date needs its time of day as well.
    EXPECT_FALSE(NakamaSalesManager::TryParseDateTime("2026-01-02"));
    EXPECT_EQ(NakamaSalesManager::TryParseDateTime("2026-01-02 03:04:05"), DateTime(2026, 1, 2, 3, 4, 5));
}

TEST_F(Online, AFriendsDefeatIsToldUnlessItsMissionHasNoSuchChallenge) {
    world.Load(
        R"(<object name="Toasts"><ZRUINotificationManager m_externallyReferencedNotifications="UIScoreBeatNotification"/>
            <object name="UIScoreBeatNotification" active="false"><UIScoreBeatNotification/></object></object>)");
    BackEndFriends friends;
    friends.OnFriendsReceived({*NData::Parse(R"({"userId":"ana"})")});
    const std::pair<const char*, bool> cases[] = {
        {"RS01_Nothing", false}, {"RS01_Story", true}, {"PC_STR_DAILY", true}};
    for (const auto& [challenge, told] : cases) {
        const int before = ZRUINotificationManager::GetQueuedNotificationCount();
        friends.SetScoreBeat("ana", challenge);
        // The popups are asked for twice after one defeat. The first call has to use it up, so the
        // queue grows by one and not by two; the flag is compared as 0 or 1.
        friends.DisplayScoreBeatenPopups();
        friends.DisplayScoreBeatenPopups();
        EXPECT_EQ(ZRUINotificationManager::GetQueuedNotificationCount() - before, told) << challenge;
    }
}

// The server's rewards

struct Rewards : TestGame {
    // Takes the facade's place by merely existing, as the tests never hand it to the manager. It
    // answers within the call, so no time has to be played for it.
    struct Server : FakeBackEnd {
        void RequestPendingRewards(RewardsCallback callback) override { callback(kept); }
        void TryRemovingPendingRewards(const NRewardsData& reward, TextCallback onSuccess,
                                       TextCallback onFail) override {
            // Counted before the refusal, so that requests in vain are seen too.
            ++deletions;
            if (refuses) return onFail("no");
            // Removes all equal entries at once, so a reward that is listed twice needs one
            // deletion.
            std::erase(kept, reward);
            onSuccess("success");
        }
        std::vector<NRewardsData> kept;
        bool refuses = false;
        int deletions = 0;
    };

    static ServerRewardManager& Desk() { return ServerRewardManager::GetInstance(); }
    // What is handed out next, and accepted; empty for nothing.
    std::string Take() {
        // Emptied first, or a reward left from the round before would be taken for a new one when
        // there is nothing to hand out.
        Desk().m_currentPendingRewardBeingCollected = {};
        Desk().StartRewardingProcessNextPendingAward();
        const NRewardsData reward = Desk().m_currentPendingRewardBeingCollected;
        if (reward.ServerRewardUID.empty()) return "";
        // The claim is noted before the server is asked to delete, so that a refusal cannot lead
        // to the reward being given again.
        Desk().FlagCurrentRewardAsUnconfirmedClaimed();
        Desk().TryRemovingPendingRewards(reward);
        Desk().FinishRewardingProcessNextPendingAward();
        return reward.ServerRewardUID;
    }
};

TEST_F(Rewards, EachComesOnceHoweverOftenTheServerRefusesToForgetIt) {
    Hub();
    // Optional, so that this server can be ended before the restart and a new one set up after it.
    std::optional<Server> server;
    server.emplace();
    server->refuses = true;
    // The reward "a" is listed twice but counts once, which makes two pending rewards of three
    // entries.
    server->kept = {{.ServerRewardUID = "a"}, {.ServerRewardUID = "a"}, {.ServerRewardUID = "b"}};
    Desk().RefreshServerRewards();
    EXPECT_EQ(Desk().GetPendingRewardDataCount(), 2);
    EXPECT_EQ(Take(), "a");
    EXPECT_EQ(Take(), "b");

    // Another one waits behind the two. Each of them is only deleted, and once for this list.
    server->kept.push_back({.ServerRewardUID = "c"});
    server->deletions = 0;
    Desk().RefreshServerRewards();
    std::string taken;
    // Ten rounds are more than needed. Those for "a" and "b" only ask for the deletion and give
    // nothing, one hands out "c", and the rest find nothing left, which makes three deletions.
    for (int i = 0; i < 10; ++i) taken += Take();
    EXPECT_EQ(taken, "c");
    EXPECT_EQ(server->deletions, 3);

    // The list dies with the server, so it is copied first.
    const std::vector<NRewardsData> kept = server->kept;
    server.reset();
    SaveAndRestart();
    // The new server does not refuse. The three old rewards are known from the saved game and only
    // deleted, "d" alone is handed out, and the list ends up empty.
    server.emplace();
    server->kept = kept;
    server->kept.push_back({.ServerRewardUID = "d"});
    Desk().RefreshServerRewards();
    taken.clear();
    for (int i = 0; i < 10; ++i) taken += Take();
    EXPECT_EQ(taken, "d");
    EXPECT_TRUE(server->kept.empty());
    Hub().SaveGameNow();
    EXPECT_EQ(Store().GetString("ServerRewards.unconfirmedPendingRewardClaimedUID"), "");
}

TEST_F(Rewards, TheServerKeepsARewardUntilItIsSaved) {
    Hub().SaveGameNow();
    Server server;
    server.kept = {{.ServerRewardUID = "a"}};
    Desk().RefreshServerRewards();
    Desk().StartRewardingProcessNextPendingAward();
    {
        // The disk is full until the end of this block, so the save below fails. If the server
        // forgot the reward now, a game that ended here would have lost it on both sides; hence no
        // deletion in ten rounds.
        const FullDisk disk;
        Desk().FlagCurrentRewardAsUnconfirmedClaimed();
        Hub().SaveGameNow();
        Desk().FinishRewardingProcessNextPendingAward();
        Desk().RefreshServerRewards();
        for (int i = 0; i < 10; ++i, world.Play(1)) Desk().StartRewardingProcessNextPendingAward();
    }
    EXPECT_EQ(server.deletions, 0);
    EXPECT_FALSE(world.TakeErrors().empty()) << "the disk was not full";
    // With room on the disk again the claim gets saved within this time, and the next round may
    // ask for the deletion.
    world.Play(10);
    Desk().StartRewardingProcessNextPendingAward();
    EXPECT_EQ(server.deletions, 1);
    EXPECT_TRUE(Store().GetString("ServerRewards.unconfirmedPendingRewardClaimedUID").find("a") != std::string::npos);
}

TEST_F(Rewards, AClaimIsForgottenWithTheServersListAndStillNotGivenTwice) {
    Hub();
    Server server;
    server.refuses = true;  // or so it says
    server.kept = {{.ServerRewardUID = "a"}, {.ServerRewardUID = "b"}};
    Desk().RefreshServerRewards();
    EXPECT_EQ(Take(), "a");
    // The server said no to the deletion, and yet "a" is missing from its next list. The noted
    // claim has then served its purpose and leaves the saved game.
    server.kept = {{.ServerRewardUID = "b"}};
    Desk().RefreshServerRewards();
    Hub().SaveGameNow();
    EXPECT_EQ(Store().GetString("ServerRewards.unconfirmedPendingRewardClaimedUID"), "");

    server.kept = {{.ServerRewardUID = "a"}, {.ServerRewardUID = "b"}};
    Desk().RefreshServerRewards();
    // The reward "a" is back in the list though its claim is no longer stored. The running game
    // still knows it, so the first round gives nothing and the second goes on to "b".
    EXPECT_EQ(Take(), "");
    EXPECT_EQ(Take(), "b");
}

}  // namespace back_end_test
