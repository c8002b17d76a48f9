#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <vector>

#include "engine/session/Session.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/ServerCall.h"
#include "game/online/server/ServerEvents.h"
#include "game/online/server/ServerState.h"
#include "game/online/transport/NData.h"
#include "game/player/Player.h"
#include "game/shell/Global.h"
#include "tests/support/Gear.h"
#include "tests/support/MissionWorld.h"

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

// That occurrence, as the server announces it to the player.
void Enter(std::string_view id, int number) {
    const DateTime start = ServerOccurrence::Of(*GameServerData::GetInstance().FindEvent(id), number).start;
    ServerAccount account;
    const JsonValue reply = FindServerFunction("GetAllPeriodicChallenges")
                                ->run({.account = account, .now = start.AddHours(1), .attributes = JsonValue()});
    const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
    const auto announcements = NData::Parse(reply.ToJson())->GetNDataList("AvailableChallenges");
    for (const NData& announced : announcements.value()) {
        const auto data = std::make_shared<PeriodicChallengeData>();
        data->Init(announced);
        if (data->m_challengeID != id) continue;
        event->Init(data);
        event->RefreshPeriodicChallengeData(data);
    }
    if (!GameData::GetInstance().BeginPeriodicChallenge(event)) throw std::runtime_error("the event does not begin");
}

struct Tally {
    int played = 0, won = 0;
    std::vector<float> scores;  // of those won, as are the sums
    float seconds = 0, health = 0;
};

Tally Play(const Standing& standing, std::string_view skill, int runs) {
    Tally tally;
    for (int i = 1; i <= runs; ++i) {
        MissionWorld mission;
        mission.Do(fmt::format("seed {} \n set player past HB02 \n rate {}", i, i % 2 ? 30 : 60));
        if (standing.gear) {
            WearGear(*standing.gear, standing.level);
        } else {
            mission.Do(fmt::format("promote player to {} \n wear the least for HB01", standing.level));
        }
        Enter(standing.event, i);
        Session().LoadScene(Global::GetNextScene());
        mission.Deploy();
        mission.Do(fmt::format("finish {}", skill));
        ++tally.played;
        if (mission.Level().GetLevelOutcome() != LevelOutcome::Success) continue;
        const ScoreDataResults& results = ScoreData::GetResults();
        ++tally.won;
        tally.scores.push_back(static_cast<float>(results.m_totalScore));
        tally.seconds += results.m_timeElapsed;
        tally.health += 100 * mission.Knight().GetHealthBarFillValue();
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
        fmt::print("| {} | {} | {} | {} | {} of {} | {:.0f} | {:.0f} | {:.0f} to {:.0f} |\n", GetParam().event,
                   GetParam().level, GetParam().gear ? EnumName(*GetParam().gear) : "least", skill, tally.won,
                   tally.played, mean(tally.seconds), mean(tally.health), least, most);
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
