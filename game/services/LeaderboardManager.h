#pragma once

#include <string_view>

// The platform's leaderboards. Without a games service a score goes nowhere.
class LeaderboardManager {
public:
    static void SubmitScore(std::string_view /*leaderboard*/, int /*score*/) {}
};
