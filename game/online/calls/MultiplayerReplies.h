#pragma once

#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "engine/core/EnumNames.h"

class KnightState;

// What the game and its server tell each other about multiplayer.

enum class EDifficulty { Unknown, Easy, Medium, Hard };
ENUM_NAMES(EDifficulty, Unknown, Easy, Medium, Hard);

// Somebody whom the player may fight.
struct MultiplayerOpponentData {
    void UpdateKnightState(std::shared_ptr<KnightState> state);  // which also tells name, level and wargear
    const std::shared_ptr<KnightState>& GetOpponentKnightState() const { return m_knightState; }
    bool HasValidKnightState() const { return m_knightState && LevelMatchedWithMatchmaking; }

    std::string GSPlayerID;
    std::string KnightName;  // as its owner typed it
    int KnightLevel = 1;
    int WargearRating = 1;
    int RankPoints = 1;
    int Rank = 1;
    int RankpointWin = 0;   // what the player gains by a win
    int RankpointLoss = 0;  // and by a defeat: a negative number
    EDifficulty Difficulty = EDifficulty::Unknown;
    bool LevelMatchedWithMatchmaking = false;    // the knight is of the level for which the server chose it
    std::shared_ptr<KnightState> m_knightState;  // may be none
};

// The order of a list: the most to win first, then the best equipped.
struct MultiplayerOpponentDifficultyComparer {
    bool operator()(const MultiplayerOpponentData& a, const MultiplayerOpponentData& b) const {
        return std::tie(a.RankpointWin, a.WargearRating) > std::tie(b.RankpointWin, b.WargearRating);
    }
};

using MultiplayerOpponentList = std::vector<std::shared_ptr<MultiplayerOpponentData>>;

struct MultiplayerOpponentQuery {
    std::vector<std::string> specificIDs;   // empty: any
    std::vector<std::string> difficulties;  // of those, in lower case
    int playerLevel = 0;
    int playerWargearScore = 0;
    int compatibleProfileVersion = 0;
    std::vector<std::string> idsNotInList;
};

struct MultiplayerMatchStart {
    MultiplayerOpponentData opponent;
    int playerKnightLevel = 0;
    int playerWargearScore = 0;
    int playerProfileVersion = 0;
    std::string playerKnightName;
    int seasonIndex = 0;
    std::string leaderboardPartitionID;
};

struct MultiplayerRankPointsChangeData {
    int Rank = 0;
    int NewRankPoints = 0;
    int RankPointDifferenceFromOld = 0;
    int ValourMedalsEarnedForMatch = 0;
};

struct MultiplayerMatchLog {
    bool MatchVictory = false;
    int RankPointsChange = 0;
    std::string OpponentID;
    std::string OpponentName;
    int OpponentLevel = 1;
    int OpponentMPRankPoints = 0;
    int opponentGearScore = 0;
};
