/*
 * Drives NManager against a fake server and records what the game is told. A test makes a request,
 * which waits in server.calls, then answers it by name, and the callbacks write lines into one
 * shared list that the test takes and compares. Most tests run a table of answers, from complete
 * through damaged to lost, to pin down which of them still reach the caller and in what form.
 * Others leave two requests waiting at once to show which answer counts.
 */
#include "game/online/calls/NManager.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <chrono>

#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/dailyrewards/ZRDailyRewardsList.h"
#include "game/online/calls/NLogEventRequest.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/transport/NakamaConnector.h"
#include "game/screens/knight/customisation/KnightProfile.h"
#include "game/services/platform/GamesService.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "tests/support/FakeGameServer.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

namespace nmanager_test {

using Lines = std::vector<std::string>;
// Null stands for an answer that never came. It differs from "", which is an answer that arrived
// but holds nothing.
constexpr const char* kLost = nullptr;

// A player who is already logged in when the test body starts. The three callbacks given to Init
// write into the same list as the handlers of the tests, so the order in which the game hears
// things is checked as well.
struct Client : TestGame {
    Client() {
        NManager::Init(
            {}, {}, [this](std::string_view type) { Hear("timed out " + std::string(type)); },
            [this](int score) { Hear("posted " + std::to_string(score)); },
            [this](int score) { Hear("prevented " + std::to_string(score)); }, {});
        Manager().SetIsSupported(true);
        LogIn();
    }
    static NManager& Manager() { return *NManager::GetInstance(); }
    // Logs in as the user "me", a name the leaderboard test relies on. A login is followed by a
    // ChangeUserDetailsRequest, which is answered here too; otherwise it would stay at the front
    // of server.calls and Payload would return it instead of the call under test.
    void LogIn() {
        Manager().FacebookConnectionRequest("token", {}, {});
        server.AnswerLogin("facebook", "me");
        server.Answer("ChangeUserDetailsRequest", "{}");
    }
    void Hear(std::string what) { heard.push_back(std::move(what)); }
    // Taking empties the list, so each check sees just what was heard since the one before.
    Lines TakeHeard() { return std::exchange(heard, {}); }

    // What the game hears of one answer. A lost or damaged one also stands in the log.
    Lines Hears(std::string_view id, const char* answer) {
        server.Answer(id, answer ? std::optional<std::string>(answer) : std::nullopt);
        // The log is emptied here, so a test that counts errors has to reply to the call directly
        // instead of going through Hears.
        world.TakeErrors();
        return TakeHeard();
    }
    // The oldest call still waiting. An answered call leaves the list, and at() throws when none
    // is left, so this has to be read before the answer is given.
    std::string Payload() { return server.calls.at(0).payload; }

    FakeGameServer server;
    Lines heard;
};

// One row of a table. The answer is a borrowed pointer, so text built at run time must live in a
// named string for as long as the table does. In heard, {} means that no callback ran at all,
// while {""} means that one ran and had nothing to show.
struct Reply {
    const char* answer;
    Lines heard;
};

// Builds the knightState text that the fake answers carry: an item in every worn slot, then level
// and name. The level matters to the opponents' test, which compares it with the level stated
// beside the knight.
std::string KnightText(int level, std::string name = "Odo") {
    KnightState state;
    for (const ItemSlot slot : kWornSlots)
        state.GetSlot(slot).PopulateFromItem(MakeItem(WargearDatabase::FindItemDef(slot)->subType, 1));
    state.m_level = level;
    state.m_knightName = std::move(name);
    return state.SerialiseAsBase64EncodedXML();
}

TEST_F(Client, ACallIsOneObjectInTheOrderOfSetting) {
    NRequestData data;
    data.AddNumber("a", 1);
    NLogEventRequest request("Any");
    request.SetEventAttribute("z", "\"ü").SetEventAttribute("none", nullptr).SetEventAttribute("flag", true);
    request.SetEventAttribute("list", std::vector<std::string>()).SetEventAttribute("data", data);
    // Members keep the order of the calls above and not that of the alphabet. Nested data goes out
    // twice, as the BaseData object and as the same members in text under JSON.
    EXPECT_EQ(request._payload(),
              R"({"z":"\"ü","none":null,"flag":true,"list":[],"data":{"BaseData":{"a":1},"JSON":"{ \"a\": 1}"}})");
    // "z" was set in the first call, and a second setting of a key is refused rather than
    // replacing the value.
    EXPECT_THROW(request.SetEventAttribute("z", 1), std::invalid_argument);

    const auto hear = [this](const char* what) {
        return [this, what](const NTypedResponse* reply) { Hear(what + (reply ? reply->JSONString() : " none")); };
    };
    // With a single handler, success and failure both arrive there, failure as a null reply. With
    // two, as below, the second one gets the null.
    NLogEventRequest("Empty").Send<NTypedResponse>(hear("one"));
    EXPECT_EQ(server.calls.back().payload, "{}");
    EXPECT_EQ(Hears("Empty", "{}"), Lines{"one{ }"});
    // "[]" is valid JSON but not an object, so it counts as a failure just like a lost, empty or
    // cut-off answer.
    for (const char* unusable : {kLost, "[]", "", "{"}) {
        request.Send(hear("good"), hear("bad"));
        EXPECT_EQ(Hears("Any", unusable), Lines{"bad none"});
    }
    request.Send(hear("good"), hear("bad"));
    // An error member does not make an answer unusable at this level: it goes to the first
    // handler, and telling errors apart is left to the caller. The text differs in spacing because
    // JSONString writes the object anew.
    EXPECT_EQ(Hears("Any", R"({"error":{}})"), Lines{R"(good{ "error": {}})"});
    request.Send<NPushRegistrationResponse>([this](const auto*) { Hear("push"); });
    EXPECT_EQ(Hears("Any", "{}"), Lines());

    // A request without a name is not sent. It leaves one error in the log and its handler is not
    // called, which is why the last check of this test hears a single line.
    NLogEventRequest().Send<NTypedResponse>(hear("nothing"));
    EXPECT_EQ(world.TakeErrors().size(), 1u);
    // Without a session the handler gets its null during Send itself, with no answer from the
    // server needed.
    NakamaConnector::SetSession({});
    request.Send<NTypedResponse>(hear("logged out"));
    EXPECT_EQ(TakeHeard(), Lines{"logged out none"});
}

TEST_F(Client, ALoginThatTheServerHasEndedIsOver) {
    EXPECT_TRUE(Manager().IsLoggedIn());
    Manager().CheckMonthlyPassRewards();
    // Answered directly and not through Hears, so that the error stays in the log to be counted.
    // The sessionEnded flag then takes away both the login and the authentication.
    server.calls.at(0).reply({.error = "gone", .sessionEnded = true});
    EXPECT_EQ(world.TakeErrors().size(), 1u);
    EXPECT_FALSE(Manager().IsLoggedIn());
    EXPECT_FALSE(Manager().IsAuthenticated());
}

// A phone's, where the player is signed in.
struct SignedInService final : GamesService {
    void Start(const Configuration&) override {}
    // Calls back before returning, so a sign-in is complete as soon as it has been asked for.
    void SignIn(std::function<void(bool success)> onDone) override { onDone(true); }
    void SignOut() override {}
    bool IsSignedIn() const override { return true; }
    std::string PlayerID() const override { return "player-7"; }
    std::string PlayerName() const override { return "Odo"; }
    std::shared_ptr<Texture> PlayerPicture() const override { return nullptr; }
    std::string ServerAuthCode() const override { return knowsServer ? "code" : ""; }
    std::string IDToken() const override { return "id-token"; }
    bool ShowsUnlocks() const override { return false; }
    void ReportProgress(std::string_view, float) override {}
    void IncrementAchievement(std::string_view, int) override {}
    void PostScore(std::string_view, int64_t) override {}
    void ShowAchievements() override {}
    void ShowLeaderboards(std::string_view) override {}

    // Cleared to leave ServerAuthCode empty while IDToken still has a value, as the last login of
    // the test needs.
    bool knowsServer = true;
};

TEST_F(Client, AnAccountIsOpenedByItsNameUntilTheGamesServiceOpensIt) {
    SignedInService service;
    ZRGPGServicesManager::GetInstance().Initialise({});
    world.Step();
    const auto hear = [this](const char* what) {
        return [this, what](const NAuthenticationResponse* response) { Hear(response ? what : "failure"); };
    };
    const auto logIn = [&] {
        Manager().UsernamePasswordAuthenticationRequest(hear("in"), hear("out"), "odo", {}, "", false);
    };
    logIn();
    EXPECT_FALSE(Manager().IsLoggedIn());
    EXPECT_EQ(server.logins.at(0).credentials,
              "odo@players.invalid F29F48FB286814A7ACB0F21834775EC8D0C97DD78108D38506666C9E29DB285C");
    // The email login is enough to be logged in. A google login follows it by itself, and when
    // that one fails the failure is reported but the email login stays in force.
    server.AnswerLogin("email", "odo");
    EXPECT_EQ(TakeHeard(), Lines{"in"});
    EXPECT_EQ(Manager().UserID(), "odo");
    server.AnswerLogin("google", "");
    EXPECT_EQ(TakeHeard(), Lines{"failure"});
    EXPECT_TRUE(Manager().IsLoggedIn());

    logIn();
    server.AnswerLogin("email", "odo");
    server.AnswerLogin("google", "odo");
    // Both logins succeed this time and the handler runs for each, so a caller must cope with
    // being told twice.
    EXPECT_EQ(TakeHeard(), (Lines{"in", "in"}));
    EXPECT_TRUE(Manager().IsLoggedIn());

    // Two good logins do not close the way by name yet. That happens when the server has answered
    // the call that carries newPassword; before then the player could still need the old way in.
    EXPECT_FALSE(Hub().GetSettings().BlockUsernamePasswordAuth);
    ASSERT_NE(server.calls.back().payload.find("newPassword"), std::string::npos);
    server.calls.back().reply({.value = "{}"});
    EXPECT_TRUE(Hub().GetSettings().BlockUsernamePasswordAuth);
    EXPECT_EQ(Hub().GetSettings().GPIDOnAccountUpgrade, "player-7");
    // The name is now blocked, so the same request starts with google and the ID token. There is
    // no email login to fall back on, and a failure leaves the player logged out, although he was
    // logged in before.
    logIn();
    EXPECT_EQ(server.logins.at(0).kind + server.logins.at(0).credentials, "googleid-token");
    server.AnswerLogin("google", "");
    EXPECT_EQ(TakeHeard(), Lines{"failure"});
    EXPECT_FALSE(Manager().IsLoggedIn());
    service.knowsServer = false;
    // With no server code the request fails at once, without a login being answered, even though
    // there is an ID token.
    logIn();
    EXPECT_EQ(TakeHeard(), Lines{"failure"});
}

TEST_F(Client, TheServerKeepsTheNameThatWasAskedForLast) {
    // The first name is sent at once and the others wait. "Odo #2" replaces "Odo #1" in the wait,
    // so the middle name is never sent.
    for (const char* name : {"Odo", "Odo #1", "Odo #2"}) Manager().RequestChangeDisplayName(name);
    ASSERT_EQ(server.calls.size(), 1u) << "two on their way could arrive in any order";
    EXPECT_EQ(Payload(), R"({"displayName":"Odo"})");
    // Losing the first answer must not block the queue: the waiting name goes out all the same.
    Hears("ChangeUserDetailsRequest", kLost);
    ASSERT_EQ(server.calls.size(), 1u);
    EXPECT_EQ(Payload(), R"({"displayName":"Odo #2"})");
    Hears("ChangeUserDetailsRequest", "{}");
    EXPECT_TRUE(server.calls.empty());
    EXPECT_EQ(Manager().UserDisplayName(), "Odo #2");
}

TEST_F(Client, TheWaitForALoginEndsWithOneOrAfterTenSeconds) {
    // Two rounds, one login before the limit of ten seconds and one after it. Each starts with
    // LogOut because the round before, or the fixture, has logged in.
    for (const float login : {3.f, 20.f}) {
        Manager().LogOut();
        Manager().StartRoutine(NManager::CheckForValidSessionAsync([this](std::string error) { Hear(error); }));
        world.Play(login);
        LogIn();
        // After 3 seconds nothing has been reported yet, since the routine does not notice the
        // login at once. After 20 seconds the timeout has already been heard before the login
        // came.
        EXPECT_EQ(TakeHeard(), login < 10 ? Lines() : Lines{"Timeout has been reached!"});
        world.Play(1.1f);
        // Within about another second the early login is reported as an empty error, which means
        // success. The late one adds nothing, because the routine has ended with its timeout.
        EXPECT_EQ(TakeHeard(), login < 10 ? Lines{""} : Lines());
    }
}

TEST_F(Client, AStatusHasJustChangedOnlyByTheNewestSetting) {
    constexpr auto kActive = NakamaActivationStatus::Active;
    NManager::SetActivationStatus(kActive);
    EXPECT_TRUE(NManager::ActivationStatusHasJustChangedTo(kActive));
    // Setting the same status again makes the old and the new one equal, so it no longer counts as
    // a change, although the status is still Active.
    NManager::SetActivationStatus(kActive);
    EXPECT_FALSE(NManager::ActivationStatusHasJustChangedTo(kActive));
}

TEST_F(Client, AKnightIsShownOrReportedMissingForTheNewestRequestAlone) {
    const auto ask = [this](const char* who) {
        Manager().RequestKnightProfile(who, [this](std::shared_ptr<KnightProfile> profile) {
            Hear(profile
                     ? profile->GetKnightState()->m_knightName + std::to_string(profile->GetProfileStats().m_NumDeaths)
                     : "none");
        });
    };
    // The object is left open on purpose: each variant below adds its own stats, or none, and the
    // closing brace.
    const std::string knight = R"({"knightState":")" + KnightText(5) + '"';
    const std::string good = knight + R"(,"knightStats":{"BaseData":{"deaths":4}}})";
    const std::string withoutStats = knight + "}";
    const std::string damagedStats = knight + R"(,"knightStats":{"BaseData":[]}})";
    // A profile is delivered whole or as null. "Odo4" is the name from the knight and the 4 deaths
    // from the stats; a good knight with missing or damaged stats is reported as "none", just like
    // a lost answer, so the caller is told in every row.
    const Reply cases[] = {
        {good.c_str(), {"Odo4"}},         {withoutStats.c_str(), {"none"}},
        {damagedStats.c_str(), {"none"}}, {R"({"knightState":"%","knightStats":{}})", {"none"}},
        {R"({"error":{}})", {"none"}},    {kLost, {"none"}},
    };
    for (const Reply& c : cases) {
        ask("odo");
        EXPECT_EQ(Hears("RequestKnightProfile", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
    ask("first");
    ask("second");
    // The first answer is perfectly readable but belongs to the replaced request, so its callback
    // is dropped without a word, not even "none".
    EXPECT_EQ(Hears("RequestKnightProfile", good.c_str()), Lines());
    EXPECT_EQ(Hears("RequestKnightProfile", good.c_str()), Lines{"Odo4"});

    Manager().SendKnightProfile("state", 7, 900);
    EXPECT_NE(Payload().find(R"({"knightState":"state","knightStats":{"BaseData":{"patrolMedals":0,)"),
              std::string::npos);
}

TEST_F(Client, AScoreIsPostedUntilTheServerHasAnsweredForIt) {
    const BackEndFriend odo{.strUID = "f1"};
    const auto beaten = [this](const std::string& who, const std::string& where) { Hear(who + " at " + where); };
    // Friends are told of before the score is reported as posted, and an empty ID among them is
    // skipped. A ban flag that is not a boolean counts as a ban, while false does not. If
    // friendsOvertaken cannot be read, the whole answer is treated like a timeout and nothing is
    // reported as posted. An error other than a timeout is heard nowhere.
    const Reply campaign[] = {
        {R"({"score":500,"challengeID":"RS01_Story","friendsOvertaken":["f1","","f2"]})",
         {"f1 at RS01_Story", "f2 at RS01_Story", "posted 500"}},
        {R"({"score":500,"userIsManuallyBanned":"perhaps"})", {"prevented 500"}},
        {R"({"score":500,"userIsManuallyBanned":false})", {"posted 500"}},
        {R"({"score":500,"friendsOvertaken":5})", {"timed out Campaign"}},
        {R"({"error":{"error":"timeout"}})", {"timed out Campaign"}},
        {R"({"error":"else"})", {}},
        {kLost, {"timed out Campaign"}},
    };
    for (const Reply& c : campaign) {
        Manager().PostScore(500, "RS01_Story", 3, {odo}, beaten);
        EXPECT_NE(Payload().find(R"("friends":["f1"],"nameToFriends":[")" + Profile().GetKnightName() + "\"]"),
                  std::string::npos);
        EXPECT_EQ(Hears("PostScoreWithFriendPush", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }

    constexpr const char* kEvent = "GetPCRankAndTierAndParticipantCountAndOptionallyPostScore";
    // "posted" repeats the 50 that was sent, while the ranking shows the server's 70, with -1 for
    // the absent rank and 0 for the absent count. An answer for another challenge still confirms
    // the score but brings no ranking. "prevented" takes its score from the answer: 50 in the
    // third row, and -1 in the fourth, where there is none. Leaderboard_Empty then goes on to
    // report the score as posted.
    const Reply events[] = {
        {R"({"PeriodicChallengeID":"Hunt","score":70,"Tier":2,"friendsOvertaken":["f1"],"notificationPCID":"PC_Hunt"})",
         {"posted 50", "70 -1 2 0", "f1 at PC_Hunt"}},
        {R"({"PeriodicChallengeID":"Other"})", {"posted 50"}},
        {R"({"error":{"PCActionFailed":"Wrong_Challenge_Index"},"score":50})", {"prevented 50"}},
        {R"({"error":{"PCActionFailed":"Leaderboard_Empty"}})", {"prevented -1", "posted 50"}},
        {R"({"error":{"error":"timeout"}})", {"timed out PeriodicChallenge"}},
        {kLost, {"timed out PeriodicChallenge"}},
    };
    const auto ranked = [this](int score, int rank, int tier, int count) {
        Hear(fmt::format("{} {} {} {}", score, rank, tier, count));
    };
    for (const Reply& c : events) {
        Manager().RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore("Hunt", 12, ranked, 50,
                                                                                               {}, beaten);
        EXPECT_EQ(Hears(kEvent, c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
    // A score of -1 is still written into the request, and the empty friends list leaves no member
    // behind.
    Manager().RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore("Hunt", 12, {}, -1, {}, {});
    EXPECT_EQ(Payload(), R"({"PeriodicChallengeID":"Hunt","PeriodicChallengeIndex":12,"Score":-1})");

    Manager().LogOut();
    // The request just above was never answered. It is cleared away so that the check below sees
    // only whether a logged-out PostScore sends something.
    server.calls.clear();
    Manager().PostScore(500, "RS01_Story", 3, {}, {});
    EXPECT_TRUE(server.calls.empty());
}

TEST_F(Client, AnOnlineChallengeNamesItsLevelUnlessItIsAnEvent) {
    // Writes "none" for a missing level, so that it can be told from a level that is present but
    // empty.
    const auto parse = [](const char* id) {
        const NManager::ChallengeIDs ids = NManager::ParseLevelAndChallengeStringIDFromFriendBeaten(id);
        return ids.level.value_or("none") + "|" + ids.challenge;
    };
    // The split is at the first underscore, so the rest of the ID keeps its own: "Kill_2". The
    // prefix PC means an event and gives no level. Without an underscore, or with nothing before
    // it, both parts come back empty.
    EXPECT_EQ(parse("RS01_Kill_2"), "RS01|Kill_2");
    EXPECT_EQ(parse("PC_Hunt"), "none|Hunt");
    for (const char* none : {"RS01", "_Kill", ""}) EXPECT_EQ(parse(none), "|") << none;
}

TEST_F(Client, ABoardShowsThePlayerAsOfNowAndOnlyTheNewestView) {
    // Set so that the player's own row can be recognised: its level has to come from the profile,
    // because the answer below gives none.
    Profile().SetCurrentLevel(9);
    const auto show = [this](const LeaderboardUsers& rows) {
        std::string line;
        for (const LeaderboardUser& row : rows)
            line += fmt::format("{}:{}:{}:{} ", row.strDisplayName, row.iRank, row.iScore, row.iLevel);
        Hear(line);
    };
    const auto ask = [&](LeaderboardView view) {
        Manager().RequestLeaderboardData("LB", "run", "h_1", 15, view, show);
    };
    ask(LeaderboardView::MyScore);
    // The three names are joined with dots into one code. The 15 rows asked for go out as an
    // entryCount of 7 in this view.
    EXPECT_EQ(Payload(), R"({"leaderboardShortCode":"LB.run.h_1","includeLast":1,"entryCount":7})");
    // Xan's rank of 4294967297 is 2^32 + 1 and comes out as 1, the score in quotes is read as 8,
    // and the missing level becomes 1. The null row is left out. The row of "me" has nothing but
    // its ID, so name, rank and score are empty or 0, and the level is the 9 set above.
    EXPECT_EQ(Hears("AroundMeLeaderboardRequest",
                    R"({"data":[{"userId":"x","userName":"Xan","rank":4294967297,"score":"8"},null,{"userId":"me"}]})"),
              Lines{"Xan:1:8:1 :0:0:9 "});
    // Errors, missing or wrongly typed data and a lost answer all end in an empty board, so the
    // view is called in each case and does not go on waiting.
    for (const char* nothing : {R"({"error":{}})", "{}", R"({"data":7})", kLost}) {
        ask(LeaderboardView::Friends);
        EXPECT_EQ(Hears("LeaderboardDataRequest", nothing), Lines{""});
    }
    // The two views use different requests, yet they share one notion of the newest. The late
    // answer for Global holds a row and would otherwise replace the board now on show.
    ask(LeaderboardView::Global);
    ask(LeaderboardView::MyScore);
    EXPECT_EQ(Hears("AroundMeLeaderboardRequest", "{}"), Lines{""});
    EXPECT_EQ(Hears("LeaderboardDataRequest", R"({"data":[{}]})"), Lines());
}

TEST_F(Client, OnlyMissionsWithAStarGoToTheBoards) {
    Manager().SyncLeaderboards();
    EXPECT_TRUE(server.calls.empty());
    // RS02 is reached but not won, so the payload holds a single score, the one for RS01.
    Reach("RS02");
    Win("RS01");
    Manager().SyncLeaderboards([this] { Hear("synchronised"); });
    EXPECT_EQ(Payload().find(R"({"scores":[3000],"leaderboards":["RS01_)"), 0u) << Payload();
    // A lost answer does not run the callback and does not mark the scores as delivered: the next
    // call sends again and is then confirmed.
    EXPECT_EQ(Hears("SyncLeaderboards", kLost), Lines());
    Manager().SyncLeaderboards([this] { Hear("synchronised"); });
    EXPECT_EQ(Hears("SyncLeaderboards", "{}"), Lines{"synchronised"});
}

TEST_F(Client, OpponentsComeWholeOrNotAtAll) {
    // The doubled braces are how fmt writes a single one.
    const auto entry = [](std::string knight, int level) {
        return fmt::format(R"({{"playerID":"x","rankPoints":3,"rank":2,"rankpointWin":9,"rankpointLoss":-4,)"
                           R"("knightState":"{}","KnightLevel":{},"difficulty":"hard"}})",
                           knight, level);
    };
    // Three entries that are complete but differ in their knight. The first matches its stated
    // level. The second states 6 for a knight of level 5; it is kept with the knight's own 5 but
    // has no valid state. The third has an unreadable knight and falls back to an empty name and
    // level 1, which gives "Odo5ok Odo5 1 ".
    const std::string all = fmt::format(R"({{"OpponentList":[{},{},{}]}})", entry(KnightText(5), 5),
                                        entry(KnightText(5), 6), entry("invalid", 5));
    // An entry that lacks members costs the whole list, unlike an entry whose knight alone cannot
    // be read.
    const std::string incomplete = fmt::format(R"({{"OpponentList":[{},{{"playerID":"y"}}]}})", entry("invalid", 5));
    const Reply cases[] = {
        {all.c_str(), {"Odo5ok Odo5 1 "}},
        {R"({"OpponentList":[]})", {""}},
        {incomplete.c_str(), {"none"}},
        {R"({"OpponentList":[5]})", {"none"}},
        {"{}", {"none"}},
        {R"({"error":{}})", {"none"}},
        {kLost, {"none"}},
    };
    for (const Reply& c : cases) {
        Manager().RequestMultiplayerOpponentList(
            [this](std::optional<MultiplayerOpponentList> list) {
                // An empty list is heard as "" and a refused one as "none", so the caller can tell
                // no opponents from no answer.
                std::string line;
                for (const auto& opponent : list.value_or(MultiplayerOpponentList())) {
                    EXPECT_EQ(opponent->Difficulty, EDifficulty::Hard);
                    line += opponent->KnightName + std::to_string(opponent->KnightLevel) +
                            (opponent->HasValidKnightState() ? "ok " : " ");
                }
                Hear(list ? line : "none");
            },
            {});
        EXPECT_EQ(Hears("GetMultiplayerOpponentList", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
    const MultiplayerOpponentData easy{.WargearRating = 9, .RankpointWin = 1},
        hard{.WargearRating = 1, .RankpointWin = 2}, armed{.WargearRating = 5, .RankpointWin = 2};
    const MultiplayerOpponentDifficultyComparer before;
    // More points to win come first, whatever the gear: hard with 2 goes before easy with 1,
    // despite ratings of 1 against 9. On equal points the higher rating leads, so armed with 5
    // goes before hard with 1. Nothing goes before itself, which sorting requires.
    EXPECT_TRUE(before(hard, easy) && before(armed, hard) && !before(easy, easy));
}

TEST_F(Client, AMatchAlwaysEnds) {
    // Each answer calls the handler once, with either a change or an error text. An empty object
    // is a valid result with 0 for the points and medals and 5 for the missing rank. Among the
    // errors custom_error wins over error, an error object without either gives an empty text, and
    // a damaged or lost answer is called "timeout".
    const Reply cases[] = {
        {R"({"newRankPointTotal":120,"differenceFromOldRankPoints":-5,"rank":3,"valourMedalsEarned":7})",
         {"3 120 -5 7"}},
        {"{}", {"5 0 0 0"}},
        {R"({"error":{"error":"a","custom_error":"b"}})", {"b"}},
        {R"({"error":{"error":"a"}})", {"a"}},
        {R"({"error":{}})", {""}},
        {"damaged", {"timeout"}},
        {kLost, {"timeout"}},
    };
    const auto end = [this] {
        Manager().StopMultiplayerMatch(
            "x", true, [this](std::optional<MultiplayerRankPointsChangeData> change, std::string error) {
                Hear(change ? fmt::format("{} {} {} {}", change->Rank, change->NewRankPoints,
                                          change->RankPointDifferenceFromOld, change->ValourMedalsEarnedForMatch)
                            : error);
            });
    };
    for (const Reply& c : cases) {
        end();
        EXPECT_EQ(Hears("StopMultiplayerMatch", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
    HoldMonthlyPass();
    // The pass multiplies the medals: 7 times 1.5 is 10.5, which is handed on as 10. Without the
    // pass the first row of the table kept its 7.
    Tuning().MonthlyPassBonuses.VALMEDALMUL = 1.5f;
    end();
    EXPECT_EQ(Hears("StopMultiplayerMatch", R"({"valourMedalsEarned":7})"), Lines{"5 0 0 10"});
}

TEST_F(Client, TheSeasonsRecordsComeAsFarAsTheyAreComplete) {
    // The second battle lacks most of its members, but this does not cost the first one. Every
    // failure still calls the handler, with an empty history.
    const Reply battles[] = {
        {R"({"multiplayerMatchHistory":[{"MatchVictory":true,"RankPointsChange":4,"OpponentID":"x","OpponentName":"Xan",
             "OpponentLevel":7,"OpponentMPRankPoints":30,"OpponentGearscore":900},{"MatchVictory":true}]})",
         {"Xan900"}},
        {R"({"multiplayerMatchHistory":[]})", {""}},
        {R"({"error":{}})", {""}},
        {kLost, {""}},
    };
    for (const Reply& c : battles) {
        Manager().RequestMultiplayerMatchHistory([this](const std::vector<MultiplayerMatchLog>& history) {
            Hear(history.empty() ? ""
                                 : history.front().OpponentName + std::to_string(history.front().opponentGearScore));
        });
        EXPECT_EQ(Hears("GetMultiplayerMatchHistory", c.answer), c.heard);
    }
    // The second cost, 12, is written down. Costs that are missing, not a list, or contain a 0
    // make the whole offer unusable, so a chest is never shown with a price of nothing.
    const Reply chests[] = {
        {R"({"rewardSetID":"Valour","purchaseCosts":[90,12,60]})", {"Valour12"}},
        {R"({"rewardSetID":"Valour"})", {"none"}},
        {R"({"rewardSetID":"Valour","purchaseCosts":"?"})", {"none"}},
        {R"({"rewardSetID":"Valour","purchaseCosts":[90,0,60]})", {"none"}},
        {kLost, {"none"}},
    };
    for (const Reply& c : chests) {
        Manager().RequestValourCrateData([this](std::optional<ValourCrateData> data) {
            Hear(data ? data->GetRewardID() + std::to_string(data->GetCosts().at(1)) : "none");
        });
        EXPECT_EQ(Hears("GetValourCrateData", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
}

TEST_F(Client, WaitingRewardsAreListedAndADeletionIsAlwaysAnswered) {
    // The seed is the number after the underscore of RewardTimeStampRef, 7 for "s_7", and -1 when
    // there is none; r2 also shows that missing RewardIDs are accepted. An empty list, an entry
    // without its ID and a lost answer leave the handler uncalled, whereas a missing list or an
    // error calls it with no rewards.
    const Reply lists[] = {
        {R"({"RewardDataList":[{"_id":{"$oid":"r1"},"RewardIDs":["A","B"],"RewardTimeStampRef":"s_7"},{"_id":{"$oid":"r2"}}]})",
         {"r1 2 7 1 r2 0 -1 1 "}},
        {R"({"RewardDataList":[]})", {}},
        {R"({"RewardDataList":[{}]})", {}},
        {"{}", {""}},
        {R"({"error":{}})", {""}},
        {kLost, {}},
    };
    for (const Reply& c : lists) {
        Manager().RequestPendingRewards([this](const std::vector<NRewardsData>& rewards) {
            std::string line;
            for (const NRewardsData& r : rewards)
                line += fmt::format("{} {} {} {:d} ", r.ServerRewardUID, r.RewardIDs.size(), r.GetItemGenerationSeed(),
                                    r.isFromPeriodicChallenge);
            Hear(line);
        });
        EXPECT_EQ(Hears("RequestPendingRewards", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
    const std::string unknown = "STR_SERVER_NOT_AVAILABLE_UNKN";
    // Just one of the codes here has a text of its own, which is looked up. All other failures,
    // including a lost answer and an empty error list, are heard as the key held in unknown.
    const Reply deletions[] = {
        {R"({"result":"success"})", {"success"}},
        {R"({"custom_errors":["Incorrect_UserID"]})", {GameText::Get("STR_SERVER_NOT_AVAILABLE_3")}},
        {R"({"custom_errors":["Else"]})", {unknown}},
        {R"({"custom_errors":[]})", {unknown}},
        {R"({"error":{}})", {unknown}},
        {"{}", {unknown}},
        {kLost, {unknown}},
    };
    const auto hear = [this](const std::string& text) { Hear(text); };
    for (const Reply& c : deletions) {
        Manager().TryRemovingPendingRewards({.ServerRewardUID = "r1"}, hear, hear);
        EXPECT_EQ(Payload(), R"({"PendingRewardToRemoveServerUID":"r1"})");
        EXPECT_EQ(Hears("RequestRemovePendingRewards", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
}

TEST_F(Client, ADaysRewardIsOfferedOnceAndAClaimIsAlwaysAnswered) {
    // CurrentIndex counts from 1: index 2 of the list A, B is B. The -1 stands for the missing
    // time until the next day. A list without rewards has nothing for today and is heard as
    // "none", as is an error, but a lost answer is not heard at all.
    const Reply offers[] = {
        {R"({"RewardAvailable_reg":true,"CurrentIndex":2,"FullRewardsList":[{"RewardID":"A"},{"RewardID":"B","Special":true}]})",
         {"1 2 -1 B"}},
        {R"({"RewardAvailable_reg":true,"FullRewardsList":[]})", {"none"}},
        {R"({"error":{}})", {"none"}},
        {kLost, {}},
    };
    for (const Reply& c : offers) {
        Manager().CheckDailyRewards(
            [this](const std::optional<DailyRewardResponse>& r) {
                Hear(r ? fmt::format("{:d} {} {} {}", r->RegRewardIsAvailable, r->IndexOfCurrentReward,
                                     r->SecondsUntilNextDay, r->GetTodaysReward()->RewardID)
                       : "none");
            },
            2, 0);
        EXPECT_EQ(Hears("CheckDailyReward", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
    // A claim needs the flag and no error beside it, so the third row is refused despite its true.
    // Unlike the offer above, a lost claim is answered, with "no".
    const Reply claims[] = {{R"({"ClaimedSuccessfully":true})", {"yes"}},
                            {"{}", {"no"}},
                            {R"({"ClaimedSuccessfully":true,"error":{}})", {"no"}},
                            {kLost, {"no"}}};
    for (const Reply& c : claims) {
        Manager().ClaimDailyRewardFromServer([this](bool claimed) { Hear(claimed ? "yes" : "no"); }, true, false);
        // The two booleans are sent as the numbers 1 and 0.
        EXPECT_EQ(Payload(), R"({"RequestClaimRegular":1,"RequestClaimVIP":0})");
        EXPECT_EQ(Hears("ClaimDailyReturnReward", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
}

TEST_F(Client, ListsOfFriendsAndEventsThatCannotBeReadChangeNothing) {
    const auto count = [this](const std::vector<NData>& records) { Hear(std::to_string(records.size())); };
    // A missing list or an error counts as having no friends and is reported as 0. An entry that
    // is not an object, or a lost answer, is not reported, so the caller keeps what it had.
    const Reply friends[] = {{R"({"friends":[{},{}]})", {"2"}}, {R"({"friends":[]})", {"0"}}, {"{}", {"0"}},
                             {R"({"error":{}})", {"0"}},        {R"({"friends":[5]})", {}},   {kLost, {}}};
    for (const Reply& c : friends) {
        Manager().RequestFriends("", "", "", "", {}, count);
        EXPECT_EQ(Hears("GetFriends", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
    for (int i = 0; i < 2; ++i) Manager().RequestFriends("", "", "", "", {}, count);
    // The first of two waiting answers is outdated by the second request, so the single friend in
    // it is dropped.
    EXPECT_EQ(Hears("GetFriends", R"({"friends":[{}]})"), Lines()) << "who was a friend when it was first asked";
    EXPECT_EQ(Hears("GetFriends", R"({"friends":[{},{}]})"), Lines{"2"});

    // An empty object in place of the list passes for no events. Here a missing list is silent,
    // while a missing friends list above gave 0.
    const Reply events[] = {{R"({"AvailableChallenges":[{}]})", {"1"}},
                            {R"({"AvailableChallenges":{}})", {"0"}},
                            {R"({"AvailableChallenges":"?"})", {}},
                            {"{}", {}},
                            {kLost, {}}};
    for (const Reply& c : events) {
        Manager().RequestAllAvailablePeriodicChallenges(count);
        EXPECT_EQ(Hears("GetAllPeriodicChallenges", c.answer), c.heard) << (c.answer ? c.answer : "lost");
    }
}

TEST_F(Client, ADecisionBringsItsSixMembersAndThenWhateverElseTheServerSays) {
    const auto hear = [this](const NManager::DecisionPoint& decision) {
        std::string line;
        for (const auto& [key, value] : decision) line += key + "=" + value.value_or("none") + " ";
        Hear(line);
    };
    // The six fixed members come first and in their own order, with "none" for the absent ones.
    // The rest follow in the order of the answer, slot before event, without repeating textHeader
    // and endDate. Numbers arrive as text. An error or a lost answer brings no decision.
    const Reply cases[] = {
        {R"({"slot":2,"event":"on","textHeader":"T","endDate":"2026-03-14 09:30:00"})",
         {"textHeader=T decisionPointKey=none saleType=none itemFilter=none endDate=2026-03-14 09:30:00 themeRef=none "
          "slot=2 event=on "}},
        {R"({"error":{}})", {}},
        {kLost, {}},
    };
    for (const Reply& c : cases) {
        Manager().RequestDecisionPoint(hear, "BroadSale");
        EXPECT_EQ(Hears("RequestDecisionPoint", c.answer), c.heard);
    }
    Manager().SendPushRegistrationRequest();  // there is no token
    EXPECT_TRUE(server.calls.empty());
}

TEST_F(Client, ADecisionOfVeryManyMembersIsHeardAtOnce) {
    std::string members;
    // Every member ends in a comma, so the slot added below also closes the object properly.
    for (int i = 0; i < 100'000; ++i) members += fmt::format(R"("m{}":{},)", i, i);
    size_t count = 0;
    Manager().RequestDecisionPoint([&](const auto& decision) { count = decision.size(); }, "BroadSale");
    const auto start = std::chrono::steady_clock::now();
    server.Answer("RequestDecisionPoint", "{" + members + R"("slot":2})");
    // 100,000 generated members, the slot, and the six fixed ones that are present even though the
    // answer has none of them.
    EXPECT_EQ(count, 100'007u);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));  // searching each time takes minutes
}

}  // namespace nmanager_test
