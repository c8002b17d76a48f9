#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Values as files and servers write them, the same in every language. Blanks around a value and a leading sign are
// allowed; none for anything else, or for a number out of range.
namespace Invariant {

std::optional<int> ParseInt(std::string_view text);
std::optional<int64_t> ParseLong(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);  // "0.5", "1e3", "1,500"; finite ones only
std::optional<double> ParseDouble(std::string_view text);
std::optional<bool> ParseBool(std::string_view text);  // "true" or "false" in any letter case

constexpr std::string_view FormatBool(bool value) { return value ? "True" : "False"; }
std::string Format(float value);   // up to 7 significant digits: "0.1", "1E+21"
std::string Format(double value);  // up to 15

}  // namespace Invariant
