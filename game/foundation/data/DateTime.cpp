/*
 * Converts between a count of ticks and calendar dates, local time and text. The calendar work is
 * left to std::chrono, with whole days since the Unix epoch as the bridge in both directions.
 * Parsing builds on the constructor and ToString: it reads the digits, lets the constructor carry
 * any excess, and accepts the text only if it formats back to itself.
 */
#include "game/foundation/data/DateTime.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <chrono>

#include "engine/core/Strings.h"
#include "engine/core/WallClock.h"
#include "game/foundation/text/ZRTimeZone.h"

namespace {

using TickDuration = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::kTicksPerSecond>>;

constexpr int kLastYear = 9999;
constexpr std::array<std::string_view, 7> kDateFields{"yyyy", "MM", "dd", "HH", "mm", "ss", "fff"};
using DateParts = std::array<int, kDateFields.size()>;

// Letter case matters here: "MM" is the month and "mm" the minute.
std::optional<size_t> DateFieldAtStartOf(std::string_view pattern) {
    for (size_t i = 0; i < kDateFields.size(); ++i)
        if (pattern.starts_with(kDateFields[i])) return i;
    return std::nullopt;
}

// Both moments are midnights, so the division into days is exact, also for the negative counts
// before 1970.
std::chrono::year_month_day CalendarDayOf(DateTime moment) {
    return std::chrono::sys_days(std::chrono::days((moment.Date() - DateTime::UnixEpoch()).Days()));
}

// Months count from 1 and may lie beyond the year.
DateTime StartOfMonth(int year, int64_t month) {
    // Counts months from a year 0, so that January of year 1 is 12 and anything less is too early.
    // Month 14 of 2024 gives 24301, which is year 2025 and month 2.
    const int64_t months = year * int64_t{12} + month - 1;
    if (months < 12) return DateTime::MinValue();
    if (months / 12 > kLastYear) return DateTime::MaxValue();
    const std::chrono::sys_days day =
        std::chrono::year(static_cast<int>(months / 12)) / static_cast<int>(months % 12 + 1) / 1;
    return DateTime::UnixEpoch().AddDays(static_cast<double>(day.time_since_epoch().count()));
}

}  // namespace

// Days count from 1, so one is taken off. It comes off the span first, because sums stop at the
// ends of the range: MinValue less a day stays MinValue, and adding the day back would give 2
// January.
DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond)
    : DateTime(StartOfMonth(year, month) + (TimeSpan(day, hour, minute, second, millisecond) - TimeSpan::FromDays(1))) {
}

DateTime DateTime::UtcNow() {
    return UnixEpoch() + TimeSpan::FromTicks(TickDuration(WallClock::UtcNow().time_since_epoch()).count());
}

DateTime DateTime::ToLocalTime() const { return *this + ZRTimeZone::GetUtcOffset(*this); }

// The offset is looked up by a UTC moment, which is not known yet, so a first guess finds it. Say
// the clocks go from +1 to +2 at 01:00 UTC: local 01:30 is first taken as +2, giving 23:30 the day
// before, where the offset is +1, and the result is 00:30.
DateTime DateTime::ToUniversalTime() const {
    const DateTime roughly = *this - ZRTimeZone::GetUtcOffset(*this);  // an hour off near a change of the clocks
    return *this - ZRTimeZone::GetUtcOffset(roughly);
}

int DateTime::Year() const { return static_cast<int>(CalendarDayOf(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CalendarDayOf(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CalendarDayOf(*this).day())); }

int DateTime::DaysInMonth(int year, int month) {
    return static_cast<int>(static_cast<unsigned>((std::chrono::year(year) / month / std::chrono::last).day()));
}

std::string DateTime::ToString(std::string_view pattern) const {
    const DateParts parts{Year(), Month(), Day(), Hour(), Minute(), Second(), Millisecond()};
    std::string text;
    while (!pattern.empty()) {
        const std::optional<size_t> field = DateFieldAtStartOf(pattern);
        const size_t width = field ? kDateFields[*field].size() : 1;
        // A number is filled up with zeros to the length of its field, so July is "07" for "MM".
        text += field ? fmt::format("{:0{}}", parts[*field], width) : std::string(1, pattern[0]);
        pattern.remove_prefix(width);
    }
    return text;
}

std::optional<DateTime> DateTime::ParseExact(std::string_view text, std::string_view pattern) {
    // Each field is as long as its digits, so text and pattern run in step and must be equally
    // long.
    if (text.size() != pattern.size()) return std::nullopt;
    // A pattern without a date means 1 January of year 1, and a time part left out is 0.
    DateParts parts{1, 1, 1};
    for (size_t at = 0; at < pattern.size();) {
        const std::optional<size_t> field = DateFieldAtStartOf(pattern.substr(at));
        const size_t width = field ? kDateFields[*field].size() : 1;
        if (field) {
            parts[*field] = 0;
            for (char digit : text.substr(at, width)) parts[*field] = parts[*field] * 10 + (digit - '0');
        }
        at += width;
    }
    // Whatever was no digit, no such day or not the pattern's own does not come out the same again.
    const DateTime moment(parts[0], parts[1], parts[2], parts[3], parts[4], parts[5], parts[6]);
    // "2025-02-30" becomes 2 March, comes out as "2025-03-02" and is refused.
    return moment.ToString(pattern) == text ? std::optional(moment) : std::nullopt;
}

bool ParseValue(std::string_view text, DateTime& value) {
    constexpr std::string_view kDate = "yyyy-MM-dd";
    text = Strings::Trim(text);
    // The "Z" is dropped without any shift of the time.
    if (text.ends_with('Z')) text.remove_suffix(1);
    // Text shorter than a date fails here on its length, so the substr for the rest cannot start
    // beyond the end.
    const std::optional<DateTime> date = DateTime::ParseExact(text.substr(0, kDate.size()), kDate);
    if (!date) return false;

    TimeSpan time;
    const std::string_view rest = text.substr(kDate.size());
    if (!rest.empty() && !((rest[0] == ' ' || rest[0] == 'T') && ParseValue(rest.substr(1), time))) return false;
    // The time has to lie within the one day, or it would move the date. The caller's value is
    // untouched until all checks have passed.
    if (time < TimeSpan::Zero() || time.Days() > 0) return false;
    value = *date + time;
    return true;
}

std::string FormatValue(DateTime value) { return value.ToString("yyyy-MM-ddT") + FormatValue(value.TimeOfDay()); }
