#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "engine/core/PerRun.h"
#include "game/foundation/data/TimeSpan.h"
#include "game/mission/score/ScoreDataResults.h"

class AttackableObject;
struct ScoreDef;

enum class EScoreEvent { Kill, SwiftDeath, Execution, DropCombo, Melee, KillStreak, KillBeforeSpawnUnits };

// A bonus that the HUD announces. Like ones that follow while it waits are added to it.
struct ScoreDataEventPopup {
    EScoreEvent eventType = EScoreEvent::Kill;
    std::string text;
    int level = 0;
    int count = 1;
    int score = 0;
    float displayTime = 0;  // seconds
    bool show = true;       // off: it has been shown long enough
};

// What a mission has brought so far; a revive takes it up again from the copy made at the checkpoint.
struct ScoreDataStore {
    int m_score = 0;
    float m_timeElapsed = 0;  // seconds, as are the stop times
    float m_xp = 0;
    int m_kills = 0;
    int m_misses = 0;
    float m_playerExpectedStopTime = 0;
    float m_playerActualStopTime = 0;
    ItemList m_loot;
    std::string m_checkpointSpline;
    int m_checkpointIdx = -1;
    int m_reviveCount = 0;
};

// The running mission's score, with its combo multiplier and kill streaks, and the results of the last one.
class ScoreData {
public:
    static constexpr float k_minScorePopupDuration = 2.5f;  // seconds, when others wait
    static constexpr float k_idealScorePopupDuration = 4;

    static ScoreData& GetInstance() { return PerRun<ScoreData>(); }
    static ScoreDataResults& GetResults() { return GetInstance().m_results; }

    void OnLevelStarted(bool restartingFromCheckpoint);
    void Process(float timeStep);
    void OnCheckpointReached(std::string splineName, int splinePoint);
    void OnLevelEnded(bool missionCompleted);  // works out the results, and hands out what they bring

    // An ID that ScoreDefs does not have scores nothing.
    void OnAttackableKilled(const AttackableObject& attackable, std::string_view scoreDef, float fTimeAlive);
    void OnAttackableMissed(std::string_view scoreDef);
    void ScoreEvent(EScoreEvent type, std::string_view scoreDefID);
    void FreezeMultiplierForCutscene();
    void AddPlayerExpectedStopTime(float seconds) { m_currentData.m_playerExpectedStopTime += seconds; }
    void AddPlayerActualStopTime(float seconds) { m_currentData.m_playerActualStopTime += seconds; }
    void AddLootItem(ItemPtr item) { m_currentData.m_loot.push_back(std::move(item)); }
    void SetScore(int score) { m_currentData.m_score = score; }
    void ResetMultiplier();
    void ResetKillStreak() { m_streak = {}; }

    int GetScore() const { return m_currentData.m_score; }
    float GetElapsedTime() const { return m_currentData.m_timeElapsed; }
    float GetPlayerActualStopTime() const { return m_currentData.m_playerActualStopTime; }
    int GetNumberKills() const { return m_currentData.m_kills; }
    int GetNumberMisses() const { return m_currentData.m_misses; }
    const ItemList& GetCurrentLoot() const { return m_currentData.m_loot; }
    int GetMultiplier() const;                                    // 1, 2, 4, 6 or 8
    int GetMultiplierLevel() const { return m_multiplierLevel; }  // 0 to 4
    int GetHighestReachedMultiplier() const;
    int GetHighestReachedMultiplierLevel() const { return m_hReachedMultiplierLevel; }
    float GetMultiplierBarPercent() const { return m_multiplierBar; }  // 0 to 1

    bool HasValidCheckpoint() const { return m_currentData.m_checkpointIdx > 0; }
    int GetCheckpointSplinePoint() const { return m_currentData.m_checkpointIdx; }
    const std::string& GetCheckpointSplineName() const { return m_currentData.m_checkpointSpline; }

    // The HUD shows the oldest, and pops it once its `show` is off.
    const ScoreDataEventPopup* GetCurrentScoreEventPopup() const;
    void PopScorePopup();

    // `monoSpace` is the width of a digit, for texts with hundredths; 0 leaves it to the font.
    static std::string FormatTimeString(float time, bool showHundredths, int monoSpace = 0,
                                        bool allowNegativeTime = false);
    static std::string FormatTimeSpan(TimeSpan ts, bool forTimer);

private:
    struct KillStreak {
        float timer = 0;  // seconds left for the next kill
        int level = 0;
        int kills = 0;
    };

    void ScoreEvent(EScoreEvent type, const ScoreDef& def, int enemyLevel);
    void AddStandardScore(const ScoreDef& def, int enemyLevel);
    void AddBonusScore(EScoreEvent type, const ScoreDef& def, float scale, int level);
    void AddPopup(EScoreEvent type, int points, int level);
    void RaiseMultiplier(float increment);
    void DrainMultiplier(float amount);
    void DecayMultiplier(float timeStep);
    void ExtendKillStreak();

    ScoreDataStore m_currentData;
    ScoreDataStore m_checkpointData;
    ScoreDataResults m_results;
    std::deque<ScoreDataEventPopup> m_popupList;
    int m_multiplierLevel = 0;
    int m_hReachedMultiplierLevel = 0;
    float m_multiplierBar = 0;
    float m_multiplierFreezeTimer = 0;  // seconds without decay
    float m_multiplierDecaySpeed = 0;   // 0 to 1
    KillStreak m_streak;
};
