#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "game/combat/AttackableObject.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/mission/score/MissionResults.h"
#include "game/mission/score/ScoreData.h"
#include "game/services/platform/AchievementManager.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

namespace score_test {
namespace {

struct Score : TestGame {
    Score() {
        world.AddFile("data/ScoreDefs.xml",
                      R"(<ZRXmlResourceContainer><ScoreDefs ResourceName="ScoreDefs" Type="ScoreDefs">
            <ScoreDefList>
              <ScoreDef m_ID="Tank" m_killTotal="true" m_baseScore="100" m_multiplierIncrement="0.5" m_multiplierFreezeTime="2" m_swiftDeathTime="3"/>
              <ScoreDef m_ID="Soldier" m_killTotal="true" m_baseScore="10"/>
              <ScoreDef m_ID="KillStreak1" m_baseScore="1000"/>
              <ScoreDef m_ID="Hit" m_multiplierIncrement="-0.5"/>
            </ScoreDefList>
            <ScoringParams m_healthBonusScale="0.25" m_multiplierDecayRate="0.5" m_multiplierDecayAccTime="0.01" m_swiftDeathBonusScale="0.5"/>
            </ScoreDefs></ZRXmlResourceContainer>)");
    }

    void Kill(std::string_view id, float timeAlive = 9) { score.OnAttackableKilled(unit, id, timeAlive); }
    void Pass(float seconds) {
        for (int i = 0; i < Math::RoundToInt(seconds * 100); ++i) score.Process(0.01f);
    }

    ScoreData& score = ScoreData::GetInstance();
    AttackableObject& unit = SceneObject::Create("Unit").Add<AttackableObject>();
};

TEST_F(Score, TheMultiplierRisesBeforeThePointsAreCountedAndFallsAfterItsFreeze) {
    Kill("Tank");
    Kill("Tank");
    EXPECT_EQ(score.GetScore(), 100 + 200);
    Kill("Tank", 1);
    EXPECT_EQ(score.GetScore(), 300 + 200 + 100) << "half as much again for a swift death";
    EXPECT_NEAR(score.GetMultiplierBarPercent(), 1 / 3.f, 0.001f);

    Pass(2.5f);
    EXPECT_EQ(score.GetMultiplier(), 2);
    Pass(0.3f);
    EXPECT_EQ(score.GetMultiplier(), 1);
    EXPECT_EQ(score.GetHighestReachedMultiplier(), 2);
    const float bar = score.GetMultiplierBarPercent();
    score.ScoreEvent(EScoreEvent::DropCombo, "Hit");
    EXPECT_NEAR(score.GetMultiplierBarPercent(), bar - 0.5f, 0.001f);
}

TEST_F(Score, FiveKillsMakeAStreakUnlessThereIsAGap) {
    for (const auto& [gap, points] : {std::pair{1.4f, 1050}, {1.6f, 50}}) {
        score.OnLevelStarted(false);
        for (int i = 0; i < 5; ++i) Pass(i == 3 ? gap : 1), Kill("Soldier");
        Kill("Unknown");
        EXPECT_EQ(score.GetScore(), points);
        EXPECT_EQ(score.GetNumberKills(), 5);
    }
}

TEST_F(Score, AReviveTakesUpTheCheckpointsCopyAndARestartDoesNot) {
    Kill("Soldier");
    Pass(2);
    score.OnCheckpointReached("Main", 3);
    Kill("Tank");
    Pass(2);
    score.OnLevelStarted(true);
    EXPECT_EQ(score.GetScore(), 10);
    EXPECT_NEAR(score.GetElapsedTime(), 2, 0.01f);
    EXPECT_EQ(score.GetCheckpointSplinePoint(), 3);
    score.OnLevelStarted(false);
    EXPECT_EQ(score.GetScore(), 0);
    EXPECT_FALSE(score.HasValidCheckpoint());
}

TEST_F(Score, LikeAnnouncementsMergeAndOneThatIsWaitedForMakesWaySooner) {
    Kill("Tank", 1);
    Kill("Tank", 1);
    const ScoreDataEventPopup& first = *score.GetCurrentScoreEventPopup();
    EXPECT_EQ(first.text, GameText::Get("STRHUD_SCOREEVENT_SWIFTDEATH") + " x2");
    EXPECT_EQ(first.score, 50 + 100);
    Pass(3);
    EXPECT_TRUE(first.show);
    score.ScoreEvent(EScoreEvent::Execution, "Tank");
    Pass(0.01f);
    EXPECT_FALSE(first.show);

    score.PopScorePopup();
    score.OnLevelStarted(false);
    Pass(3.9f);
    EXPECT_TRUE(score.GetCurrentScoreEventPopup()->show);
    Pass(0.2f);
    EXPECT_FALSE(score.GetCurrentScoreEventPopup()->show);
    score.ScoreEvent(EScoreEvent::Execution, "Tank");
    EXPECT_TRUE(score.GetCurrentScoreEventPopup()->show) << "it has news, and is not yet gone";
}

TEST_F(Score, TimesAreWrittenInWholeSecondsOrWithHundredths) {
    const struct {
        float time;
        bool hundredths;
        int monoSpace;
        bool negatives;
        const char* text;
    } cases[] = {{59.1f, false, 0, false, "01:00"},
                 {-3.2f, false, 0, true, "-00:03"},
                 {-3.2f, false, 0, false, "00:00"},
                 {7.25f, true, 0, false, "07.25"},
                 {61.5f, true, 12, false, "<mspace=12>01:01.50</mspace>"},
                 {-2.75f, true, 12, true, "-<mspace=12>02.75</mspace>"}};
    for (const auto& row : cases)
        EXPECT_EQ(ScoreData::FormatTimeString(row.time, row.hundredths, row.monoSpace, row.negatives), row.text);
}

struct Results : Score {
    // RS01 with these times, and stars above 2,000 and 3,000 points.
    GameDataChallenge& Mission(int fast, int slow) {
        const std::optional<AssetFile> file = Assets::FindFile("GameData", ".xml");
        std::string text = *file->ReadBytes();
        const size_t scoring = text.find("<Scoring", text.find(R"(<Level ID="RS01" )"));
        text.replace(
            scoring, text.find("/>", scoring) - scoring,
            fmt::format(R"(<Scoring TwoStar="2000" ThreeStar="3000" FastTime="{}" SlowTime="{}")", fast, slow));
        world.AddFile("data/GameData.xml", text);
        Reach("RS01");
        Hub().SetSelectedLevel(&Level("RS01"));
        Hub().SetSelectedChallenge(Level("RS01").GetChallenge("Story"));
        return *Hub().GetSelectedChallenge();
    }
};

TEST_F(Results, BonusesForTimeAndHealthDecideTheStars) {
    GameDataChallenge& mission = Mission(100, 200);
    const struct {
        float time, health;
        int total, stars, newStars;
    } runs[] = {{300, 0.4f, 1100, 1, 1}, {150, 0, 2000, 2, 1}, {125, 1, 2957, 2, 0}, {60, 0.2f, 3050, 3, 1}};
    for (const auto& run : runs) {
        const ScoreDataResults results =
            MissionResults::Settle({.m_score = 1000, .m_timeElapsed = run.time}, mission, true, run.health);
        EXPECT_EQ(results.m_totalScore, run.total);
        EXPECT_EQ(results.m_stars, run.stars) << run.total;
        EXPECT_EQ(results.m_newStars, run.newStars) << run.total;
    }
    EXPECT_EQ(mission.GetBestScore(), 3050);
}

TEST_F(Results, WithEqualTimesTheBonusIsAllOrNothing) {
    GameDataChallenge& mission = Mission(100, 100);
    EXPECT_EQ(MissionResults::Settle({.m_score = 10, .m_timeElapsed = 100}, mission, true, 1).m_timeBonus, 20);
    EXPECT_EQ(MissionResults::Settle({.m_score = 10, .m_timeElapsed = 101}, mission, true, 1).m_timeBonus, 0);
}

TEST_F(Results, AFailurePaysSalvageAndNothingElseWhateverTheVIPLevel) {
    GameDataChallenge& mission = Mission(100, 200);
    Profile().AddVIPTokens(1000000);
    Tuning().VIPBens.resize(1);
    const int before = Profile().GetCurrency(ECurrencyType::Soft);
    const ScoreDataResults results = MissionResults::Settle({.m_score = 9000, .m_xp = 500}, mission, false, 0);
    EXPECT_GT(results.m_softCurrencySalvaged, 0);
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), before + results.m_softCurrencySalvaged);
    EXPECT_EQ(results.m_totalScore + results.m_stars + results.m_xpEarned + mission.GetBestStars(), 0);
}

TEST_F(Results, ExperienceIsHalvedAndShrinksWithTheLevelBeforeItsBoost) {
    GameDataChallenge& mission = Mission(100, 200);
    Tuning().Consumables.XPMUL = 2;
    Hub().GetConsumables().AddConsumables(EConsumable::BoostXP, 1);
    Hub().GetConsumables().OnMissionStart();
    const ScoreDataResults results = MissionResults::Settle({.m_score = 10, .m_xp = 10000}, mission, true, 1);
    ASSERT_EQ(results.m_levelBefore, 1);
    EXPECT_NEAR(results.m_xpEarned, 0.99f * 10000, 2);
    EXPECT_TRUE(results.m_levelledUp);
}

TEST_F(Results, TheMonthlyPassPaysMoreExperience) {
    GameDataChallenge& mission = Mission(100, 200);
    const auto play = [&] { return MissionResults::Settle({.m_score = 0, .m_xp = 100}, mission, true, 1).m_xpEarned; };
    const int without = play();
    HoldMonthlyPass();
    EXPECT_NEAR(play(), without * CoreValues::Get().MonthlyPassBonuses.PASSXPMUL, 2);
}

TEST_F(Results, OnlyAFineFindIsAMomentToAskForARating) {
    GameDataChallenge& mission = Mission(100, 200);
    Tuning().ReviewGame = {.AskToReviewMaxCount = 2,
                           .AskToReviewMinMissionCountSinceLast = 15,
                           .AskToReviewMaxReviveTokensUsed = 1,
                           .AskToReviewMinQualityItemLooted = "Masterwork"};
    const struct {
        const char* what;
        ItemQuality found;
        int missions, declined;
        bool forever;
        int revives;
        bool asks;
    } cases[] = {
        {"a better find than is needed", ItemQuality::Artifact, 14, 2, false, 1, true},
        {"just fine enough", ItemQuality::Masterwork, 14, 0, false, 0, true},
        {"an ordinary find", ItemQuality::Superior, 14, 0, false, 0, false},
        {"too soon after the last time", ItemQuality::Artifact, 13, 0, false, 0, false},
        {"declined too often", ItemQuality::Artifact, 14, 3, false, 0, false},
        {"declined for ever", ItemQuality::Artifact, 14, 0, true, 0, false},
        {"a hard fight", ItemQuality::Artifact, 14, 0, false, 2, false},
    };
    GameDataSettings& settings = Hub().GetSettings();
    settings.PlayerHasRatedGameBefore = true;  // makes no difference
    for (const auto& c : cases) {
        settings.MissionCompletedCountSinceLastReviewGameDialogPrompted = c.missions;
        settings.PlayerDeclinedToRateGameCount = c.declined;
        settings.PlayerDeclinedToRateGameForever = c.forever;
        const ScoreDataResults results = MissionResults::Settle(
            {.m_loot = {MakeItem(ItemSubType::Helm, 1, c.found)}, .m_reviveCount = c.revives}, mission, true, 1);
        EXPECT_EQ(results.m_showReviewGameDialog, c.asks) << c.what;
        EXPECT_EQ(settings.MissionCompletedCountSinceLastReviewGameDialogPrompted, c.missions + 1);
    }
}

TEST_F(Results, APatrolPaysItsRewardAndItsSalvageTimesTheRank) {
    Reach("RS04");
    GameDataPatrol& patrol = *Level("PL01").GetChallenge("Patrol")->AsPatrol();
    patrol.Refresh();
    Hub().SetSelectedLevel(&Level("PL01"));
    Hub().SetSelectedChallenge(&patrol);
    Tuning().Patrols.SoftCurrencyMult = {1, 1, 1, 1, 3};
    const int before = Profile().GetCurrency(ECurrencyType::Soft);
    const ScoreDataResults results = MissionResults::Settle(
        {.m_score = 10, .m_kills = 9, .m_playerExpectedStopTime = 40, .m_playerActualStopTime = 10}, patrol, true, 1);
    EXPECT_EQ(results.m_patrolRank, PatrolRank::Rank5);
    EXPECT_TRUE(AchievementManager::GetInstance().GetAchievement("Achievement_PatrolLegendary")->IsUnlocked());
    EXPECT_EQ(results.m_patrolTimeBonusPercentage, 25);
    EXPECT_GT(results.m_softCurrencyReward, 0);
    EXPECT_EQ(results.m_softCurrencyAwarded,
              results.m_softCurrencyReward + 3 * results.m_softCurrencySalvagedBaseAmount);
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), before + results.m_softCurrencyAwarded);
}

TEST_F(Results, AnEventScoresHealthAndStopsButPaysNothingItself) {
    Hub().SetSelectedLevel(&Level("DC01"));
    Hub().SetSelectedChallenge(Level("DC01").GetChallenge("Event"));
    Tuning().DailyChallengeBonusHealthPercentage = {0, 25};
    Tuning().DailyChallengeBonusTimeDiffPercentage = {150, 120, 100, 70, 40};
    Tuning().DailyChallengeTimeBonusPercentage = {1, 5, 10, 20, 30};
    const int ore = Profile().GetCurrency(ECurrencyType::Soft);
    for (const auto& [stood, bonus] : {std::pair{64.f, 10}, {44.f, 51}, {24.f, 179}, {16.f, 256}, {8.f, 307}}) {
        const ScoreDataResults results = MissionResults::Settle(
            {.m_score = 1024, .m_xp = 500, .m_playerExpectedStopTime = 32, .m_playerActualStopTime = stood},
            *Hub().GetSelectedChallenge(), true, 0.5f);
        EXPECT_EQ(results.m_timeBonus, bonus) << stood;
        EXPECT_EQ(results.m_totalScore, 1024 + 128 + results.m_timeBonus);
        EXPECT_EQ(results.m_xpEarned, 0);
    }
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), ore);
}

TEST_F(Results, APatrolsRankAddsUpHealthKillsAndTime) {
    CoreValues::PatrolsCV& tuning = Tuning().Patrols;
    tuning.BonusHealthPercentage = tuning.BonusKillsPercentage = {20, 40, 60, 80, 100};
    tuning.BonusTimeDiffPercentage = {200, 150, 120, 100, 80};
    tuning.PointsForRank = {5, 8, 11, 13, 15};
    const float none = std::numeric_limits<float>::quiet_NaN();
    EXPECT_EQ(MissionResults::GetPatrolRank(10, 30, 160), PatrolRank::Rank1);   // 1 + 2 + 1
    EXPECT_EQ(MissionResults::GetPatrolRank(40, 60, 149), PatrolRank::Rank3);   // 3 + 4 + 2
    EXPECT_EQ(MissionResults::GetPatrolRank(80, 80, 119), PatrolRank::Rank4);   // 5 + 5 + 3
    EXPECT_EQ(MissionResults::GetPatrolRank(80, 80, 99), PatrolRank::Rank5);    // 5 + 5 + 4
    EXPECT_EQ(MissionResults::GetPatrolRank(80, 80, none), PatrolRank::Rank3);  // 5 + 5 + 1
}

}  // namespace
}  // namespace score_test
