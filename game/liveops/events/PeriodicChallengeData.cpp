#include "game/liveops/events/PeriodicChallengeData.h"

#include <cmath>

#include "game/foundation/text/GameText.h"

std::string PeriodicChallengeRewards::GetTopPlayersString(StringType type, int tier) const {
    if (tier < 0 || tier >= std::ssize(Tiers)) return "";
    constexpr float kEverybody = 100;  // per cent
    const float bound = Tiers[tier];
    const float amount = std::abs(bound);
    switch (type) {
        case StringType::TopX:
            if (bound < 0) return GameText::Format("STR_TOP_X_PLAYERS_SHORT", amount);
            return bound < kEverybody ? GameText::Format("STR_TOP_X_PERCENTAGE", amount) : "";
        case StringType::TopXPlayers:
            if (bound < 0) return GameText::Format("STR_TOP_X_PLAYERS", amount);
            return bound < kEverybody ? GameText::Format("STR_TOP_X_PERCENTAGE", amount) : "";
        case StringType::TopNPlayersWin:
            return GameText::Format(bound < 0 ? "STR_EVENT_TOP_X_PLAYERS_WIN" : "STR_EVENT_TOP_XPC_PLAYERS_WIN",
                                    amount);
    }
    return "";
}
