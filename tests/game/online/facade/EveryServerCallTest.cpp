/*
 * Puts the calls that the game makes to its server through late, lost, refused, torn and damaged
 * answers, and checks that the same call works again afterwards. A table says for each call how
 * the game asks, how a good outcome is recognised and what a failure has to lead to; the tests
 * walk through it, each with its own kind of trouble. They watch two things: a string to which the
 * callbacks add a plus or a minus, and the log, from which a listener counts sendings and answers
 * by call and keeps the latest answer. The last test does the same for the ways to log in.
 */
#include <fmt/format.h>

#include <limits>
#include <map>

#include "engine/core/Log.h"
#include "engine/core/Signal.h"
#include "game/foundation/data/JsonValue.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/dailyrewards/ZRDailyRewardsList.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/online/server/ServerCall.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/services/platform/ZRNotifications.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "tests/support/OnlineGame.h"
#include "tests/support/SavesInMemory.h"

namespace every_server_call_test {

using Kind = ServerFault::Kind;

// All that the game asks of its server, and all that can go wrong on the way.
class EveryServerCall : private SavesInMemory, public OnlineGame {
protected:
    // Decides what the failure test demands: a minus from the callback, a second sending without
    // being asked, or nothing except that the next request works.
    enum class Failure {
        Told,      // to whoever waits for the answer
        Mended,    // the game asks again by itself when there was no answer
        Forgotten  // nobody waits; the next occasion will do
    };
    struct Call {
        const char* id;
        Failure failure;
        std::function<void()> ask;     // as the game does
        std::function<bool()> isWell;  // once there was a good answer; none: nothing comes of it
    };

    void SetUp() override {
        // Time is moved before the login, so that what the login fetches already belongs to that
        // day.
        Pass(TimeSpan(5, 0, 0, 0));  // to a Saturday, when there is a sale
        LogIn();
        Hub().SetSelectedLevelByID("RS02");
        // The row for PostScoreWithFriendPush passes only a number, so the challenge has to be
        // chosen here.
        Hub().SetSelectedChallenge(Level("RS02").GetChallenges()[0].get());
        ZRNotifications::GetInstance().SetCachedDeviceToken("token");
        // Lets the calls that follow a login run their course, so that they do not use up faults
        // which a test arranges for its own.
        world.Play(3);
    }
    void TearDown() override { world.TakeErrors(); }  // the log tells of each failure

    static NManager& Client() { return *NManager::GetInstance(); }
    static PeriodicChallengeCollection& Events() { return Hub().GetPeriodicChallengeCollection(); }

    // Notes of an answer whether it brought what was asked for or word of a failure.
    struct Listener {
        // Which branch applies is settled at compile time by the type of the answer: with empty(),
        // as texts and lists have it, a plus means that there is something in it; anything else is
        // a plus when it converts to true, as a set pointer does.
        void operator()(const auto& answer) const {
            if constexpr (requires { answer.empty(); })
                heard += answer.empty() ? '-' : '+';
            else
                heard += answer ? '+' : '-';
        }
        // A reference, so that the copies kept inside callbacks all write to the one string of the
        // fixture.
        std::string& heard;
    };

    void Ask(const Call& call) {
        // Marks from earlier requests must not count for this one. Tests that want to keep them
        // call ask() directly.
        heard.clear();
        call.ask();
    }
    // The order matters: a row without a check holds an empty function, and calling that would
    // throw.
    bool IsWell(const Call& call) const { return !call.isWell || call.isWell(); }
    // Whatever has happened, the next time all is as it should be.
    void ExpectGoodAnswer(const Call& call) {
        // Counts answers in the log, because many calls have no callback. One more than before is
        // required as well as a good state, which might be left over from an earlier answer.
        const int before = received[call.id];
        Ask(call);
        EXPECT_TRUE(world.PlayUntil([&] { return received[call.id] > before && IsWell(call); }, 2))
            << call.id << " heard " << heard;
    }

    // Raised at each use, so that a name differs from the last one sent and a score beats it.
    int score = 50'000;
    std::string heard;
    const Listener hear{heard};
    // Has to stand before the table, which copies it: members are initialised in the order of
    // their declaration. Only the last mark counts, so a failure followed by success is well.
    const std::function<bool()> kHeard = [this] { return heard.ends_with('+'); };

    // The names must be those of the calls as the server knows them, since faults, log and table
    // are matched by them.
    const std::vector<Call> kCalls = {
        {"GetTime", Failure::Mended, [] { Facade().CheckTime(); }, [] { return Facade().IsSyncedTimeValid(); }},
        {"ChangeUserDetailsRequest", Failure::Forgotten,
         [this] {
             Profile().SetKnightName(fmt::format("Odo {}", ++score));
             Facade().CheckForUserNameUpdate(false);
         },
         [] { return Facade().NakamaDisplayName() == Profile().GetKnightName(); }},
        {"SendKnightProfile", Failure::Forgotten, [] { Facade().SendKnightProfileNow(); }, {}},
        {"RequestKnightProfile", Failure::Told, [this] { Facade().RequestKnightProfile("rival-007", hear); }, kHeard},
        {"GetFriends", Failure::Forgotten, [] { Facade().GetFriends().GetFriendsList(); },
         [] { return Facade().GetFriends().GetNumFriends() > 8; }},
        {"PostScoreWithFriendPush", Failure::Mended, [this] { Facade().PostScore(++score); }, {}},
        {"SyncLeaderboards", Failure::Forgotten, [] { Facade().SyncLeaderboards(); }, {}},
        {"LeaderboardDataRequest", Failure::Told,
         [this] { Facade().RequestLeaderboardData("RS01_Story", "", "", 3, LeaderboardView::Global, hear); }, kHeard},
        {"AroundMeLeaderboardRequest", Failure::Told,
         [this] { Facade().RequestLeaderboardData("RS01_Story", "", "", 3, LeaderboardView::MyScore, hear); }, kHeard},
        {"GetAllPeriodicChallenges", Failure::Forgotten, [] { Events().RefreshWithAllAvailablePeriodicChallenges(); },
         [] {
             const auto event = Events().GetChallengeByID("DailyChallenge");
             return event && event->IsChallengeEnterable();
         }},
        {"GetPCStateSpecificDate", Failure::Forgotten,
         [this] { Facade().GetPCStateForSpecificDate("DailyChallenge", 77, hear); }, kHeard},
        {"GetPCRankAndTierAndParticipantCountAndOptionallyPostScore", Failure::Mended,
         [this] {
             Facade().RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(
                 "DailyChallenge", Events().GetChallengeByID("DailyChallenge")->ChallengeIndex(),
                 [this](int, int rank, int, int) { hear(rank > 0); }, ++score);
         },
         kHeard},
        {"GetMultiplayerOpponentList", Failure::Told,
         [this] { Facade().RequestMultiplayerOpponentList(hear, {.playerWargearScore = 500}); }, kHeard},
        {"ReportInvalidOpponents", Failure::Forgotten, [] { Facade().ReportInvalidOpponents({"rival-007"}); }, {}},
        {"StartMultiplayerMatch",
         Failure::Forgotten,
         [] { Facade().StartMultiplayerMatch({.opponent = {.GSPlayerID = "rival-007"}}); },
         {}},
        {"StopMultiplayerMatch", Failure::Told,
         [this] {
             // A match must be running before it can be stopped, so one is started first. The
             // fault is still aimed at the stop, and only that one leaves a mark.
             Facade().StartMultiplayerMatch({.opponent = {.GSPlayerID = "rival-007"}});
             Facade().StopMultiplayerMatch("rival-007", true, [this](const auto& change, const std::string& error) {
                 // Good means a change and no error text; the listener gets the two as a single
                 // bool.
                 hear(change && error.empty());
             });
         },
         kHeard},
        {"GetMultiplayerMatchHistory", Failure::Told, [this] { Facade().RequestMultiplayerMatchHistory(hear); },
         kHeard},
        {"GetValourCrateData", Failure::Told, [this] { Facade().RequestValourCrateData(hear); }, kHeard},
        {"RequestPendingRewards", Failure::Forgotten, [] { ServerRewardManager::GetInstance().RefreshServerRewards(); },
         [] { return ServerRewardManager::GetInstance().GetPendingRewardDataCount() > 0; }},
        {"RequestRemovePendingRewards", Failure::Told,
         [this] {
             // The first request removes the only reward of this name, so later ones may hear a
             // minus from a server that is in order. For this reason the check is content with any
             // mark.
             Facade().TryRemovingPendingRewards(
                 {.ServerRewardUID = "welcome"}, [this](const auto&) { hear(true); },
                 [this](const auto&) { hear(false); });
         },
         [this] { return !heard.empty(); }},  // there is but one to remove
        {"CheckDailyReward", Failure::Forgotten, [this] { Client().CheckDailyRewards(hear, 1, 0); }, kHeard},
        {"ClaimDailyReturnReward", Failure::Told, [this] { Client().ClaimDailyRewardFromServer(hear, true, false); },
         kHeard},
        {"CheckMonthlyPassReward", Failure::Forgotten, [] { Client().CheckMonthlyPassRewards(); }, {}},
        {"RequestDecisionPoint", Failure::Forgotten, [] { NakamaSalesManager::RefreshSalesData(); },
         [] { return IAPSaleManager::GetInstance().GetCurrentBroadSale() != nullptr; }},
        {"SetLastClientVersion", Failure::Forgotten, [] { Client().SetClientVersion("5.0.0"); }, {}},
        {"SetVIPLevel", Failure::Forgotten, [] { Facade().UpdateVIPLevel(); }, {}},
        {"SetPlayerLanguage", Failure::Forgotten, [] { Client().SetPlayerLanguage("German"); }, {}},
        {"PushRegistrationRequest", Failure::Forgotten, [] { Facade().SendPushRegistrationRequest(); }, {}},
        {"ScheduleFBNotif", Failure::Forgotten, [] { Client().SendFBNotificationEvent("", "", 1); }, {}},
        {"TestEventCompleted", Failure::Forgotten, [] { Facade().MarkTestEventCompleted(); }, {}},
        {"z_DebugClearDailyRewards", Failure::Forgotten, [] { Client().ResetDailyRewardValuesOnServer(); }, {}},
        {"AddSupportReward", Failure::Forgotten, [] { Facade().AddSupportRewards("me", {"Prize_Gold_40"}, ""); }, {}},
    };

    // What passes between the two, as the log tells it.
    std::map<std::string, int, std::less<>> sent, received;   // by call
    std::map<std::string, std::string, std::less<>> answers;  // the latest
    // Declared last and so destroyed first: the listener writes to the maps above and must not
    // outlive them.
    Subscription listening = Log::Listen([this](const Log::Entry& entry) {
        constexpr std::string_view kSending = "Sending ", kReceived = "Received response ", kType = " T TYPE: ";
        const std::string_view text = entry.message;
        // Takes the name between the given beginning and the first colon. In "Sending GetTime:"
        // the colon is at 15 and the beginning has 8 characters, which leaves the 7 of "GetTime".
        const auto idAfter = [&](std::string_view start) {
            return std::string(text.substr(start.size(), text.find(':') - start.size()));
        };
        if (text.starts_with(kSending)) ++sent[idAfter(kSending)];
        if (!text.starts_with(kReceived)) return;
        const std::string id = idAfter(kReceived);
        // The answer runs from the first colon to the last type mark. The last is sought because
        // the answer itself might contain the same words.
        const size_t begin = text.find(':') + 1;
        answers[id] = text.substr(begin, text.rfind(kType) - begin);
        ++received[id];
    });
};

TEST_F(EveryServerCall, ArrivesLateAndOutOfOrder) {
    // Guards the table: a function that the server offers and no row tries makes the test fail
    // here.
    for (const auto functions : {AccountCalls(), BoardCalls(), EventCalls(), MatchCalls(), RewardCalls(), SaleCalls()})
        for (const ServerFunction& function : functions)
            EXPECT_TRUE(std::ranges::count(kCalls, function.id, &Call::id)) << function.id << " is not tried";

    for (const Call& call : kCalls) {
        SCOPED_TRACE(call.id);
        // Two seconds on the way: nothing may be heard after 1.9, and the good answer has to be
        // there at 2.2.
        Faults().Arrange({.call = call.id, .kind = Kind::Slow, .seconds = 2});
        Ask(call);
        world.Play(1.9f);
        EXPECT_EQ(heard, "");
        world.Play(0.3f);
        EXPECT_TRUE(IsWell(call)) << heard;
        EXPECT_EQ(heard.find('-'), std::string::npos);

        // The first request is answered after two seconds and the second after one, so the answers
        // change places. The state has to be good after both.
        for (const float seconds : {2.f, 1.f})
            Faults().Arrange({.call = call.id, .kind = Kind::Slow, .seconds = seconds});
        Ask(call);
        call.ask();
        world.Play(2.2f);
        EXPECT_TRUE(IsWell(call)) << heard;
    }
}

TEST_F(EveryServerCall, FailsWithoutAnybodyWaitingForEver) {
    // Those that the game knows, and another.
    constexpr const char* kCodes[] = {"timeout",
                                      "Wrong_Challenge_Index",
                                      "Player_Not_In_Leaderboard",
                                      "Leaderboard_Empty",
                                      "Leaderboard_Not_Found",
                                      "No_Periodic_Challenge_With_Given_ID",
                                      "User_Banned",
                                      "match_challenge_index_mismatch",
                                      "no_active_matches_found",
                                      "PendingReward_UID_Not_Found",
                                      "Incorrect_UserID",
                                      "Unexpected_Not_Able_To_Delete_Record",
                                      "no_such_code"};
    for (const Call& call : kCalls) {
        ExpectGoodAnswer(call);
        // The real answer, as the log had it, is the material for the torn and the doubled one
        // below.
        const std::string good = answers[call.id];
        std::vector<ServerFault> faults = {{.kind = Kind::Lost}, {.kind = Kind::NotReached}};
        for (const char* code : kCodes) faults.push_back({.kind = Kind::Refused, .text = code});
        // In turn: nothing at all, a page that is not JSON, a list instead of an object, an object
        // without members, an answer cut off halfway and two run together.
        for (const std::string& text : {std::string(), std::string("<html>Bad gateway</html>"), std::string("[]"),
                                        std::string("{}"), good.substr(0, good.size() / 2), good + good})
            faults.push_back({.kind = Kind::Garbled, .text = text});

        for (ServerFault& fault : faults) {
            SCOPED_TRACE(fmt::format("{}, fault {} {}", call.id, static_cast<int>(fault.kind), fault.text));
            fault.call = call.id;
            Faults().Arrange(fault);
            // Taken before asking, as the request itself already counts as one sending.
            const int sentBefore = sent[call.id];
            Ask(call);
            // Whether the server has given an answer that the game accepts as one. A refusal with
            // "User_Banned" is such an answer and need not be repeated; "timeout", a list or torn
            // text is not, and a call that mends itself has to go out again.
            const bool isAnswered =
                fault.text == "{}" || (fault.kind == Kind::Refused && fault.text != std::string_view("timeout"));
            // A lost answer can only be noticed by waiting for it, which takes up to half a
            // minute; the other faults show at once.
            const float patience = fault.kind == Kind::Lost ? 31 : 0.1f;
            if (call.failure == Failure::Told) {
                world.PlayUntil([&] { return !heard.empty(); }, patience);
                // A match result that says nothing is one that changes nothing.
                EXPECT_EQ(heard, fault.text == "{}" && call.id == std::string_view("StopMultiplayerMatch") ? "+" : "-");
            } else if (call.failure == Failure::Mended && !isAnswered) {
                // With 4 sendings before, the request makes it 5, and only a sixth, which the game
                // sends by itself, satisfies the condition. The further 31 seconds are for the
                // pause before that retry.
                EXPECT_TRUE(
                    world.PlayUntil([&] { return sent[call.id] > sentBefore + 1 && IsWell(call); }, patience + 31));
            } else {
                world.Play(patience);
            }
            // Demanded of all three kinds of failure: none may leave the call blocked, for
            // instance by a request that counts as still under way.
            ExpectGoodAnswer(call);
        }
    }
    // None of the refusals, "User_Banned" among them, may have ended the login.
    EXPECT_TRUE(Facade().IsNakamaLoggedIn());
}

// The value with itself and each value within it replaced in turn by one of every other kind. Of a list the first
// element stands for all, and the others go.
void Damage(const JsonValue& root, JsonValue& value, const std::function<void(const JsonValue& damaged)>& visit) {
    // Besides each type there are values at the edges: numbers beyond 32 bits on both sides, the
    // largest of 64 bits, a huge negative fraction, and digits in a text that overflow 64 bits.
    static const JsonValue kKinds[] = {{},
                                       {true},
                                       {int64_t{0}},
                                       {int64_t{-1} << 40},
                                       {std::numeric_limits<int64_t>::max()},
                                       {1.5},
                                       {-1e300},
                                       {"x"},
                                       {"99999999999999999999"},
                                       {JsonValue::List{}},
                                       {JsonValue::Object{}}};
    // The value is a part of the root, and at first the root itself, so whatever is put in its
    // place shows up in the root that is visited.
    JsonValue whole = std::exchange(value, {});
    for (const JsonValue& kind : kKinds) {
        value = kind;
        visit(root);
    }
    // Put back before going deeper, so that only one place is damaged at a time. With 11 kinds an
    // object with a single number in it is visited 22 times: 11 for the object and 11 for the
    // number.
    value = std::move(whole);
    if (auto* members = std::get_if<JsonValue::Object>(&value.value))
        for (auto& [name, member] : *members) Damage(root, member, visit);
    if (auto* list = std::get_if<JsonValue::List>(&value.value); list && !list->empty()) {
        // Shortens the caller's own list for good; the later visits see one element. An empty list
        // is skipped above, as it has no front.
        list->resize(1);
        Damage(root, list->front(), visit);
    }
}

TEST_F(EveryServerCall, MayBringAnyDamage) {
    for (const Call& call : kCalls) {
        ExpectGoodAnswer(call);
        std::optional<JsonValue> answer = JsonValue::Parse(answers[call.id]);
        ASSERT_TRUE(answer) << call.id;
        Damage(*answer, *answer, [&](const JsonValue& damaged) {
            SCOPED_TRACE(damaged.ToJson().substr(0, 2000));
            Faults().Arrange({.call = call.id, .kind = Kind::Garbled, .text = damaged.ToJson()});
            Ask(call);
            world.Step(3);
            // Nothing is asked of the outcome except that the game goes on. This check makes sure
            // that the damaged answer was really fetched and does not wait for the next round.
            EXPECT_EQ(Faults().Take(call.id).kind, Kind::None) << "it was not asked for";
        });
        ExpectGoodAnswer(call);
    }
    EXPECT_TRUE(Facade().IsNakamaLoggedIn());
    // Values from damaged answers may have got into the saved game, which has to load all the
    // same.
    SaveAndRestart();
}

TEST_F(EveryServerCall, MayBeAnsweredWhenWhoeverAskedIsGone) {
    // Leaves every call of the table waiting for an answer two seconds away; the single step sends
    // them off.
    const auto askAll = [this] {
        for (const Call& call : kCalls) {
            Faults().Arrange({.call = call.id, .kind = Kind::Slow, .seconds = 2});
            call.ask();
        }
        world.Step();
    };
    askAll();
    ZRGPGServicesManager::GetInstance().SignOut();
    // All answers arrive in this time, the friends list among them, but the player has signed out.
    // It must not fill the list again.
    world.Play(5);
    EXPECT_FALSE(BackEnd::IfLoggedIn());
    EXPECT_EQ(Facade().GetFriends().GetNumFriends(), 0);
    ZRGPGServicesManager::GetInstance().Authenticate(true);
    ASSERT_TRUE(world.PlayUntil([] { return BackEnd::IfLoggedIn() != nullptr; }, 5));
    for (const Call& call : kCalls) ExpectGoodAnswer(call);

    askAll();
    // The client and the facade go while their answers are still on the way. Three seconds outlast
    // the delay of two, so the answers come in with neither of them there.
    Client().Object().Destroy();
    Facade().Object().Destroy();
    world.Play(3);
    EXPECT_FALSE(BackEnd::GetInstance());

    SaveAndRestart();
    LogIn();
    world.Play(3);
    // Once more with everything under way, and this time the whole game ends.
    askAll();
    SaveAndRestart();
}

TEST_F(EveryServerCall, IsPrecededByALoginThatWorksInTheEnd) {
    constexpr const char* kWaysIn[] = {"AuthenticateDevice", "AuthenticateEmail", "AuthenticateGoogle",
                                       "UpdateAccount"};
    const ServerFault kFaults[] = {{.kind = Kind::Slow, .seconds = 12},  // when the attempt has been given up
                                   {.kind = Kind::Lost},
                                   {.kind = Kind::NotReached},
                                   {.kind = Kind::Refused, .text = "401"}};
    const std::string userID = Facade().NakamaUserID();
    for (const char* call : kWaysIn)
        for (ServerFault fault : kFaults) {
            SCOPED_TRACE(fmt::format("{}, fault {}", call, static_cast<int>(fault.kind)));
            ZRGPGServicesManager::GetInstance().SignOut();
            // Each round has to start logged out, or there would be no login for the fault to
            // strike.
            ASSERT_TRUE(world.PlayUntil([] { return !BackEnd::IfLoggedIn(); }, 1));
            fault.call = call;
            Faults().Arrange(fault);
            ZRGPGServicesManager::GetInstance().Authenticate(true);
            ASSERT_TRUE(world.PlayUntil([] { return BackEnd::IfLoggedIn() != nullptr; }, 60));
            world.Play(35);  // until the last late answer has come
            EXPECT_TRUE(BackEnd::IfLoggedIn());
            // A way in that failed must not end in a new account.
            EXPECT_EQ(Facade().NakamaUserID(), userID);
            // The first row asks for the time, which is enough to show that the new session can be
            // used.
            ExpectGoodAnswer(kCalls.front());
        }
}

}  // namespace every_server_call_test
