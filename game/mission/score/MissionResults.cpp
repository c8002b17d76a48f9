/*
 * Settles a mission that has ended: works out score, bonuses and rewards, pays them to the player,
 * and requests a save. Settle runs the steps on one object, and they pass their figures on through
 * the shared m_results, so their order matters. Success bonuses come first, then salvage, the
 * patrol rank that scales it, the payment, the record and the experience. A failed mission skips
 * the success bonuses but still goes through salvage, while a periodic challenge gets only its
 * score and none of the payments here.
 */
#include "game/mission/score/MissionResults.h"

#include <algorithm>
#include <cmath>

#include "engine/core/SharedRandom.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataFailureTips.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/gamedata/rewards/RewardDefItem.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/facade/BackEnd.h"
#include "game/screens/mission/UIScreen_LevelUp.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/LeaderboardManager.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/shell/widgets/UICurrencyBar.h"

namespace mission_results {

// With at least 1 point for each of the three, a sum lies between 3 and 15. The event time bonus
// has as many steps.
constexpr int kMostPoints = 5;    // that health, kills and time each give towards a patrol's rank
constexpr float kXPShare = 0.5f;  // of what was earned, at level 0
// A float, so that dividing a level by it keeps the fraction.
constexpr float kLevelWithoutXP = 100;

// Expects at least four rising thresholds. With 20, 40, 60 and 80, a percentage of 50 passes two
// of them and gives 3 points. NaN compares as not less than any threshold and so gives all 5.
int PointsFor(float percentage, const std::vector<int>& thresholds) {
    int points = 1;
    while (points < kMostPoints && !(percentage < thresholds[points - 1])) ++points;
    return points;
}

// The bonus in per cent for standing `ratio` per cent of the expected time.
float EventTimeBonus(float ratio) {
    // Both lists need five entries, with the thresholds falling.
    const std::vector<float>& thresholds = CoreValues::Get().DailyChallengeBonusTimeDiffPercentage;
    const std::vector<float>& bonuses = CoreValues::Get().DailyChallengeTimeBonusPercentage;
    if (ratio > thresholds[0]) return Math::Lerp(0.f, bonuses[0], ratio / 100);
    // The band chooses the two bonuses, but the ratio itself sets the place between them: for
    // bonuses of 40 and 30 and a ratio of 50, the result is 35.
    for (int i = 1; i < kMostPoints; ++i)
        if (ratio < thresholds[i - 1] && ratio > thresholds[i])
            return Math::Lerp(bonuses[i - 1], bonuses[i], ratio / 100);
    return bonuses[kMostPoints - 1];
}

}  // namespace mission_results

MissionResults::MissionResults(const ScoreDataStore& mission, GameDataChallenge& challenge, bool completed,
                               float healthLeft)
    : m_data(GameData::GetInstance()),
      m_mission(mission),
      m_challenge(challenge),
      m_completed(completed),
      m_healthLeft(healthLeft) {
    m_results.m_timeElapsed = mission.m_timeElapsed;
    m_results.m_numKills = mission.m_kills;
    m_results.m_numMisses = mission.m_misses;
    m_results.m_reviveCount = mission.m_reviveCount;
    m_results.m_firstTimeIntoResultsScreen = true;
    // A periodic challenge leaves before the loot is copied, so the later steps see none of it.
    if (challenge.IsPeriodicChallenge()) return;
    m_results.m_loot = mission.m_loot;
    m_results.m_numCrates = static_cast<int>(mission.m_loot.size());
}

ScoreDataResults MissionResults::Settle(const ScoreDataStore& mission, GameDataChallenge& challenge, bool completed,
                                        float healthLeft) {
    MissionResults end(mission, challenge, completed, healthLeft);
    end.m_data.GetFailureTips().OnMissionEnded(completed);
    if (completed) end.CalculateResultsOnSuccess();
    if (!challenge.IsPeriodicChallenge()) {  // an event has rewards of its own
        end.CalculateSalvage();
        // Needs the salvage from the line before, which the rank multiplies, and must come before
        // the currency is paid.
        if (challenge.IsPatrol()) end.CalculatePatrolRank();
        end.GrantCurrency();
        end.RecordResult();
        end.GrantExperience();
        // Loot is kept only after a success; currency and experience are handled either way.
        if (completed)
            for (const ItemPtr& item : end.m_results.m_loot) end.m_data.GetInventory().AddItem(item);
    }
    // Comes after the result is recorded and the experience added, and before the save is
    // requested.
    GameDataUnlocking::UpdateChapterAndLevelUnlocking();
    end.ProcessAchievements();
    end.m_data.RequestSaveGame();
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->UpdateBackEndSupported(false, false);
    if (completed) {
        end.ReportSuccess();
        end.CheckIfNeedToShowReviewGameDialog();
    }
    return end.m_results;
}

void MissionResults::CalculateResultsOnSuccess() {
    using namespace mission_results;
    ScoreDataResults& results = m_results;
    results.m_baseScore = m_mission.m_score;
    results.m_healthBonusPercentage = m_healthLeft;
    // The health left is a fraction: 0.8 with a scale of 0.5 and a base score of 1000 gives 400.
    results.m_healthBonus = Math::RoundToInt(
        m_healthLeft * m_data.GetScoreDefs().GetScoringParams().m_healthBonusScale * results.m_baseScore);

    const bool isStory = !m_challenge.IsPatrol() && !m_challenge.IsPeriodicChallenge();
    if (isStory) {
        CalculateStorySpecificBonuses();
    } else {
        results.m_actualTimePlayerStop = m_mission.m_playerActualStopTime;
        results.m_expectedTimePlayerToStop = m_mission.m_playerExpectedStopTime;
    }
    // Replaces the health bonus from above and sets the time bonus, so it has to run before the
    // total is added up.
    if (m_challenge.IsPeriodicChallenge()) CalculatePeriodicChallengeScore();
    results.m_totalScore = results.m_baseScore + results.m_healthBonus + results.m_timeBonus;
    if (m_challenge.IsPeriodicChallenge()) return;

    // Set before the star step, which may multiply it for subscribers. The mission's own share is
    // added only afterwards, so that multiplier does not reach it.
    results.m_xpEarned = Math::RoundToInt(m_mission.m_xp);
    if (isStory) {
        CalculateStarAndStarReward();
    } else {
        CalculatePatrolReward();
    }
    CalculateBonusItem();
    results.m_xpEarned += results.m_xpFromMission;
    // At level 20 the factor is (1 - 0.2) * 0.5 = 0.4, so 500 points become 200. It falls to 0 at
    // level 100.
    ScaleExperience((1 - m_data.GetPlayerData().GetCurrentLevel() / kLevelWithoutXP) * kXPShare);
}

// The mission's share with the whole, or the rest would be shown as less than nothing.
void MissionResults::ScaleExperience(float factor) {
    m_results.m_xpEarned = ZRMath::ScaleCount(m_results.m_xpEarned, factor);
    m_results.m_xpFromMission = ZRMath::ScaleCount(m_results.m_xpFromMission, factor);
}

void MissionResults::CalculateStorySpecificBonuses() {
    const float late = m_mission.m_timeElapsed - m_challenge.GetFastTime();
    // Where the slow time is not above the fast one there is nothing to divide by, and the pace is
    // simply one end or the other.
    const float span = m_challenge.GetSlowTime() - m_challenge.GetFastTime();
    // From -1 at the fast time to 1 at the slow one.
    const float pace = span > 0 ? Math::Lerp(-1.f, 1.f, late / span) : late <= 0 ? -1 : 1;
    // The sine turns the pace into a scale of 2 at the fast time, 1 halfway and 0 at the slow
    // time. A quarter of the way the pace is -0.5 and the scale about 1.71, so a base score of
    // 1000 earns a bonus of about 1707.
    m_results.m_timeBonusScale = std::sin(pace * -Math::kPi / 2) + 1;
    m_results.m_timeBonus = Math::RoundToInt(m_results.m_timeBonusScale * m_results.m_baseScore);
}

void MissionResults::CalculateStarAndStarReward() {
    ScoreDataResults& results = m_results;
    const float two = m_challenge.GetTwoStarScore(), three = m_challenge.GetThreeStarScore();
    const float total = results.m_totalScore;
    // The whole part is the number of stars, the rest the progress to the next. With limits of
    // 1000 and 2000, a total of 1500 gives 2.5 and so two stars. A total exactly on a limit has
    // its star too, as the interpolation reaches 1 there.
    results.m_starsWithFraction = total > three ? 3
                                  : total > two ? 2 + Math::InverseLerp(two, three, total)
                                                : 1 + Math::InverseLerp(0, two, total);
    results.m_stars = Math::FloorToInt(results.m_starsWithFraction);
    // Counts only what goes beyond the best so far: three stars after two give 1, two after three
    // give 0. RecordResult hands over the new stars later, so the best is still the earlier one.
    results.m_newStars = std::max(0, results.m_stars - m_challenge.GetBestStars());
    results.m_xpFromMission = m_data.GetScoreDefs().CalculateMissionStarXP(
        m_challenge.GetChallengeType(), results.m_newStars, results.m_stars, m_challenge.GetEnemyLevel());
    results.m_softCurrencyReward = m_data.GetPlayerData().WithVIPBonus(
        m_challenge.CalcCurrencyRewardForStars(results.m_newStars, results.m_stars));
    if (ZRStoreManager::IsSubscriptionValid())
        results.m_xpEarned = ZRMath::ScaleCount(results.m_xpEarned, CoreValues::Get().MonthlyPassBonuses.PASSXPMUL);
}

// An initial patrol is paid by the player's level, any other by the enemies' level, each with its
// own offset. A reward that is no currency leaves the soft currency reward as it was.
void MissionResults::CalculatePatrolReward() {
    const CoreValues::PatrolsCV& tuning = CoreValues::Get().Patrols;
    const GameDataPatrol* patrol = m_challenge.AsPatrol();
    const int level = patrol && patrol->IsInitialPatrol()
                          ? m_data.GetPlayerData().GetCurrentLevel() + tuning.InitialPatrolSoftCurrencyRewardLevelOffset
                          : m_challenge.GetEnemyLevel() + tuning.PatrolSoftCurrencyRewardLevelOffset;
    const RewardPtr reward = m_data.GetRewardSystem().CreateRewardInstance("Patrol_Reward", "Patrol", level, true);
    if (const auto* ore = CurrencyOf(reward)) m_results.m_softCurrencyReward = ore->m_count;
    // A patrol has no stars of its own, so it counts as one new star out of one.
    m_results.m_xpFromMission =
        m_data.GetScoreDefs().CalculateMissionStarXP(EChallengeType::Patrol, 1, 1, m_challenge.GetEnemyLevel());
}

void MissionResults::CalculatePeriodicChallengeScore() {
    const std::vector<float>& forHealth = CoreValues::Get().DailyChallengeBonusHealthPercentage;
    const float actual = m_mission.m_playerActualStopTime, expected = m_mission.m_playerExpectedStopTime;
    const float score = m_mission.m_score;
    // The two tuning values are the percentages for no health and full health: with 0 and 50, half
    // the health gives 25 per cent, or 500 on a score of 2000.
    m_results.m_healthBonus = Math::FloorToInt(Math::Lerp(forHealth[0], forHealth[1], m_healthLeft) / 100 * score);
    // Here this is a whole number of per cent, while other missions keep it as a fraction.
    m_results.m_healthBonusPercentage = std::floor(m_healthLeft * 100);
    m_results.m_timeBonus = Math::FloorToInt(mission_results::EventTimeBonus(actual / expected * 100) / 100 * score);
    // Negative if the actual time is below the expected one; floor then takes -2.5 to -3.
    m_results.m_timeDiffInSeconds = std::floor(actual - expected);
}

void MissionResults::CalculateBonusItem() {
    const RewardPtr bonus = m_challenge.GetBonusItem();
    if (!bonus || !bonus->GetRewardDef()) return;
    // A scaled chance of 0.3 gives the item on a roll of 0.2 and nothing on 0.5.
    if (m_challenge.ScaleBonusItemDropChance(bonus->GetRewardDef()->GetWeight()) < SharedRandom::Value()) return;
    // Awarded on the spot. The item does not join m_loot, which is why its quality and its crate
    // are noted separately.
    bonus->Award(ItemCrateType::Bonus);
    m_results.m_bonusItemEarned = true;
    if (const auto* item = bonus->GetInstanceData<RewardInstanceDataItem>())
        m_results.m_bonusItemQuality = item->m_quality;
    m_challenge.IncBonusItemLootedCount();
    ++m_results.m_numCrates;
}

void MissionResults::CalculateSalvage() {
    const RewardPtr reward = m_data.GetRewardSystem().CreateRewardInstance(
        "Mission_RepeatableReward", EnumName(m_challenge.GetChallengeType()), m_challenge.GetEnemyLevel(), true);
    const RewardInstanceDataCurrency* ore = CurrencyOf(reward);
    // Without a currency reward, or in the prologue, the salvage fields stay untouched.
    if (!ore || m_challenge.GetSpecialMissionType() == SpecialMissionType::Prologue) return;

    float factor = CoreValues::Get().GetVIPBenefits(m_data.GetPlayerData().GetVIPLevel()).CuRe;
    if (m_data.GetConsumables().IsCurrentlyActive(EConsumable::BoostCurrency))
        factor *= CoreValues::Get().Consumables.CURMUL;
    // The bonuses multiply each other: 1.2 for VIP, 2 for the consumable and 10 per cent from
    // items make 2.64, so 100 becomes about 264. A negative item effect counts as none.
    factor *=
        1 +
        std::max(0.f, ItemEffects::GetInstance().GetItemEffectPercentage(EItemEffectType::IncreaseResourceDropRate));
    m_results.m_softCurrencySalvagedBaseAmount = ore->m_count;
    m_results.m_softCurrencySalvagedVIPAndConsumableMultiplier = factor;
    m_results.m_softCurrencySalvaged = ZRMath::ScaleCount(ore->m_count, factor);
}

PatrolRank MissionResults::GetPatrolRank(float healthLeftPercentage, float killPercentage, float stopTimePercentage) {
    using namespace mission_results;
    const CoreValues::PatrolsCV& tuning = CoreValues::Get().Patrols;
    // Time counts the other way round: the lower the percentage, the more points. The search
    // starts at the last and strictest threshold. If entries 1 to 4 are 80, 60, 40 and 20, a value
    // of 50 fails the last two and gets 3 points; NaN or infinity ends at 1.
    int timePoints = kMostPoints;
    while (timePoints > 1 && !(stopTimePercentage < tuning.BonusTimeDiffPercentage[timePoints - 1])) --timePoints;
    const int sum = PointsFor(healthLeftPercentage, tuning.BonusHealthPercentage) +
                    PointsFor(killPercentage, tuning.BonusKillsPercentage) + timePoints;
    // Climbs while the sum is above the limit of the current rank, so a sum equal to a limit stays
    // below the next rank. With limits of 3, 6, 9 and 12, a sum of 10 stops at index 3.
    int rank = 0;
    while (rank < static_cast<int>(PatrolRank::Rank5) && tuning.PointsForRank[rank] < sum) ++rank;
    return static_cast<PatrolRank>(rank);
}

void MissionResults::CalculatePatrolRank() {
    ScoreDataResults& results = m_results;
    const float stood = results.m_actualTimePlayerStop / results.m_expectedTimePlayerToStop * 100;
    // A float, or the share of kills below would be an integer division.
    const float kills = results.m_numKills;
    // An expected time of 0 gives no finite percentage. The stored figure is then 0, but the rank
    // gets the raw value and grants the lowest time points.
    results.m_patrolTimeBonusPercentage = std::isfinite(stood) ? stood : 0;
    // Health is still a fraction here, hence the 100. With neither kills nor misses the share is
    // NaN, which PointsFor gives full points.
    results.m_patrolRank =
        GetPatrolRank(results.m_healthBonusPercentage * 100, kills / (kills + results.m_numMisses) * 100, stood);
    const float factor = CoreValues::Get().Patrols.SoftCurrencyMult[static_cast<int>(results.m_patrolRank)];
    results.m_softCurrencySalvagedRankMultiplier = factor;
    // Changes only the amount to be paid; the base amount and the earlier multiplier keep their
    // values.
    results.m_softCurrencySalvaged = ZRMath::ScaleCount(results.m_softCurrencySalvaged, factor);
}

void MissionResults::GrantCurrency() {
    const auto grant = [this](int amount, ECurrencyType type) {
        // Amounts of zero or less never reach the player's account.
        if (amount <= 0) return;
        // Only after a success do the figures count up.
        if (UICurrencyBar* bar = UICurrencyBar::GetInstance(); bar && m_completed) bar->LockDisplay(true, true, false);
        m_data.GetPlayerData().AddCurrency(amount, type);
    };
    grant(m_results.m_softCurrencyReward, ECurrencyType::Soft);
    grant(m_results.m_softCurrencySalvaged, ECurrencyType::Soft);
    grant(m_results.m_hardCurrencyReward, ECurrencyType::Hard);
    // The sum of both soft payments, which ReportSuccess later passes to analytics.
    m_results.m_softCurrencyAwarded = m_results.m_softCurrencyReward + m_results.m_softCurrencySalvaged;
}

void MissionResults::RecordResult() {
    // A patrol records only whether it was completed, and has no high score to post.
    if (GameDataPatrol* patrol = m_challenge.AsPatrol()) return patrol->UpdatePatrolResult(m_completed);
    m_results.m_newHighScore = m_challenge.UpdateHighScore(m_results.m_totalScore, m_results.m_stars);
    if (!m_completed || m_challenge.GetSpecialMissionType() != SpecialMissionType::None) return;
    // Runs after UpdateHighScore, so that the best score already takes this mission into account.
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->PostScore(m_challenge.GetBestScore());
}

void MissionResults::GrantExperience() {
    // Comes on top of the scaling by level, and also scales the mission's share.
    if (m_data.GetConsumables().IsCurrentlyActive(EConsumable::BoostXP))
        ScaleExperience(CoreValues::Get().Consumables.XPMUL);
    // A factor of 0 clears the total and the mission's share together.
    if (m_challenge.GetSpecialMissionType() == SpecialMissionType::Prologue) ScaleExperience(0);
    GameDataPlayer& player = m_data.GetPlayerData();
    // Level and experience are noted before the new points are added, so the results hold the
    // state from before the gain.
    m_results.m_levelBefore = player.GetCurrentLevel();
    m_results.m_xpBefore = player.GetCurrentXP();
    m_results.m_levelledUp = player.AddXPAndCheckForLevelUp(m_results.m_xpEarned);
    // Reads the level again, as it has just risen.
    if (m_results.m_levelledUp) UIScreen_LevelUp::OweGoldFor(player.GetCurrentLevel());
}

void MissionResults::ProcessAchievements() const { LeaderboardManager::SubmitKills(); }

void MissionResults::ReportSuccess() const {
    const EChallengeType type = m_challenge.GetChallengeType();
    QuestSystem& quests = m_data.GetQuestSystem();
    switch (type) {
    case EChallengeType::Story: quests.HandleQuestEvent(EQuestEvent::Mission); break;
    case EChallengeType::Challenge: quests.HandleQuestEvent(EQuestEvent::MissionChallenge); break;
    case EChallengeType::Patrol: quests.HandleQuestEvent(EQuestEvent::PatrolMission); break;
    // An event raises no quest event here, but achievements and analytics below still hear of it.
    case EChallengeType::Periodic: break;
    }
    AchievementManager::GetInstance().OnMissionCompleted(type, m_results);
    ZRDeltaDNAProducts received = AnalyticsHelper::CreateProducts(m_results.m_loot);
    received.AddVirtualCurrency(
        AnalyticsHelper::CreateVirtualCurrency(ECurrencyType::Soft, m_results.m_softCurrencyAwarded));
    received.AddVirtualCurrency(
        AnalyticsHelper::CreateVirtualCurrency(ECurrencyType::Hard, m_results.m_hardCurrencyReward));
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreateReceiveTransaction("mission_complete", Analytics::GetCurrentMissionName(), received),
        false);
}

// The player is asked in a good moment: after a smooth mission with fine loot.
void MissionResults::CheckIfNeedToShowReviewGameDialog() {
    GameDataSettings& settings = m_data.GetSettings();
    const CoreValues::ReviewGameCV& rules = CoreValues::Get().ReviewGame;
    // Counts each completed mission, even when one of the checks below rules the question out.
    const int missions = ++settings.MissionCompletedCountSinceLastReviewGameDialogPrompted;
    // A quality name that matches no enumerator gives no value, and the player is then not asked.
    const std::optional<ItemQuality> least = EnumFromName<ItemQuality>(rules.AskToReviewMinQualityItemLooted);
    if (!least || settings.PlayerDeclinedToRateGameForever ||
        settings.PlayerDeclinedToRateGameCount > rules.AskToReviewMaxCount ||
        missions < rules.AskToReviewMinMissionCountSinceLast ||
        m_results.m_reviveCount > rules.AskToReviewMaxReviveTokensUsed)
        return;
    // Count needs its own test, as it would otherwise pass for a quality above the minimum.
    const auto isFine = [&](ItemQuality quality) { return quality >= *least && quality != ItemQuality::Count; };
    // The bonus item is checked by itself, because it is not part of the loot.
    m_results.m_showReviewGameDialog =
        isFine(m_results.m_bonusItemQuality) ||
        std::ranges::any_of(m_results.m_loot, [&](const ItemPtr& item) { return isFine(item->GetQuality()); });
}
