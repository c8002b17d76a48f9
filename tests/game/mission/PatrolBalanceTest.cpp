/*
 * Plays whole patrols with the automatic player and sums up how they went, to compare skills,
 * levels and frame rates. Play runs a series of seeds for one Standing, each in a world of its
 * own, and hands each finished mission to a Tally. One test holds the ranks to fixed bounds; the
 * other only prints rows and asserts nothing.
 */
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <array>
#include <cstdlib>
#include <optional>

#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "tests/support/Gear.h"
#include "tests/support/MissionWorld.h"

// The automatic player on patrol. The table in docs/missions.md is printed by
//
//     KNIGHT_BALANCE_PATROLS=10 build/game_tests --gtest_filter='*PatrolTable*' | grep '^|'
namespace patrol_balance_test {
namespace {

using enum ItemQuality;

// The starting conditions of a series. progress both sets what the player has already finished and
// goes into the patrol command.
struct Standing {
    const char* progress;
    int enemyLevel;
    std::optional<ItemQuality> gear;  // of that level. None: what a new player has
    int firstSeed;
};

struct Tally {
    void Add(const MissionWorld& mission) {
        ++played;
        // A lost patrol counts as played and nothing more, so the averages speak of wins alone.
        if (mission.Level().GetLevelOutcome() != LevelOutcome::Success) return;
        const ScoreDataResults& results = ScoreData::GetResults();
        ++won;
        ++ranks.at(static_cast<size_t>(results.m_patrolRank));
        seconds += results.m_timeElapsed;
        // Health comes as a share of one and is scaled here, while the time bonus below is added
        // as it is. For kills, 9 with 1 miss make 90.
        health += results.m_healthBonusPercentage * 100;
        kills += 100.f * results.m_numKills / (results.m_numKills + results.m_numMisses);
        stood += results.m_patrolTimeBonusPercentage;
    }

    // Index 0 counts as rank 1, so the result lies between 1 and 5: ranks of 0 0 1 1 2 give (3 + 4
    // + 10) / 4 = 4.25. At least one patrol must have been won.
    float MeanRank() const {
        float sum = 0;
        for (size_t i = 0; i < ranks.size(); ++i) sum += (i + 1.f) * ranks[i];
        return sum / won;
    }

    std::string Columns() const {
        return fmt::format("{} of {} | {:.0f} | {:.0f} | {:.1f} | {:.0f} | {}", won, played, seconds / won,
                           health / won, kills / won, stood / won, fmt::join(ranks, " "));
    }

    int played = 0, won = 0;
    std::array<int, 5> ranks{};                           // of those won, as are the sums
    float seconds = 0, health = 0, kills = 0, stood = 0;  // the last three in per cent
};

Tally Play(const Standing& standing, std::string_view skill, int frameRate, int patrols) {
    constexpr std::array kMoods{"RS", "HB", "HH", "DM", "FD"};
    constexpr int kSeedStride = 7919;  // seeds that are close draw much the same
    Tally tally;
    // The seed picks the mood as well: 31 to 34 take the second to the fifth. Equal standings meet
    // the same patrols whatever the skill, so a difference in rank comes from the play.
    for (int seed = standing.firstSeed; seed < standing.firstSeed + patrols; ++seed) {
        MissionWorld mission;
        mission.Do(fmt::format("set player past {} \n rate {}", standing.progress, frameRate));
        if (standing.gear) WearGear(*standing.gear, standing.enemyLevel);
        mission.Do(fmt::format("patrol {} {} {} {} \n finish {}", seed * kSeedStride, kMoods[seed % kMoods.size()],
                               standing.progress, standing.enemyLevel, skill));
        tally.Add(mission);
    }
    return tally;
}

TEST(PatrolBalance, RankFollowsSkill) {
    constexpr Standing kVeteran{"HB02", 60, Superior, 31};
    const Tally careless = Play(kVeteran, "careless", 30, 4), skilled = Play(kVeteran, "skilled", 30, 4);
    EXPECT_EQ(skilled.won, skilled.played);
    // Fatal, because the careless mean below divides by the number won.
    ASSERT_GT(careless.won, 0);
    EXPECT_GE(skilled.MeanRank(), 4);
    EXPECT_LT(careless.MeanRank(), 3);
}

struct PatrolTable : testing::TestWithParam<Standing> {};

TEST_P(PatrolTable, IsPrinted) {
    const char* patrols = std::getenv("KNIGHT_BALANCE_PATROLS");
    if (!patrols) GTEST_SKIP() << "it takes minutes";
    for (const char* skill : {"careless", "skilled"})
        for (int frameRate : {30, 60}) {
            const Tally tally = Play(GetParam(), skill, frameRate, std::atoi(patrols));
            fmt::print("| {} | {} | {} | {} | {} |\n", GetParam().enemyLevel,
                       GetParam().gear ? EnumName(*GetParam().gear) : "first", skill, frameRate, tally.Columns());
        }
}

// First seeds lie 10 apart, so up to 10 patrols a row share no seed between levels. The enemy
// level names the test and must therefore be unique.
INSTANTIATE_TEST_SUITE_P(Levels, PatrolTable,
                         testing::Values(Standing{"RS03", 1, {}, 1}, Standing{"HB02", 10, Superior, 11},
                                         Standing{"HB02", 25, Masterwork, 21}, Standing{"HB02", 60, Superior, 31}),
                         [](const auto& info) { return std::to_string(info.param.enemyLevel); });

}  // namespace
}  // namespace patrol_balance_test
