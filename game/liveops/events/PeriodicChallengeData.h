#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/data/DateTime.h"
#include "game/items/ItemEnums.h"

class NData;

// The id of a leaderboard: "Daily.date.01062026" and "Season.index.season_12_a" name the board, what it is parted by,
// and the part.
struct LeaderboardAddress {
    explicit LeaderboardAddress(std::string_view leaderboardID);  // empty without its two dots
    int OccurrenceNumber() const;                                 // the 12 above; else 0

    std::string board, partitionName, partitionKey;
};

// An event as the server describes it.

enum class PeriodicChallengeSpecialType {
    None,
    Renegade,
    CustomPlayerPatrol,
    Multiplayer,
    Demon,
    Anniversary,
    AnniversaryLivery,
    Thessyn
};
ENUM_NAMES(PeriodicChallengeSpecialType, None, Renegade, Multiplayer, Demon, Anniversary, AnniversaryLivery, Thessyn);

enum class PeriodicChallengeContext { Multiplayer, Singleplayer };

struct PeriodicChallengeDef {
    PeriodicChallengeSpecialType GetSpecialType() const {
        return EnumFromName<PeriodicChallengeSpecialType>(SpecialType).value_or(PeriodicChallengeSpecialType::None);
    }
    bool HasCollectables() const { return !CollectablesType.empty() && CollectablesTotal > 0; }

    std::string ChallengeName;  // a text id
    std::string ChallengeInfo;  // a text id
    std::string ChallengeDesc;  // a text id
    int ChallengeListSortOrder = 0;
    std::string ChallengeImage;  // of UIEventIcons
    float xpMultiplier = 1;
    int MinLevel = 1;
    int MaxLevel = 50;
    int MinGearRating = 0;
    int MaxGearRating = 5000;
    std::string SpecialType;
    std::vector<int> RetryCosts;  // gold, by paid attempt
    int RetryAttemptsWithAdvert = 1;
    bool AllowLootDrops = false;
    std::vector<std::string> AllowedGameplayIDs;
    std::vector<std::string> AllowedAltEnvironmentIDs;
    std::string CollectablesType;
    int CollectablesTotal = 0;
};

// Its current occurrence.
struct PeriodicChallengeState {
    bool Active = false;
    bool WasAutoRestarted = false;
    std::string StartDay;
    DateTime StartDate = DateTime::UnixEpoch();  // UTC
    DateTime EndDate = DateTime::UnixEpoch();
    int ChallengeIndex = 1;
    int Seed = 1;
    std::string Environment;
    std::vector<std::string> History;  // leaderboard ids, the newest last
    std::string LeaderboardID;
    int RescanOpponentCost = 20;
    int MaxVideoAdsRescansPerDay = 3;
};

struct PeriodicChallengeKnight {
    bool UsePlayerKnight = true;
    int Level = 1;
    std::string Livery;
    ItemQuality Quality = ItemQuality::Masterwork;
    ItemSubType GunSlot = ItemSubType::Brennet;
    ItemSubType CannonSlot = ItemSubType::ThermalCannon;
    ItemSubType CarapaceSlot = ItemSubType::RocketLauncher;
    ItemSubType MeleeSlot = ItemSubType::Rendblade;
};

struct PeriodicChallengeRewards {
    enum class StringType { TopX, TopXPlayers, TopNPlayersWin };
    using RewardIDs = std::vector<std::string>;  // reward sets

    // Who is in that tier, counted from 0: "Top 10 players", "Top 25%". Empty for everybody else's.
    std::string GetTopPlayersString(StringType type, int tier) const;

    std::vector<float> Tiers;                          // the best first: -n is the top n players, p the top p per cent
    std::vector<RewardIDs> Rewards;                    // by tier
    std::vector<RewardIDs> DailyParticipationRewards;  // by tier; may be none
    PeriodicChallengeContext Context = PeriodicChallengeContext::Singleplayer;
};

struct PeriodicChallengeData {
    // Throws an NData::ParseFailure for one that lacks a list it must have.
    void Init(const NData& challenge);
    std::string_view WhatIsMissing() const;  // without which the game can do nothing with it; empty when all is there

    std::string m_challengeID;
    PeriodicChallengeDef m_ChallengeDef;
    PeriodicChallengeState m_ChallengeState;
    PeriodicChallengeKnight m_ChallengeKnight;
    PeriodicChallengeRewards m_ChallengeRewards;

private:
    void ParseDef(const NData& data);
    void ParseState(const NData& data);
    void ParseKnight(const NData& data);
    void ParseRewards(const NData& data);
    ItemQuality ParseWeaponQuality(std::string_view text);
    ItemSubType ParseWeapon(std::string_view text, ItemSubType fallback);
};
