#pragma once

#include <optional>

#include "engine/core/PerRun.h"
#include "game/foundation/data/DateTime.h"

// What the player has bought for real money.
class ZRIAPs {
public:
    static bool APurchaseHasBeenMade() { return PerRun<ZRIAPs>().m_lastPurchaseMadeDate.has_value(); }
    static DateTime GetLastPurchaseDate() {
        return PerRun<ZRIAPs>().m_lastPurchaseMadeDate.value_or(DateTime());
    }  // UTC
    static void SetLastPurchaseDate(DateTime date) { PerRun<ZRIAPs>().m_lastPurchaseMadeDate = date; }

private:
    std::optional<DateTime> m_lastPurchaseMadeDate;
};
