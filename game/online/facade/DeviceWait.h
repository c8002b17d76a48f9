#pragma once

#include "game/foundation/data/DateTime.h"

// Whether a wait by the device's clock is over, of which there was never more than `longest` left. It also ends when
// the clock is set back.
inline bool IsDeviceWaitOver(DateTime endUtc, TimeSpan longest) {
    const TimeSpan left = endUtc - DateTime::UtcNow();
    return left < TimeSpan::Zero() || left > longest;
}
