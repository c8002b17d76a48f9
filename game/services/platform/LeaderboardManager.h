#pragma once

#include <cstdint>
#include <string_view>

#include "engine/scene/Component.h"

// The leaderboards of the platform's games service, by the game's own names. A score counts only while the player is
// signed in there.
class LeaderboardManager final : public Component {
public:
    enum class ETimeScope { Today, Week, AllTime };

    static void Describe(Fields<LeaderboardManager>& f);
    static LeaderboardManager& GetInstance();  // the first call makes it
    void Init();

    static void ShowLeaderboards();
    static void ShowLeaderboard(std::string_view leaderboard, ETimeScope timeScope);  // the service has its own choice
    static void SubmitKills();                                                        // of all missions
    static void SubmitScore(std::string_view leaderboard, int score);
    static void SubmitScore(std::string_view leaderboard, int64_t score);
    static void SubmitScore(std::string_view leaderboard, float score);  // to the hundredth

private:
    static inline Ref<LeaderboardManager> s_instance;
};
