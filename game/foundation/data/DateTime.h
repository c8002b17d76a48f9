#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "game/foundation/data/TimeSpan.h"

// A date and a time of day, in ticks of 100 ns since 1 January of the year 1. It carries no zone: whoever keeps one
// says whether it is UTC or local. Arithmetic stops at MinValue and MaxValue.
class DateTime {
public:
    enum class Weekday { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

    constexpr DateTime() = default;  // MinValue
    // Parts beyond their range carry over: the 32nd of January is the 1st of February.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);

    static constexpr DateTime MinValue() { return {}; }
    static constexpr DateTime MaxValue() { return FromTicks(kMaxTicks); }  // the end of the year 9999
    static constexpr DateTime UnixEpoch() { return FromTicks(719'162 * TimeSpan::kTicksPerDay); }
    static constexpr DateTime FromTicks(int64_t ticks) {
        DateTime moment;
        moment.m_ticks = ticks < 0 ? 0 : ticks > kMaxTicks ? kMaxTicks : ticks;
        return moment;
    }

    // By the engine's WallClock.
    static DateTime UtcNow();
    static DateTime Now() { return UtcNow().ToLocalTime(); }
    static DateTime Today() { return Now().Date(); }
    DateTime ToLocalTime() const;
    DateTime ToUniversalTime() const;

    constexpr int64_t Ticks() const { return m_ticks; }
    constexpr DateTime Date() const { return *this - TimeOfDay(); }
    constexpr TimeSpan TimeOfDay() const { return TimeSpan::FromTicks(m_ticks % TimeSpan::kTicksPerDay); }
    int Year() const;
    int Month() const;  // from 1, as are the days
    int Day() const;
    constexpr Weekday DayOfWeek() const { return static_cast<Weekday>((m_ticks / TimeSpan::kTicksPerDay + 1) % 7); }
    constexpr int Hour() const { return TimeOfDay().Hours(); }
    constexpr int Minute() const { return TimeOfDay().Minutes(); }
    constexpr int Second() const { return TimeOfDay().Seconds(); }
    constexpr int Millisecond() const { return TimeOfDay().Milliseconds(); }
    static int DaysInMonth(int year, int month);

    constexpr DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
    constexpr DateTime AddHours(double hours) const { return *this + TimeSpan::FromHours(hours); }
    constexpr DateTime AddMinutes(double minutes) const { return *this + TimeSpan::FromMinutes(minutes); }
    constexpr DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
    constexpr DateTime AddMilliseconds(double count) const { return *this + TimeSpan::FromMilliseconds(count); }

    constexpr DateTime operator+(TimeSpan span) const {
        return FromTicks((TimeSpan::FromTicks(m_ticks) + span).Ticks());
    }
    constexpr DateTime operator-(TimeSpan span) const { return *this + -span; }
    constexpr TimeSpan operator-(DateTime other) const { return TimeSpan::FromTicks(m_ticks - other.m_ticks); }
    constexpr DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    constexpr DateTime& operator-=(TimeSpan span) { return *this = *this - span; }
    constexpr auto operator<=>(const DateTime&) const = default;

    // For files and servers; what the player reads is formatted by the language. In a pattern yyyy, MM, dd, HH, mm, ss
    // and fff are that many digits, and all else stands for itself.
    std::string ToString(std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;
    static std::optional<DateTime> ParseExact(std::string_view text, std::string_view pattern);

private:
    static constexpr int64_t kMaxTicks = 3'652'059 * TimeSpan::kTicksPerDay - 1;

    int64_t m_ticks = 0;
};

// In files: "2026-06-01", or that and " 12:30:00" or "T12:30:00", with a fraction and a "Z" if wanted.
bool ParseValue(std::string_view text, DateTime& value);
std::string FormatValue(DateTime value);
