#pragma once

#include <string_view>

#include "engine/core/Service.h"

// The platform's leaderboards, while a subclass is kept alive.
class ZRLeaderboards : public Service<ZRLeaderboards> {
public:
    static ZRLeaderboards* GetInstance() { return Exists() ? &Instance() : nullptr; }
    virtual ~ZRLeaderboards() = default;

    virtual void SubmitScore(std::string_view leaderboardID, int score) = 0;
    virtual void ShowLeaderboards() = 0;
};
