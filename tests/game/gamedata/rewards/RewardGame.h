#pragma once

#include <string>
#include <vector>

#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/services/ZRNotifications.h"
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
    static int AmountOf(const RewardPtr& reward) {
        return reward->GetInstanceData<RewardInstanceDataCurrency>()->m_count;
    }
    static float WeightOf(std::string_view set, int idx) {
        return Rewards().GetRewardSet(set)->GetRewardDef(idx)->GetWeight();
    }
    static void OpenAllPending() {
        for (const RewardPtr& reward : RewardList(Rewards().GetPendingRewards())) Rewards().OpenPendingReward(reward);
    }
};

// A device that keeps its pending notifications.
struct PendingNotices : ZRNotifications {
    struct Notice {
        Info info;
        DateTime fireTime;
    };

    bool IsRegisteredForRemoteNotifications() const override { return true; }
    void CreateNotification(std::string_view, std::string_view, std::string_view, std::string_view, DateTime fireTime,
                            const Info& info, std::string_view) override {
        notices.push_back({info, fireTime});
    }
    void CancelNotification(std::string_view key, std::string_view value) override {
        std::erase_if(notices, [&](const Notice& notice) {
            const auto found = notice.info.find(std::string(key));
            return found != notice.info.end() && (value.empty() || found->second == value);
        });
    }

    std::vector<Notice> notices;
};
