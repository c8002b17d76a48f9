#pragma once

#include <string>
#include <vector>
#include "engine/core/PerRun.h"

// The platform's store, as far as the monthly pass goes. Without a store nobody has one.
class ZRStoreManager {
public:
    static bool IsSubscriptionValid() { return PerRun<ZRStoreManager>().m_subscriptionValid; }
    static void SetSubscriptionValid(bool valid) { PerRun<ZRStoreManager>().m_subscriptionValid = valid; }
    static void RefreshStoreReceipt() {}
    static void SaveRewardsData() {}  // those below
    static std::vector<std::string>& PendingLocalRewards() { return PerRun<ZRStoreManager>().m_pendingLocalRewards; }

private:
    bool m_subscriptionValid = false;
    std::vector<std::string> m_pendingLocalRewards;  // reward sets of the pass that are still to be claimed
};
