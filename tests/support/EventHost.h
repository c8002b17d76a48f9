/*
 * Stands in for the server in tests of events and leaderboards. Running makes the data of an
 * event, ChooseFor puts events into the game data and selects what a screen will show, and board
 * requests are written down and answered from `rows`.
 */
#pragma once

#include <fmt/format.h>

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/multiplayer/UIScreen_KnightProfile.h"
#include "game/online/calls/LeaderboardReplies.h"
#include "game/online/transport/NData.h"
#include "game/screens/knight/customisation/KnightProfile.h"
#include "tests/support/FakeBackEnd.h"

// A server with events that are running, and a long board for each.
struct EventHost : FakeBackEnd {
    // The times are relative to now, so the event is an hour old and has five to go whenever the
    // test runs. The current board is also the last in the history, and there is one list of
    // rewards for each tier, the last three of them empty.
    static std::shared_ptr<PeriodicChallengeData> Running(std::string id, int order = 0, int maxLevel = 50) {
        auto data = std::make_shared<PeriodicChallengeData>();
        data->m_challengeID = std::move(id);
        PeriodicChallengeDef& def = data->m_ChallengeDef;
        def.ChallengeName = "STR_EVENT_DAILY_NAME";
        def.ChallengeInfo = "STR_EVENT_DAILY_INFO";
        def.ChallengeDesc = "STR_EVENT_DAILY_DESC";
        def.RetryCosts = {0, 10};
        def.ChallengeListSortOrder = order;
        def.MaxLevel = maxLevel;
        PeriodicChallengeState& state = data->m_ChallengeState;
        state.Active = true;
        state.StartDate = DateTime::UtcNow().AddHours(-1);
        state.EndDate = DateTime::UtcNow().AddHours(5);
        state.Environment = "[RSPatrol]";
        state.LeaderboardID = "LB.run.h_7";
        state.History = {"LB.run.h_3", "LB.run.h_4", "LB.run.h_5", "LB.run.h_6", "LB.run.h_7"};
        data->m_ChallengeRewards.Tiers = {-1, -10, 10, 50, 100};
        data->m_ChallengeRewards.Rewards = {{"Prize_Gold_40", "Prize_Ore_60"}, {"Prize_Ore_120"}, {}, {}, {}};
        return data;
    }

    // Opens the page's way: the screens of events and knights show what was chosen before.
    static void ChooseFor(std::string_view screen) {
        PeriodicChallengeCollection& events = GameData::GetInstance().GetPeriodicChallengeCollection();
        // Events that a test has applied itself are kept. DailyChallenge is the one chosen either
        // way.
        if (events.ChallengeCount() == 0) events.Apply({Running("DailyChallenge"), Running("Hunt", 1)});
        GameData::GetInstance().SetActivePeriodicChallenge(events.GetChallengeByID("DailyChallenge"));
        // The profile has the same ID as NakamaUserID gives, so it belongs to the player.
        if (screen == "KnightProfile")
            UIScreen_KnightProfile::SetKnightProfile(std::make_shared<KnightProfile>(
                GameData::GetInstance().GetMainKnightState(), KnightProfileStats(),
                *NData::Parse(R"({"playerId":"me","playerDisplayName":"Nameless Verdict"})")));
    }

    std::string NakamaUserID() const override { return "me"; }
    void RequestLeaderboardData(std::string_view lbID, std::string_view partitionName, std::string_view partitionKey,
                                int, LeaderboardView view, LeaderboardCallback callback) override {
        boards.push_back(fmt::format("{}.{}.{} {}", lbID, partitionName, partitionKey, EnumName(view)));
        // The answer comes before the request returns, and it is the same rows for any board or
        // view.
        if (callback) callback(rows);
    }

    // Scores fall as ranks rise. With `own` at 4 the player is fifth with 99,996 points, and an
    // index outside the list, such as -1, leaves the player out. The tag in the names is left
    // open.
    static LeaderboardUsers Rows(int count, int own) {
        LeaderboardUsers users;
        for (int i = 0; i < count; ++i)
            users.push_back({.strUID = std::to_string(i),
                             .strDisplayName = fmt::format("<b>Knight {}", i),
                             .iRank = i + 1,
                             .iScore = 100'000 - i,
                             .iLevel = 10,
                             .iGearRating = 1234,
                             .bIsLocalPlayer = i == own});
        return users;
    }

    std::vector<std::string> boards;  // that were asked for
    LeaderboardUsers rows = Rows(9, 4);
};
