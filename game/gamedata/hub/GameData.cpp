// The hub's life: building the records, loading, saving and resetting.

#include "game/gamedata/hub/GameData.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "game/foundation/data/ZRVersionNumber.h"
#include "game/foundation/data/ZRXmlResourceContainer.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/save/ZRCloudFile.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/foundation/save/ZRFile.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/CodexData.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataFailureTips.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/GameDataFreeSupplyDrops.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "game/items/Inventory.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/liveops/quests/QuestsData.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndDebug.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/services/adverts/AdvertisingData.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/LeaderboardManager.h"
#include "game/services/platform/ZRFacebookInterface.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace {

// These strings name values inside the save, so changing one leaves the value in existing saves
// unread.
constexpr std::string_view kFeaturesVersionKey = "FeaturesVersion";
constexpr std::string_view kInitialPatrolsKey = "Patrol.InitialPatrolSetupCount";
constexpr std::string_view kBeenInFrontEndKey = "HaveBeenInFrontEnd";
// The last three digits of a version number are ignored when the game decides whether it has
// gained new features.
constexpr int kBuildsPerFeatureVersion = 1000;
constexpr float kSaveRetryWait = 5;  // seconds
constexpr TimeSpan kNewVersionNoticeInterval = TimeSpan::FromHours(4);

// A store without a version gives -1, which differs from SAVEDATA_VERSION as long as that is not
// negative, so it is treated like a save of another version.
int SavedVersion(const ZRKeyValueStore& store) { return store.GetInt(ZRCloudSaveKeyValueStore::kSaveVersionId, -1); }

// Owns the hub through PerRun. GameData::s_instance is only a plain pointer to the same object.
struct HubOwner {
    std::unique_ptr<GameData> hub;
};

}  // namespace

// Ties a key in the save to a live switch. The value is a reference, so one list serves both ways:
// OnLoadSuccess assigns through it and WriteToStore reads through it.
struct GameData::DeveloperFlag {
    std::string_view key;
    bool& value;
    bool survivesLoading = false;
};

// The slot is set to null and not erased, so the other handlers keep their places and a loop that
// runs over the list by index is not thrown off. The loops for loading and saving skip null slots.
ISaveGameHandler::~ISaveGameHandler() {
    if (GameData* game = GameData::s_instance) std::ranges::replace(game->m_handlers, this, nullptr);
}

// Builds the hub on first use. The constructor sets s_instance before it does anything else, so a
// record that asks for the hub while it is being built gets the unfinished one and does not start
// a second.
GameData& GameData::GetInstance() {
    if (!s_instance) {
        HubOwner& owner = PerRun<HubOwner>();
        owner.hub.reset(new GameData);
    }
    return *s_instance;
}

GameData::GameData() {
    s_instance = this;
    // The records must exist and be registered before LoadGame, which hands the store to whatever
    // is in m_handlers.
    CreateDefault();
    LoadGame();
}

// The pointer is cleared before the members are destroyed. Records that are save handlers then
// find no hub in their own destructors and leave the dying m_handlers alone.
GameData::~GameData() { s_instance = nullptr; }

// Resources are read once in a run and outlive a reset. One that is missing is played without.
template <class Resource>
std::shared_ptr<Resource> GameData::LoadResource(std::string_view name, std::string_view container) {
    // The container is named only where it differs from the resource, as with InAppPurchases,
    // which is found in InappPurchases.
    ZRXmlResourceContainer::Load(container.empty() ? name : container);
    std::shared_ptr<Resource> resource = ZRXmlResources::Instance().Find<Resource>(name);
    if (!resource) {
        Log::Error(fmt::format("GameData: the resource {} could not be loaded", name));
        // A default-built resource is filed under the missing name, so callers here never get null
        // and a later search by that name can find the same object.
        resource = std::make_shared<Resource>();
        ZRXmlResources::Instance().Add(name, resource);
    }
    // Decided at compile time by the resource's type. CreateDefault empties the handler list, so a
    // resource that saves has to pass through here again at each reset, and its place in the order
    // is that of this call.
    if constexpr (std::is_base_of_v<ISaveGameHandler, Resource>) RegisterSaveGameHandlers(*resource);
    return resource;
}

// Builds every record, at the start and at each reset. They register as they are built, so this is also the order of
// loading and saving. Whatever outlives a reset must be registered here again, in its place.
void GameData::CreateDefault() {
    // Records of the game before are released only as their pointers are reassigned below. With
    // the list emptied first, their destructors find nothing to blank out, and objects that
    // outlive a reset do not keep their old places.
    m_handlers.clear();
    QuestsData::Init();
    RegisterSaveGameHandlers(ZRFacebookInterface::GetInstance());
    RegisterSaveGameHandlers(ZRIAPs::GetInstance());
    m_itemGenerator = std::make_shared<ItemGenerator>();
    m_inventory = std::make_shared<Inventory>();
    // Both pointers share one KnightState at first, so a change made through either is seen
    // through the other.
    m_activeKnightState = m_mainKnightState = std::make_shared<KnightState>();
    m_playerData = std::make_shared<GameDataPlayer>();
    m_freeSupplyDropsData = std::make_shared<GameDataFreeSupplyDrops>();
    m_wargearData = std::make_shared<GameDataWargear>();
    m_multiplayerData = std::make_shared<GameDataMultiplayer>();
    m_sCollectionsData = std::make_shared<GameDataSimpleCollectionsManager>();
    m_statTracker = std::make_shared<GameDataStatTracker>();
    m_craftingData = std::make_shared<GameDataCrafting>();
    m_settings = std::make_shared<GameDataSettings>();
    m_periodicChallengeCollection = std::make_shared<PeriodicChallengeCollection>();
    RegisterSaveGameHandlers(*m_periodicChallengeCollection);
    m_consumablesData = std::make_shared<GameDataConsumables>();
    m_tutorialsData = std::make_shared<GameDataTutorials>();
    m_failureTips = std::make_shared<GameDataFailureTips>();
    m_notifications = std::make_shared<GameDataNotifications>();
    m_advertisingData = std::make_shared<GameDataAdvertising>();
    m_rewardSystem = std::make_shared<RewardSystem>();
    // Reads the quest definitions, so QuestsData::Init has to come earlier.
    m_questSystem = std::make_shared<QuestSystem>(QuestsData::Get().QuestDefs);
    Analytics::GetCastedInstance().RegisterSaveGameHandler();
    RegisterSaveGameHandlers(ServerRewardManager::GetInstance());
    ZRCollectablesManager::Init();
    CoreValues::Init();
    LoadXml();
    ZRInterventionSystem::Init(LoadResource<InterventionData>("InterventionData").get());
    m_AshreaverIAPs = LoadResource<AshreaverIAPs>("InAppPurchases", "InappPurchases");
    m_AshreaverIAPs->Initialise();
    AchievementManager::GetInstance().Init();
    LeaderboardManager::GetInstance().Init();
    NakamaSalesManager::GetInstance().Init();
    m_scoreDefs = LoadResource<ScoreDefs>("ScoreDefs");
    m_unlockDefs = LoadResource<UnlockDefs>("UnlockDefs");
    LoadResource<CodexData>("CodexData");
    SupplyDropsData::Init();
    AdvertisingData::Init();
    ZRCloudFile::Init();
    m_sCollectionsData->Init();

    // A reset builds a new collection, which knows nothing of the subscription to the old one, so
    // it is made afresh here.
    m_periodicChallengesRefreshed =
        m_periodicChallengeCollection->SubscribeToPCRefreshed([this] { OnPeriodicChallengesRefreshed(); });
}

// Returns to a new game without restarting. The loadout swap is ended and the selections are
// dropped while the old records still exist, then the records are rebuilt, and LoadGame(true)
// empties the store before they read it.
void GameData::ResetToDefaults() {
    EndLoadoutSwapState();
    m_selectedLevel = nullptr;
    m_selectedChallenge = nullptr;
    m_activePeriodicChallenge = nullptr;
    m_hasCompletedLoading = false;  // half of the records must not be saved

    CreateDefault();
    AchievementManager::GetInstance().ResetAchievements();
    ZRInterventionSystem::ResetToInitialState();
    LoadGame(true);
    SetActiveKnightState(nullptr, true);
}

// A handler that is already listed keeps its first place. An object that registers itself while
// being built can therefore be registered again by CreateDefault without being loaded or saved
// twice.
void GameData::RegisterSaveGameHandlers(ISaveGameHandler& handler) {
    if (std::ranges::find(m_handlers, &handler) == m_handlers.end()) m_handlers.push_back(&handler);
}

std::vector<GameData::DeveloperFlag> GameData::GetDeveloperFlags() {
    return {{"Debug.AutoLoadoutEnabled", AutoLoadoutEnabled},
            {"Debug.WargearCheatButtonsEnabled", WargearCheatButtonsEnabled},
            {"Debug.InterventionsDisabled", InterventionsDisabled},
            {"Debug.FakeMissionsEnabled", FakeMissionsEnabled},
            {"Debug.ShowBackEndDebug", BackEndDebug::ShowBackEndDebug()},
            {"Debug.MeleeDebugTextEnabled", MeleeDebugTextEnabled, true},
            {"Debug.PatrolUnitDespawnAssertEnabled", PatrolUnitDespawnAssertEnabled, true},
            {"Debug.ShowGameplaySafezone", ShowGameplaySafezone},
            {"Debug.ShowMPDevMenu", ShowMPDevMenu}};
}

void GameData::LoadGame(bool resetGameData, bool /*fromSaveSyncDialog*/) {
    // Each load starts with a new store, so values that were set in the old one but not saved are
    // dropped.
    m_saveData = std::make_unique<ZRCloudSaveKeyValueStore>(std::string(c_filename));
    // Nothing may go to the cloud before its copy has been compared with this one.
    m_saveData->SetCloudSaveNeedsChecking();
    m_saveData->SetCloudSaveStatusUnknown();
    if (!m_saveData->Load()) {
        m_saveData->ClearAll();
    } else if (const int version = SavedVersion(*m_saveData); version != SAVEDATA_VERSION) {
        // OnLoadSuccess is about to empty a store of another version, and a later save would
        // replace the file. A save of version 3 is therefore kept aside first, with the label v3.
        ZRFile::KeepAside(c_filename, fmt::format("v{}", version));
    }
    // The wish to reset travels in a member because OnLoadSuccess takes no arguments and is also
    // called when the cloud copy is chosen.
    m_resetGameData = resetGameData;
    OnLoadSuccess();
}

// Fills all records from m_saveData, whether that holds the local file, the cloud copy or nothing.
// It can run several times on the same records, so state left by the game before has to be cleared
// along the way.
void GameData::OnLoadSuccess() {
    ++m_loadCount;
    ZRKeyValueStore& store = *m_saveData;
    // Must be read before the store can be emptied below, which would lose it.
    const int savedBy = store.GetInt(kFeaturesVersionKey);
    const int running = ZRVersionNumber::GetCurrentVersionNumber().ToInt();
    // A save by 41999 opened in 42000 compares 41 with 42 and counts as new, while 42000 opened in
    // 42005 does not. Zero means that no version was saved, as in a new game. A notice that is
    // already due stays due when the game is loaded again.
    m_displayNewFeatures |= savedBy != 0 && savedBy / kBuildsPerFeatureVersion < running / kBuildsPerFeatureVersion;

    if (SavedVersion(store) != SAVEDATA_VERSION) store.ClearAll();
    // The exchange uses up the request, so a later call for the cloud copy does not wipe that as
    // well.
    if (std::exchange(m_resetGameData, false)) {
        store.ClearAll();
        m_questSystem->ResetToInitialState();
    }

    m_hasCompletedLoading = false;  // a record that asks for a save now would write half of each game
    // The inventory comes first, and equips a game that has no items: not at the level or in the paint of the last.
    m_playerData->SetCurrentLevel(1);
    *m_mainKnightState = {};
    // Counting by index allows a handler to register another during its Load: the list may move in
    // memory, and the newcomer is still reached because the size is read each time.
    for (size_t i = 0; i < m_handlers.size(); ++i)
        if (m_handlers[i]) m_handlers[i]->Load(store);
    m_initialPatrolSetupCount = std::max(0, store.GetInt(kInitialPatrolsKey));
    for (GameDataPatrolEnvironment& environment : m_patrolEnvironments) environment.ClearUsed();
    for (const auto& level : m_levels) level->Load(store);
    m_haveBeenInFrontEnd = store.GetBool(kBeenInFrontEndKey);
    // A flag without survivesLoading becomes false here even if the store says true. One with it
    // takes the stored value.
    for (const DeveloperFlag& flag : GetDeveloperFlags()) flag.value = flag.survivesLoading && store.GetBool(flag.key);

    // These unlocks follow the loading so that it cannot undo them, and they apply to an empty
    // game too. Saving is still blocked until they are done.
    GameDataUnlocking::UnlockChapter(0);
    m_craftingData->UnlockCurrentlySelectedPipeline();
    WargearDatabase::UpdateItemSubTypeUnlocking(false);
    m_hasCompletedLoading = true;
}

// True means that a save was tried, not that it reached the file. After a failure m_bNeedsToSave
// stays set, and this tries again once the wait is over.
bool GameData::SaveGameIfRequired() {
    if (!m_bNeedsToSave || Time::UnscaledNow() < m_noSaveBefore) return false;
    SaveGameNow();
    return true;
}

// Called directly, it ignores the wait after a failed save. During loading it does nothing and
// leaves m_bNeedsToSave as it is, so a pending request is not lost.
void GameData::SaveGameNow() {
    if (!m_hasCompletedLoading) return;
    Log::Info("Saving game...");
    WriteToStore(*m_saveData);
    m_saveData->Save(IsPrologueDone());

    // Changes still counted after Save mean that the write failed. If that happens at second 100,
    // SaveGameIfRequired holds back until second 105.
    m_bNeedsToSave = m_saveData->GetChangeCount() > 0;  // the file has logged why
    m_noSaveBefore = m_bNeedsToSave ? Time::UnscaledNow() + kSaveRetryWait : 0;
}

// Only fills the store; SaveGameNow writes the file. A value added here needs its counterpart in
// OnLoadSuccess under the same key.
void GameData::WriteToStore(ZRKeyValueStore& store) {
    store.SetGUIDIfUnset();
    store.SetSaveInfo(DateTime::Now(), Device::Facts().model);
    store.SetInt(ZRCloudSaveKeyValueStore::kSaveVersionId, SAVEDATA_VERSION);
    // Overwrites the version that OnLoadSuccess compared, so after this save the next start no
    // longer sees a change of features.
    store.SetInt(kFeaturesVersionKey, ZRVersionNumber::GetCurrentVersionNumber().ToInt());
    for (size_t i = 0; i < m_handlers.size(); ++i)
        if (m_handlers[i]) m_handlers[i]->Save(store);
    for (const auto& level : m_levels) level->Save(store);
    store.SetInt(kInitialPatrolsKey, m_initialPatrolSetupCount);
    store.SetBool(kBeenInFrontEndKey, m_haveBeenInFrontEnd);
    for (const DeveloperFlag& flag : GetDeveloperFlags()) store.SetBool(flag.key, flag.value);
}

// Settles which copy of the game goes on. The cloud copy has to be loaded into the records before
// the final save, since that save writes what the records hold. If the local copy is kept, the
// records are already right and are just saved.
void GameData::OnSetUseCloudData(bool useCloudData) {
    m_saveData->SetUseCloudData(useCloudData);
    if (useCloudData) {
        OnLoadSuccess();
        ZRAudio::MuteSoundEffects(GetSettings().SfxVolume == 0);  // they may have been off on this device
        PerformanceManager::SaveUserChoicesAnew();
        // Entering anew unlocks its buttons and shows the model of the new knight.
        if (FrontEnd::GetInstance()) ZRUIScreenManager::ActivateScreen("Home", ZRUIScreenActivate::Normal, true);
        if (BackEnd* backEnd = BackEnd::GetInstance()) {
            backEnd->UpdateBackEndSupported(false, false);
            backEnd->TriggerKnightProfileSend();  // others still meet the knight of the game before
        }
    }
    SaveGameNow();
}

// Answers true once for each key in a game. The key is marked as shown by asking, so the caller
// has to show the tip when it gets true. Before the first load there is no store, and the answer
// is false without marking anything.
bool GameData::ShouldShowOneTimeToolTip(std::string_view key) {
    const std::string shownKey = fmt::format("OneTimeToolTip.{}", key);
    if (!m_saveData || m_saveData->GetBool(shownKey)) return false;
    m_saveData->SetBool(shownKey, true);
    RequestSaveGame();
    return true;
}

// After a notice at 10:00 the next is due only once 14:00 has passed. Asking does not start the
// interval, so the caller must report the notice through NewVersionNotificationDone.
bool GameData::NewVersionNotificationRequired() const {
    return ServerSettingsInterface::GetVersionNumber("LatestVersion") > ZRVersionNumber::GetCurrentVersionNumber() &&
           BackEndTime::GetCurrentSyncedUTCTime() > m_lastNewVersionNotificationTime + kNewVersionNoticeInterval;
}

void GameData::NewVersionNotificationDone() {
    m_lastNewVersionNotificationTime = BackEndTime::GetCurrentSyncedUTCTime();
}

// If the refreshed collection has no such challenge, the multiplayer record keeps the one it had.
void GameData::OnPeriodicChallengesRefreshed() {
    if (auto season = m_periodicChallengeCollection->GetChallengeByID("Multiplayer"))
        m_multiplayerData->SetMultiplayerPeriodicChallenge(std::move(season));
}
