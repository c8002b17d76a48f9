#pragma once

#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "game/foundation/data/DateTime.h"
#include "game/items/ItemEnums.h"
#include "game/online/calls/MultiplayerReplies.h"

// What the game's own server offers, from the asset "GameServerData". The rules that play with it are in the files
// beside this one. All days are UTC.

// A rival whom the player knows.
struct ServerFriendDef {
    static void Describe(Fields<ServerFriendDef>& f);

    std::string Name;
    std::string Knight;  // the knight's name
    int Level = 1;
};

// The surroundings of an event, and the knight that it lends. The occurrences take the setups in turn.
struct ServerEventSetup {
    static void Describe(Fields<ServerEventSetup>& f);

    std::string Environment;  // a scene
    int Level = 0;            // of the knight; 0: the player fights with their own
    std::string Livery;
    ItemQuality Quality = ItemQuality::Masterwork;
    ItemSubType Gun = ItemSubType::Brennet;
    ItemSubType Cannon = ItemSubType::ThermalCannon;
    ItemSubType Carapace = ItemSubType::RocketLauncher;
    ItemSubType Melee = ItemSubType::Rendblade;
};

// From the best down. Whoever is within its bound and in no better one has reached it.
struct ServerTierDef {
    static void Describe(Fields<ServerTierDef>& f);

    float Bound = 100;                 // -n: the best n; p: the best p per cent
    std::vector<std::string> Rewards;  // reward sets
    std::vector<std::string> EachDay;  // reward sets for a day of taking part
};

// An event that happens again and again, each time with a leaderboard of its own.
struct ServerEventDef {
    static void Describe(Fields<ServerEventDef>& f);

    std::string ID;
    int Days = 1;       // that each occurrence lasts
    std::string Board;  // "LB_Hunt" and "run" make the leaderboards "LB_Hunt.run.h_12"; "date" ones end in a date
    std::string Partition;
    std::string Letter;  // "h"
    std::string Name;    // a text id, as the next two
    std::string Info;    // the mission's goal
    std::string Desc;    // with {0} for the level of the knight that it lends
    int SortOrder = 0;
    std::string Image;  // of "UIEventIcons"
    std::string SpecialType;
    std::vector<int> RetryCosts;  // gold, by paid attempt
    int RetryAttemptsWithAdvert = 1;
    std::vector<std::string> GameplayIDs;
    std::string Tokens;  // that can be found in it
    int TokenCount = 0;
    int EnemyLevelOffset = 0;          // from the player's level, where they fight with their own knight
    ServerEventSetup BeginnersKnight;  // lent there to players below its level, whose own would not last
    int TypicalScore = 0;              // stands in for results that a player does not have yet
    std::vector<ServerEventSetup> Setups;
    std::vector<ServerTierDef> Tiers;
};

// A match against an opponent of that difficulty.
struct ServerMatchDef {
    static void Describe(Fields<ServerMatchDef>& f);

    EDifficulty Difficulty = EDifficulty::Medium;
    float LevelsAbove = 0;  // a rival who is as strong as the player
    int PointsWon = 0;
    int PointsLost = 0;
    int Medals = 0;  // valour medals for a victory
};

struct ServerCalendarDay {
    static void Describe(Fields<ServerCalendarDay>& f);

    std::string Reward;  // a reward set, as is the next
    std::string VIP;
    bool Special = false;
};

struct ServerSaleDef {
    static void Describe(Fields<ServerSaleDef>& f);

    std::string Title;  // for the log
    std::string Type;   // "Sale", "BigSale"
    std::string Items;  // pieces of product ids, parted by "/"
    std::string Theme;  // of the themed sales; may be empty
};

class GameServerData final : public DataAsset {
public:
    static void Describe(Fields<GameServerData>& f);
    static const GameServerData& GetInstance();

    const ServerEventDef* FindEvent(std::string_view id) const;
    const ServerMatchDef& MatchOf(EDifficulty difficulty) const;  // the middle one for an unknown difficulty

    DateTime FirstDay;  // a Monday, on which every event has its first occurrence

    // Rivals, whose knights are called by one word of each list.
    int RivalCount = 0;
    int RivalSeed = 1;
    std::vector<std::string> FirstNames;
    std::vector<std::string> LastNames;
    std::vector<ServerFriendDef> Friends;

    std::vector<ServerEventDef> Events;

    // Matches of the season
    int SeasonStartPoints = 0;
    int MedalsForDefeat = 0;
    std::vector<ServerMatchDef> Matches;
    int RescanOpponentListCost = 0;  // gold
    int MaxVideoAdsRescansPerDay = 0;

    std::string ValourChestRewards;     // a reward set
    std::vector<int> ValourChestCosts;  // six for gold, one for medals, six for medals

    std::vector<std::string> WelcomeGift;  // reward sets
    std::string WelcomeMessage;            // a text id
    std::vector<ServerCalendarDay> Calendar;

    // A sale each week, in turn.
    int SaleFirstWeekday = 4;  // days after Monday
    int SaleDays = 3;
    std::vector<ServerSaleDef> Sales;
};
