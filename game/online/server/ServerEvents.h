#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/foundation/data/DateTime.h"

enum class FactionType;
struct ServerEventDef;
struct ServerEventSetup;

// One occurrence of an event. Each begins where the last one ended.
struct ServerOccurrence {
    static constexpr int kRemembered = 6;  // past ones that the player can look back on

    static ServerOccurrence Of(const ServerEventDef& event, int number);
    static ServerOccurrence At(const ServerEventDef& event, DateTime moment);
    static std::optional<ServerOccurrence> OfSeason(DateTime moment);  // of the matches; none without such an event
    static std::optional<ServerOccurrence> Find(std::string_view leaderboardID);
    // Of those who take part with the player: six to ten above. The client warns of an event that reaches further.
    static int HighestLevel();

    std::string Key() const;  // "h_12", or the day as "01062026"
    std::string LeaderboardID() const;
    int Seed() const { return number; }  // the days' dates would give much the same patrol for more than a week
    FactionType EnemySide() const;       // that the seed draws
    const ServerEventSetup& Setup() const;

    const ServerEventDef* event = nullptr;
    int number = 1;  // from 1
    DateTime start;
    DateTime end;
};
