#include <gmock/gmock.h>

#include <climits>

#include "game/items/PlayerStats.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "tests/support/FakeNotifications.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

namespace {

using GameDataPlayerTest = TestGame;

TEST_F(GameDataPlayerTest, ExperienceLevelsUpToTheCap) {
    const struct {
        int xp, level, within;
        bool changed;
    } steps[] = {{499, 1, 499, false},   {1, 2, 0, true},         {1760, 4, 10, true},
                 {INT_MAX, 60, 0, true}, {INT_MAX, 60, 0, false}, {INT_MIN, 1, 0, true}};
    for (const auto& step : steps) {
        EXPECT_EQ(Profile().AddXPAndCheckForLevelUp(step.xp), step.changed) << step.xp;
        EXPECT_EQ(Profile().GetCurrentLevel(), step.level);
        EXPECT_EQ(Profile().GetCurrentXP(), step.within);
    }
}

TEST_F(GameDataPlayerTest, ALevelUpMakesTheKnightToughForTheNextMission) {
    const auto toughness = [] {
        Profile().RecalcStats();
        return Profile().GetStats().m_fHPScale;
    };
    const float before = toughness();
    Profile().AddXPAndCheckForLevelUp(500);
    EXPECT_GT(toughness(), before);
}

TEST_F(GameDataPlayerTest, LevelTablesAreMultipliedUpAndStopAtTheirCaps) {
    using Tables = GameDataLevelling;
    float budget = 10;
    for (int level = 1; level < 67; ++level) budget *= 1.063045f;
    EXPECT_EQ(Tables::GetItemScalingData(70).fItemBudget, budget);
    EXPECT_FLOAT_EQ(Tables::GetPlayerScalingData(-3).fStrengthToPercentage, 0.0075f);
    EXPECT_FLOAT_EQ(Tables::GetPlayerScalingData(2).fCritChanceToPercentage, 0.005f / 1.039f);
    EXPECT_EQ(Tables::GetPlayerScalingData(61).iXPToLevel, 1874140);
    EXPECT_NEAR(Tables::GetEnemyScalingData(100).fHPScale, std::pow(1.07525, 64), 0.01);
}

TEST_F(GameDataPlayerTest, BalancesNeitherWrapNorGoBelowZero) {
    using enum ECurrencyType;
    Profile().AddCurrency(INT_MAX, Hard);
    Profile().SubtractCurrency(INT_MIN, Hard);
    EXPECT_EQ(Profile().GetCurrency(Hard), INT_MAX);
    Profile().AddCurrency(30, Soft);
    Profile().SubtractCurrency(50, Soft);
    Profile().AddCurrency(-1, ValourMedal);
    Profile().AddCurrency(9, Count);
    for (ECurrencyType type : {Soft, ValourMedal, Count}) EXPECT_EQ(Profile().GetCurrency(type), 0);
}

TEST_F(GameDataPlayerTest, TokensEarnTheVIPLevelAndThePassLendsTheTopOne) {
    Profile().AddVIPTokens(Tuning().VIPBens[2].UnlockAt);
    Profile().AddVIPTokens(INT_MAX);
    EXPECT_EQ(Profile().GetVIPLevel(), 2);
    EXPECT_TRUE(Profile().GetNewVIP());
    HoldMonthlyPass();
    EXPECT_EQ(Profile().GetVIPLevel(), 4);
    EXPECT_FALSE(Profile().IsMaxVIPLevel());
}

TEST_F(GameDataPlayerTest, FivePerCentMoreOreIsNeverOneTooFew) {
    Profile().AddVIPTokens(Tuning().VIPBens[1].UnlockAt);
    for (const auto& [bare, paid] : {std::pair{60, 63}, {100, 105}, {119, 124}, {2000, 2100}})
        EXPECT_EQ(Profile().WithVIPBonus(bare), paid);
}

TEST_F(GameDataPlayerTest, AShieldBlocksLessAgainstHigherLevels) {
    Profile().GetStats().m_fShieldBlockValue = 0.6f;
    Profile().GetStats().m_iShieldBlockLevel = 20;
    for (const auto& [level, scale] : {std::pair{20, 0.4f}, {25, 0.7f}, {40, 1.f}, {10, 0.f}})
        EXPECT_FLOAT_EQ(Profile().GetShieldBlockDamageScale(level), scale) << level;
}

TEST_F(GameDataPlayerTest, MissionsWearTheKnightDownAndTimeRepairsIt) {
    Tuning().StrInt = {
        .MH = 0.3f, .RAMINH = 0.5f, .RAMAXH = 0.25f, .TFP = 0.5f, .LM = 0.6f, .RCPPP = 0.5f, .RCMin = 2, .RTPPP = 10};
    GameDataPlayer& player = Profile();
    player.UpdateStructuralIntegrity(true);
    player.ReduceStructuralIntegrity(0, false);
    EXPECT_EQ(player.GetStructuralIntegrityRepairCost(), 2) << "no wear before its feature opens";

    Reach("HB01");
    player.ReduceStructuralIntegrity(1, true);
    player.GetStructuralIntegrity();
    EXPECT_FLOAT_EQ(player.GetStructuralIntegrity(), 0.75f) << "asking twice takes a preview off once";
    player.ReduceStructuralIntegrity(1, false);
    player.ReduceStructuralIntegrity(0.3f, false);
    EXPECT_FLOAT_EQ(player.GetStructuralIntegrityMultiplier(), 0.8f);
    EXPECT_EQ(player.GetStructuralIntegrityRepairCost(), 37);
    EXPECT_EQ(player.GetStructuralIntegrityRepairTime().WholeSeconds(), 750);
    EXPECT_EQ(player.GetStructuralIntegrityRepairTimeToMinimumPlayable().WholeSeconds(), 50);
    int starts = 0;
    player.DoIntegrityCheckForMissionStart([&] { ++starts; });
    EXPECT_EQ(starts, 0);

    for (const auto& [seconds, integrity] : {std::pair{-3600, 0.25f}, {3600, 0.25f}, {100, 0.35f}, {9999, 1.f}}) {
        Pass(TimeSpan::FromSeconds(seconds));
        player.UpdateStructuralIntegrity(true);
        EXPECT_FLOAT_EQ(player.GetStructuralIntegrity(), integrity) << seconds;
    }
    player.DoIntegrityCheckForMissionStart([&] { ++starts; });
    EXPECT_EQ(starts, 1);
}

TEST_F(GameDataPlayerTest, TheDeviceIsToldOnceWhenAWeakenedKnightWillBeRepaired) {
    FakeNotifications device;
    Profile().UpdateStructuralIntegrity(true);
    Profile().SetStructuralIntegrity(0);
    const DateTime repaired = Profile().GetStructuralIntegrityRepairCompletion();
    Profile().UpdateStructuralIntegrity(true);
    Profile().SetStructuralIntegrity(0.1f);
    Profile().UpdateStructuralIntegrity(true);
    ASSERT_EQ(device.pending.size(), 1u);
    EXPECT_EQ(device.pending[0].fireTime, repaired);

    SaveAndRestart();
    Profile().UpdateStructuralIntegrity(true);
    ASSERT_EQ(device.pending.size(), 1u);
    EXPECT_LT(device.pending[0].fireTime, repaired);

    Profile().InstantFixStructuralIntegrity(1);
    Profile().UpdateStructuralIntegrity(true);
    EXPECT_TRUE(device.pending.empty());
}

TEST_F(GameDataPlayerTest, AVIPLevelWithoutARowIsKeptAndRepairsAtThePlainRate) {
    const float plain = Profile().GetStructuralIntegrityRepairPerSecond();
    Hub().SaveGameNow();
    for (const auto& [level, factor] : {std::pair{-1, 1.f}, {99, 1.f}, {4, Tuning().VIPBens[4].RR}}) {
        Store().SetInt("Player.VIPLevel", level);
        Hub().OnLoadSuccess();
        EXPECT_EQ(Profile().GetVIPLevel(), level);
        EXPECT_FLOAT_EQ(Profile().GetStructuralIntegrityRepairPerSecond(), plain * factor);
    }
}

TEST_F(GameDataPlayerTest, FailuresAreCountedByMissionAndByTime) {
    Tuning().ConsecutiveMissionFails_Limit = Tuning().TimeWindowMissionFails_Limit = 3;
    for (int mission : {1, 1, 2, 3}) {
        UIActions_Missions::SetCurrentMission(mission);
        Profile().UpdateFailureChecker(false);
    }
    EXPECT_EQ(Profile().GetNumConsecutiveFailuresOnSameMission(), 1);
    EXPECT_EQ(Profile().GetRepeatedFailureResult(), ERepeatFailureCheck::TimeWindow);
    Pass(TimeSpan::FromHours(5));
    Profile().UpdateFailureChecker(false);
    Profile().UpdateFailureChecker(false);
    EXPECT_EQ(Profile().GetRepeatedFailureResult(), ERepeatFailureCheck::SameMission);
}

TEST_F(GameDataPlayerTest, ValourChestsCloseRanksOverMissingKeys) {
    ZRKeyValueStore store;
    store.Load(
        "Player.ValourChestsCollected0=I:4\nPlayer.ValourChestsCollected7=I:2\nPlayer.ValourChestsFullyClaimed7=B:1");
    Profile().Load(store);
    EXPECT_THAT(Profile().GetValourChestsCollectCounts(), testing::ElementsAre(2));
    store.SetInt("Player.ValourChestSlotCount", 2);
    Profile().Load(store);
    EXPECT_THAT(Profile().GetValourChestsFullyCollected(), testing::ElementsAre(true, false));
}

using GameDataTimerTest = TestGame;

TEST_F(GameDataTimerTest, StepsInSecondsAndGivesNoTimeBack) {
    GameDataTimer stepped, smooth;
    stepped.Begin(TimeSpan::FromSeconds(10));
    smooth.Begin(TimeSpan::FromSeconds(10));
    const struct {
        double passed, stepped, smooth;
    } steps[] = {{0.4, 10, 9.6}, {0.7, 8.9, 8.9}, {-3600, 8.9, 3608.9}, {9, 0, 3599.9}};
    for (const auto& step : steps) {
        Pass(TimeSpan::FromSeconds(step.passed));
        EXPECT_EQ(stepped.GetTimeRemaining(), TimeSpan::FromSeconds(step.stepped)) << step.passed;
        EXPECT_EQ(smooth.GetContinuousTimeRemaining(), TimeSpan::FromSeconds(step.smooth)) << step.passed;
    }
    EXPECT_EQ(stepped.GetCompletionTime(), DateTime::UtcNow());
}

TEST_F(GameDataTimerTest, RunsWhileTheGameIsClosed) {
    Profile().RestartSupplyRunTimer(TimeSpan::FromSeconds(90.8));
    SaveAndRestart(TimeSpan::FromSeconds(30));
    GameDataTimer& timer = Profile().GetSupplyRunTimer();
    EXPECT_NEAR(timer.GetTimeRemaining().TotalSeconds(), 60, 1);
    timer.Skip();
    EXPECT_FALSE(timer.IsActive());
    EXPECT_EQ(timer.GetNumTimesStarted(), 1);
}

}  // namespace
