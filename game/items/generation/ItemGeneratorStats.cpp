// How the ItemGenerator turns stat letters and budgets into an item's statistics.

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/math/Math.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/items/generation/ItemGenerator.h"

namespace {

// In an upgrade this stands for the effect the item has, whichever letter first brought it.
constexpr char kRandomEffectID = 'X';
// Two letters that occur equally often differ by a factor of 1.5 at most (1.2 against 0.8), so the
// template keeps the upper hand over chance.
constexpr float kLeastWeight = 0.8f;
constexpr float kMostWeight = 1.2f;
// With a limit of 3, a new PVP letter still enters while fewer than 5 PVP letters are listed.
constexpr int kPVPStatsBeyondLimit = 2;
// Written straight into a critical statistic, so it is in the stored unit: 10 is 0.1 per cent.
constexpr float kConsolationCrit = 10;  // hundredths of a per cent

// One chance for each quality, in rising order from Common; ApplyStats looks it up by the item's
// quality, which must be set by then.
constexpr ByQuality<float> kEffectChances = {0,
                                             0,
                                             ItemGenerator::k_fChanceOfItemEffect_Superior,
                                             ItemGenerator::k_fChanceOfItemEffect_Masterwork,
                                             ItemGenerator::k_fChanceOfItemEffect_Artifact,
                                             ItemGenerator::k_fChanceOfItemEffect_Mythical};

struct ItemGeneratorStat {
    char cStatID;
    float fWeight;
};
using WeightedStats = std::vector<ItemGeneratorStat>;

int GetAmountOfPVPStats(const WeightedStats& list) {
    return static_cast<int>(std::ranges::count_if(list, IsPVPStat, &ItemGeneratorStat::cStatID));
}

// The search for the letter has to come before the limit, or repeats in a long template would be
// lost once the list is full.
void ApplyStats_AddStatWeight(WeightedStats& list, int limit, char statID, float weight) {
    const auto listed = std::ranges::find(list, statID, &ItemGeneratorStat::cStatID);
    if (listed != list.end())
        listed->fWeight += weight;
    else if (std::ssize(list) < limit ||
             (IsPVPStat(statID) && GetAmountOfPVPStats(list) < limit + kPVPStatsBeyondLimit))
        list.push_back({statID, weight});
}

// An item has one effect, which every further effect letter strengthens.
void AddToEffect(ItemStats& stats, char statID, float value, int level, const ZRRandom* callersRNG) {
    const ItemEffects& effects = ItemEffects::GetInstance();
    if (stats.m_eEffectType != EItemEffectType::None) {
        stats.m_fEffectValue += effects.StatValueToEffectChance(value, level, stats.m_eEffectType);
        return;
    }
    // The type is stored before the value is worked out, since the conversion depends on it. The
    // random choice is reached only by an item without an effect, which is why UpgradeStats can
    // pass no source: it lists this letter only when an effect exists.
    stats.m_eEffectType =
        statID == kRandomEffectID ? effects.GetRandomEffect(callersRNG) : effects.GetEffectFromStatID(statID);
    if (stats.m_eEffectType != EItemEffectType::None)
        stats.m_fEffectValue = effects.StatValueToEffectChance(value, level, stats.m_eEffectType);
}

// Strength and toughness take the value one for one; the other statistics are converted with the
// scaling row of `level`, so the same value can be worth more or less at another level.
void SetStatByID(ItemStats& stats, char statID, float value, int level, const ZRRandom* callersRNG) {
    const PlayerLevelScaling& row = GameDataLevelling::GetItemScalingData(level);
    const auto critical = [&](float worth) { return worth * value * ItemStats::kHundredthsOfAPercent; };
    const auto multiplayer = [&](float worth) { return value / (worth * ItemStats::kHundredthsOfAPercent); };
    switch (statID) {
    case 's': stats.m_fStrength += value; break;
    case 't': stats.m_fToughness += value; break;
    case 'c': stats.m_fCritChance += critical(row.fCritChanceToPercentage); break;
    case 'd': stats.m_fCritDamage += critical(row.fCritDamageToPercentage); break;
    case 'p': stats.m_fMultiplayerOpponentDmgMultiplier += multiplayer(row.fPlayerDmgOnOpponentMultToPercentage); break;
    case 'r':
        stats.m_fMultiplayerOpponentDmgResistance += multiplayer(row.fOpponentDmgOnPlayerResistToPercentage);
        break;
    case 'g': stats.m_fMultiplayerFuryBuildupMultiplier += multiplayer(row.fPlayerFuryBuildupMultToPercentage); break;
    case 'f':
        stats.m_fMultiplayerFuryBuildupResistance += multiplayer(row.fOpponentFuryBuildupResistToPercentage);
        break;
    default: AddToEffect(stats, statID, value, level, callersRNG); break;
    }
}

void SumWeightsAndDistributeStats(ItemStats& stats, const WeightedStats& list, int level, float budget, float pvpBudget,
                                  const ZRRandom* callersRNG) {
    float weights = 0, pvpWeights = 0;
    for (const auto& [statID, weight] : list) (IsPVPStat(statID) ? pvpWeights : weights) += weight;
    for (const auto& [statID, weight] : list) {
        // Each sum is used only for a letter that has already added its own positive weight to it,
        // so an empty pool is never divided by.
        const float value = IsPVPStat(statID) ? weight / pvpWeights * pvpBudget : weight / weights * budget;
        SetStatByID(stats, statID, value, level, callersRNG);
    }
}

}  // namespace

// The results are added to what the item's statistics hold, so a new item should arrive with them
// at their starting values.
void ItemGenerator::ApplyStats(InventoryItem& item, std::string_view statTemplate, int itemLevel, float itemBudget,
                               float itemPVPBudget, int maxStats, bool canAddItemEffect, ZRRandom& seededRNG) const {
    WeightedStats list;
    for (const char statID : statTemplate)
        ApplyStats_AddStatWeight(list, maxStats, statID, seededRNG.Range(kLeastWeight, kMostWeight));
    // Each condition decides whether the next draw happens: no roll if effects are not allowed,
    // and no weight if the roll fails. The limit is one higher here, so that a list just filled to
    // `maxStats` has room for the effect.
    if (canAddItemEffect && seededRNG.Range(0.f, 1.f) < ForQuality(kEffectChances, item.GetQuality(), 0.f))
        ApplyStats_AddStatWeight(list, maxStats + 1, kRandomEffectID, seededRNG.Range(kLeastWeight, kMostWeight));

    // The generator's own source is passed on as null, and only a caller's source reaches the
    // choice of an effect.
    if (ItemStats* stats = item.GetStats())
        SumWeightsAndDistributeStats(*stats, list, itemLevel, itemBudget, itemPVPBudget, IfCallers(seededRNG));
}

// The budgets are the growth since the old level, not the full budgets of the new one, because the
// shares are added to what is there.
void ItemGenerator::UpgradeStats(InventoryItem& item, float itemBudget, float itemPVPBudget, int numLevels) {
    if (!item.GetStats()) return;
    ItemStats& stats = *item.GetStats();
    const ItemStats before = stats;
    // Worked out from the old level and stored before the split, which converts the growth at the
    // new level's rates.
    stats.m_iLevel = GetUpgradedLevel(item, numLevels);

    const std::pair<char, bool> present[] = {
        {'s', stats.m_fStrength > 0},
        {'t', stats.m_fToughness > 0},
        {'c', stats.m_fCritChance > 0},
        {'d', stats.m_fCritDamage > 0},
        {kRandomEffectID, stats.m_eEffectType != EItemEffectType::None},
        {'p', stats.m_fMultiplayerOpponentDmgMultiplier > 0},
        {'r', stats.m_fMultiplayerOpponentDmgResistance > 0},
        {'g', stats.m_fMultiplayerFuryBuildupMultiplier > 0},
        {'f', stats.m_fMultiplayerFuryBuildupResistance > 0},
    };
    WeightedStats list;
    for (const auto& [statID, has] : present)
        if (has) list.push_back({statID, SharedRandom::Range(kLeastWeight, kMostWeight)});
    SumWeightsAndDistributeStats(stats, list, stats.m_iLevel, itemBudget, itemPVPBudget, nullptr);

    // The player has paid, so something on the item's panel must change.
    const auto readsTheSame = [&](float ItemStats::*stat) {
        // Compares whole numbers, as a gain in the fraction alone would not show.
        return Math::TruncateToInt(stats.*stat) == Math::TruncateToInt(before.*stat);
    };
    // Both critical statistics are 0 here, so assigning the value overwrites nothing. Either is
    // chosen with equal chance.
    if (stats.m_fCritChance == 0 && stats.m_fCritDamage == 0 && readsTheSame(&ItemStats::m_fStrength) &&
        readsTheSame(&ItemStats::m_fToughness))
        (SharedRandom::Value() < 0.5f ? stats.m_fCritDamage : stats.m_fCritChance) = kConsolationCrit;
}

// Both levels are read before UpgradeStats stores the new one. For an item already at the cap they
// are equal, and the growth to share out is 0.
void ItemGenerator::UpgradeStatsByLevels(InventoryItem& item, int numLevels, float budgetShare) {
    const ItemQuality quality = item.GetQuality();
    const int from = item.GetLevel();
    const int to = GetUpgradedLevel(item, numLevels);
    UpgradeStats(item, GetItemBudget(to, quality, budgetShare) - GetItemBudget(from, quality, budgetShare),
                 GetItemPVPBudget(to, quality) - GetItemPVPBudget(from, quality), numLevels);
}
