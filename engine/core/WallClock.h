#pragma once

#include <chrono>

// The date and the time of day. It is the system's until it is set; from then on it moves only with the frames.
// An engine that is stepped by hand sets it to noon of Monday, 1 June 2026, in the zone of UTC.
class WallClock {
public:
    using Moment = std::chrono::sys_time<std::chrono::microseconds>;

    static Moment UtcNow();
    static std::chrono::seconds ZoneOffsetAt(Moment utc);

    static void Set(Moment utc);
    static void SetZoneOffset(std::chrono::seconds offset);
    static void Skip(std::chrono::microseconds span) { Set(UtcNow() + span); }

private:
    friend class Engine;
    static void Advance(float seconds);
};
