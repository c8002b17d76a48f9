#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <set>
#include <utility>
#include <vector>

#include "engine/core/Strings.h"
#include "engine/core/WallClock.h"
#include "engine/scene/SceneFile.h"
#include "game/foundation/data/ZRData.h"
#include "game/foundation/data/ZRJSONUtil.h"
#include "game/foundation/save/ZRFile.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/GameServerNotice.h"
#include "game/online/server/ServerBoard.h"
#include "game/online/server/ServerEvents.h"
#include "game/online/server/ServerRivals.h"
#include "game/online/server/ServerState.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "tests/game/online/server/GameServerWorld.h"

namespace {

using GameServerTest = GameServerWorld;

// Today's daily event, for a player who already has results of earlier days: these against today's side, the latest
// first, and all in between against the other.
struct DailyEvent {
    const ServerEventDef& event = *GameServerData::GetInstance().FindEvent("DailyChallenge");
    const ServerOccurrence today = ServerOccurrence::At(event, DateTime::UtcNow());
    ServerAccount player;

    DailyEvent(int levelBefore, const std::vector<int>& scores, int scoreAgainstTheOther) {
        std::vector<std::pair<ServerOccurrence, int>> days;
        for (auto score = scores.begin(); score != scores.end();) {
            const ServerOccurrence day = ServerOccurrence::Of(event, today.number - 1 - static_cast<int>(days.size()));
            days.emplace_back(day, day.EnemySide() == today.EnemySide() ? *score++ : scoreAgainstTheOther);
        }
        player.EventsForLevel = levelBefore;
        for (const auto& [day, score] : days | std::views::reverse) Post(day, score);
        player.EventsForLevel = event.BeginnersKnight.Level;
    }
    void Post(const ServerOccurrence& day, int score) {
        ServerBoard::Post(player, day.LeaderboardID(), score, day.start);
    }
    int RankAfter(std::initializer_list<int> scores) {
        for (const int score : scores) Post(today, score);
        return Board().RankOfPlayer();
    }
    ServerBoard Board() const { return {player, today.LeaderboardID(), today.end}; }
};

}  // namespace

TEST_F(GameServerTest, EveryWayToSignInLeadsToTheSamePlayerAlsoAfterARestart) {
    GameServerClient& server = GameServerClient::Instance();
    const auto byName = Await<GameServerSession>(
        [&](auto handler) { server.AuthenticateEmail("g1@example.org", "password", "g1", handler); });
    const auto bySocialToken =
        Await<GameServerSession>([&](auto handler) { server.AuthenticateFacebook("another token", handler); });
    const auto byDevice =
        Await<GameServerSession>([&](auto handler) { server.AuthenticateDevice("0123456789", handler); });
    ASSERT_TRUE(byName && bySocialToken && byDevice);
    EXPECT_EQ(byName.value->userID, session.userID);
    EXPECT_EQ(bySocialToken.value->userID, session.userID);
    EXPECT_NE(byDevice.value->userID, session.userID);

    const std::string name = " Ash & <b>\"Öl\"</b>\n\x01 ";
    EXPECT_TRUE(Await<GameServerClient::Done>(
        [&](auto handler) { GameServerClient::Instance().UpdateAccount(session, "g1", name, handler); }));
    const GameServerSession before = session;
    Restart();
    EXPECT_EQ(session.userID, before.userID);
    session = before;
    const auto account =
        Await<GameServerAccount>([&](auto handler) { GameServerClient::Instance().GetAccount(session, handler); });
    ASSERT_TRUE(account) << "the session from before the restart still holds";
    EXPECT_EQ(account.value->displayName, name);
}

TEST_F(GameServerTest, TellsTheTimeOfItsOwnClock) {
    const auto serverTime = [this] {
        const auto reply = Call("GetTime");
        return DateTime::UnixEpoch() +
               TimeSpan::FromMilliseconds(ZRJSONUtil::GetDouble(*JsonValue::Parse(reply.value.value_or("")), "utc"));
    };
    EXPECT_LT(DateTime::UtcNow() - serverTime(), TimeSpan(0, 0, 1));
    GameServer::GetInstance()->MoveClock(TimeSpan(24, 0, 0));
    Restart();
    EXPECT_GT(serverTime() - DateTime::UtcNow(), TimeSpan(23, 59, 0));
}

TEST_F(GameServerTest, AFaultMeetsOneCallAndTheNextOneIsAnswered) {
    ServerFaults& faults = GameServer::GetInstance()->Faults();
    faults.Arrange({.call = "GetTime", .kind = ServerFault::Kind::Lost});
    faults.Arrange({.call = "GetTime", .kind = ServerFault::Kind::Garbled, .text = "<html>"});
    faults.Arrange({.call = "GetTime", .kind = ServerFault::Kind::Refused, .text = "timeout"});
    EXPECT_FALSE(Call("GetTime"));
    EXPECT_EQ(Call("GetTime").value, "<html>");
    EXPECT_EQ(Call("GetTime").value, R"({"error":{"error":"timeout"}})");
    EXPECT_TRUE(Call("GetTime").value.value_or("").starts_with(R"({"utc":)"));
    faults.SetOffline(true);
    EXPECT_FALSE(Call("GetTime"));
    EXPECT_FALSE(Call("NoSuchFunction"));
}

// What the client reads of each reply. A "[]" is a list; the members after it are those of its items.
TEST_F(GameServerTest, EveryCallGivesWhatTheClientReads) {
    GameData::GetInstance().GetPlayerData().SetCurrentLevel(12);
    struct Row {
        const char *call, *attributes, *members;
    };
    const Row kRows[] = {
        {"ChangeUserDetailsRequest", R"({"displayName":"Ash"})", ""},
        {"SendKnightProfile", R"({"knightState":"x","knightStats":{"BaseData":{"deaths":3},"JSON":"{}"}})", ""},
        {"RequestKnightProfile", R"({"player":"rival-017"})",
         "knightState knightStats playerId playerDisplayName lastOnline lastView numViews lastViewBy "
         "lastViewByPlayerId"},
        {"PostScoreWithFriendPush", R"({"score":50000,"challengeID":"RS01_Story"})",
         "score challengeID friendsOvertaken"},
        {"GetAllPeriodicChallenges", "{}",
         "AvailableChallenges[] ChallengeID PeriodicChallengeDef PeriodicChallengeState PeriodicChallengeKnight "
         "PeriodicChallengeRewards"},
        {"GetPCStateSpecificDate", R"({"PeriodicChallengeType":"DailyChallenge","date":77})",
         "RequestedPeriodicChallenge[] ChallengeID"},
        {"LeaderboardDataRequest", R"({"leaderboardShortCode":"RS01_Story","entryCount":15})",
         "data[] userId userName rank score level gearRating avatar"},
        {"AroundMeLeaderboardRequest", R"({"leaderboardShortCode":"RS01_Story","entryCount":7})",
         "data[] userId userName rank score level gearRating avatar"},
        {"SyncLeaderboards", R"({"scores":[9000],"leaderboards":["RS02_Story"]})", ""},
        {"GetMultiplayerOpponentList", R"({"WargearScore":500,"SpecificOpponentIDs":null})",
         "OpponentList[] playerID rankPoints rank rankpointWin rankpointLoss knightState KnightLevel difficulty"},
        {"ReportInvalidOpponents", R"({"InvalidOpponentIDList":["rival-017"]})", ""},
        {"GetMultiplayerMatchHistory", "{}", "multiplayerMatchHistory"},
        {"GetValourCrateData", "{}", "rewardSetID purchaseCosts"},
        {"RequestPendingRewards", "{}",
         "RewardDataList[] _id PlayerID RewardTimeStampRef RewardSource MessageString ChallengeName RewardIDs "
         "PlayerRankTier PlayerLBPos NumParticipants PlayerScore BestPlayerName BestPlayerScore "
         "IsFromPeriodicChallenge"},
        {"CheckDailyReward", R"({"RequestDailyReturnIndex":8})",
         "RewardAvailable_reg RewardAvailable_vip CurrentIndex SecondsUntilNextDay FullRewardsList"},
        {"GetFriends", "{}",
         "friends[] userId userName facebookId gameCenterId facebookName gameCenterName level gearRating avatar"},
        {"RequestDecisionPoint", R"({"keyToQuery":"TargetedSale"})", ""},
        {"CheckMonthlyPassReward", "{}", ""},
        {"TestEventCompleted", "{}", ""},
        {"SetLastClientVersion", R"({"version":"5.0.0"})", ""},
        {"SetVIPLevel", R"({"VIPLevel":2})", ""},
        {"SetPlayerLanguage", R"({"playerLanguage":"de"})", ""},
        {"PushRegistrationRequest", R"({"deviceOS":"FCM","pushId":"1"})", ""},
        {"ScheduleFBNotif", R"({"message":"","analytics":"","time":1})", ""},
    };
    for (const Row& row : kRows) {
        SCOPED_TRACE(row.call);
        JsonValue reply = Ask(row.call, row.attributes);
        EXPECT_FALSE(reply.Find("error"));
        for (std::string_view member : Strings::Words(row.members, " ")) {
            const bool isList = member.ends_with("[]");
            if (isList) member.remove_suffix(2);
            const JsonValue found = Member(reply, member);
            if (!isList) continue;
            ASSERT_FALSE(List(reply, member).empty());
            reply = JsonValue(List(reply, member).front());
        }
    }
}

TEST_F(GameServerTest, EveryRivalHasAKnightOfTheirOwnThatCanBeFought) {
    std::set<std::string> names;
    for (const ServerRival& rival : ServerRivals::All()) {
        SCOPED_TRACE(rival.name);
        EXPECT_TRUE(names.insert(rival.name).second);
        KnightState knight;
        ASSERT_TRUE(knight.DeserialiseFromBase64EncodedXML(rival.MakeKnight()->SerialiseAsBase64EncodedXML()));
        EXPECT_EQ(knight.m_knightName, rival.name);
        EXPECT_EQ(knight.m_level, rival.level);
        EXPECT_EQ(knight.CalcTotalGearScore(), rival.gearScore);
    }
    EXPECT_EQ(names.size(), 300u);
}

TEST_F(GameServerTest, OpponentsAreOfThePlayersLevelOrOfHisSuitsAndTheBeatenOneIsReplaced) {
    struct Offered {
        std::string difficulty, id;
        int level, pointsWon;
        bool operator==(const Offered&) const = default;
    };
    const auto ask = [this](const std::string& attributes) {
        std::vector<Offered> found;
        const JsonValue reply = Ask("GetMultiplayerOpponentList", "{" + attributes + "}");
        for (const JsonValue& opponent : List(reply, "OpponentList"))
            found.push_back({Text(opponent, "difficulty"), Text(opponent, "playerID"), Number(opponent, "KnightLevel"),
                             Number(opponent, "rankpointWin")});
        return found;
    };
    const auto expectFairOffers = [&](int level, int gearScore) {
        SCOPED_TRACE(fmt::format("level {} in {}", level, gearScore));
        const std::string player = fmt::format(R"("Level":{},"WargearScore":{})", level, gearScore);
        const auto list = ask(player);
        ASSERT_EQ(list.size(), 3u);
        EXPECT_EQ(list[0].difficulty + list[1].difficulty + list[2].difficulty, "easymediumhard");
        EXPECT_GE(list[0].level, level - 6);
        EXPECT_LE(list[2].level, std::max(level, gearScore / 72) + 5);
        for (const size_t harder : {1, 2}) {
            EXPECT_GE(list[harder].level, list[harder - 1].level);
            EXPECT_GT(list[harder].pointsWon, list[harder - 1].pointsWon) << "by which they are shown in order";
        }

        // Those to keep are named in both lists.
        const auto next =
            ask(fmt::format(R"({},"SpecificOpponentIDs":["{}","NeedNewOpponent","{}"],"PlayerIDNotInList":["{}","{}"],)"
                            R"("DifficultyList":["hard","easy","medium"])",
                            player, list[2].id, list[1].id, list[2].id, list[0].id));
        ASSERT_EQ(next.size(), 3u);
        EXPECT_EQ(next[0], list[2]);
        EXPECT_EQ(next[2], list[1]);
        EXPECT_EQ(next[1].difficulty, "easy");
        EXPECT_NE(next[1].id, list[0].id);
    };
    for (const int daysLater : {0, 90, 1000}) {  // by when the rivals have risen
        SCOPED_TRACE(daysLater);
        GameServer::GetInstance()->MoveClock(TimeSpan(daysLater, 0, 0, 0));
        for (const int level : {8, 14, 30, 60})
            for (const int gearScore : {30 * level, 80 * level}) expectFairOffers(level, gearScore);
    }
    for (int day = 0; day < 14; ++day) {  // of a season, in which some win many rank points and others lose theirs
        GameServer::GetInstance()->MoveClock(TimeSpan(1, 0, 0, 0));
        expectFairOffers(60, 4800);  // hardly anybody is as strong
    }
}

TEST_F(GameServerTest, RivalsGainLevelsWhileThePlayerDoes) {
    const auto levels = [this] {
        std::vector<int> all;
        const JsonValue reply = Ask("GetFriends");
        for (const JsonValue& entry : List(reply, "friends")) all.push_back(Number(entry, "level"));
        return all;
    };
    const std::vector<int> first = levels();
    GameServer::GetInstance()->MoveClock(TimeSpan(60, 0, 0, 0));
    const std::vector<int> later = levels();
    int risen = 0;
    for (size_t i = 0; i < first.size(); ++i) {
        EXPECT_GE(later[i], first[i]);
        risen += later[i] > first[i];
    }
    EXPECT_GE(risen, 5) << "of eight";
    Restart();
    EXPECT_EQ(levels(), later);
}

TEST_F(GameServerTest, ThePlayersKnightIsNeverSeenLessOften) {
    Ask("SendKnightProfile", R"({"knightState":"x","knightStats":{"BaseData":{},"JSON":"{}"}})");
    for (int views = 0, day = 0; day <= 100; day += 10) {
        const JsonValue profile = Ask("RequestKnightProfile", fmt::format(R"({{"player":"{}"}})", session.userID));
        EXPECT_GE(Number(profile, "numViews"), std::exchange(views, Number(profile, "numViews"))) << day;
        GameServer::GetInstance()->MoveClock(TimeSpan(10, 0, 0, 0));
    }
}

TEST_F(GameServerTest, AMatchCountsOnceAndOnlyInItsSeason) {
    const JsonValue reply = Ask("GetMultiplayerOpponentList", R"({"WargearScore":500})");
    const JsonValue& opponent = List(reply, "OpponentList")[1];
    const std::string match = fmt::format(R"({{"OpponentID":"{}","PlayerWonMatch":1}})", Text(opponent, "playerID"));
    const auto errorOf = [](const JsonValue& result) { return Text(Member(result, "error"), "custom_error"); };
    EXPECT_EQ(errorOf(Ask("StopMultiplayerMatch", match)), "no_active_matches_found");

    Ask("StartMultiplayerMatch", match);
    const JsonValue won = Ask("StopMultiplayerMatch", match);
    EXPECT_EQ(Number(won, "differenceFromOldRankPoints"), Number(opponent, "rankpointWin"));
    EXPECT_GT(Number(won, "valourMedalsEarned"), 0);
    EXPECT_EQ(errorOf(Ask("StopMultiplayerMatch", match)), "no_active_matches_found");

    Ask("StartMultiplayerMatch", match);
    GameServer::GetInstance()->MoveClock(TimeSpan(14, 0, 0, 0));
    EXPECT_EQ(errorOf(Ask("StopMultiplayerMatch", match)), "match_challenge_index_mismatch");
}

TEST_F(GameServerTest, AnEventsBoardHoldsOnlyTheLevelsThatItsPageNames) {
    const ServerEventDef* event = GameServerData::GetInstance().FindEvent("DailyChallenge");
    ASSERT_TRUE(event);
    const ServerOccurrence today = ServerOccurrence::At(*event, DateTime::UtcNow());
    const ServerBoard board(ServerAccount(), today.LeaderboardID(), today.end);
    EXPECT_GT(board.Participants(), 50);
    for (const ServerBoard::Row& row : board.Rows()) EXPECT_LE(row.rival->level, ServerOccurrence::HighestLevel());
}

TEST_F(GameServerTest, TheDailyEventsEnemiesAreSoonOfTheOtherSide) {
    constexpr int kDays = 730;
    const ServerEventDef& event = *GameServerData::GetInstance().FindEvent("DailyChallenge");
    FactionType last{};
    int alike = 0, most = 0;
    for (int number = 1; number <= kDays; ++number) {
        const FactionType side = ServerOccurrence::Of(event, number).EnemySide();
        alike = side == std::exchange(last, side) ? alike + 1 : 1;
        most = std::max(most, alike);
    }
    EXPECT_LE(most, 3) << "days in a row";
}

TEST_F(GameServerTest, WhatALentKnightWonDoesNotMakeTheRivalsBetterForThePlayersOwn) {
    const int ownFrom = GameServerData::GetInstance().FindEvent("DailyChallenge")->BeginnersKnight.Level;
    EXPECT_LT(DailyEvent(ownFrom - 1, {58'000}, 58'000).RankAfter({48'000}),
              DailyEvent(ownFrom, {58'000}, 58'000).RankAfter({48'000}));
}

TEST_F(GameServerTest, AUsualRunOfAnEventWinsBronzeOrBetterAgainstEitherSide) {
    constexpr int kBronze = 4;  // a tier
    for (const auto& [best, other] : {std::pair{62'000, 45'000}, {45'000, 62'000}}) {
        DailyEvent daily(50, {best}, other);
        const int rank = daily.RankAfter({best * 9 / 10});
        EXPECT_GT(rank, 1);
        EXPECT_LE(daily.Board().TierOf(rank), kBronze) << "place " << rank;
    }
}

TEST_F(GameServerTest, NoPoorRunBringsABetterPlace) {
    const int rank = DailyEvent(50, {50'000, 50'000}, 50'000).RankAfter({45'000});
    EXPECT_EQ(DailyEvent(50, {50'000, 50'000}, 50'000).RankAfter({10'000, 45'000}), rank) << "the day's first";
    EXPECT_EQ(DailyEvent(50, {10'000, 50'000}, 10'000).RankAfter({45'000}), rank) << "on the days before";
    EXPECT_EQ(DailyEvent(50, {10'000}, 10'000).RankAfter({30'000}), DailyEvent(50, {}, 0).RankAfter({30'000}))
        << "on the very first day";

    const auto rankInMission = [](std::initializer_list<int> scores) {
        ServerAccount player;
        for (const int score : scores) ServerBoard::Post(player, "RS01_Story", score, DateTime::UtcNow());
        return ServerBoard(player, "RS01_Story", DateTime::UtcNow()).RankOfPlayer();
    };
    EXPECT_EQ(rankInMission({5'000, 36'000}), rankInMission({36'000}));
}

TEST_F(GameServerTest, AnEndedEventsBoardStaysAsItWas) {
    DailyEvent daily(50, {50'000}, 50'000);
    const int rank = daily.RankAfter({45'000});
    for (int day = 1; day <= 6; ++day) daily.Post(ServerOccurrence::Of(daily.event, daily.today.number + day), 90'000);
    EXPECT_EQ(daily.Board().RankOfPlayer(), rank);
}

TEST_F(GameServerTest, AnAccountOfAnEarlierVersionKeepsItsResults) {
    Ask("PostScoreWithFriendPush", R"({"score":20000,"challengeID":"RS01_Story"})");
    world.Play(1);
    std::string saved = ZRFile::Load(GameServer::kFileName).value_or("");
    const size_t place = saved.find("Best=");
    ASSERT_NE(place, std::string::npos);
    ZRFile::Save(GameServer::kFileName, saved.insert(place, "First=\"10000\" "));
    Restart();
    const JsonValue around =
        Ask("AroundMeLeaderboardRequest", R"({"leaderboardShortCode":"RS01_Story","entryCount":0})");
    EXPECT_EQ(Number(List(around, "data").at(0), "score"), 20'000);
}

TEST_F(GameServerTest, AMissionsBoardHoldsOnlyKnightsThatItLetsIn) {
    const int needed =
        GameData::GetInstance().GetLevelByID("HB02")->GetChallenge(0)->GetEntryConditions().GetRequiredGearScore();
    const ServerBoard board(ServerAccount(), "HB02_Story", DateTime::UtcNow());
    EXPECT_GT(board.Participants(), 50);
    for (const ServerBoard::Row& row : board.Rows()) EXPECT_GE(row.rival->gearScore, needed);
}

TEST_F(GameServerTest, AMissionHasOneBoardAndAFriendOvertakenIsTold) {
    const auto post = [this](int score) {
        return Ask("PostScoreWithFriendPush",
                   fmt::format(R"({{"score":{},"challengeID":"LB_Missions.challengeID.RS01_Story"}})", score));
    };
    const auto rank = [this](std::string_view board = "RS01_Story") {
        const JsonValue around =
            Ask("AroundMeLeaderboardRequest", fmt::format(R"({{"leaderboardShortCode":"{}","entryCount":0}})", board));
        EXPECT_EQ(List(around, "data").size(), 1u);
        return Number(List(around, "data").at(0), "rank");
    };
    EXPECT_EQ(Text(post(20'000), "challengeID"), "RS01_Story");
    const int first = rank();
    EXPECT_EQ(rank("LB_Missions.challengeID.RS01_Story"), first) << "the mission's page asks by this name";
    const JsonValue better = post(60'000);
    EXPECT_TRUE(ServerRivals::Find(List(better, "friendsOvertaken").at(0).ToText()));
    EXPECT_LT(rank(), first);
    EXPECT_TRUE(List(post(30'000), "friendsOvertaken").empty()) << "a lower score overtakes nobody";

    const int before = rank();
    GameServer::GetInstance()->MoveClock(TimeSpan(60, 0, 0, 0));
    EXPECT_GE(rank(), before) << "the rivals go on while the player is away";
}

TEST_F(GameServerTest, ABoardShowsThePlayersOwnKnightAlsoWhileAnotherIsLent) {
    Ask("PostScoreWithFriendPush", R"({"score":20000,"challengeID":"RS01_Story"})");
    GameData& data = GameData::GetInstance();
    data.BeginPrologue();
    data.GetPlayerData().RecalcStats();
    const JsonValue around =
        Ask("AroundMeLeaderboardRequest", R"({"leaderboardShortCode":"RS01_Story","entryCount":0})");
    EXPECT_EQ(Number(List(around, "data").at(0), "gearRating"), data.GetMainKnightState()->CalcTotalGearScore());
}

TEST_F(GameServerTest, TheCalendarGivesOnceAUtcDay) {
    const auto claim = [this](int regular, int vip) {
        return Text(Ask("ClaimDailyReturnReward",
                        fmt::format(R"({{"RequestClaimRegular":{},"RequestClaimVIP":{}}})", regular, vip)),
                    "ClaimedSuccessfully");
    };
    EXPECT_EQ(claim(1, 0), "True");
    EXPECT_EQ(claim(1, 1), "False") << "neither part when one of them is gone";
    EXPECT_EQ(claim(0, 1), "True");
    const JsonValue state = Ask("CheckDailyReward", R"({"RequestDailyReturnIndex":9})");
    EXPECT_EQ(Text(state, "RewardAvailable_reg") + Text(state, "RewardAvailable_vip"), "FalseFalse");
    EXPECT_EQ(Number(state, "CurrentIndex"), 9);
    EXPECT_EQ(List(state, "FullRewardsList").size(), 14u);
    WallClock::Skip(std::chrono::seconds(Number(state, "SecondsUntilNextDay")));
    EXPECT_EQ(claim(1, 1), "True");
}

TEST_F(GameServerTest, EachWeekHasASaleThatEndsOnSundayNight) {
    std::set<std::string> items;
    for (int day = 0; day < 28; ++day) {  // from a Monday
        const JsonValue sale = Ask("RequestDecisionPoint", R"({"keyToQuery":"BroadSale"})");
        EXPECT_EQ(sale.Find("textHeader") != nullptr, day % 7 >= 4);
        if (sale.Find("endDate")) {
            const DateTime monday = DateTime(2026, 6, 8).AddDays(day / 7 * 7);
            EXPECT_EQ(Text(sale, "endDate"), monday.ToString());
            items.insert(Text(sale, "itemFilter"));
        }
        WallClock::Skip(std::chrono::hours(24));
    }
    EXPECT_EQ(items.size(), 4u);
}

TEST_F(GameServerTest, ThePlayerIsToldOnceThatRivalsAreSimulatedOrWhereTheScoresGo) {
    EXPECT_EQ(GameServerNotice::PrivacyTextID(), "STR_PRIVACY_TEXT");
    EXPECT_TRUE(GameServerNotice::ShowIfDue());
    EXPECT_FALSE(GameServerNotice::ShowIfDue());

    world.Restart();
    ZRData::GetInstance().SetValue("host", "games.example.org");
    GameServerClient::Start();
    EXPECT_FALSE(GameServerNotice::ShowIfDue());
    EXPECT_EQ(GameServerNotice::PrivacyTextID(), "STR_PRIVACY_TEXT_SERVER");
}

TEST_F(GameServerTest, WhatItsDataNameExists) {
    const GameServerData& offer = GameServerData::GetInstance();
    std::vector<std::string> sets = offer.WelcomeGift;
    sets.push_back(offer.ValourChestRewards);
    for (const ServerCalendarDay& day : offer.Calendar) sets.insert(sets.end(), {day.Reward, day.VIP});
    for (const ServerEventDef& event : offer.Events) {
        EXPECT_EQ(event.Tiers.size(), 7u);
        EXPECT_EQ(event.Tiers.back().Bound, 100) << "somebody would get nothing";
        for (const ServerTierDef& tier : event.Tiers) {
            sets.insert(sets.end(), tier.Rewards.begin(), tier.Rewards.end());
            sets.insert(sets.end(), tier.EachDay.begin(), tier.EachDay.end());
        }
        const auto special = EnumFromName<PeriodicChallengeSpecialType>(event.SpecialType);
        EXPECT_TRUE(special || event.SpecialType.empty()) << event.SpecialType;
        const char* level = special == PeriodicChallengeSpecialType::Multiplayer ? "MP01" : "DC01";
        for (const std::string& id : event.GameplayIDs)
            EXPECT_TRUE(GameData::GetInstance().GetLevelByID(level)->GetChallenge(id)) << id;
        EXPECT_TRUE(event.Tokens.empty() || event.Tokens == GameDataMultiplayer::k_collectabletokenName);
        const std::string& lent = event.BeginnersKnight.Livery;
        EXPECT_TRUE(lent.empty() || WargearDatabase::GetInstance()->DoesLiveryExist(lent)) << lent;
        for (const ServerEventSetup& setup : event.Setups) {
            EXPECT_TRUE(GameData::GetInstance().GetLevelByID(setup.Environment) || FindSceneFile(setup.Environment))
                << setup.Environment;
            EXPECT_TRUE(setup.Livery.empty() || WargearDatabase::GetInstance()->DoesLiveryExist(setup.Livery));
        }
    }
    for (const std::string& set : sets) EXPECT_TRUE(GameData::GetInstance().GetRewardSystem().GetRewardSet(set)) << set;
    for (const ServerSaleDef& sale : offer.Sales)
        for (const std::string_view piece : Strings::Split(sale.Items, '/'))
            EXPECT_TRUE(std::ranges::any_of(
                GameData::GetInstance().IAPCollection()->IAPList,
                [&](const AS_IAPItem& product) { return product.StoreID.find(piece) != std::string::npos; }))
                << piece;
}
