#pragma once

#include "engine/core/Service.h"

// Hands out what the server has put aside for the player, while a subclass is kept alive.
class ServerRewardManager : public Service<ServerRewardManager> {
public:
    static ServerRewardManager* GetInstance() { return Exists() ? &Instance() : nullptr; }
    virtual ~ServerRewardManager() = default;

    virtual void RefreshServerRewards() = 0;
    virtual bool HasPendingRewardData() const = 0;
    virtual bool IsAwardingOrRemovingRewards() const = 0;
    virtual void StartRewardingProcessNextPendingAward() = 0;
};
