#pragma once

#include <string>

#include "engine/core/Service.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/online/calls/NRewardsData.h"

// Hands out what the server has put aside for the player, while a subclass is kept alive. A reward that was accepted is
// remembered in the saved game until the server has deleted it, so that it is not given twice.
class ServerRewardManager : public Service<ServerRewardManager> {
public:
    static ServerRewardManager* GetInstance() { return Exists() ? &Instance() : nullptr; }
    virtual ~ServerRewardManager() = default;

    virtual void RefreshServerRewards() = 0;
    virtual bool HasPendingRewardData() const = 0;
    virtual bool IsAwardingOrRemovingRewards() const = 0;
    virtual void StartRewardingProcessNextPendingAward() = 0;

    // What the dialog calls once its reward has been accepted.
    virtual void FlagCurrentRewardAsUnconfirmedClaimed() {}
    virtual void TryRemovingPendingRewards(const NRewardsData& /*claimed*/) {}
    virtual void FinishRewardingProcessNextPendingAward() {}

    // A seed of -1 is replaced by a random one for each id.
    static RewardList GetAllRewardInstancesForReward(const NRewardsData& reward, int seed);
    static RewardList GetRewardInstanceForRewardID(const std::string& rewardID, int seed);

    NRewardsData m_currentPendingRewardBeingCollected;  // the one in the dialog
};
