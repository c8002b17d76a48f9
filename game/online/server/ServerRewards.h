#pragma once

#include <string_view>

#include "game/foundation/data/DateTime.h"

struct ServerAccount;

// What the player is given: a welcome, prizes for events, and the calendar's rewards. All but the calendar's wait in
// the account until they are collected.
class ServerRewards {
public:
    // Puts aside, once each, what has come due since the last call, and forgets events of long ago.
    static void GrantWhatIsDue(ServerAccount& player, DateTime now);
    static bool Remove(ServerAccount& player, std::string_view rewardID);

    static bool CanClaim(const ServerAccount& player, DateTime now);
    static bool CanClaimVIP(const ServerAccount& player, DateTime now);
    // Rounded up, so that who waits for them does not come too early.
    static int SecondsUntilNextDay(DateTime now) { return (now.Date().AddDays(1) - now).WholeSeconds() + 1; }
    // Both parts that are asked for, or none.
    static bool ClaimToday(ServerAccount& player, bool regular, bool vip, DateTime now);
};
