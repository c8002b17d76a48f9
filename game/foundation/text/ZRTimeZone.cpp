/*
 * Finds the zone's offset by turning the moment into whole seconds since the Unix epoch for
 * WallClock, which drops any fraction of a second.
 */
#include "game/foundation/text/ZRTimeZone.h"

#include "engine/core/WallClock.h"

TimeSpan ZRTimeZone::GetUtcOffset(DateTime utc) {
    const std::chrono::seconds sinceEpoch((utc - DateTime::UnixEpoch()).Ticks() / TimeSpan::kTicksPerSecond);
    return TimeSpan::FromSeconds(static_cast<double>(WallClock::ZoneOffsetAt(WallClock::Moment(sinceEpoch)).count()));
}
