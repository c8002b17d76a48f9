#pragma once

#include "game/foundation/data/DateTime.h"

// The clock of all saved timers: the device's, as long as no server has told the time.
class BackEndTime {
public:
    static DateTime GetCurrentSyncedUTCTime() { return DateTime::UtcNow(); }
};
