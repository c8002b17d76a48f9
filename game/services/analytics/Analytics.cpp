/*
 * Runs the life of the analytics object and builds the values that events share. Init starts the
 * analytics service first, then listens for server settings and starts the attribution service
 * with the user ID. Freshly downloaded settings decide whether the analytics service goes on or is
 * stopped, and coming back from the background puts that decision back to unknown. The Add methods
 * read the player, mission and score data into an event, and RecordWithDefaults completes it and
 * sends it. Attribution reports take a separate path and are dropped when that service does not
 * exist.
 */
#include "game/services/analytics/Analytics.h"

#include <fmt/format.h>
#include <algorithm>

#include "game/foundation/data/ZRData.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/foundation/text/Culture.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/mission/host/Game.h"
#include "game/mission/patrol/PatrolManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/Objective.h"
#include "game/mission/scripting/ObjectiveManager.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/player/Player.h"
#include "game/services/analytics/AnalyticsService.h"
#include "game/shell/FrontEnd.h"

namespace analytics {

// The user ID is saved under this key, so changing the text would leave the IDs in existing saves
// unread.
constexpr const char* kUserIDKey = "Analytics.DeltaDNAUserID";
constexpr float kPercent = 100;

// In local-settings.txt of a build that has such a service.
constexpr std::string_view kAttributionKey = "attribution.key";
constexpr std::string_view kIOSAppID = "attribution.ios";
constexpr std::string_view kAndroidAppID = "attribution.android";

void SendRichEvent(std::string_view name, const AttributionService::Values& values) {
    if (AttributionService::Exists()) AttributionService::Instance().SendRichEvent(name, values);
}

// A setting that is absent counts as an empty text, so the caller need not tell the two apart.
std::string Setting(std::string_view id) { return ZRData::GetInstance().GetValue(id).value_or(""); }

// None has no key and gives an empty one. A new slot needs a case here too, or its wargear would
// be sent under an empty name.
constexpr std::string_view WargearKey(ItemSlot slot) {
    switch (slot) {
    case ItemSlot::Helm: return "itemSlotHelm";
    case ItemSlot::Carapace: return "itemSlotCarapace";
    case ItemSlot::Pauldrons: return "itemSlotPauldrons";
    case ItemSlot::Chest: return "itemSlotChest";
    case ItemSlot::Legs: return "itemSlotLegs";
    case ItemSlot::Shield: return "itemSlotShield";
    case ItemSlot::Weapon_Gun: return "itemSlotWeaponGun";
    case ItemSlot::Weapon_Cannon: return "itemSlotWeaponCannon";
    case ItemSlot::Weapon_Carapace: return "itemSlotWeaponCarapace";
    case ItemSlot::Weapon_Melee: return "itemSlotWeaponMelee";
    case ItemSlot::None: break;
    }
    return {};
}

}  // namespace analytics

// Its life

Analytics& Analytics::GetCastedInstance() {
    // Created at the first use and kept in the slot. The cast below is unchecked, so it relies on
    // the slot holding an Analytics and no other kind of ZRAnalytics.
    std::unique_ptr<ZRAnalytics>& instance = PerRun<Slot>().s_instance;
    if (!instance) instance = std::make_unique<Analytics>();
    return static_cast<Analytics&>(*instance);
}

void Analytics::RegisterSaveGameHandler() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void Analytics::Load(const ZRKeyValueStore& store) {
    // Cleared first, so that loading a save without an ID does not keep the one from the save
    // before.
    m_ugsAnalyticsUserId.reset();
    if (store.ContainsKey(analytics::kUserIDKey)) m_ugsAnalyticsUserId = store.GetString(analytics::kUserIDKey);
}

void Analytics::Save(ZRKeyValueStore& store) {
    if (m_ugsAnalyticsUserId) store.SetString(analytics::kUserIDKey, *m_ugsAnalyticsUserId);
}

void Analytics::Init() {
    ZRAnalytics::Init();
    // Has to come before the attribution service is started, which is given the user ID that this
    // may make known.
    StartAnalyticsSDK();
    // The listener captures this, so the subscription is kept in a member and belongs to the same
    // object.
    m_settingsDownloaded = ServerSettingsInterface::SettingsDownloadedListeners().Listen(
        [this](bool isFirstDownload, bool usedCached) { OnServerSettingsChange(isFirstDownload, usedCached); });
    m_appsFlyer.Init(analytics::Setting(analytics::kAttributionKey), analytics::Setting(analytics::kIOSAppID),
                     analytics::Setting(analytics::kAndroidAppID), ZRServicesEngine::GetUserID().value_or(""));
    // A notification may have been opened before Init. It is taken out of the member as it is
    // read, so it is recorded once.
    if (const auto info = std::exchange(m_notificationOpenedDict, std::nullopt))
        RecordEvent_NotificationOpenedLocal(*info);
}

// The service knows its user only once it has started, so the first call finds none.
void Analytics::StartAnalyticsSDK() {
    if (!ZRServicesEngine::IsInitialised()) ZRServicesEngine::InitAndStartSDK();
    // Puts the current ID in place and keeps the old one for comparison. A save is requested only
    // on a change: "a" to "a" asks for none, while no ID to "b" does.
    const std::optional<std::string> stored = std::exchange(m_ugsAnalyticsUserId, ZRServicesEngine::GetUserID());
    if (m_ugsAnalyticsUserId != stored) GameData::GetInstance().RequestSaveGame();
}

void Analytics::OnServerSettingsChange(bool /*isFirstDownload*/, bool usedCachedSettings) {
    // Cached settings decide nothing: the state stays as it was until the server has answered.
    if (usedCachedSettings) return;
    m_activeSystems = ServerSettingsInterface::GetActiveAnalyticsSystems();
    // Set before the question below. Otherwise the state would still be Unknown, and the service
    // would be stopped even if the list allows it.
    m_activeSystemsDownloaded = true;
    if (GetAnalyticsServiceState(AnalyticsSystems::ugs) == BlockedState::Available)
        StartAnalyticsSDK();
    else
        ZRServicesEngine::StopWithoutUploading();
}

// Until settings have been downloaded the answer is Unknown, whatever the list holds. After that
// an empty list means that each system is Blocked.
Analytics::BlockedState Analytics::GetAnalyticsServiceState(AnalyticsSystems system) const {
    if (!m_activeSystemsDownloaded) return BlockedState::Unknown;
    return std::ranges::count(m_activeSystems, system) ? BlockedState::Available : BlockedState::Blocked;
}

void Analytics::OnApplicationPaused() { m_statsTracker.OnApplicationPause(); }

void Analytics::OnApplicationResume() {
    m_statsTracker.OnApplicationResume();
    // The old list is kept but no longer consulted, so the state is Unknown until fresh settings
    // arrive.
    m_activeSystemsDownloaded = false;
}

void Analytics::OnApplicationQuit() {
    // Unknown is not enough here: quitting soon after a return from the background, before new
    // settings have come, skips the call.
    if (GetAnalyticsServiceState(AnalyticsSystems::ugs) == BlockedState::Available) ZRServicesEngine::OnGameExit();
}

// An active periodic challenge gives its leaderboard ID. Otherwise the level and the challenge are
// joined: level L1 with challenge C2 gives "[L1], C2", and without a challenge "[L1], ". With no
// level selected the name is empty.
std::string Analytics::GetCurrentMissionName() {
    const GameData& data = GameData::GetInstance();
    const GameDataLevel* level = data.GetSelectedLevel();
    if (!level || FrontEnd::GetInstance()) return {};
    if (data.IsPeriodicChallengeActive() && data.GetActivePeriodicChallenge())
        return data.GetActivePeriodicChallenge()->LeaderboardID();
    const GameDataChallenge* challenge = data.GetSelectedChallenge();
    return fmt::format("[{}], {}", level->GetID(), challenge ? challenge->GetID() : "");
}

// Joins the user ID and the synced UTC time with an underscore. While the user is not known, the
// text starts with the underscore.
std::string Analytics::GenerateID() {
    return fmt::format("{}_{}", ZRServicesEngine::GetUserID().value_or(""),
                       Culture::ToString(BackEndTime::GetCurrentSyncedUTCTime()));
}

// What the events have in common

void Analytics::AddDefaultParameters(AnalyticsParameters& event) {
    GameData& data = GameData::GetInstance();
    const GameDataPlayer& player = data.GetPlayerData();
    event.Add("platform", "Linux");
    event.Add("softCurrencyBalance", player.GetCurrency(ECurrencyType::Soft));
    event.Add("hardCurrencyBalance", player.GetCurrency(ECurrencyType::Hard));
    event.Add("wargearRating", player.GetGearScore());
    event.Add("medalsCampaign", GameDataUnlocking::GetCurrentTotalStars());
    event.Add("medalsPatrol", player.GetNumPatrolMedals());
    event.Add("loyaltyTokens", player.GetVIPTokens());
    // Stored as a fraction and sent as whole percent, so 0.5 is sent as 50.
    event.Add("integrity", static_cast<int>(player.GetStructuralIntegrity() * analytics::kPercent));
    event.Add("inventoryCount", data.GetInventory().GetNumNonCrates());
    event.Add("forceTouchEnabled", 0);
    event.Add("userLevel", player.GetCurrentLevel());
    // The season is added only during an event, and the code then counts on a periodic challenge
    // being there. An index of 3 gives "season_3".
    GameDataMultiplayer& multiplayer = data.GetMultiplayerData();
    if (multiplayer.IsEventActive())
        event.Add("multiplayerSeason",
                  fmt::format("season_{}", multiplayer.GetMultiplayerPeriodicChallenge()->ChallengeIndex()));
}

// Takes the event by value, so the defaults are added to its own copy and the caller's event is
// left as it was.
void Analytics::RecordWithDefaults(std::string_view name, AnalyticsParameters event) {
    AddDefaultParameters(event);
    ZRServicesEngine::RecordEvent(name, event);
}

// Each worn slot is sent, with "None" for an empty one, so the set of keys does not depend on what
// the player wears.
void Analytics::AddPlayerEquippedWargear(AnalyticsParameters& event) {
    for (ItemSlot slot : kWornSlots) {
        const ItemPtr item = GameData::GetInstance().GetInventory().GetEquippedItem(slot);
        event.Add(analytics::WargearKey(slot), item ? item->GetFullStrNameById() : "None");
    }
}

void Analytics::AddPatrolSeed(AnalyticsParameters& event) {
    const PatrolManager* patrol = PatrolManager::GetInstance();
    if (!patrol) return;
    const GameData& data = GameData::GetInstance();
    const GameDataLevel* level = data.GetSelectedLevel();
    const GameDataPeriodicChallengeBase* challenge = data.GetActivePeriodicChallenge();
    // A running patrol is not enough: the selected level must be a patrol, or the active challenge
    // one that can be entered. Otherwise the seed is left out.
    if ((level && level->GetPatrol()) || (challenge && challenge->IsChallengeEnterable()))
        event.Add("patrolSeed", patrol->Seed());
}

void Analytics::AddMultiplayerStats(AnalyticsParameters& event) {
    const GameData& data = GameData::GetInstance();
    if (!data.IsMultiplayerActive()) return;
    constexpr std::string_view kKeys[] = {"multiplayerStatPower", "multiplayerStatResistance",
                                          "multiplayerStatGeneration", "multiplayerStatSuppression"};
    const KnightState::PVPStats stats = data.GetMainKnightState()->GetPVPStatsPercentages();
    // Keys and values are paired by position, so the order of kKeys must follow that of PVPStats,
    // which may hold no more than these four.
    for (size_t i = 0; i < stats.size(); ++i) event.Add(kKeys[i], static_cast<int>(stats[i] * analytics::kPercent));
    event.Add("multiplayerRank", data.GetActivePeriodicChallenge()->GetLBRankTier());
}

// Reports the first failed objective in the manager's order. If none has failed, the value is left
// out rather than sent as zero.
void Analytics::AddObjectiveProgress(AnalyticsParameters& event) {
    const std::vector<Objective*> objectives = ObjectiveManager::GetInstance().GetAllObjectives();
    const auto failed = std::ranges::find_if(objectives, [](const Objective* each) { return each->IsFailed(); });
    if (failed != objectives.end()) event.Add("objectiveProgress", (*failed)->GetProgressPercentage());
}

// Brings together the score of the mission and the counts of the stats tracker. Health is 0 when
// there is no game or no player, and the casts drop fractions: 83.9 seconds are sent as 83.
void Analytics::AddMissionStats(AnalyticsParameters& event) const {
    const ScoreData& score = ScoreData::GetInstance();
    const Game* game = Game::GetInstance();
    const Player* walker = game ? game->GetPlayer() : nullptr;
    event.Add("timeTaken", static_cast<int>(score.GetElapsedTime()));
    event.Add("userHealth", walker ? static_cast<int>(walker->GetHP()) : 0);
    event.Add("missesCount", score.GetNumberMisses());
    event.Add("userScore", score.GetScore());
    event.Add("shieldUses", m_statsTracker.GetShieldUses());
    event.Add("cannonUses", m_statsTracker.GetCannonUses());
    event.Add("cannonUsesDualTouch", m_statsTracker.GetCannonUsesDualTouch());
    event.Add("cannonUsesForceTouch", m_statsTracker.GetCannonUsesForceTouch());
    event.Add("carapaceUses", m_statsTracker.GetCarapaceUses());
    event.Add("overheatCount", m_statsTracker.GetOverheats());
    event.Add("killCount", m_statsTracker.GetKills());
    event.Add("destructibleCount", m_statsTracker.GetDestructibles());
    event.Add("highestMultiplier", score.GetHighestReachedMultiplier());
}

// For the attribution service

void Analytics::ReportPrologueFinishedToAppsFlyer() {
    analytics::SendRichEvent("af_tutorial_completion", {{"af_success", "true"}, {"af_content_id", "FD01"}});
}

// Won and lost matches share one event name and differ only in the content ID.
void Analytics::ReportMultiplayerMatchResultToAppsFlyer(bool playerWon) {
    analytics::SendRichEvent("af_update",
                             {{"af_content_id", playerWon ? "MultiplayerMatchWon" : "MultiplayerMatchLost"}});
}

void Analytics::ReportMultiplayerMatchStartedToAppsFlyer() {
    analytics::SendRichEvent("af_update", {{"af_content_id", "MultiplayerMatchStarted"}});
}

void Analytics::ReportIAPPurchaseToAppsFlyer(std::string_view /*transactionID*/, std::string_view /*receipt*/,
                                             std::string_view /*receiptSignature*/, std::string_view /*productID*/,
                                             std::string_view price, std::string_view currency) {
    if (!AttributionService::Exists()) return;
    // Only the price and the currency are passed on. An empty one is replaced by "?", so the
    // report is still made.
    AttributionService::Instance().ReportPurchase(price.empty() ? "?" : price, currency.empty() ? "?" : currency);
}
