#pragma once

// What one level means for the player, and for items of that level.
struct PlayerLevelScaling {
    float fBaseHPScale;
    float fBaseCritChance;
    float fBaseCritDamage;
    float fBaseDamageScale;
    // What one point of a statistic is worth, as a fraction.
    float fStrengthToPercentage;
    float fToughnessToPercentage;
    float fCritChanceToPercentage;
    float fCritDamageToPercentage;
    float fItemEffectToPercentage;
    float fPlayerFuryBuildupMultToPercentage;
    float fOpponentFuryBuildupResistToPercentage;
    float fPlayerDmgOnOpponentMultToPercentage;
    float fOpponentDmgOnPlayerResistToPercentage;
    float fItemBudget;
    float fItemPVPBudget;
    int iXPToLevel;  // from this level to the next
    int iCumulativeXPToThisLevel;
};

struct EnemyLevelScaling {
    float fHPScale;
    float fDamageScale;
    float fKillXPScale;
    float fMissionXPScale;
};

// The level tables of player, items and enemies. They never change, so they can be asked without a saved game.
class GameDataLevelling {
public:
    static constexpr int k_iPlayerLevelCap = 60;
    static constexpr int k_iItemLevelCap = 67;
    static constexpr int k_iEnemyLevelCap = 65;
    static constexpr int k_iMaxRealisticGearScore = 6999;
    static constexpr float k_fPlayerBaseCritChance = 0.05f;
    static constexpr float k_fPlayerBaseCritDamage = 0.5f;
    static constexpr float k_fPlayerBaseHP = 1000;

    static constexpr float k_fPlayerBaseHPScalePerLevel = 1.063045f;
    static constexpr float k_fPlayerBaseDamageScalePerLevel = 1.063045f;
    static constexpr float k_fEnemyHPScalePerLevel = 1.07525f;
    static constexpr float k_fEnemyDamageScalePerLevel = 1.07525f;
    static constexpr float k_fKillXPScalePerLevel = 1.07525f;
    static constexpr float k_fMissionXPScalePerLevel = 1.07525f;
    static constexpr float k_fStatBudgetAtLv1 = 10;
    static constexpr float k_fPVPStatBudgetAtLv1 = 10;
    static constexpr float k_fStatBudgetScalePerLevel = 1.063045f;
    static constexpr float k_fPVPStatBudgetScalePerLevel = 1.063045f;
    static constexpr float k_fStatPerPercentScalePerLevel = 1.039f;

    // Per cent for one point, at level 1.
    static constexpr float k_fStrengthCoefficient = 0.75f;
    static constexpr float k_fToughnessCoefficient = 0.75f;
    static constexpr float k_fCritChanceCoefficient = 0.5f;
    static constexpr float k_fCritRatingCoefficient = 1;
    static constexpr float k_fGlobalItemEffectCoefficient = 1;
    static constexpr float k_fPlayerFuryBuildupMultCoefficient = 0.5f;
    static constexpr float k_fOpponentFuryBuildupResistToPercentage = 0.5f;
    static constexpr float k_fPlayerDmgOnOpponentMultToPercentage = 0.5f;
    static constexpr float k_fOpponentDmgOnPlayerResistToPercentage = 0.5f;

    // Each takes the nearest level between 1 and its cap.
    static const PlayerLevelScaling& GetPlayerScalingData(int level);
    static const PlayerLevelScaling& GetItemScalingData(int level);
    static const EnemyLevelScaling& GetEnemyScalingData(int level);

    static float GetPlayerBaseHP() { return k_fPlayerBaseHP; }
    static int GetPlayerLevelCap() { return k_iPlayerLevelCap; }
    static int GetItemLevelCap() { return k_iItemLevelCap; }
    static int GetMaxRealisticGearScore() { return k_iMaxRealisticGearScore; }
};
