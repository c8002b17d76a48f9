#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <vector>

#include "game/combat/AttackInfo.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/items/knight/KnightState.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/server/ServerMatches.h"
#include "game/online/server/ServerRivals.h"
#include "game/player/Player.h"
#include "tests/support/Gear.h"
#include "tests/support/Match.h"
#include "tests/support/MissionWorld.h"

// The automatic player in the season's matches. The table in docs/duels.md is printed by
//
//     KNIGHT_BALANCE_MATCHES=8 build/game_tests --gtest_filter='*MatchTable*' | grep '^|'
namespace match_balance_test {
namespace {

using enum ItemQuality;

constexpr int kFirstSeed = 1000;  // the matches were balanced with lower ones

struct Standing {
    int level;
    std::optional<ItemQuality> gear;  // none: the least with which HB02 could be played
    int gearLevel = level;            // who forges is ahead of himself
};

struct Tally {
    int played = 0, won = 0, duels = 0;
    std::vector<float> seconds;
    float health = 0;  // sum over those won, in per cent
};

// One of those from whom the server would draw.
std::shared_ptr<MultiplayerOpponentData> Rival(EDifficulty difficulty, size_t luck) {
    const GameData& data = GameData::GetInstance();
    const MultiplayerOpponentQuery player{.playerLevel = data.GetPlayerData().GetCurrentLevel(),
                                          .playerWargearScore = data.GetMainKnightState()->CalcTotalGearScore()};
    const std::vector<const ServerRival*> candidates = ServerMatches::Candidates(difficulty, player);
    const ServerRival& rival = *candidates.at(luck % candidates.size());
    return std::make_shared<MultiplayerOpponentData>(MultiplayerOpponentData{
        .KnightName = rival.name, .KnightLevel = rival.level, .m_knightState = rival.MakeKnight()});
}

Tally Play(const Standing& standing, EDifficulty difficulty, std::string_view skill, int matches) {
    Tally tally;
    for (int i = 0; i < matches; ++i) {
        MissionWorld mission;
        mission.Do(fmt::format("seed {} \n set player past HB02 \n rate {}", kFirstSeed + i, i % 2 ? 60 : 30));
        if (standing.gear) {
            WearGear(*standing.gear, standing.gearLevel);
            GameData::GetInstance().GetPlayerData().SetCurrentLevel(standing.level);
            GameData::GetInstance().GetPlayerData().RecalcStats();
        } else {
            mission.Do(fmt::format("promote player to {} \n wear the least for HB02", standing.level));
        }
        // Whoever still has the lesson before him takes half the damage.
        GameData::GetInstance().GetTutorials().MultiplayerTutorial_FirstBattleCount = 1;
        BeginMatch(mission, Rival(difficulty, static_cast<size_t>(i)));
        const auto duel = Game::GetInstance()->GetNPCKnight()->OnMeleeForceStart.Listen([&] { ++tally.duels; });
        mission.Do(fmt::format("finish {}", skill));
        const bool won = mission.Level().GetLevelOutcome() == LevelOutcome::Success;
        ++tally.played;
        tally.seconds.push_back(ScoreData::GetResults().m_timeElapsed);
        if (!won) continue;
        ++tally.won;
        tally.health += 100 * mission.Knight().GetHealthBarFillValue();
    }
    return tally;
}

TEST(Match, WhoeverWinsTheFirstOneHasHadTheLesson) {
    MissionWorld mission;
    mission.Do("set player past HB02");
    BeginMatch(mission, Rival(EDifficulty::Easy, 0), "V1_Tutorial");
    const GameDataTutorials& lessons = GameData::GetInstance().GetTutorials();
    mission.Do("wait units Rival \n wait 1");
    EXPECT_FALSE(lessons.PlayerHasCompletedMultiplayerTutorial());
    mission.Do("kill Rival \n wait outcome Success within 10");
    EXPECT_TRUE(lessons.PlayerHasCompletedMultiplayerTutorial());
}

TEST(Match, WhoeverFellsTheRivalHasWonWhateverIsStillInTheAir) {
    MissionWorld mission;
    mission.Do("set player past HB02");
    BeginMatch(mission, Rival(EDifficulty::Easy, 0));
    mission.Do("wait units Rival \n wait 5 \n kill Rival \n wait 0.3");
    mission.Knight().EnableDamage(true);  // as a cutscene does that ends just now
    AttackInfo rocket(AttackType::Large, AttackSource::Enemy, 100 * mission.Knight().GetInitialHP());
    mission.Knight().OnAttacked(rocket);
    mission.Do("wait outcome Success within 10");
}

TEST(Match, HoweverHardAShotHitsTheDuelDecides) {
    for (const bool hitsRival : {true, false}) {
        SCOPED_TRACE(hitsRival ? "the rival" : "the player");
        MissionWorld mission;
        mission.Do("set player past HB02");
        BeginMatch(mission, Rival(EDifficulty::Easy, 0));
        mission.Do("wait units Rival \n wait 15");
        NPCKnight& rival = *Game::GetInstance()->GetNPCKnight();
        AttackInfo shell(AttackType::ThermalCannon, AttackSource::Player, 10 * rival.GetInitialHP());
        if (hitsRival) {
            rival.OnAttacked(shell);
        } else {
            mission.Knight().DecrementHPForMelee(0.7f * mission.Knight().GetInitialHP(), 1);
        }
        mission.Do("wait duel within 20");
    }
}

TEST(Match, NobodyChargesAtAKnightThatHasFallen) {
    MissionWorld mission;
    mission.Do("set player past HB02");
    BeginMatch(mission, Rival(EDifficulty::Easy, 0));
    mission.Do("wait units Rival \n wait 12 \n expect no sound Large_KnightVoice");  // he has said his greeting
    mission.Do("fell the knight \n wait 0.3 \n expect no sound Large_KnightVoice");
}

TEST(MatchBalance, WhateverIsWornTheMatchComesToItsDuelAndGoodPlayWins) {
    for (const Standing& standing : {Standing{12, Superior}, Standing{34, Artifact, 42}}) {
        const Tally tally = Play(standing, EDifficulty::Medium, "skilled", 2);
        EXPECT_EQ(tally.duels, tally.played) << standing.level;
        EXPECT_EQ(tally.won, tally.played) << standing.level;
        EXPECT_LT(std::ranges::max(tally.seconds), 150) << standing.level;
    }
}

struct MatchTable : testing::TestWithParam<Standing> {};

TEST_P(MatchTable, IsPrinted) {
    const char* matches = std::getenv("KNIGHT_BALANCE_MATCHES");
    if (!matches) GTEST_SKIP() << "it takes minutes";
    for (const char* skill : {"careless", "skilled"})
        for (const EDifficulty difficulty : {EDifficulty::Medium, EDifficulty::Hard}) {
            const Tally tally = Play(GetParam(), difficulty, skill, std::atoi(matches));
            const auto [shortest, longest] = std::ranges::minmax(tally.seconds);
            fmt::print(
                "| {} | {} | {} | {} | {} of {} | {} | {:.0f} to {:.0f} | {:.0f} |\n", GetParam().level,
                GetParam().gear ? fmt::format("{} {}", EnumName(*GetParam().gear), GetParam().gearLevel) : "least",
                EnumName(difficulty), skill, tally.won, tally.played, tally.duels, shortest, longest,
                tally.health / static_cast<float>(std::max(tally.won, 1)));
            std::fflush(stdout);
        }
}

INSTANTIATE_TEST_SUITE_P(Levels, MatchTable,
                         testing::Values(Standing{7, {}}, Standing{8, Superior}, Standing{9, Masterwork, 10},
                                         Standing{14, Artifact, 17}, Standing{24, Artifact, 29}, Standing{25, Superior},
                                         Standing{34, Artifact, 42}, Standing{43, Artifact, 55}, Standing{60, Superior},
                                         Standing{60, Artifact}),
                         [](const auto& info) {
                             return fmt::format("{}{}", info.param.gear ? EnumName(*info.param.gear) : "Least",
                                                info.param.level);
                         });

}  // namespace
}  // namespace match_balance_test
