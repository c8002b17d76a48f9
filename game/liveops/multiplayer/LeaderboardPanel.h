#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/online/calls/LeaderboardReplies.h"

// The best scores in something, one row for each pilot: those around the player's own, those of friends, or the very
// best. The screen that holds it asks for rows, and hands it its frames.
class LeaderboardPanel final : public Component {
public:
    static void Describe(Fields<LeaderboardPanel>& f);

    // The Default view is the one that was shown last.
    void Refresh(std::string_view leaderboardID, std::string_view partitionName, std::string_view partitionKey,
                 LeaderboardView view, bool requestDataNow);
    void RefreshView(LeaderboardView view);
    void SwitchView(const std::string& viewName);  // the tabs'
    void Reset();
    void OnLeaderboardDataRecieved(const std::vector<LeaderboardUser>& users);
    void OnEntryTapped(const std::string& playerID);
    void ProcessKnightProfileRequests();  // every frame
};
