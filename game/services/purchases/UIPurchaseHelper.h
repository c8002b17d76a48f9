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

    // For the next purchase, whichever way it is paid.
    static void PushPostPurchaseAction(PurchaseFlowCompletedFunc completed, PurchaseFlowAcknowledgedFunc acknowledged) {
        if (Exists()) Instance().PushAction(std::move(completed), std::move(acknowledged));
    }
    static void ClearPostPurchaseActionStack() {
        if (Exists()) Instance().ClearActions();
    }

    bool m_bRestoreInProgress = false;

protected:
    virtual void PushAction(PurchaseFlowCompletedFunc, PurchaseFlowAcknowledgedFunc) {}
    virtual void ClearActions() {}
};
