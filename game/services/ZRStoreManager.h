#pragma once

#include "engine/core/PerRun.h"

// The platform's store, as far as the monthly pass goes. Without a store nobody has one.
class ZRStoreManager {
public:
    static bool IsSubscriptionValid() { return PerRun<ZRStoreManager>().m_subscriptionValid; }
    static void SetSubscriptionValid(bool valid) { PerRun<ZRStoreManager>().m_subscriptionValid = valid; }

private:
    bool m_subscriptionValid = false;
};
