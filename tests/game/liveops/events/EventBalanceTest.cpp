#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <optional>
#include <vector>

#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/ServerBoard.h"
#include "game/online/server/ServerEvents.h"
#include "game/online/server/ServerState.h"
#include "game/player/Player.h"
#include "tests/support/Gear.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/ServerEvent.h"

// The automatic player in the server's events. The tables in docs/events.md are printed by
//
//     KNIGHT_BALANCE_EVENTS=6 build/game_tests --gtest_filter='*EventTable*' | grep '^|'
namespace event_balance_test {
namespace {

using enum ItemQuality;

struct Standing {
    const char* event;
    int level;
    std::optional<ItemQuality> gear;  // of that level. None: the least with which HB01 could be played
};

struct Tally {
    int played = 0, won = 0;
    std::vector<float> scores;  // of those won, as are the sums
    float seconds = 0, health = 0;
    std::array<int, 7> tiers{};  // how often each was reached, the best first
};

Tally Play(const Standing& standing, std::string_view skill, int runs) {
    Tally tally;
    ServerAccount account{.EventsForLevel = standing.level};
    for (int i = 1; i <= runs; ++i) {
        MissionWorld mission;
        mission.Do(fmt::format("seed {} \n set player past HB02 \n rate {}", i, i % 2 ? 30 : 60));
        if (standing.gear) {
            WearGear(*standing.gear, standing.level);
        } else {
            mission.Do(fmt::format("promote player to {} \n wear the least for HB01", standing.level));
        }
        BeginServerEvent(mission, standing.event, i);
        mission.Do(fmt::format("finish {}", skill));
        ++tally.played;
        if (mission.Level().GetLevelOutcome() != LevelOutcome::Success) continue;
        const ScoreDataResults& results = ScoreData::GetResults();
        ++tally.won;
        tally.scores.push_back(static_cast<float>(results.m_totalScore));
        tally.seconds += results.m_timeElapsed;
        tally.health += 100 * mission.Knight().GetHealthBarFillValue();
        const auto day = ServerOccurrence::Of(*GameServerData::GetInstance().FindEvent(standing.event), i);
        ServerBoard::Post(account, day.LeaderboardID(), results.m_totalScore, day.start);
        const ServerBoard board(account, day.LeaderboardID(), day.end);
        ++tally.tiers.at(board.TierOf(board.RankOfPlayer()) - 1);
    }
    return tally;
}

TEST(EventBalance, ABeginnerCanWinTheDailyEvent) { EXPECT_EQ(Play({"DailyChallenge", 5, {}}, "skilled", 1).won, 1); }

struct EventTable : testing::TestWithParam<Standing> {};

TEST_P(EventTable, IsPrinted) {
    const char* runs = std::getenv("KNIGHT_BALANCE_EVENTS");
    if (!runs) GTEST_SKIP() << "it takes minutes";
    for (const char* skill : {"careless", "skilled"}) {
        const Tally tally = Play(GetParam(), skill, std::atoi(runs));
        const auto mean = [&](float sum) { return sum / static_cast<float>(std::max(tally.won, 1)); };
        const auto [least, most] = tally.won ? std::ranges::minmax(tally.scores) : std::ranges::minmax_result<float>{};
        fmt::print("| {} | {} | {} | {} | {} of {} | {:.0f} | {:.0f} | {:.0f} to {:.0f} | {} |\n", GetParam().event,
                   GetParam().level, GetParam().gear ? EnumName(*GetParam().gear) : "least", skill, tally.won,
                   tally.played, mean(tally.seconds), mean(tally.health), least, most, fmt::join(tally.tiers, " "));
    }
}

INSTANTIATE_TEST_SUITE_P(Levels, EventTable,
                         testing::Values(Standing{"DailyChallenge", 5, {}}, Standing{"DailyChallenge", 10, Common},
                                         Standing{"DailyChallenge", 12, Superior},
                                         Standing{"DailyChallenge", 25, Masterwork},
                                         Standing{"DailyChallenge", 50, Masterwork}, Standing{"RenegadeHunt", 5, {}}),
                         [](const auto& info) { return fmt::format("{}_{}", info.param.event, info.param.level); });

}  // namespace
}  // namespace event_balance_test
