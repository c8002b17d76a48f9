/*
 * Turns the text form of a TimeSpan into ticks and back. Reading takes the sign off first, splits
 * at the colons and then at the dots, and checks each part against its range before value is
 * touched, so a failed read leaves value as it was. Writing works on the length without its sign,
 * so that one minus stands in front.
 */
#include "game/foundation/data/TimeSpan.h"

#include <fmt/format.h>

#include <optional>

#include "engine/core/Strings.h"
#include "game/foundation/data/Invariant.h"

namespace {

constexpr size_t kFractionDigits = 7;

// The digit check comes first because it refuses a sign inside a part, as in "00:-5:00".
std::optional<int> SpanPart(std::string_view digits, int most) {
    if (digits.find_first_not_of("0123456789") != std::string_view::npos) return std::nullopt;
    const std::optional<int> number = Invariant::ParseInt(digits);
    return number && *number <= most ? number : std::nullopt;
}

}  // namespace

bool ParseValue(std::string_view text, TimeSpan& value) {
    text = Strings::Trim(text);
    const bool negative = text.starts_with('-');
    const auto fields = Strings::Split(text.substr(negative), ':');
    if (fields.size() != 3) return false;
    const auto daysAndHours = Strings::Split(fields[0], '.');
    const auto secondsAndFraction = Strings::Split(fields[2], '.');
    if (daysAndHours.size() > 2 || secondsAndFraction.size() > 2) return false;

    std::string fraction(secondsAndFraction.size() == 2 ? secondsAndFraction[1] : "");
    // Zeros fill the fraction on the right, so "5" becomes "5000000", half a second; digits after
    // the seventh are cut off.
    fraction.resize(kFractionDigits, '0');
    const auto days = daysAndHours.size() == 2 ? SpanPart(daysAndHours[0], TimeSpan::MaxValue().Days()) : 0;
    const auto hours = SpanPart(daysAndHours.back(), 23);
    const auto minutes = SpanPart(fields[1], 59);
    const auto seconds = SpanPart(secondsAndFraction[0], 59);
    const auto ticks = SpanPart(fraction, TimeSpan::kTicksPerSecond);
    if (!days || !hours || !minutes || !seconds || !ticks) return false;

    // The constructor counts in milliseconds, so the ticks are added afterwards to keep their full
    // precision.
    const TimeSpan length = TimeSpan(*days, *hours, *minutes, *seconds) + TimeSpan::FromTicks(*ticks);
    value = negative ? -length : length;
    return true;
}

std::string FormatValue(TimeSpan value) {
    // Days(), Hours() and the rest carry the sign of the span, and would each print a minus
    // without this.
    const TimeSpan length = value.Duration();
    // For 15,000,000 ticks this leaves 5,000,000, and the text is "00:00:01.5000000".
    const int64_t fraction = length.Ticks() % TimeSpan::kTicksPerSecond;
    return fmt::format("{}{}{:02}:{:02}:{:02}{}", value < TimeSpan::Zero() ? "-" : "",
                       length.Days() ? fmt::format("{}.", length.Days()) : "", length.Hours(), length.Minutes(),
                       length.Seconds(), fraction ? fmt::format(".{:0{}}", fraction, kFractionDigits) : "");
}
