#include "engine/core/WallClock.h"

#include <ctime>
#include <optional>

#include "engine/core/PerRun.h"

namespace {
struct SetWallClock {
    std::optional<WallClock::Moment> now;
    std::optional<std::chrono::seconds> zoneOffset;
};
}  // namespace

WallClock::Moment WallClock::UtcNow() {
    if (const auto& now = PerRun<SetWallClock>().now) return *now;
    return std::chrono::time_point_cast<std::chrono::microseconds>(std::chrono::system_clock::now());
}

std::chrono::seconds WallClock::ZoneOffsetAt(Moment utc) {
    if (const auto& offset = PerRun<SetWallClock>().zoneOffset) return *offset;
    const std::time_t then = std::chrono::floor<std::chrono::seconds>(utc).time_since_epoch().count();
    std::tm local{};
    localtime_r(&then, &local);
    return std::chrono::seconds(local.tm_gmtoff);
}

void WallClock::Set(Moment utc) { PerRun<SetWallClock>().now = utc; }

void WallClock::SetZoneOffset(std::chrono::seconds offset) { PerRun<SetWallClock>().zoneOffset = offset; }

void WallClock::Advance(float seconds) {
    auto& now = PerRun<SetWallClock>().now;
    if (now) *now += std::chrono::round<std::chrono::microseconds>(std::chrono::duration<double>(seconds));
}
