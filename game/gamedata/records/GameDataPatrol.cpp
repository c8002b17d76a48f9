#include "game/gamedata/records/GameDataPatrol.h"

#include <fmt/format.h>

#include "engine/core/SharedRandom.h"
#include "engine/math/Math.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/ZRNotifications.h"

namespace {

constexpr int kHighestThreatWord = 4;
constexpr int kInitialSeedLimit = 100'000'000;
constexpr const char* kPatrolSlotKey = "PatrolMissionSlot";

const CoreValues::PatrolsCV& PatrolTuning() { return CoreValues::Get().Patrols; }

// Never 0, and at most eight digits.
int DrawPatrolSeed() {
    const DateTime now = DateTime::Now();
    return (now.Day() + now.Second()) * 1'000'000 + SharedRandom::Range(-100'000, 100'000) + now.Month() * 10'000 +
           now.Year();
}

// Where the player has been, if no other patrol is there; or else anywhere that is free.
int DrawEnvironment() {
    GameData& data = GameData::GetInstance();
    const int known = data.GetRandomUnusedPatrolEnvironment(true);
    const GameDataPatrolEnvironment* place = data.GetPatrolEnvironment(known);
    return place && place->GetUsed() ? data.GetRandomUnusedPatrolEnvironment(false) : known;
}

}  // namespace

GameDataPatrol::GameDataPatrol(GameDataLevel& level, pugi::xml_node element) : GameDataChallenge(level, element) {
    m_type = EChallengeType::Patrol;
    m_enemyLevel = kUndecided;
}

void GameDataPatrol::VisitKeys(const auto& visit) {
    visit(".rechargeTimer", m_patrol.rechargeTimer);
    visit(".patrolEnemyLevel", m_enemyLevel, {.least = 0, .most = GameDataLevelling::k_iEnemyLevelCap});
    visit(".seed", m_patrol.seed);
    visit(".env", m_patrol.environmentSelector, {.fallback = kNoEnvironment, .least = kNoEnvironment});
    visit(".initialPatrol", m_patrol.initialPatrol);
    visit(".attemptCount", m_patrol.attemptCount, kSavedCount);
}

void GameDataPatrol::Load(const ZRKeyValueStore& store, const std::string& prefix) {
    GameDataChallenge::Load(store, prefix);
    m_patrol = {};
    m_enemyLevel = kUndecided;
    if (!m_level.GetUnlocked()) return;

    VisitKeys(SavedKeyReader{store, prefix});
    if (!m_patrol.initialPatrol) BecomeInitialPatrolIfDue();
    if (m_patrol.initialPatrol && m_patrol.seed == 0) {
        m_patrol.seed = SharedRandom::Range(1, kInitialSeedLimit);
        m_patrol.environmentSelector = DrawEnvironment();
        m_enemyLevel = PatrolTuning().InitialPatrolEnemyLevel;
        m_newlyUnlocked = true;
    }
    ApplyEnvironment();
}

void GameDataPatrol::Save(ZRKeyValueStore& store, const std::string& prefix) {
    GameDataChallenge::Save(store, prefix);
    VisitKeys(SavedKeyWriter{store, prefix});
}

void GameDataPatrol::Refresh() {
    m_patrol.debugPatrol = false;
    m_patrol.debugProgressionMaxLevel.clear();
    if (!BecomeInitialPatrolIfDue()) m_enemyLevel = kUndecided;
    m_patrol.seed = DrawPatrolSeed();
    m_patrol.environmentSelector = DrawEnvironment();
    m_newlyUnlocked = true;
    ApplyEnvironment();
    GameData::GetInstance().RequestSaveGame();  // or a restart would draw another
}

bool GameDataPatrol::BecomeInitialPatrolIfDue() {
    GameData& data = GameData::GetInstance();
    if (data.GetAmountOfInitialPatrolsSetup() >= PatrolTuning().AmountOfInitialPatrols) return false;
    m_patrol.initialPatrol = true;
    m_enemyLevel = PatrolTuning().InitialPatrolEnemyLevel;
    data.IncreaseAmountOfInitialPatrolsSetup();
    data.RequestSaveGame();
    return true;
}

GameDataPatrolEnvironment* GameDataPatrol::GetPatrolEnvironment() const {
    if (m_patrol.environmentSelector == kNoEnvironment) return nullptr;
    return GameData::GetInstance().GetPatrolEnvironment(m_patrol.environmentSelector);
}

void GameDataPatrol::ApplyEnvironment() {
    GameDataPatrolEnvironment* environment = GetPatrolEnvironment();
    if (!environment) return;
    if (!m_patrol.debugPatrol) environment->SetUsed();
    m_level.OverrideEnvironment(environment->GetEnvScene(), environment->GetLoadingImage(), environment->GetLongDesc(),
                                environment->GetPostFXConfigID());
    m_shortDesc = environment->GetShortDesc();
}

void GameDataPatrol::SetDebugPatrolValues(int overrideSeed, std::string_view env,
                                          std::string debugProgressionMaxlevel) {
    m_patrol.seed = overrideSeed;
    m_patrol.debugPatrol = true;
    m_patrol.environmentSelector = GameData::GetInstance().GetPatrolEnvironmentFromEnvID(env);
    m_patrol.debugProgressionMaxLevel = std::move(debugProgressionMaxlevel);
    ApplyEnvironment();
}

void GameDataPatrol::SetAppropriateEnemyLevel() { m_enemyLevel = CalcEnemyLevel(); }

int GameDataPatrol::CalcEnemyLevel() const {
    if (m_enemyLevel != kUndecided) return m_enemyLevel;
    const int offset = ZRRandom(m_patrol.seed, false).Range(-2, 2);

    const GameData& data = GameData::GetInstance();
    GameDataCrafting& crafting = data.GetCraftingData();
    crafting.SetUpCraftingLevel();
    const std::vector<int>& caps = PatrolTuning().EnemyLevel;
    const int cap = caps.empty() ? GameDataLevelling::k_iEnemyLevelCap
                                 : caps[std::min<size_t>(crafting.GetCraftingLevel(), caps.size() - 1)];
    return std::max(1, std::min(data.GetPlayerData().GetCurrentLevel() + offset, cap));
}

int GameDataPatrol::GetThreatLevel(bool recalcPlayerStats) const {
    const auto level = static_cast<float>(CalcEnemyLevel());
    GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    if (recalcPlayerStats) player.RecalcStats();
    const float threat = level * static_cast<float>(PatrolTuning().ThreatMultiplier) /
                         static_cast<float>(std::max(1, player.GetGearScore()));
    return std::max(0, Math::TruncateToInt(threat * PatrolTuning().ThreatBandMultiplier));
}

std::string GameDataPatrol::GetThreatString(bool recalcPlayerStats) const {
    return fmt::format("STR_PATROL_THREAT_{}", std::min(GetThreatLevel(recalcPlayerStats), kHighestThreatWord));
}

std::string GameDataPatrol::GetObfuscatedName() const {
    const std::string furthestLevel =
        m_patrol.debugPatrol ? m_patrol.debugProgressionMaxLevel : GameDataUnlocking::GetLevelIDFurthestCompleted();
    const int shownProgress = GameData::GetInstance().GetLevelIndexByID(furthestLevel) ^ PatrolProgressionLvlKey;
    const std::string shownSeed = Culture::ToString(m_patrol.seed ^ PatrolSeedKey, "D8");
    const GameDataPatrolEnvironment* environment = GetPatrolEnvironment();
    const std::string textId = environment ? "STR_" + environment->GetEnvID() + "_SECTOR_X" : "STR_TEST_SECTOR_X";
    return fmt::format("{}-{}", GameText::Format(textId, shownSeed), shownProgress);
}

std::shared_ptr<RewardInstance> GameDataPatrol::GetBonusItem() const {
    const GameData& data = GameData::GetInstance();
    const int level = m_patrol.initialPatrol ? data.GetPlayerData().GetCurrentLevel() +
                                                   PatrolTuning().InitialPatrolBonusItemRewardLevelOffset
                                             : m_enemyLevel + PatrolTuning().PatrolBonusItemRewardLevelOffset;
    return data.GetRewardSystem().GetRewardInstance("PatrolsRandom", "", level, m_patrol.seed, 0);
}

void GameDataPatrol::IncreaseAttemptCount() { m_patrol.attemptCount = SaturatingAdd(m_patrol.attemptCount, 1); }

void GameDataPatrol::UpdatePatrolResult(bool passed) {
    m_bestScore = 0;
    m_bestStars = passed ? 1 : 0;
    if (!passed) return;
    GameData::GetInstance().GetPlayerData().IncPatrolMedals();
    RegeneratePatrolData();
}

void GameDataPatrol::RegeneratePatrolData() {
    GameData& data = GameData::GetInstance();
    const float speed = CoreValues::Get().GetVIPBenefits(data.GetPlayerData().GetVIPLevel()).PReg;
    const int seconds = Math::TruncateToInt(static_cast<float>(PatrolTuning().RechargeTime) / (speed > 0 ? speed : 1));
    m_patrol.rechargeTimer.Begin(TimeSpan::FromSeconds(seconds));

    if (GameDataPatrolEnvironment* environment = GetPatrolEnvironment()) environment->ClearUsed();
    m_enemyLevel = kUndecided;
    m_patrol.initialPatrol = false;
    m_patrol.seed = 0;
    m_patrol.environmentSelector = kNoEnvironment;
    m_patrol.attemptCount = 0;
    m_bonusItemLootedCount = 0;  // what one patrol brought home makes the next one's find no rarer
    ScheduleRechargeNotification();
    data.RequestSaveGame();
}

void GameDataPatrol::ScheduleRechargeNotification() const {
    constexpr std::string_view kAnalyticsName = "Patrol Regenerated";
    ZRNotifications::Info info{
        {"Patrol", "true"}, {"PatrolSeed", std::to_string(m_patrol.seed)}, {kPatrolSlotKey, m_missionSlotID}};
    Analytics::GetCastedInstance().AddAnalyticsToInfoDict(info, kAnalyticsName);
    GameData::GetInstance().GetNotifications().CreateNotification(
        "patrol", GameText::Get("STR_NOTIF_TITLE_PATROL"), GameText::Get("STR_PATROL_REFRESHED_NOTIFICATION_OS_TITLE"),
        GameText::Get("STR_NOTIFICATION_SLIDETO_PATROL"), m_patrol.rechargeTimer.GetCompletionTime(), info,
        kPatrolSlotKey, GameDataNotifications::SoftNotificationMessage::Patrol);
    Analytics::GetCastedInstance().RecordEvent_NotificationSentLocal(kAnalyticsName, Analytics::GenerateID());
}

void GameDataPatrol::RechargeInstantly() {
    m_patrol.rechargeTimer.Skip();
    ZRNotifications::GetInstance().CancelNotification(kPatrolSlotKey, m_missionSlotID);
    GameData::GetInstance().RequestSaveGame();
}
