#pragma once

#include <string>
#include <string_view>

#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataTimer.h"

class GameDataPatrolEnvironment;

// A slot of the patrol chapter, whose mission is made from a seed. It is empty until Refresh gives it a patrol; passing
// that empties it again, and it must recharge before the next.
class GameDataPatrol final : public GameDataChallenge {
public:
    enum class EPatrolLockedReason { None, CampaignProgression_1, CampaignProgression_2, VIPLevel2, VIPLevel3 };

    // Masks that disguise the numbers in a patrol's name, from which a developer can make the same patrol again.
    static constexpr int PatrolSeedKey = 0x2C97B;
    static constexpr int PatrolProgressionLvlKey = 0x2B;

    GameDataPatrol(GameDataLevel& level, pugi::xml_node element);
    std::shared_ptr<RewardInstance> GetBonusItem() const override;
    void Load(const ZRKeyValueStore& store, const std::string& prefix) override;
    void Save(ZRKeyValueStore& store, const std::string& prefix) override;

    bool NeedsRefresh() const { return HasRecharged() && m_patrol.environmentSelector == kNoEnvironment; }
    void Refresh();
    void SetAppropriateEnemyLevel();  // unless it is set
    void IncreaseAttemptCount();
    void UpdatePatrolResult(bool passed);
    void ForceRescan() { RegeneratePatrolData(); }
    void RechargeInstantly();

    bool HasRecharged() const { return !m_patrol.rechargeTimer.IsActive(); }
    TimeSpan GetRechargeTimeRemaining() const { return m_patrol.rechargeTimer.GetTimeRemaining(); }
    GameDataPatrolEnvironment* GetPatrolEnvironment() const;
    int GetSeed() const { return m_patrol.seed; }
    bool IsInitialPatrol() const { return m_patrol.initialPatrol; }  // one of the first, easier ones
    int GetAttemptCount() const { return m_patrol.attemptCount; }
    int GetThreatLevel(bool recalcPlayerStats) const;
    std::string GetThreatString(bool recalcPlayerStats) const;  // a text id
    std::string GetObfuscatedName() const;

    void SetLockedReason(EPatrolLockedReason reason) { m_lockedReason = reason; }
    EPatrolLockedReason GetLockedReason() const { return m_lockedReason; }
    void SetMissionId(std::string slotID) { m_missionSlotID = std::move(slotID); }

    // For developers: a patrol made as if the player had come as far as that level.
    void SetDebugPatrolValues(int overrideSeed, std::string_view env, std::string debugProgressionMaxlevel);
    bool GetIsDebugPatrol() const { return m_patrol.debugPatrol; }
    const std::string& GetDebugProgressionMaxLevel() const { return m_patrol.debugProgressionMaxLevel; }

private:
    void VisitKeys(const auto& visit);

    static constexpr int kNoEnvironment = -1;
    static constexpr int kUndecided = 0;  // as the enemy level

    // What a load forgets.
    struct Patrol {
        GameDataTimer rechargeTimer;
        int seed = 0;
        int environmentSelector = kNoEnvironment;
        bool initialPatrol = false;
        int attemptCount = 0;
        bool debugPatrol = false;
        std::string debugProgressionMaxLevel;
    };

    bool BecomeInitialPatrolIfDue();
    int CalcEnemyLevel() const;
    void ApplyEnvironment();
    void RegeneratePatrolData();
    void ScheduleRechargeNotification() const;

    Patrol m_patrol;
    EPatrolLockedReason m_lockedReason = EPatrolLockedReason::None;
    std::string m_missionSlotID;  // addresses its notification
};
