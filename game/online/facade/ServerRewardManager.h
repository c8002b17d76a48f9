#pragma once

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/online/calls/NRewardsData.h"

// Hands out what the server has put aside for the player, one reward at a time. A reward that was accepted is
// remembered in the saved game until the server has deleted it, so that it is not given twice.
class ServerRewardManager final : public ISaveGameHandler {
public:
    static ServerRewardManager& GetInstance();  // one of the records of the saved game

    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    void RefreshServerRewards();
    void OnNRewardsPendingAvailable(const std::vector<NRewardsData>& rewards);  // an empty list changes nothing
    int GetPendingRewardDataCount() const { return static_cast<int>(m_pendingRewardList.size()); }
    bool BusyRemovingRewards() const { return m_busyRemovingRewards; }
    bool BusyAwardingRewards() const { return m_busyAwardingRewards; }
    void StartRewardingProcessNextPendingAward();

    // What the dialog calls once its reward has been accepted.
    void FlagCurrentRewardAsUnconfirmedClaimed();
    void FlagCurrentRewardAsConfirmedClaimed();
    void TryRemovingPendingRewards(const NRewardsData& reward);
    void FinishRewardingProcessNextPendingAward();

    std::optional<NRewardsData> PeekNextPendingRewardData() const;
    std::optional<NRewardsData> GetPendingRewardData(std::string_view uid) const;
    bool RemovePendingRewardData(const NRewardsData& reward) { return RemovePendingRewardData(reward.ServerRewardUID); }
    bool RemovePendingRewardData(std::string_view uid);
    const NRewardsData& GetCurrentlyPendingRewardBeingCollected() const { return m_currentPendingRewardBeingCollected; }

    // A seed of -1 is replaced by a random one for each id.
    static RewardList GetAllRewardInstancesForReward(const NRewardsData& reward, int seed);
    static RewardList GetRewardInstanceForRewardID(const std::string& rewardID, int seed);

    NRewardsData m_currentPendingRewardBeingCollected;  // the one in the dialog

private:
    bool WasClaimed(const std::string& uid) const;
    void ConfirmDeletion(const std::string& uid);
    void ForgetDeleted(const std::set<std::string>& claims, const std::vector<NRewardsData>& listed);

    std::set<std::string> m_claimed;         // and not known to be deleted; the saved game keeps them
    std::set<std::string> m_awardedThisRun;  // whichever saved game is loaded over this one
    std::vector<NRewardsData> m_pendingRewardList;
    bool m_busyRemovingRewards = false;
    bool m_busyAwardingRewards = false;
};
