#pragma once

#include "engine/core/Service.h"
#include "game/foundation/runtime/ZRInternet.h"

// Hands out the reward of each day, while a subclass is kept alive. It fills and queues UIDialog_DailyRewards.
class ZRDailyRewardsManager : public Service<ZRDailyRewardsManager> {
public:
    static ZRDailyRewardsManager* GetInstance() { return Exists() ? &Instance() : nullptr; }
    virtual ~ZRDailyRewardsManager() = default;

    virtual void OnLoadNewSaveGame() {}
    virtual void OnHitTriggerPoint() {}
    virtual int GetNumAvailableDailyRewards() const { return 0; }
    virtual void ToggleDebugUI() {}
    virtual bool IsInternetConnected() const { return ZRInternet::IsConnected(); }

    // The dialog's buttons.
    virtual void UserPressed_Claim(float /*secondsToWait*/) {}
    virtual void UserPressed_NotNow() {}
    virtual void UserPressed_Never() {}
    virtual void UserPressed_Connect() {}
    virtual void RequestReshowDialogImmediately() {}
};
