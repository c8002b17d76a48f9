#pragma once

#include <deque>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/services/platform/Achievement.h"

class AttackableObject;
class InventoryItem;
enum class EChallengeType;
struct AttackInfo;
struct ScoreDataResults;

// The player's achievements. Play tells it what happened; it unlocks them, raises a toast for each, keeps them in the
// saved game and tells the platform's games service.
class AchievementManager final : public Component, public ISaveGameHandler {
public:
    static constexpr float TIME_RETRY_AUTHENTICATION = 10;  // seconds
    static inline const ZRModuleLog s_Log{"AchievementManager"};

    static void Describe(Fields<AchievementManager>& f);
    static AchievementManager& GetInstance();  // the first call makes it

    void Init();  // builds the table, and joins the saved game
    int Add(std::unique_ptr<Achievement> achievement);
    void ResetAchievements();
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    const std::vector<std::unique_ptr<Achievement>>& Achievements() const { return m_achievements; }
    Achievement* GetAchievement(std::string_view gameID) const;
    std::vector<Achievement*> GetAchievements(std::span<const std::string_view> gameIDs) const;  // those that exist
    static bool CanBeEarned(const Achievement& achievement);  // not those of chapters that are yet to come
    Achievement* GetDisplayedAchievementUnlock() const { return m_displayedAchievement; }

    static void UnlockBinaryAchievement(std::string_view gameID);
    static void IncrementAchievement(std::string_view gameID, int increment);
    void UnlockFirstLocked();  // for developers, as is the next
    void MarkAllDisplayed();   // those that are unlocked, without a toast

    // What happens in play.
    int UpdateKillsAchievements(const GameDataStatTracker::Values& stats);  // gives the kills in all
    void OnMissionCompleted(EChallengeType type, const ScoreDataResults& results);
    void OnAttackableKilled(const AttackInfo* attack, const AttackableObject& unit);
    void OnAttackableReceiveDamage(const AttackInfo&, const AttackableObject&) {}
    void OnBattleCannonBlastKills(int kills);
    void OnCombo(int multiplier);
    void OnMassacre();
    void OnNewLevelReached(int level);
    void OnPrologueCompleted();
    void OnItemEquipped(const InventoryItem& item);
    void OnItemCrafted(bool higherQualityThanExpected);
    void OnQuestCompleted();

    // The platform's games service, which has ids of its own.
    static void AddAchievementMapping(std::string_view gameID, std::string platformID);
    static const std::string* FindMapping(std::string_view gameID);
    static void ShowAchievements();
    bool PendingOnlineNotifications() const { return m_pendingOnlineNotifications; }
    void SetPendingOnlineNotifications(bool pending) { m_pendingOnlineNotifications = pending; }
    void FlagSynchronisationRequired() { m_syncRequired = true; }
    void SynchroniseOnlineIfRequired();
    void SynchroniseOnline(bool full);

    void OnFrame(float dt) override;

private:
    // A melee enemy that the thermal cannon may have killed. No achievement asks for it.
    class ThermalCannonKillProgress {
    public:
        explicit ThermalCannonKillProgress(AttackableObject* enemy) : m_meleeEnemy(enemy) {}
        AttackableObject* GetMeleeEnemy() const { return m_meleeEnemy; }
        bool IsValidKill() const { return m_validKill; }
        void SetValidKill(bool valid) { m_validKill = valid; }

    private:
        AttackableObject* m_meleeEnemy = nullptr;
        bool m_validKill = true;
    };

    void Unlock(std::string_view gameID);
    void ProcessCountAchievements(
        std::initializer_list<std::string_view> gameIDs);  // each that is still locked, by one
    void ProcessKillAchievements(std::initializer_list<std::string_view> gameIDs, int newCount);
    void QueueNewUnlocks();
    void ShowNextUnlock();
    void RetryAuthentication(float dt);

    static inline Ref<AchievementManager> s_instance;

    std::vector<std::unique_ptr<Achievement>> m_achievements;
    std::deque<Achievement*> m_newlyUnlockedAchievements;
    Achievement* m_displayedAchievement = nullptr;
    bool m_pendingOnlineNotifications = false;
    bool m_syncRequired = true;
    bool m_fullSyncRequired = true;
    float m_timerRetryAuthentication = 0;  // seconds
};
