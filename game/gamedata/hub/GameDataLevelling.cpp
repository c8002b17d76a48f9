#include "game/gamedata/hub/GameDataLevelling.h"

#include <algorithm>
#include <array>

namespace {

// From each level to the next. The dip at 36 is meant.
constexpr std::array kXPToLevel = {
    500,     740,     1010,    1240,    1860,    2860,    3590,    4410,    5330,    6360,    8730,    10240,
    11930,   13810,   15910,   17680,   19620,   24250,   26860,   29730,   32430,   35360,   38550,   42010,
    45780,   49890,   59930,   65280,   71090,   77410,   83750,   90610,   99480,   107630,  116430,  110780,
    125950,  141930,  153530,  166060,  179610,  194270,  210110,  227230,  245740,  290870,  330130,  373660,
    421860,  475210,  557420,  649310,  751880,  886200,  993480,  1135000, 1292200, 1466620, 1659990, 1874140,
    2111130, 2373180, 2662710, 2982370, 3335060, 3723950, 4152480, 4624410, 5143860, 5709684};

// The factors are multiplied up row by row in single precision: a power would give other items for the same seed.
constexpr auto kPlayerScaling = [] {
    using L = GameDataLevelling;
    std::array<PlayerLevelScaling, kXPToLevel.size()> rows{};
    float hitPoints = 1, damage = 1, devaluation = 1;
    float budget = L::k_fStatBudgetAtLv1, pvpBudget = L::k_fPVPStatBudgetAtLv1;
    int cumulativeXP = 0;
    const auto worth = [&](float perCent) { return perCent / devaluation * 0.01f; };
    for (size_t i = 0; i < rows.size(); ++i) {
        rows[i] = {
            .fBaseHPScale = hitPoints,
            .fBaseCritChance = L::k_fPlayerBaseCritChance,
            .fBaseCritDamage = L::k_fPlayerBaseCritDamage,
            .fBaseDamageScale = damage,
            .fStrengthToPercentage = worth(L::k_fStrengthCoefficient),
            .fToughnessToPercentage = worth(L::k_fToughnessCoefficient),
            .fCritChanceToPercentage = worth(L::k_fCritChanceCoefficient),
            .fCritDamageToPercentage = worth(L::k_fCritRatingCoefficient),
            .fItemEffectToPercentage = worth(L::k_fGlobalItemEffectCoefficient),
            .fPlayerFuryBuildupMultToPercentage = worth(L::k_fPlayerFuryBuildupMultCoefficient),
            .fOpponentFuryBuildupResistToPercentage = worth(L::k_fOpponentFuryBuildupResistToPercentage),
            .fPlayerDmgOnOpponentMultToPercentage = worth(L::k_fPlayerDmgOnOpponentMultToPercentage),
            .fOpponentDmgOnPlayerResistToPercentage = worth(L::k_fOpponentDmgOnPlayerResistToPercentage),
            .fItemBudget = budget,
            .fItemPVPBudget = pvpBudget,
            .iXPToLevel = kXPToLevel[i],
            .iCumulativeXPToThisLevel = cumulativeXP,
        };
        hitPoints *= L::k_fPlayerBaseHPScalePerLevel;
        damage *= L::k_fPlayerBaseDamageScalePerLevel;
        budget *= L::k_fStatBudgetScalePerLevel;
        pvpBudget *= L::k_fPVPStatBudgetScalePerLevel;
        devaluation *= L::k_fStatPerPercentScalePerLevel;
        cumulativeXP += kXPToLevel[i];
    }
    return rows;
}();

constexpr auto kEnemyScaling = [] {
    using L = GameDataLevelling;
    std::array<EnemyLevelScaling, L::k_iEnemyLevelCap> rows{};
    EnemyLevelScaling next{1, 1, 1, 1};
    for (EnemyLevelScaling& row : rows) {
        row = next;
        next.fHPScale *= L::k_fEnemyHPScalePerLevel;
        next.fDamageScale *= L::k_fEnemyDamageScalePerLevel;
        next.fKillXPScale *= L::k_fKillXPScalePerLevel;
        next.fMissionXPScale *= L::k_fMissionXPScalePerLevel;
    }
    return rows;
}();

}  // namespace

const PlayerLevelScaling& GameDataLevelling::GetPlayerScalingData(int level) {
    return kPlayerScaling[std::clamp(level, 1, k_iPlayerLevelCap) - 1];
}

const PlayerLevelScaling& GameDataLevelling::GetItemScalingData(int level) {
    return kPlayerScaling[std::clamp(level, 1, k_iItemLevelCap) - 1];
}

const EnemyLevelScaling& GameDataLevelling::GetEnemyScalingData(int level) {
    return kEnemyScaling[std::clamp(level, 1, k_iEnemyLevelCap) - 1];
}
