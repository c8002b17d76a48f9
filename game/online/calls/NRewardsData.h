#pragma once

#include <optional>
#include <string>
#include <vector>

class NData;

// A reward that the server keeps for the player until it is collected.
struct NRewardsData {
    static std::optional<NRewardsData> Read(const NData& reply);  // none when it has no id

    // The number after the first "_" of the time stamp reference, or else the whole of it; -1 when there is none.
    int GetItemGenerationSeed() const;
    bool operator==(const NRewardsData& other) const { return ServerRewardUID == other.ServerRewardUID; }

    std::string ServerRewardUID;
    std::string PlayerID;
    std::string RewardTimeStampRef;  // "20260314_7", or a date as "14032026"
    std::string RewardSource;   // "DailyChallenge", "PeriodicChallenge", "Multiplayer_Daily_Participation", "Support"
    std::string MessageString;  // written by support; may be empty
    std::string ChallengeName;  // a text id
    std::vector<std::string> RewardIDs;  // reward sets
    int PlayerRankTierAchieved = -1;     // from 1
    int PlayerLBRank = 0;
    int NumParticipants = 0;
    int PlayerScore = 0;
    std::string BestPlayerName;  // as they typed it
    int BestPlayerScore = 0;
    bool isFromPeriodicChallenge = true;
};
