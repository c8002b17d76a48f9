#include "game/services/analytics/AnalyticsStatsTracker.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/scenery/AttackableSceneryItem.h"
#include "game/combat/scenery/AttackableSemiDestructibleScenery.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPatrolEnvironment.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/analytics/Analytics.h"

namespace stats_tracker {

bool IsScenery(const AttackableObject& unit) {
    return dynamic_cast<const AttackableSemiDestructibleScenery*>(&unit) ||
           dynamic_cast<const AttackableSceneryItem*>(&unit);
}

int WholeSeconds(TimeSpan span) { return static_cast<int>(span.TotalSeconds()); }

std::string MissionEnvironment() {
    const GameData& data = GameData::GetInstance();
    const GameDataLevel* level = data.GetSelectedLevel();
    if (const GameDataPatrol* patrol = level ? level->GetPatrol() : nullptr) {
        const GameDataPatrolEnvironment* environment = patrol->GetPatrolEnvironment();
        return environment ? environment->GetEnvID() : "";
    }
    const GameDataPeriodicChallengeBase* event = data.GetActivePeriodicChallenge();
    return event && event->IsChallengeEnterable() ? event->GetEnvironment() : "";
}

}  // namespace stats_tracker

// A mission

void AnalyticsStatsTracker::OnLevelStarted() {
    m_mission = {};
    m_framerate = {};
    m_brennetKillsWithoutRelease = 0;  // the last mission may have been left with the trigger held
    if (m_generatedMissionID.empty()) m_generatedMissionID = Analytics::GenerateID();
    m_mission.m_patrolEnvironmentID = stats_tracker::MissionEnvironment();
}

void AnalyticsStatsTracker::OnLevelEnded() {
    m_mission = {};
    ResetGeneratedMissionID();
}

void AnalyticsStatsTracker::OnAttackableKilled(const AttackInfo* attack, const AttackableObject* unit) {
    if (attack && attack->Source != AttackSource::Player) return;
    if (!unit) {
        if (attack) ++m_mission.m_killCount;
        return;
    }
    const bool isHostile = !unit->IsFriendly() && unit->Faction != FactionType::DestructibleObject;
    const bool isScenery = stats_tracker::IsScenery(*unit);
    if (isScenery && (attack || !isHostile))
        ++m_mission.m_destructibleCount;
    else
        ++m_mission.m_killCount;
    const bool isWhole = !isScenery && !unit->IsDestructibleBodyPart();
    if (attack && attack->Type == AttackType::Brennet && isWhole) ++m_brennetKillsWithoutRelease;
}

void AnalyticsStatsTracker::Count(ECount what) {
    switch (what) {
    case ECount::ShieldUses: ++m_mission.m_shieldUses; break;
    case ECount::CannonUses: ++m_mission.m_cannonUses; break;
    case ECount::CannonUsesDualTouch: ++m_mission.m_cannonUsesDualTouch; break;
    case ECount::CannonUsesForceTouch: ++m_mission.m_cannonUsesForceTouch; break;
    case ECount::CarapaceUses: ++m_mission.m_carapaceUses; break;
    }
}

void AnalyticsStatsTracker::OnOverheat() {
    ++m_mission.m_overheatCount;
    const DateTime now = BackEndTime::GetCurrentSyncedUTCTime();
    DateTime& last = m_mission.m_lastOverheatTime;
    if (last != DateTime()) m_mission.m_timeSinceLastOverheat = stats_tracker::WholeSeconds(now - last);
    last = now;
    m_brennetKillsWithoutRelease = 0;
}

void AnalyticsStatsTracker::OnMissionLoadingStart() {
    m_isLoadingMission = true;
    m_missionLoadingStartTime = Time::RealSinceStart();
}

void AnalyticsStatsTracker::OnMissionLoadingComplete() {
    if (!m_isLoadingMission) return;
    m_isLoadingMission = false;
    m_missionLoadingTime = Time::RealSinceStart() - m_missionLoadingStartTime;
}

void AnalyticsStatsTracker::AddFramerateSample(float framesPerSecond) {
    m_framerate.sum += framesPerSecond;
    ++m_framerate.samples;
    m_framerate.max = std::max(m_framerate.max, framesPerSecond);
    m_framerate.min = std::min(m_framerate.min, framesPerSecond);
}

float AnalyticsStatsTracker::GetAvgFramerateDuringMission() const {
    return m_framerate.samples > 0 ? m_framerate.sum / static_cast<float>(m_framerate.samples) : 0;
}

// The rest of the game

void AnalyticsStatsTracker::OnFrontEndEntered() { m_generatedFrontEndID = Analytics::GenerateID(); }

void AnalyticsStatsTracker::OnTutorialStarted() {
    m_tutorialStartedTime = BackEndTime::GetCurrentSyncedUTCTime();
    m_generatedTutorialID = Analytics::GenerateID();
}

void AnalyticsStatsTracker::OnTutorialCompleted() { m_tutorialCompletedTime = BackEndTime::GetCurrentSyncedUTCTime(); }

int AnalyticsStatsTracker::GetTutorialTimeInSeconds() const {
    return std::max(0, stats_tracker::WholeSeconds(m_tutorialCompletedTime - m_tutorialStartedTime));
}

void AnalyticsStatsTracker::OnVideoAdvertStarted() {
    m_videoAdStartedTime = BackEndTime::GetCurrentSyncedUTCTime();
    m_videoAdFinished = false;
}

void AnalyticsStatsTracker::OnVideoAdvertFinished() {
    m_videoAdFinishedTime = BackEndTime::GetCurrentSyncedUTCTime();
    m_videoAdFinished = true;
}

void AnalyticsStatsTracker::OnVideoAdvertClosed() {
    if (!m_videoAdFinished) m_videoAdFinishedTime = BackEndTime::GetCurrentSyncedUTCTime();
}

int AnalyticsStatsTracker::GetVideoAdvertWatchedTimeInSeconds() const {
    return std::max(0, stats_tracker::WholeSeconds(m_videoAdFinishedTime - m_videoAdStartedTime));
}

// A pause adds the stretch that was just played; a resume only notes how long the game was away.
void AnalyticsStatsTracker::UpdateSystemTime(bool paused) {
    const DateTime now = BackEndTime::GetCurrentSyncedUTCTime();
    if (m_lastPausedTime == DateTime()) {
        m_timeSinceAppStart = static_cast<int>(Time::RealSinceStart());
    } else {
        const int seconds = stats_tracker::WholeSeconds(now - m_lastPausedTime);
        if (paused) m_timeSinceAppStart += seconds;
        m_timeSinceLastPause = std::max(0, seconds);
    }
    m_lastPausedTime = now;
}
