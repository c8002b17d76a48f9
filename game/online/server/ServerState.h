#pragma once

#include <string>
#include <vector>

#include "game/foundation/data/DateTime.h"

template <class T>
class Fields;

// All that the game's own server keeps. It is saved whole, as described. Moments are UTC by the server's clock.

// What the player has reached on one leaderboard. On that of a season it is rank points.
struct ServerResult {
    static void Describe(Fields<ServerResult>& f);

    std::string Board;
    int Best = 0;
    DateTime Since;  // of the first
    bool Rewarded = false;
    bool Lent = false;  // the first was won with an event's beginners' knight

private:
    bool SkipOldField(std::string_view) { return true; }
};

// A gift or prize that waits for the player.
struct ServerReward {
    static void Describe(Fields<ServerReward>& f);

    std::string ID;
    std::string TimeStamp;  // "01062026" or "s_7"
    std::string Source;
    std::string Message;
    std::string Challenge;          // a text id
    std::vector<std::string> Sets;  // reward sets
    int Tier = -1;                  // from 1
    int Rank = 0;
    int Participants = 0;
    int Score = 0;
    std::string BestName;
    int BestScore = 0;
    bool IsOfEvent = false;
};

// A match of the season. Until it is over, Points are those for a victory.
struct ServerMatch {
    static void Describe(Fields<ServerMatch>& f);

    std::string Opponent;  // user id; empty for none
    int Season = 0;
    bool Won = false;
    int Points = 0;
    int PointsLost = 0;
    int Medals = 0;
    int OpponentPoints = 0;
};

struct ServerAccount {
    static void Describe(Fields<ServerAccount>& f);
    ServerResult* FindResult(std::string_view board);
    const ServerResult* FindResult(std::string_view board) const;

    std::string UserID;  // empty: nobody has logged in to it yet
    std::string UserName;
    std::string DisplayName;

    std::string Knight;       // as it travels to other players
    std::string KnightStats;  // the JSON text of their object
    DateTime LastOnline;

    std::vector<ServerResult> Results;
    int EventsForLevel = 0;  // the player's when events were last announced; beginners are lent a knight
    std::vector<ServerReward> Rewards;
    bool WasWelcomed = false;

    std::vector<ServerMatch> Offers;   // the opponents that were last proposed; not saved
    ServerMatch Match;                 // under way
    std::vector<ServerMatch> Matches;  // past ones, the latest first
    DateTime SeasonDay;                // the last one with a match; its reward follows when it is over

    DateTime CalendarDay;  // the last one with a claim, and the same for VIPs
    DateTime CalendarDayVIP;
    int CalendarPlaceAsked = 0;  // which reward of the calendar the game asked for last
    int CalendarPlace = 0;       // which one was claimed last, and the same for VIPs
    int CalendarPlaceVIP = 0;
};

struct ServerState {
    static void Describe(Fields<ServerState>& f);

    ServerAccount Device;  // used while the player is signed in to nothing
    ServerAccount Player;
    int64_t ClockMovedBy = 0;  // seconds ahead of the device's
    DateTime PlayerSince;      // the day from which on the rivals rise
};
