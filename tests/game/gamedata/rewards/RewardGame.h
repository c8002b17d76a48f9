/*
 * Adds to the test game what reward tests need: reward data of their own, and short ways to make,
 * read and open rewards.
 */
#pragma once

#include <string>

#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "tests/support/TestGame.h"

struct RewardGame : TestGame {
    // In place of the game's own; before the hub is first asked for.
    void UseRewards(const std::string& xml) {
        world.AddFile("data/RewardSystem.xml", "<RewardSystem>" + xml + "</RewardSystem>");
    }

    static RewardSystem& Rewards() { return Hub().GetRewardSystem(); }
    static RewardPtr Make(std::string set, int idx = 0, int level = 1, int seed = 1) {
        return std::make_shared<RewardInstance>(std::move(set), idx, level, seed);
    }
    // Only for currency rewards; the data pointer is used unchecked.
    static int AmountOf(const RewardPtr& reward) {
        return reward->GetInstanceData<RewardInstanceDataCurrency>()->m_count;
    }
    static float WeightOf(std::string_view set, int idx) {
        return Rewards().GetRewardSet(set)->GetRewardDef(idx)->GetWeight();
    }
    static void OpenAllPending() {
        // Goes through a copy, because opening a reward takes it off the pending list.
        for (const RewardPtr& reward : RewardList(Rewards().GetPendingRewards())) Rewards().OpenPendingReward(reward);
    }
};
