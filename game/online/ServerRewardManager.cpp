#include "game/online/ServerRewardManager.h"

#include "engine/core/SharedRandom.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/RewardSystem.h"

RewardList ServerRewardManager::GetAllRewardInstancesForReward(const NRewardsData& reward, int seed) {
    RewardList all;
    for (const std::string& id : reward.RewardIDs)
        for (RewardPtr& instance : GetRewardInstanceForRewardID(id, seed)) all.push_back(std::move(instance));
    return all;
}

RewardList ServerRewardManager::GetRewardInstanceForRewardID(const std::string& rewardID, int seed) {
    constexpr int kSeedRange = 100'000;
    if (seed == -1) seed = SharedRandom::Range(-kSeedRange, kSeedRange);
    return GameData::GetInstance().GetRewardSystem().CreateAllRewardInstances(rewardID, seed);
}
