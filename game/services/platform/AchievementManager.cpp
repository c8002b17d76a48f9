/*
 * Owns the game's achievements, turns events in play into unlocks and counts, and looks after
 * their toasts and the platform's copy. Init fills the list from kTable and has to run before
 * events can count, since an unknown id is passed over in silence. The handlers for play just
 * change achievements; OnFrame finds new unlocks by going through the list, queues them and
 * presents them one at a time. Synchronising waits for a connection and a signed-in player, and a
 * pending mark, kept in the saved game, drives new attempts to sign in.
 */
#include "game/services/platform/AchievementManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <climits>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/scenery/AttackableSceneryItem.h"
#include "game/combat/scenery/AttackableSemiDestructibleScenery.h"
#include "game/enemies/vehicles/AttackableAirVehicle.h"
#include "game/enemies/vehicles/AttackableHoverVehicle.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/InventoryItem.h"
#include "game/mission/score/ScoreDataResults.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/shell/dialogs/UIToasts.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"

namespace achievement_manager {

constexpr std::string_view kPendingKey = "Achievements.PendingOnlineNotifications";
constexpr std::string_view kToast = "UIAchievementNotification";
constexpr std::string_view kChapterStem = "Achievement_CompleteChapter";  // and the chapter's number

constexpr int kGearScoreToReach = 2000;
constexpr int kComboToReach = 8;
constexpr int kBrennetKillsWithoutRelease = 8;
constexpr int kKillsByOneBlast = 10;
constexpr int kStarsToReach = 3;

constexpr std::string_view kHeavyTanks[] = {"UlvekMortarTank", "UlvekBombardTank", "ZovovSiegeTank"};

// The text number has two uses: it ends the ids of the texts and, written with two digits, picks
// the platform's id.
struct Row {
    std::string_view gameID;
    int textNumber;
    int points;
    int count = 0;  // 0: there is nothing to count
};

// The order here is the order in which UnlockFirstLocked works and in which unlocks found together
// are queued. Numbers have gaps, 6 being followed by 8, so they cannot be taken from a row's
// position. The game id is also part of the save key: renaming one makes its saved state read as
// locked.
constexpr Row kTable[] = {
    {"Achievement_KillUlvek1", 1, 5, 250},
    {"Achievement_KillUlvek2", 2, 10, 1000},
    {"Achievement_KillUlvek3", 3, 25, 5000},
    {"Achievement_KillZovov1", 4, 5, 250},
    {"Achievement_KillZovov2", 5, 10, 1000},
    {"Achievement_KillZovov3", 6, 25, 5000},
    {"Achievement_EquipWargear", 8, 5},
    {"Achievement_EquipMasterworkWargear", 9, 15},
    {"Achievement_iLevelCheck", 10, 30},
    {"Achievement_Crafting1", 11, 5},
    {"Achievement_Crafting2", 12, 15, 50},
    {"Achievement_CraftingLucky", 13, 15},
    {"Achievement_ThreeStars", 14, 15},
    {"Achievement_CompletePrologue", 15, 5},
    {"Achievement_CompleteChapter1", 16, 5},
    {"Achievement_CompleteChapter2", 17, 5},
    {"Achievement_CompleteChapter3", 18, 10},
    {"Achievement_CompleteChapter4", 19, 10},
    {"Achievement_CompleteChapter5", 20, 10},
    {"Achievement_CompleteChapter6", 21, 10},
    {"Achievement_CompleteChapter7", 22, 10},
    {"Achievement_CompleteChapter8", 23, 15},
    {"Achievement_CompleteChapter9", 24, 15},
    {"Achievement_CompleteChapter10", 25, 15},
    {"Achievement_CompleteChapter11", 26, 30},
    {"Achievement_Combo1", 28, 5},
    {"Achievement_Combo2", 29, 10, 20},
    {"Achievement_MasterBrennet", 31, 10},
    {"Achievement_MasterScorvaGun", 32, 10, 100},
    {"Achievement_MasterBattleCannon", 33, 10},
    {"Achievement_MasterAutoCannon", 38, 10, 100},
    {"Achievement_Level1", 40, 5},
    {"Achievement_Level2", 41, 5},
    {"Achievement_Level3", 42, 10},
    {"Achievement_Level4", 43, 10},
    {"Achievement_Level5", 44, 15},
    {"Achievement_Level6", 45, 30},
    {"Achievement_Patrol1", 49, 5, 5},
    {"Achievement_Patrol2", 50, 15, 100},
    {"Achievement_PatrolLegendary", 51, 15},
    {"Achievement_Quests1", 52, 5, 10},
    {"Achievement_Quests2", 53, 15, 150},
    {"Achievement_GotGauntlet", 54, 10},
};

struct Mapping {
    // The transparent comparison lets FindMapping search by string_view without building a string.
    std::map<std::string, std::string, std::less<>> AchievementMapping;  // from the game's ids to the platform's
};

int Truncated(double count) { return static_cast<int>(std::clamp(count, 0., static_cast<double>(INT_MAX))); }

// True if the unit is one of the named classes or derives from one.
template <class... Kinds>
bool IsAnyOf(const AttackableObject& unit) {
    return (dynamic_cast<const Kinds*>(&unit) || ...);
}

}  // namespace achievement_manager

void AchievementManager::Describe(Fields<AchievementManager>& f) { f.Base<Component>(); }

AchievementManager& AchievementManager::GetInstance() {
    if (!s_instance) {
        SceneObject& object = SceneObject::Create("[AchievementManager]");
        // s_instance keeps the component's address, so its object has to outlive the scene in
        // which it was first asked for.
        object.KeepAcrossScenes();
        s_instance = &object.Add<AchievementManager>();
    }
    return *s_instance;
}

void AchievementManager::Init() {
    using namespace achievement_manager;
    // Registered on each call, while the achievements are built only into an empty list, so a
    // second Init does not double them or lose progress.
    GameData::GetInstance().RegisterSaveGameHandlers(*this);
    if (!m_achievements.empty()) return;
    for (const Row& row : kTable) {
        std::string id(row.gameID);
        if (row.count > 0)
            Add(std::make_unique<Achievement_Counter>(std::move(id), row.textNumber, row.points, row.count));
        else
            Add(std::make_unique<Achievement_Binary>(std::move(id), row.textNumber, row.points));
        // The number 1 asks for "01", and 54 for "54".
        AddAchievementMapping(row.gameID, ZRGPGServicesManager::ServiceID(fmt::format("{:02}", row.textNumber)));
    }
}

int AchievementManager::Add(std::unique_ptr<Achievement> achievement) {
    // Held by unique_ptr, so an achievement keeps its address as the list grows. The toast queue
    // and m_displayedAchievement point at it and rely on that.
    m_achievements.push_back(std::move(achievement));
    QueueNewUnlocks();
    // The new number of achievements, which is one more than the index of the one just added.
    return static_cast<int>(m_achievements.size());
}

void AchievementManager::ResetAchievements() {
    // The queue and the displayed one go first: they point at achievements that are about to be
    // locked, and one left on display with its shown flag cleared would hold up the next toast.
    m_newlyUnlockedAchievements.clear();
    m_displayedAchievement = nullptr;
    for (const auto& achievement : m_achievements) achievement->Reset();
}

void AchievementManager::Load(const ZRKeyValueStore& store) {
    // Needed before loading, since an achievement's Load does not clear flags left from the game
    // played before.
    ResetAchievements();
    m_pendingOnlineNotifications = store.GetBool(achievement_manager::kPendingKey);
    for (const auto& achievement : m_achievements) achievement->Load(store);
    // An unlock that was saved before its toast had been shown is queued again here.
    QueueNewUnlocks();
}

void AchievementManager::Save(ZRKeyValueStore& store) {
    for (const auto& achievement : m_achievements) achievement->Save(store);
    // Saved so that the attempts to sign in go on after a restart.
    store.SetBool(achievement_manager::kPendingKey, m_pendingOnlineNotifications);
}

Achievement* AchievementManager::GetAchievement(std::string_view gameID) const {
    const auto found =
        std::ranges::find(m_achievements, gameID, [](const auto& a) { return std::string_view(a->GameID()); });
    // Null for an unknown id. Callers here put it straight into a dynamic_cast, which gives null
    // for null and for the wrong kind of achievement, so one test covers both.
    return found == m_achievements.end() ? nullptr : found->get();
}

std::vector<Achievement*> AchievementManager::GetAchievements(std::span<const std::string_view> gameIDs) const {
    std::vector<Achievement*> found;
    // Unknown ids are skipped, so the result can be shorter than the request and its positions
    // need not match.
    for (const std::string_view id : gameIDs)
        if (Achievement* achievement = GetAchievement(id)) found.push_back(achievement);
    return found;
}

bool AchievementManager::CanBeEarned(const Achievement& achievement) {
    using achievement_manager::kChapterStem;
    const std::string_view id = achievement.GameID();
    if (!id.starts_with(kChapterStem)) return true;
    const std::optional<int> chapter = Invariant::ParseInt(id.substr(kChapterStem.size()));
    // With 4 available chapters, "Achievement_CompleteChapter3" gives 3 and can be earned, while 4
    // cannot. OnMissionCompleted stops at the same bound. An ending that is not a number cannot be
    // earned either.
    return chapter && *chapter < GameData::GetInstance().GetNumAvailableChapters();
}

void AchievementManager::UnlockBinaryAchievement(std::string_view gameID) { GetInstance().Unlock(gameID); }

void AchievementManager::IncrementAchievement(std::string_view gameID, int increment) {
    if (auto* counter = dynamic_cast<Achievement_Counter*>(GetInstance().GetAchievement(gameID)))
        counter->Increment(increment);
}

void AchievementManager::UnlockFirstLocked() {
    for (const auto& achievement : m_achievements) {
        auto* binary = dynamic_cast<Achievement_Binary*>(achievement.get());
        // Counters are passed over, as the cast gives null for them. At most one achievement is
        // unlocked by a call.
        if (binary && !binary->IsUnlocked()) return binary->Unlock();
    }
}

void AchievementManager::MarkAllDisplayed() {
    m_newlyUnlockedAchievements.clear();
    // Copies the unlocked flag into the shown one, so achievements that are still locked will get
    // their toast later.
    for (const auto& achievement : m_achievements) achievement->MarkDisplayed();
}

void AchievementManager::Unlock(std::string_view gameID) {
    if (auto* binary = dynamic_cast<Achievement_Binary*>(GetAchievement(gameID))) binary->Unlock();
}

void AchievementManager::ProcessCountAchievements(std::initializer_list<std::string_view> gameIDs) {
    for (const std::string_view id : gameIDs) {
        auto* counter = dynamic_cast<Achievement_Counter*>(GetAchievement(id));
        // Unlocked counters are left alone, which also spares the games service further
        // increments.
        if (counter && !counter->IsUnlocked()) counter->Increment(1);
    }
}

// What happens in play

int AchievementManager::UpdateKillsAchievements(const GameDataStatTracker::Values& stats) {
    double ulvek = 0, zovov = 0;
    for (const auto& [name, count] : stats) {
        // Sorted by a part of the name. One that held both words would count for Ulvek alone,
        // because of the else, and names with neither are ignored.
        if (name.find("Ulvek") != std::string::npos)
            ulvek += count;
        else if (name.find("Zovov") != std::string::npos)
            zovov += count;
    }
    using achievement_manager::Truncated;
    ProcessKillAchievements({"Achievement_KillUlvek1", "Achievement_KillUlvek2", "Achievement_KillUlvek3"},
                            Truncated(ulvek));
    ProcessKillAchievements({"Achievement_KillZovov1", "Achievement_KillZovov2", "Achievement_KillZovov3"},
                            Truncated(zovov));
    // Added before truncating, so fractions are not lost twice: 1.5 and 1.5 give 3, not 2.
    return Truncated(ulvek + zovov);
}

void AchievementManager::ProcessKillAchievements(std::initializer_list<std::string_view> gameIDs, int newCount) {
    if (newCount <= 0) return;
    for (const std::string_view id : gameIDs) {
        auto* counter = dynamic_cast<Achievement_Counter*>(GetAchievement(id));
        // The statistics give a total, the counter wants a step. At 240 of 250, a total of 260
        // makes a step of 20, which Increment cuts to the target and unlocks. The same total again
        // makes a step of 0, which changes and reports nothing.
        if (counter && !counter->IsUnlocked()) counter->Increment(newCount - counter->Counter());
    }
}

void AchievementManager::OnMissionCompleted(EChallengeType type, const ScoreDataResults& results) {
    GameData& data = GameData::GetInstance();
    const GameDataChallenge* challenge = data.GetSelectedChallenge();
    // Stands before the switch because it holds for whichever type was played, and the cases
    // return.
    if (challenge && challenge->GetBestStars() >= achievement_manager::kStarsToReach) Unlock("Achievement_ThreeStars");
    switch (type) {
    case EChallengeType::Patrol:
        ProcessCountAchievements({"Achievement_Patrol1", "Achievement_Patrol2"});
        if (results.m_patrolRank == PatrolRank::Rank5) Unlock("Achievement_PatrolLegendary");
        return;
    case EChallengeType::Story:
        // Goes through the chapters again after each story mission, so one completed earlier is
        // still credited. Unlocking twice does no harm, as Unlock returns at once for an
        // achievement that is open.
        for (int chapter = 1; chapter < data.GetNumAvailableChapters(); ++chapter)
            if (GameDataUnlocking::GetAllChapterLevelsCompleted(chapter, 0))
                Unlock(fmt::format("{}{}", achievement_manager::kChapterStem, chapter));
        return;
    case EChallengeType::Challenge:
    case EChallengeType::Periodic: return;
    }
}

void AchievementManager::OnAttackableKilled(const AttackInfo* attack, const AttackableObject& unit) {
    using namespace achievement_manager;
    // A kill without attack details, or by someone other than the player, counts for nothing here.
    if (!attack || attack->Source != AttackSource::Player) return;
    // The list is tested first, so a unit named in it does not count for the auto cannon, whatever
    // its class.
    if (std::ranges::count(kHeavyTanks, unit.ScoreDefID)) {
        if (attack->Type == AttackType::ScorvaGun) ProcessCountAchievements({"Achievement_MasterScorvaGun"});
    } else if (attack->Type == AttackType::AutoCannon && IsAnyOf<AttackableAirVehicle, AttackableHoverVehicle>(unit)) {
        ProcessCountAchievements({"Achievement_MasterAutoCannon"});
    }
    // Not an else: a Brennet kill is judged on its own, for heavy tanks too. The tracker is asked
    // only for this attack type, and a blow that destroys scenery cannot complete the feat,
    // however many kills it holds.
    if (attack->Type == AttackType::Brennet &&
        Analytics::GetStatsTracker().GetBrennetKillsWithoutRelease() >= kBrennetKillsWithoutRelease &&
        !IsAnyOf<AttackableSemiDestructibleScenery, AttackableSceneryItem>(unit))
        Unlock("Achievement_MasterBrennet");
}

void AchievementManager::OnBattleCannonBlastKills(int kills) {
    if (kills >= achievement_manager::kKillsByOneBlast) Unlock("Achievement_MasterBattleCannon");
}

void AchievementManager::OnCombo(int multiplier) {
    if (multiplier >= achievement_manager::kComboToReach) Unlock("Achievement_Combo1");
}

void AchievementManager::OnMassacre() { ProcessCountAchievements({"Achievement_Combo2"}); }

// Only the highest that was reached: whoever skips a band has not earned it.
void AchievementManager::OnNewLevelReached(int level) {
    constexpr int kBands[] = {5, 10, 20, 30, 40, 50};
    // The bands rise, so the number of bands reached is also the number of the highest one. Level
    // 25 passes 5, 10 and 20, giving 3 and Achievement_Level3; level 4 passes none and unlocks
    // nothing.
    const auto reached = std::ranges::count_if(kBands, [level](int band) { return level >= band; });
    if (reached > 0) Unlock(fmt::format("Achievement_Level{}", reached));
}

void AchievementManager::OnPrologueCompleted() { Unlock("Achievement_CompletePrologue"); }

void AchievementManager::OnItemEquipped(const InventoryItem& item) {
    Unlock("Achievement_EquipWargear");
    if (item.GetQuality() > ItemQuality::Superior) Unlock("Achievement_EquipMasterworkWargear");
    // Read from the player's data at this moment, so the item counts towards the score only if
    // that data was updated before the call.
    if (GameData::GetInstance().GetPlayerData().GetGearScore() >= achievement_manager::kGearScoreToReach)
        Unlock("Achievement_iLevelCheck");
    if (item.GetSubType() == ItemSubType::PowerFist) Unlock("Achievement_GotGauntlet");
}

void AchievementManager::OnItemCrafted(bool higherQualityThanExpected) {
    Unlock("Achievement_Crafting1");
    ProcessCountAchievements({"Achievement_Crafting2"});
    if (higherQualityThanExpected) Unlock("Achievement_CraftingLucky");
}

void AchievementManager::OnQuestCompleted() {
    ProcessCountAchievements({"Achievement_Quests1", "Achievement_Quests2"});
}

// Toasts

void AchievementManager::OnFrame(float dt) {
    // The order lets one toast follow another in the same frame: new unlocks are queued, a
    // finished one makes room, and then the next is shown.
    QueueNewUnlocks();
    if (m_displayedAchievement && m_displayedAchievement->HasUnlockBeenDisplayed()) {
        // The shown flags are part of the saved game. Saving waits for the last toast in the
        // queue, so a row of unlocks asks for one save and not one for each.
        if (m_newlyUnlockedAchievements.empty()) GameData::GetInstance().RequestSaveGame();
        m_displayedAchievement = nullptr;
    }
    if (!m_displayedAchievement && !m_newlyUnlockedAchievements.empty()) ShowNextUnlock();
    RetryAuthentication(dt);
}

void AchievementManager::QueueNewUnlocks() {
    // Looked for in every frame, so whoever unlocks an achievement need not tell the manager. The
    // displayed and the already queued ones are left out, or the same unlock would be queued again
    // while its shown flag is still false.
    for (const auto& achievement : m_achievements)
        if (achievement->IsUnlocked() && !achievement->HasUnlockBeenDisplayed() &&
            achievement.get() != m_displayedAchievement &&
            std::ranges::find(m_newlyUnlockedAchievements, achievement.get()) == m_newlyUnlockedAchievements.end())
            m_newlyUnlockedAchievements.push_back(achievement.get());
}

void AchievementManager::ShowNextUnlock() {
    // The unlock stays at the front of the queue, and the next frame tries again. The same holds
    // if no toast is listed.
    if (!ZRUINotificationManager::MayOpenToast()) return;  // it is reported below, when the player is told, not sooner
    ZRUINotification* toast = ZRUINotificationManager::GetListedNotification(achievement_manager::kToast);
    if (!toast) return;
    // The reference outlives the pop, since the queue holds just a pointer and m_achievements owns
    // the object.
    Achievement& unlocked = *m_newlyUnlockedAchievements.front();
    m_newlyUnlockedAchievements.pop_front();
    m_displayedAchievement = &unlocked;
    const ZRGPGServicesManager& service = ZRGPGServicesManager::GetInstance();
    // The game's own toast is left out only when the service shows unlocks itself, the player is
    // signed in and there is a connection. If one of these fails, it is queued. The event below is
    // recorded either way.
    if (!service.ShowsUnlocks() || !service.IsAuthenticated() || !ZRInternet::IsConnected())
        ZRUINotificationManager::QueueEntry(std::make_unique<UIAchievementNotificationData>(toast, unlocked));
    Analytics::GetCastedInstance().RecordEvent_Achievement(GameText::Get(unlocked.Name()), unlocked.GameID());
}

// The platform's games service

void AchievementManager::AddAchievementMapping(std::string_view gameID, std::string platformID) {
    // The first id given for an achievement stays: try_emplace leaves an existing entry as it is.
    PerRun<achievement_manager::Mapping>().AchievementMapping.try_emplace(std::string(gameID), std::move(platformID));
}

const std::string* AchievementManager::FindMapping(std::string_view gameID) {
    const auto& mapping = PerRun<achievement_manager::Mapping>().AchievementMapping;
    const auto found = mapping.find(gameID);
    // Points into the map, whose entries do not move when others are added. Null means that the
    // platform has no id for this achievement.
    return found == mapping.end() ? nullptr : &found->second;
}

void AchievementManager::ShowAchievements() { ZRGPGServicesManager::GetInstance().ShowAchievements(); }

void AchievementManager::RetryAuthentication(float dt) {
    ZRGPGServicesManager& service = ZRGPGServicesManager::GetInstance();
    // Signing in again makes sense only if something waits to be told, the service is ready,
    // nobody is signed in and there is a connection. Time spent otherwise does not count towards
    // the next attempt.
    if (!m_pendingOnlineNotifications || !service.IsInitialized() || service.IsAuthenticated() ||
        !ZRInternet::IsConnected())
        return;
    m_timerRetryAuthentication += dt;
    if (m_timerRetryAuthentication <= TIME_RETRY_AUTHENTICATION) return;
    // Set to zero before the attempt, so a failed one is followed by another whole period of
    // waiting.
    m_timerRetryAuthentication = 0;
    service.Authenticate(false);
}

void AchievementManager::SynchroniseOnlineIfRequired() {
    if (!m_syncRequired || !ZRInternet::IsConnected() || !ZRGPGServicesManager::GetInstance().IsAuthenticated()) return;
    // A full round reports achievements without a change of their own too. The mark for it is
    // taken back afterwards, so later rounds tell just what has changed.
    SynchroniseOnline(m_fullSyncRequired);
    m_fullSyncRequired = false;
}

void AchievementManager::SynchroniseOnline(bool full) {
    // Cleared before the reports, not after: one that finds the connection gone sets the mark
    // again, and clearing it last would lose that.
    m_pendingOnlineNotifications = false;
    for (const auto& achievement : m_achievements) achievement->ReportUnlockedAchievementOnline(full);
}
