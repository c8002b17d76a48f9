/*
 * Reads and writes numbers and flags without regard to the locale, on top of std::from_chars and
 * fmt. Whole numbers go straight to ParseNumber; real ones pass through ParseReal first, which
 * takes out the commas between thousands.
 */
#include "game/foundation/data/Invariant.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/core/LetterCase.h"
#include "engine/core/Strings.h"

namespace Invariant {
namespace {

// from_chars takes no leading "+", so it is removed here, but "+-5" keeps it and fails. Stopping
// before the end is a failure too, so "12abc" gives none.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    text = Strings::Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number number{};
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, number);
    if (result.ec != std::errc() || result.ptr != end) return std::nullopt;
    return number;
}

template <class Real>
std::optional<Real> ParseReal(std::string_view text) {
    // A comma parts thousands, so it can only stand between the first digit and the point.
    std::string plain(text);
    const size_t wholeEnd = std::min(plain.find_first_of(".eE"), plain.size());
    const size_t wholeBegin = std::min(plain.find_first_of("0123456789"), wholeEnd);
    // "1,500.25" becomes "1500.25". A comma before the first digit or after the point stays in,
    // and makes the parse fail.
    plain.erase(std::remove(plain.begin() + wholeBegin, plain.begin() + wholeEnd, ','), plain.begin() + wholeEnd);

    const std::optional<Real> number = ParseNumber<Real>(plain);
    // from_chars also reads "inf" and "nan", which are turned away here.
    return number && std::isfinite(*number) ? number : std::nullopt;
}

}  // namespace

std::optional<int> ParseInt(std::string_view text) { return ParseNumber<int>(text); }
std::optional<int64_t> ParseLong(std::string_view text) { return ParseNumber<int64_t>(text); }
std::optional<float> ParseFloat(std::string_view text) { return ParseReal<float>(text); }
std::optional<double> ParseDouble(std::string_view text) { return ParseReal<double>(text); }

std::optional<bool> ParseBool(std::string_view text) {
    const std::string word = LowerCase(Strings::Trim(text));
    if (word != "true" && word != "false") return std::nullopt;
    return word == "true";
}

std::string Format(float value) { return fmt::format("{:.7G}", value); }
std::string Format(double value) { return fmt::format("{:.15G}", value); }

}  // namespace Invariant
