#pragma once

#include <limits>
#include <string>

#include "game/foundation/data/DateTime.h"

class AttackableObject;
struct AttackInfo;

// Counts and times what the player does, for Analytics to report.
class AnalyticsStatsTracker {
public:
    enum class ECount { ShieldUses, CannonUses, CannonUsesDualTouch, CannonUsesForceTouch, CarapaceUses };

    // A mission, from its first load until the return to the front end.
    void OnLevelStarted();  // at every load, restarts included
    void OnLevelEnded();
    void ResetGeneratedMissionID() { m_generatedMissionID.clear(); }
    void OnAttackableKilled(const AttackInfo* attack, const AttackableObject* unit);  // each may be none
    void Count(ECount what);
    void OnOverheat();
    void OnEndBasicShooting() { m_brennetKillsWithoutRelease = 0; }
    void OnCheckpointReached() { ++m_mission.m_checkpointID; }
    void OnMissionLoadingStart();
    void OnMissionLoadingComplete();
    void AddFramerateSample(float framesPerSecond);

    void OnFrontEndEntered();
    void OnTutorialStarted();
    void OnTutorialCompleted();
    void OnVideoAdvertStarted();
    void OnVideoAdvertFinished();
    void OnVideoAdvertClosed();
    void OnApplicationPause() { UpdateSystemTime(true); }
    void OnApplicationResume() { UpdateSystemTime(false); }
    void OnApplicationQuit() { UpdateSystemTime(true); }

    const std::string& GetGeneratedMissionID() const { return m_generatedMissionID; }
    const std::string& GetGeneratedFrontEndID() const { return m_generatedFrontEndID; }
    const std::string& GetGeneratedTutorialID() const { return m_generatedTutorialID; }
    const std::string& GetPatrolEnvironmentID() const { return m_mission.m_patrolEnvironmentID; }
    int GetShieldUses() const { return m_mission.m_shieldUses; }
    int GetCannonUses() const { return m_mission.m_cannonUses; }
    int GetCannonUsesDualTouch() const { return m_mission.m_cannonUsesDualTouch; }
    int GetCannonUsesForceTouch() const { return m_mission.m_cannonUsesForceTouch; }
    int GetCarapaceUses() const { return m_mission.m_carapaceUses; }
    int GetOverheats() const { return m_mission.m_overheatCount; }
    int GetKills() const { return m_mission.m_killCount; }
    int GetDestructibles() const { return m_mission.m_destructibleCount; }
    int GetCheckpointID() const { return m_mission.m_checkpointID; }
    int GetTimeSinceLastOverheat() const { return m_mission.m_timeSinceLastOverheat; }  // seconds between the last two
    int GetBrennetKillsWithoutRelease() const { return m_brennetKillsWithoutRelease; }
    int GetTimeSinceAppStart() const { return m_timeSinceAppStart; }  // seconds of play
    int GetTimeSinceLastPause() const { return m_timeSinceLastPause; }
    int GetTutorialTimeInSeconds() const;
    bool IsVideoAdvertFinished() const { return m_videoAdFinished; }
    int GetVideoAdvertWatchedTimeInSeconds() const;
    float GetMinFramerateDuringMission() const { return m_framerate.min; }
    float GetMaxFramerateDuringMission() const { return m_framerate.max; }
    float GetAvgFramerateDuringMission() const;  // 0 without a sample
    float GetMissionLoadingTime() const { return m_missionLoadingTime; }

private:
    void UpdateSystemTime(bool paused);

    // What a mission starts with.
    struct Mission {
        std::string m_patrolEnvironmentID;
        int m_shieldUses = 0, m_cannonUses = 0, m_carapaceUses = 0;
        int m_cannonUsesDualTouch = 0, m_cannonUsesForceTouch = 0;
        int m_overheatCount = 0;
        int m_killCount = 0, m_destructibleCount = 0;
        int m_checkpointID = 0;
        int m_timeSinceLastOverheat = 0;
        DateTime m_lastOverheatTime;  // as all times here, the earliest moment while it is not set
    } m_mission;
    struct Framerate {
        float sum = 0;
        int samples = 0;
        float max = 0;
        float min = std::numeric_limits<float>::max();
    } m_framerate{.min = 0};

    std::string m_generatedMissionID, m_generatedFrontEndID, m_generatedTutorialID;
    int m_brennetKillsWithoutRelease = 0;  // while the trigger is held
    int m_timeSinceAppStart = 0;
    int m_timeSinceLastPause = 0;
    DateTime m_lastPausedTime;
    DateTime m_tutorialStartedTime, m_tutorialCompletedTime;
    DateTime m_videoAdStartedTime, m_videoAdFinishedTime;
    bool m_videoAdFinished = false;
    bool m_isLoadingMission = false;
    double m_missionLoadingStartTime = 0;  // real seconds
    float m_missionLoadingTime = 0;
};
