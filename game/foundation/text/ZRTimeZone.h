#pragma once

#include "game/foundation/data/DateTime.h"

class ZRTimeZone {
public:
    // Local time minus UTC at that moment, daylight saving included.
    static TimeSpan GetUtcOffset(DateTime utc);
};
