#pragma once

#include <string_view>

#include "engine/scene/Component.h"

enum class LeaderboardView { Friends, Global, MyScore, Default };

// The best scores in something, one row for each pilot. Without a server it shows what its scene has put there.
class LeaderboardPanel final : public Component {
public:
    static void Describe(Fields<LeaderboardPanel>& f);

    void Reset() {}
    void Refresh(std::string_view /*leaderboardID*/, std::string_view /*partitionName*/,
                 std::string_view /*partitionKey*/, LeaderboardView, bool /*requestDataNow*/) {}
    void ProcessKnightProfileRequests() {}
};
