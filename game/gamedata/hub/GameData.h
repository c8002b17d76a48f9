#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Signal.h"
#include "game/foundation/data/DateTime.h"
#include "game/gamedata/hub/GameDataEnums.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/gamedata/hub/GameDataLoadingTip.h"
#include "game/gamedata/hub/GameDataPatrolEnvironment.h"
#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/items/ItemEnums.h"

class AshreaverIAPs;
class GameDataAdvertising;
class GameDataChallenge;
class GameDataChapter;
class GameDataConsumables;
class GameDataCrafting;
class GameDataFailureTips;
class GameDataFreeSupplyDrops;
class GameDataLevel;
class GameDataMultiplayer;
class GameDataNotifications;
class GameDataPeriodicChallengeBase;
class GameDataPlayer;
class GameDataSettings;
class GameDataSimpleCollectionsManager;
class GameDataStatTracker;
class GameDataTutorials;
class GameDataWargear;
class Inventory;
class InventoryItem;
class ItemGenerator;
class KnightState;
class PeriodicChallengeCollection;
class QuestSystem;
class RewardSystem;
class ScoreDefs;
class UnlockDefs;
class XmlFile;
class ZRCloudSaveKeyValueStore;

// The hub of the saved game: it owns every record and the campaign, loads and saves them, and holds what is chosen for
// the next mission. A reset replaces them all, so ask for a record when it is needed and keep none.
class GameData {
public:
    using FeatureAccess = ::FeatureAccess;

    static constexpr std::string_view c_filename = "savedata.dat";
    static constexpr int SAVEDATA_VERSION = 15;
    static constexpr int NO_PC_TEST_SEED = -1;

    // The first call builds the hub and loads the game. A record's constructor gets it with the earlier records only.
    static GameData& GetInstance();
    static bool IsInitialised() { return s_instance != nullptr; }
    ~GameData();

    void ResetToDefaults();

    // Loading and saving.
    void RegisterSaveGameHandlers(ISaveGameHandler& handler);                    // a second time changes nothing
    void LoadGame(bool resetGameData = false, bool fromSaveSyncDialog = false);  // the same from anywhere
    void OnLoadSuccess();                                                        // hands the store to every record
    int GetLoadCount() const { return m_loadCount; }  // what was kept of the saved game at another count is stale
    void RequestSaveGame() { m_bNeedsToSave = true; }
    bool IsSaveRequested() const { return m_bNeedsToSave; }
    bool SaveGameIfRequired();  // called at the safe points
    void SaveGameNow();
    void WriteToStore(ZRKeyValueStore& store);
    void OnSetUseCloudData(bool useCloudData);
    ZRCloudSaveKeyValueStore* GetSaveData() const { return m_saveData.get(); }  // none until the first load
    static int GetSaveVersion() { return SAVEDATA_VERSION; }

    // The records.
    GameDataPlayer& GetPlayerData() const { return *m_playerData; }
    GameDataFreeSupplyDrops& GetFreeSupplyDropsData() const { return *m_freeSupplyDropsData; }
    GameDataWargear& GetWargearData() const { return *m_wargearData; }
    GameDataMultiplayer& GetMultiplayerData() const { return *m_multiplayerData; }
    GameDataSimpleCollectionsManager& GetSimpleCollectionsData() const { return *m_sCollectionsData; }
    const GameDataLevelling& GetLevellingData() const { return m_levellingData; }
    ItemGenerator& GetItemGenerator() const { return *m_itemGenerator; }
    void SetItemGenerator(std::shared_ptr<ItemGenerator> generator) { m_itemGenerator = std::move(generator); }
    ScoreDefs& GetScoreDefs() const { return *m_scoreDefs; }
    UnlockDefs& GetUnlockDefs() const { return *m_unlockDefs; }
    GameDataStatTracker& GetStatTracker() const { return *m_statTracker; }
    GameDataSettings& GetSettings() const { return *m_settings; }
    GameDataCrafting& GetCraftingData() const { return *m_craftingData; }
    RewardSystem& GetRewardSystem() const { return *m_rewardSystem; }
    QuestSystem& GetQuestSystem() const { return *m_questSystem; }
    GameDataConsumables& GetConsumables() const { return *m_consumablesData; }
    GameDataTutorials& GetTutorials() const { return *m_tutorialsData; }
    GameDataFailureTips& GetFailureTips() const { return *m_failureTips; }
    GameDataNotifications& GetNotifications() const { return *m_notifications; }
    GameDataAdvertising& GetAdvertisingData() const { return *m_advertisingData; }
    Inventory& GetInventory() const { return *m_inventory; }
    const std::shared_ptr<KnightState>& GetMainKnightState() const { return m_mainKnightState; }
    const std::shared_ptr<KnightState>& GetActiveKnightState() const { return m_activeKnightState; }
    PeriodicChallengeCollection& GetPeriodicChallengeCollection() const { return *m_periodicChallengeCollection; }
    AshreaverIAPs* IAPCollection() const { return m_AshreaverIAPs.get(); }

    // The campaign. An index that finds nothing is -1.
    int GetNumChapters() const { return static_cast<int>(m_chapters.size()); }
    GameDataChapter& GetChapter(int index) const { return *m_chapters.at(index); }
    GameDataChapter& GetPatrols() const { return *m_patrolChapter; }
    int GetChapterIndexByID(std::string_view id) const;
    int GetChapterIndexFromLevel(int levelIndex) const;
    // Its page on the map, which has no prologue and ends with the patrols.
    int GetChapterFromLevel(int levelIndex) const;
    int GetNumAvailableChapters() const;
    int GetNumAvailableCampaignMapChapters() const;
    int GetNumLevels() const { return static_cast<int>(m_levels.size()); }
    const std::vector<std::unique_ptr<GameDataLevel>>& GetLevels() const { return m_levels; }
    std::vector<GameDataLevel*> GetLevelsOf(const GameDataChapter& chapter) const;  // those that exist
    GameDataLevel* GetLevel(int index) const;
    GameDataLevel* GetLevelByID(std::string_view id) const { return GetLevel(GetLevelIndexByID(id)); }
    int GetLevelIndexByID(std::string_view id) const;
    int GetNumAvailablePatrols() const;
    bool AnyObjectiveUnlocked() const;

    // What the campaign has opened.
    int GetFeatureUnlockAt(FeatureAccess feature) const;  // a level index
    bool IsFeatureUnlocked(FeatureAccess feature) const { return IsAccessibleByLevel(GetFeatureUnlockAt(feature)); }
    int GetItemSubTypeUnlocked(ItemSubType subType) const;  // a level index
    bool IsItemSubTypeUnlocked(ItemSubType subType) const {
        return IsAccessibleByLevel(GetItemSubTypeUnlocked(subType));
    }
    bool IsItemSubTypeUnlockedForCrafting(ItemSubType subType) const;
    bool IsAccessibleByLevel(int levelIndex) const;
    bool IsPrologueDone() const;

    // Tips. The texts are empty when there is nothing to draw.
    void UpdateLoadingTipUnlocks();
    std::string GetRandomLoadingTip();
    std::string GetRandomMultiplayerTipStrID() const;
    std::optional<std::string> GetSubTipForOverride(GameDataLoadingTip::SubTipEnum kind, std::string_view tipID) const;

    // Where patrols and events are set.
    GameDataPatrolEnvironment* GetPatrolEnvironment(int index);  // the nearest; none only when there are none
    int GetPatrolEnvironmentFromEnvID(std::string_view envID) const;
    int GetRandomUnusedPatrolEnvironment(bool onlyAlreadyPlayed) const;
    std::string GetLoadingImgNameForPatrolEnv(std::string_view scene) const;
    std::string GetPostFXIDForPatrolEnv(std::string_view scene) const;
    bool CompletedObjectiveInEnv(std::string_view envID) const;
    void IncreaseAmountOfInitialPatrolsSetup();
    int GetAmountOfInitialPatrolsSetup() const { return m_initialPatrolSetupCount; }

    // What to play next. Among equals the first in the campaign is suggested; the numbers are level indices.
    struct EnemyKinds {
        bool ulveks, zovov, vehicles, meleeEnemies;
    };
    int SuggestPatrolMission() const;
    int SuggestMission(bool includePatrols, bool includeChapters, EnemyKinds required = {}) const;
    GameDataLevel* SuggestChapterMission(int maxStars) const;  // 0: any number
    int SuggestUnplayedMissionIndex() const;
    GameDataLevel* SuggestUnplayedMission() const;
    int SuggestMissionWithUnplayedObjective() const;
    int SuggestMissionWithPreferredItem(ItemSubType subType) const;
    int SuggestBestMissionAndChallenge(bool includeCampaignObjectives, int& challengeIndex) const;

    // The next mission.
    void SetSelectedLevel(GameDataLevel* level) { m_selectedLevel = level; }
    bool SetSelectedLevelByID(std::string_view id);
    GameDataLevel* GetSelectedLevel() const { return m_selectedLevel; }
    void SetSelectedChallenge(GameDataChallenge* challenge) { m_selectedChallenge = challenge; }
    GameDataChallenge* GetSelectedChallenge() const { return m_selectedChallenge; }
    bool IsReviveAllowed() const;
    bool AreLootDropsAllowed() const;

    // The prologue and events lend the player another knight, until EndLoadoutSwapState. No state: the player's own.
    void SetActiveKnightState(std::shared_ptr<KnightState> state, bool refreshFrontEndKnight);
    void BeginPrologue();
    // False, with nothing swapped, when the event's level does not exist.
    bool BeginPeriodicChallenge(std::shared_ptr<GameDataPeriodicChallengeBase> event,
                                std::string_view forcedChallengeName = {}, int devChallengeIndex = -1);
    void EndLoadoutSwapState();
    bool IsPrologueActive() const { return m_swap == LoadoutSwap::Prologue; }
    bool IsPeriodicChallengeActive() const { return m_swap == LoadoutSwap::PeriodicChallenge; }
    bool IsLoadoutSwapActive() const { return m_swap != LoadoutSwap::None; }
    bool IsMultiplayerActive() const;
    GameDataPeriodicChallengeBase* GetActivePeriodicChallenge() const { return m_activePeriodicChallenge.get(); }
    void SetActivePeriodicChallenge(std::shared_ptr<GameDataPeriodicChallengeBase> event) {
        m_activePeriodicChallenge = std::move(event);
    }
    static std::string GetSceneIDForPeriodicChallengeType(const GameDataPeriodicChallengeBase& event);
    void SetPeriodicChallengeTestSeed(int seed) { m_periodicChallengeTestSeed = seed; }
    int GetPeriodicChallengeTestSeed() const { return m_periodicChallengeTestSeed; }
    void OnPeriodicChallengesRefreshed();

    void ForceEquipRecommendedItemsForCurrentChallenge();  // for developers
    int ScrapItemForCurrency(std::shared_ptr<InventoryItem> item, ECurrencyType& currency);

    // For the front end. Each Test… answers true once.
    void SetJustPlayedStory() { m_justPlayedStory = true; }
    void SetJustPlayedPatrol() { m_justPlayedPatrol = true; }
    void SetJustPlayedMultiplayer() { m_justPlayedMultiplayer = true; }
    bool TestJustPlayedStory() { return std::exchange(m_justPlayedStory, false); }
    bool TestJustPlayedPatrol() { return std::exchange(m_justPlayedPatrol, false); }
    bool TestJustPlayedMultiplayer() { return std::exchange(m_justPlayedMultiplayer, false); }
    void DoPatrolSoftNotificationIfNeeded();
    bool ShouldShowOneTimeToolTip(std::string_view key);  // true once in a saved game
    bool GetDisplayNewFeatures() const { return m_displayNewFeatures; }
    void ClearDisplayNewFeatures() { m_displayNewFeatures = false; }
    bool NewVersionNotificationRequired() const;
    void NewVersionNotificationDone();
    bool HaveBeenInFrontEnd() const { return m_haveBeenInFrontEnd; }
    void SetBeenInFrontEnd() { m_haveBeenInFrontEnd = true; }

    // The developer menu's switches.
    bool AutoLoadoutEnabled = false;
    bool WargearCheatButtonsEnabled = false;
    bool InterventionsDisabled = false;
    bool FakeMissionsEnabled = false;
    bool MeleeDebugTextEnabled = false;
    bool PatrolUnitDespawnAssertEnabled = false;
    bool HideHUD = false;
    bool ShowFPS = false;
    bool ShowGameplaySafezone = false;
    bool ShowMPDevMenu = false;

private:
    friend class ISaveGameHandler;
    enum class LoadoutSwap { None, Prologue, PeriodicChallenge };
    struct DeveloperFlag;

    GameData();
    void CreateDefault();
    template <class Resource>
    std::shared_ptr<Resource> LoadResource(std::string_view name, std::string_view container = {});
    void LoadXml();
    int FindNamedLevel(const XmlFile& file, pugi::xml_node element, const char* attribute) const;  // reports a -1
    bool ReadAccess(const XmlFile& file);
    bool ReadTips(const XmlFile& file);
    std::vector<DeveloperFlag> GetDeveloperFlags();
    void BeginLoadoutSwap(LoadoutSwap swap, std::shared_ptr<KnightState> knight);
    void SelectPeriodicChallenge(GameDataLevel& level, std::string_view forcedName, int devIndex);

    static inline GameData* s_instance = nullptr;

    // In the order of loading and saving. One that is destroyed leaves a gap, since that may happen during a load.
    std::vector<ISaveGameHandler*> m_handlers;
    std::unique_ptr<ZRCloudSaveKeyValueStore> m_saveData;
    bool m_resetGameData = false;
    bool m_hasCompletedLoading = false;
    int m_loadCount = 0;
    bool m_bNeedsToSave = false;
    double m_noSaveBefore = 0;  // unscaled seconds; after a write that failed

    std::vector<std::unique_ptr<GameDataChapter>> m_chapters;
    std::unique_ptr<GameDataChapter> m_patrolChapter;
    std::vector<std::unique_ptr<GameDataLevel>> m_levels;
    std::vector<GameDataPatrolEnvironment> m_patrolEnvironments;
    std::vector<GameDataLoadingTip> m_loadingTips;
    std::vector<GameDataLoadingTip> m_multiplayerTips;
    std::array<int, static_cast<size_t>(FeatureAccess::NumOf)> m_featureUnlocksAt{};
    std::array<int, static_cast<size_t>(ItemSubType::Count)> m_itemSubTypeUnlocksAt{};

    GameDataLevelling m_levellingData;
    std::shared_ptr<ItemGenerator> m_itemGenerator;
    std::shared_ptr<Inventory> m_inventory;
    std::shared_ptr<KnightState> m_mainKnightState;
    std::shared_ptr<KnightState> m_activeKnightState;
    std::shared_ptr<GameDataPlayer> m_playerData;
    std::shared_ptr<GameDataFreeSupplyDrops> m_freeSupplyDropsData;
    std::shared_ptr<GameDataWargear> m_wargearData;
    std::shared_ptr<GameDataMultiplayer> m_multiplayerData;
    std::shared_ptr<GameDataSimpleCollectionsManager> m_sCollectionsData;
    std::shared_ptr<GameDataStatTracker> m_statTracker;
    std::shared_ptr<GameDataCrafting> m_craftingData;
    std::shared_ptr<GameDataSettings> m_settings;
    std::shared_ptr<PeriodicChallengeCollection> m_periodicChallengeCollection;
    std::shared_ptr<GameDataConsumables> m_consumablesData;
    std::shared_ptr<GameDataTutorials> m_tutorialsData;
    std::shared_ptr<GameDataFailureTips> m_failureTips;
    std::shared_ptr<GameDataNotifications> m_notifications;
    std::shared_ptr<GameDataAdvertising> m_advertisingData;
    std::shared_ptr<RewardSystem> m_rewardSystem;
    std::shared_ptr<QuestSystem> m_questSystem;
    std::shared_ptr<AshreaverIAPs> m_AshreaverIAPs;
    std::shared_ptr<ScoreDefs> m_scoreDefs;
    std::shared_ptr<UnlockDefs> m_unlockDefs;
    Subscription m_periodicChallengesRefreshed;

    GameDataLevel* m_selectedLevel = nullptr;
    GameDataChallenge* m_selectedChallenge = nullptr;
    LoadoutSwap m_swap = LoadoutSwap::None;
    GameDataChallenge* m_challengeAtEventLevel = nullptr;
    std::shared_ptr<GameDataPeriodicChallengeBase> m_activePeriodicChallenge;
    int m_periodicChallengeTestSeed = NO_PC_TEST_SEED;

    int m_initialPatrolSetupCount = 0;
    bool m_haveBeenInFrontEnd = false;
    bool m_displayNewFeatures = false;
    bool m_justPlayedStory = false;
    bool m_justPlayedPatrol = false;
    bool m_justPlayedMultiplayer = false;
    DateTime m_lastNewVersionNotificationTime{2000, 1, 1};
};
