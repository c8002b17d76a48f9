// The events of missions, lessons, progress and screens. Names and values are as the analytics service stores them.

#include <fmt/format.h>
#include <algorithm>
#include <limits>

#include "engine/platform/Device.h"
#include "engine/platform/Window.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/text/ZRTimeZone.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/services/analytics/Analytics.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace mission_events {

constexpr std::string_view kPrologue = "[FD01], Story";
constexpr float kThousand = 1000;  // rates and times keep three decimals as whole numbers

// The service knows the least number as "never measured": the lowest frame rate of a mission without a sample.
int Thousandths(float value) {
    constexpr auto kNever = std::numeric_limits<int>::min();
    const double scaled = static_cast<double>(value) * kThousand;
    return scaled < -static_cast<double>(kNever) ? static_cast<int>(scaled) : kNever;
}

int LastSplinePoint() {
    const Game* game = Game::GetInstance();
    return game && game->GetLevelManager() ? game->GetLevelManager()->GetSplinePointReached() : 0;
}

}  // namespace mission_events

// Missions

AnalyticsParameters Analytics::MissionParameters(bool withTutorialFlag) const {
    AnalyticsParameters event;
    if (withTutorialFlag) event.Add("isTutorial", false);
    event.Add("missionName", GetCurrentMissionName());
    event.Add("missionID", m_statsTracker.GetGeneratedMissionID());
    return event;
}

void Analytics::AddFurthestCompletedAndPatrol(AnalyticsParameters& event) const {
    event.Add("furthestCompleted", GameDataUnlocking::GetLevelIDFurthestCompleted());
    event.AddUnlessEmpty("patrolEnv", m_statsTracker.GetPatrolEnvironmentID());
    AddPlayerEquippedWargear(event);
    AddDefaultParameters(event);
    AddPatrolSeed(event);
}

void Analytics::RecordEvent_MissionStarted() {
    AnalyticsParameters event = MissionParameters(true);
    event.Add("userXP", GameData::GetInstance().GetPlayerData().GetCurrentXP());
    AddFurthestCompletedAndPatrol(event);
    AddMultiplayerStats(event);
    ZRServicesEngine::RecordEvent("missionStarted", event);
}

void Analytics::RecordEvent_MissionCompleted() {
    AnalyticsParameters event = MissionParameters(true);
    AddFurthestCompletedAndPatrol(event);
    AddMissionStats(event);
    AddMultiplayerStats(event);
    ZRServicesEngine::RecordEvent("missionCompleted", event);
    if (GetCurrentMissionName() == mission_events::kPrologue) ReportPrologueFinishedToAppsFlyer();
}

void Analytics::RecordEvent_MissionFailed() {
    AnalyticsParameters event = MissionParameters(true);
    event.Add("lastSplinePoint", mission_events::LastSplinePoint());
    AddFurthestCompletedAndPatrol(event);
    AddObjectiveProgress(event);
    AddMissionStats(event);
    AddMultiplayerStats(event);
    ZRServicesEngine::RecordEvent("missionFailed", event);
}

void Analytics::RecordEvent_MissionAbandoned() {
    AnalyticsParameters event = MissionParameters(false);
    event.Add("lastSplinePoint", mission_events::LastSplinePoint());
    AddFurthestCompletedAndPatrol(event);
    AddObjectiveProgress(event);
    AddMissionStats(event);
    ZRServicesEngine::RecordEvent("missionAbandoned", event);
}

void Analytics::RecordEvent_MissionBenchmark() {
    using mission_events::Thousandths;
    AnalyticsParameters event = MissionParameters(false);
    event.AddUnlessEmpty("patrolEnv", m_statsTracker.GetPatrolEnvironmentID());
    AddPatrolSeed(event);
    AddDevice(event);
    event.Add("averageFPS", Thousandths(m_statsTracker.GetAvgFramerateDuringMission()));
    event.Add("minFPS", Thousandths(m_statsTracker.GetMinFramerateDuringMission()));
    event.Add("maxFPS", Thousandths(m_statsTracker.GetMaxFramerateDuringMission()));
    event.Add("missionLoadingTime", Thousandths(m_statsTracker.GetMissionLoadingTime()));
    ZRServicesEngine::RecordEvent("missionBenchmark", event);
}

void Analytics::AddDevice(AnalyticsParameters& event) {
    const DeviceFacts& device = Device::Facts();
    event.Add("deviceName", device.name);
    event.Add("deviceType", "Desktop");
    event.Add("hardwareVersion", device.model);
    event.Add("operatingSystem", device.system);
    event.Add("manufacturer", "Linux");
    event.Add("timezoneOffset", FormatValue(ZRTimeZone::GetUtcOffset(DateTime::UtcNow())));
    event.Add("userLanguage", device.language);
    event.Add("graphicsDeviceName", device.graphicsName);
    event.Add("graphicsDeviceVendor", device.graphicsVendor);
    event.Add("systemMemorySize", device.memoryMegabytes);
    event.Add("processorCount", device.processorCount);
    event.Add("resolutionX", Window::Instance().Width());
    event.Add("resolutionY", Window::Instance().Height());
    event.Add("qualitySetting", PerformanceManager::UserQualityLevel());
    event.Add("resolutionSetting", PerformanceManager::UserResolutionLevel());
    event.Add("fpsCapSetting", PerformanceManager::UserLimitTo30FPS() ? 1 : 0);
}

void Analytics::ReportMultiplayerMatchStarted(std::string_view difficulty, int indexInOpponentList, int season) {
    AnalyticsParameters event;
    event.Add("multiplayerDifficulty", difficulty);
    event.Add("multiplayerIndexInOpponentList", fmt::to_string(indexInOpponentList));
    event.Add("multiplayerSeason", fmt::to_string(season));
    ZRServicesEngine::RecordEvent("multiplayerMatchStarted", event);
}

// Lessons

void Analytics::RecordEvent_TutorialBase(std::string_view name, AnalyticsParameters event,
                                         std::string_view tutorialName) {
    event.Add("missionName", GetCurrentMissionName());
    event.Add("missionID", m_statsTracker.GetGeneratedMissionID());
    event.Add("tutorialName", tutorialName);
    event.Add("tutorialID", m_statsTracker.GetGeneratedTutorialID());
    RecordWithDefaults(name, std::move(event));
}

void Analytics::RecordEvent_TutorialStarted(std::string_view tutorialName) {
    RecordEvent_TutorialBase("tutorialStarted", {}, tutorialName);
}

void Analytics::RecordEvent_Tutorial(std::string_view tutorialName) {
    AnalyticsParameters event;
    event.Add("tutorialTimeTaken", m_statsTracker.GetTutorialTimeInSeconds());
    RecordEvent_TutorialBase("tutorial", std::move(event), tutorialName);
}

void Analytics::RecordEvent_TutorialAborted(std::string_view tutorialName, std::string_view reason) {
    AnalyticsParameters event;
    event.AddUnlessEmpty("tutorialAbandonReason", reason);
    RecordEvent_TutorialBase("tutorialAborted", std::move(event), tutorialName);
}

// Progress and screens

void Analytics::RecordEvent_LevelUp(int level) {
    AnalyticsParameters event = MissionParameters(false);
    event.Add("levelUpName", fmt::format("New Level: {}", level));
    event.Add("furthestCompleted", GameDataUnlocking::GetLevelIDFurthestCompleted());
    AddDefaultParameters(event);
    AddPatrolSeed(event);
    AddPlayerEquippedWargear(event);
    ZRServicesEngine::RecordEvent("levelUp", event);
}

void Analytics::RecordEvent_Quest(const QuestSlot& slot, bool activated, bool completed) {
    if (!slot.GetQuest() || !(activated || completed)) return;
    AnalyticsParameters event;
    event.Add("questID", GenerateID());
    event.Add("questName", slot.GetQuest()->GetQuestDefID());
    event.Add("questType", std::string(EnumName(slot.GetQuestSlotType())));
    event.Add("questCount", slot.GetQuest()->GetTargetCount());
    RecordWithDefaults(activated ? "questActivated" : "questCompleted", std::move(event));
}

void Analytics::RecordEvent_FrontEnd() {
    AnalyticsParameters event;
    event.Add("frontEndID", m_statsTracker.GetGeneratedFrontEndID());
    RecordWithDefaults("frontEnd", std::move(event));
}

void Analytics::RecordEvent_Customisation(const KnightState& knight) {
    AnalyticsParameters event;
    event.AddUnlessEmpty("layout", knight.m_currentPatternLayout);
    event.AddUnlessEmpty("trim", knight.m_currentTrimColor);
    event.AddUnlessEmpty("pattern", knight.m_currentPattern);
    event.AddUnlessEmpty("emblem", knight.m_currentEmblem);
    event.AddUnlessEmpty("livery", knight.m_currentSpecialLivery);
    std::vector<std::string_view> paints;
    for (const KnightStateSlot& slot : knight.GetSlots()) {
        if (slot.m_colA.empty() || std::ranges::count(paints, slot.m_colA)) continue;
        paints.push_back(slot.m_colA);
        event.Add(fmt::format("paint{}", paints.size()), slot.m_colA);
    }
    RecordWithDefaults("customisation", std::move(event));
}

void Analytics::RecordEvent_NameUpdated(std::string_view knightName) {
    AnalyticsParameters event;
    event.Add("knightName", knightName);
    RecordWithDefaults("nameUpdated", std::move(event));
}

void Analytics::RecordEvent_Achievement(std::string_view name, std::string_view id) {
    AnalyticsParameters event;
    event.Add("achievementName", name);
    event.Add("achievementID", id);
    RecordWithDefaults("achievement", std::move(event));
}

void Analytics::RecordEvent_RecommendedActivity(std::string_view activityName) {
    AnalyticsParameters event;
    event.Add("recommendedActivityName", activityName);
    RecordWithDefaults("recommendedActivities", std::move(event));
}

void Analytics::RecordEvent_UIInteraction(std::string_view buttonID, bool record) {
    if (!record) return;
    AnalyticsParameters event;
    event.Add("activeUIScreen", ZRUIScreenManager::GetInstance().GetCurrentScreenName());
    event.Add("uiButton", buttonID);
    event.Add("furthestCompleted", GameDataUnlocking::GetLevelIDFurthestCompleted());
    if (GameData::GetInstance().GetSelectedLevel() && !FrontEnd::GetInstance()) {
        event.Add("missionName", GetCurrentMissionName());
        event.Add("missionID", m_statsTracker.GetGeneratedMissionID());
        AddPatrolSeed(event);
    } else {
        event.Add("frontEndID", m_statsTracker.GetGeneratedFrontEndID());
    }
    if (const ZRUIDialogBase* dialog = ZRUIDialogManager::GetActiveDialog())
        event.Add("activeUIDialog", dialog->Object().Name());
    RecordWithDefaults("uiInteraction", std::move(event));
}

void Analytics::RecordEvent_ChallengeEnded(std::string_view eventID, std::string_view challengeID, int rewardTier,
                                           std::string_view playerID, int position) {
    AnalyticsParameters event;
    event.Add("challengeEventID", eventID);
    event.Add("challengeID", challengeID);
    event.Add("rewardTier", rewardTier);
    event.Add("nakamaID", playerID);
    event.Add("userPosition", position);
    RecordWithDefaults("challengeEnded", std::move(event));
}
