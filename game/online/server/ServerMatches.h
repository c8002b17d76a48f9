#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/data/DateTime.h"
#include "game/online/calls/MultiplayerReplies.h"

struct ServerAccount;
struct ServerRival;

// The matches of the season: whom the player may fight, and for how many rank points.
class ServerMatches {
public:
    struct Opponent {
        const ServerRival* rival = nullptr;
        EDifficulty difficulty = EDifficulty::Medium;
        int points = 0;
        int tier = 1;
        int pointsWon = 0;
        int pointsLost = 0;
    };

    struct Result {
        std::string error;  // why it does not count, or empty
        int points = 0;
        int change = 0;
        int tier = 0;
        int medals = 0;
    };

    // One of these is drawn: the nearest in level, and then in wargear.
    static std::vector<const ServerRival*> Candidates(EDifficulty difficulty, const MultiplayerOpponentQuery& query);
    // Three. A known id comes back, any other one is replaced by a rival of the difficulty at its place.
    static std::vector<Opponent> Offer(ServerAccount& player, MultiplayerOpponentQuery query, DateTime now);
    static void Start(ServerAccount& player, std::string_view opponentID, DateTime now);
    static Result Stop(ServerAccount& player, std::string_view opponentID, bool won, DateTime now);
};
