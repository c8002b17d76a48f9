/*
 * Holds a span as one signed 64-bit count of ticks, from which the parts and totals are worked out
 * on demand. The factories for days down to seconds each hand on to the next smaller unit and end
 * in FromMilliseconds, which does the rounding and the limiting. Sums and negation work on the
 * ticks themselves and are exact within the limits, while a product goes through milliseconds.
 */
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

// A length of time by the calendar's clock, in ticks of 100 ns; it may be negative. Arithmetic stops at the largest and
// the smallest span, so "never" can be MaxValue and no number from a file overflows.
class TimeSpan {
public:
    static constexpr int64_t kTicksPerMillisecond = 10'000;
    static constexpr int64_t kTicksPerSecond = 1000 * kTicksPerMillisecond;
    static constexpr int64_t kTicksPerMinute = 60 * kTicksPerSecond;
    static constexpr int64_t kTicksPerHour = 60 * kTicksPerMinute;
    static constexpr int64_t kTicksPerDay = 24 * kTicksPerHour;

    constexpr TimeSpan() = default;
    constexpr TimeSpan(int hours, int minutes, int seconds) : TimeSpan(0, hours, minutes, seconds) {}
    // The 24.0 makes the whole sum a double, so many days cannot overflow an int. For 1 day, 2
    // hours and 30 minutes it runs 26 hours, 1590 minutes, 95,400 seconds, 95,400,000
    // milliseconds.
    constexpr TimeSpan(int days, int hours, int minutes, int seconds, int milliseconds = 0)
        : TimeSpan(FromMilliseconds((((days * 24.0 + hours) * 60 + minutes) * 60 + seconds) * 1000 + milliseconds)) {}

    static constexpr TimeSpan Zero() { return {}; }
    static constexpr TimeSpan MaxValue() { return FromTicks(INT64_MAX); }
    static constexpr TimeSpan MinValue() { return FromTicks(INT64_MIN); }
    static constexpr TimeSpan FromTicks(int64_t ticks) {
        TimeSpan span;
        span.m_ticks = ticks;
        return span;
    }
    // These round to whole milliseconds.
    static constexpr TimeSpan FromDays(double days) { return FromHours(days * 24); }
    static constexpr TimeSpan FromHours(double hours) { return FromMinutes(hours * 60); }
    static constexpr TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static constexpr TimeSpan FromSeconds(double seconds) { return FromMilliseconds(seconds * 1000); }
    static constexpr TimeSpan FromMilliseconds(double milliseconds) {
        constexpr double kMost = INT64_MAX / kTicksPerMillisecond;
        // Both limits are tested before the cast below, since casting a double that does not fit
        // an int64_t is undefined.
        if (milliseconds >= kMost) return MaxValue();
        if (milliseconds <= -kMost) return MinValue();
        if (milliseconds != milliseconds) return {};  // not a number
        // The cast cuts towards zero, so adding a half with the number's sign rounds halves away
        // from zero: 1.5 becomes 2 and -1.5 becomes -2.
        return FromTicks(static_cast<int64_t>(milliseconds + (milliseconds < 0 ? -0.5 : 0.5)) * kTicksPerMillisecond);
    }

    constexpr int64_t Ticks() const { return m_ticks; }

    // The parts, each with the span's sign.
    constexpr int Days() const { return static_cast<int>(m_ticks / kTicksPerDay); }
    // Division cuts towards zero and the remainder keeps the sign, so minus 90 minutes has Hours()
    // -1 and Minutes() -30.
    constexpr int Hours() const { return static_cast<int>(m_ticks / kTicksPerHour % 24); }
    constexpr int Minutes() const { return static_cast<int>(m_ticks / kTicksPerMinute % 60); }
    constexpr int Seconds() const { return static_cast<int>(m_ticks / kTicksPerSecond % 60); }
    constexpr int Milliseconds() const { return static_cast<int>(m_ticks / kTicksPerMillisecond % 1000); }

    constexpr double TotalDays() const { return In(kTicksPerDay); }
    constexpr double TotalHours() const { return In(kTicksPerHour); }
    constexpr double TotalSeconds() const { return In(kTicksPerSecond); }
    constexpr double TotalMilliseconds() const { return In(kTicksPerMillisecond); }
    constexpr int WholeSeconds() const {  // cut towards zero, and kept within an int
        // MaxValue() is over 900 billion seconds, far more than an int holds.
        const int64_t seconds = m_ticks / kTicksPerSecond;
        return seconds > INT32_MAX ? INT32_MAX : seconds < INT32_MIN ? INT32_MIN : static_cast<int>(seconds);
    }

    constexpr TimeSpan operator+(TimeSpan other) const {
        int64_t sum = 0;
        // A sum can overflow only when both spans have the same sign, so the sign of this one
        // tells which limit was passed.
        if (__builtin_add_overflow(m_ticks, other.m_ticks, &sum)) return m_ticks < 0 ? MinValue() : MaxValue();
        return FromTicks(sum);
    }
    // The smallest int64_t has no positive counterpart, so its negation stops at the largest.
    // Subtraction and Duration() rely on this.
    constexpr TimeSpan operator-() const { return m_ticks == INT64_MIN ? MaxValue() : FromTicks(-m_ticks); }
    constexpr TimeSpan operator-(TimeSpan other) const { return *this + -other; }
    // The result is rounded to whole milliseconds even for a factor of 1: 15,000 ticks, or 1.5 ms,
    // become 20,000. MaxValue() times 1 still reaches the limit and remains MaxValue().
    constexpr TimeSpan operator*(double factor) const { return FromMilliseconds(TotalMilliseconds() * factor); }
    constexpr TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    constexpr TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }
    constexpr TimeSpan Duration() const { return m_ticks < 0 ? -*this : *this; }
    // Compares m_ticks, the only member, and brings == along with it.
    constexpr auto operator<=>(const TimeSpan&) const = default;

private:
    // Above 2^53 ticks, some 28 years, a double no longer holds each tick, so the totals are then
    // approximate.
    constexpr double In(int64_t unit) const { return static_cast<double>(m_ticks) / static_cast<double>(unit); }

    int64_t m_ticks = 0;
};

// In files: "00:30:00", "2.12:00:00" (with days), "-00:00:01.5000000".
bool ParseValue(std::string_view text, TimeSpan& value);
std::string FormatValue(TimeSpan value);
