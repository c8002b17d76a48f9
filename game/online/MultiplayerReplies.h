/*
 * Holds the plain data that passes between the game and its server around a multiplayer match: the
 * query for opponents, the opponents found, the start of a match, its result and its log. Apart
 * from two small methods these are bare values, which start at zero, empty or Unknown until
 * somebody fills them in.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"

class KnightState;

// What the game and its server tell each other about multiplayer.

enum class MultiplayerDifficulty { Unknown, Easy, Medium, Hard };
ENUM_NAMES(MultiplayerDifficulty, Unknown, Easy, Medium, Hard);

struct MultiplayerOpponentData {
    // Having a state is not enough: the opponent's level must also have been matched, and that
    // flag starts as false.
    bool HasValidKnightState() const { return knightState && LevelMatchedWithMatchmaking; }

    std::string GSPlayerID;
    std::string KnightName;  // as its owner typed it
    int KnightLevel = 0;
    int WargearRating = 0;
    int RankPoints = 0;
    MultiplayerDifficulty Difficulty = MultiplayerDifficulty::Unknown;
    bool LevelMatchedWithMatchmaking = false;
    std::shared_ptr<KnightState> knightState;
};

using MultiplayerOpponentList = std::vector<std::shared_ptr<MultiplayerOpponentData>>;

struct MultiplayerOpponentQuery {
    std::vector<std::string> specificIDs;   // empty: any
    // The enum's own names begin with a capital, so Easy has to go in as "easy".
    std::vector<std::string> difficulties;  // of those, in lower case
    int playerLevel = 0;
    int playerWargearScore = 0;
    int compatibleProfileVersion = 0;
    std::vector<std::string> idsNotInList;
};

struct MultiplayerMatchStart {
    // A copy, so later changes to the listed opponent's plain fields do not reach it; the knight
    // state is still shared with the original.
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
    int OpponentLevel = 0;
    int OpponentMPRankPoints = 0;
    int opponentGearScore = 0;
};

struct ValourCrateData {
    void SetSeed(int seed);  // a seed other than the player's last one starts the chests afresh

    std::string rewardID;
    int rewardSeed = 0;
    std::vector<int> crateCostList;
};
