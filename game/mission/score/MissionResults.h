#pragma once

#include "game/mission/score/ScoreDataResults.h"

class GameData;
class GameDataChallenge;
struct ScoreDataStore;

// The reckoning at the end of a mission: bonuses, stars and rank, and the ore, experience and loot that they bring.
class MissionResults {
public:
    // Hands everything out to the player and updates the campaign. `healthLeft` is the knight's, 0 to 1.
    static ScoreDataResults Settle(const ScoreDataStore& mission, GameDataChallenge& challenge, bool completed,
                                   float healthLeft);

    // In per cent. One that has no value (no kills and no misses) counts as the best, but for time as the worst.
    static PatrolRank GetPatrolRank(float healthLeftPercentage, float killPercentage, float stopTimePercentage);

private:
    MissionResults(const ScoreDataStore& mission, GameDataChallenge& challenge, bool completed, float healthLeft);

    void CalculateResultsOnSuccess();
    void ScaleExperience(float factor);
    void CalculateStorySpecificBonuses();
    void CalculateStarAndStarReward();
    void CalculatePatrolReward();
    void CalculatePeriodicChallengeScore();
    void CalculateBonusItem();
    void CalculateSalvage();
    void CalculatePatrolRank();
    void GrantCurrency();
    void RecordResult();
    void GrantExperience();
    void ProcessAchievements() const;
    void ReportSuccess() const;
    void CheckIfNeedToShowReviewGameDialog();

    GameData& m_data;
    const ScoreDataStore& m_mission;
    GameDataChallenge& m_challenge;
    bool m_completed;
    float m_healthLeft;
    ScoreDataResults m_results;
};
