#pragma once

#include <functional>

#include "engine/core/Service.h"

struct AS_IAPItem;

// Leads the player through a purchase in the platform's store. A platform that has one keeps a subclass alive.
class UIPurchaseHelper : public Service<UIPurchaseHelper> {
public:
    using PurchaseFlowCompletedFunc = std::function<void()>;
    using PurchaseFlowAcknowledgedFunc = std::function<void()>;

    static UIPurchaseHelper* GetInstance() { return Exists() ? &Instance() : nullptr; }
    virtual ~UIPurchaseHelper() = default;

    virtual void StartPurchase(const AS_IAPItem& product) = 0;
    virtual void StartRestorePurchases() = 0;
    virtual void StartAutomaticRestorePurchases() {}

    bool m_bRestoreInProgress = false;
};
