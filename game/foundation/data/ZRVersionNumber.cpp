/*
 * Turns version text into four numbers that can be ordered, and back into text or a single
 * integer. ConvertFromString does the reading for the running release and for stored text alike.
 * IsMajorUpdate and IsMinorUpdate split the header's ordering between them, so a newer version
 * passes exactly one of the two.
 */
#include "game/foundation/data/ZRVersionNumber.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/LetterCase.h"
#include "engine/core/Strings.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/data/ZRSettings.h"

ZRVersionNumber ZRVersionNumber::ConvertFromString(std::string_view text) {
    ZRVersionNumber version;
    std::string digits = LowerCase(text);
    // Looked for before the next step, which removes the letters.
    version.dev = digits.find("dev") != std::string::npos;
    std::erase_if(digits, [](char c) { return c != '.' && (c < '0' || c > '9'); });
    // Trims the dots that words around the number leave at its ends: "v.5.2." is ".5.2." by now
    // and ends as "5.2".
    digits.erase(0, digits.find_first_not_of('.'));
    digits.erase(digits.find_last_not_of('.') + 1);

    std::vector<std::string_view> parts = Strings::Split(digits, '.');
    if (parts.size() < 2) return version;
    // Pads "5.2" with two empty parts, which count as 0, and cuts off a fifth part and beyond.
    parts.resize(4);
    version.major = strToInt(parts[0]);
    version.minor = strToInt(parts[1]);
    version.bugfix = strToInt(parts[2]);
    version.other = strToInt(parts[3]);
    return version;
}

std::string ZRVersionNumber::GetAppVersion() { return ZRSettings::GetInstance().ReleaseVersion; }

ZRVersionNumber ZRVersionNumber::GetVersionFirstPlayed(std::string_view stored) {
    return stored.empty() ? GetCurrentVersionNumber() : ConvertFromString(stored);
}

bool ZRVersionNumber::IsMajorUpdate(const ZRVersionNumber& newer, const ZRVersionNumber& older) {
    return std::tie(newer.major, newer.minor) > std::tie(older.major, older.minor);
}

bool ZRVersionNumber::IsMinorUpdate(const ZRVersionNumber& newer, const ZRVersionNumber& older) {
    return newer > older && !IsMajorUpdate(newer, older);
}

int ZRVersionNumber::strToInt(std::string_view text) { return Invariant::ParseInt(text).value_or(0); }

std::string ZRVersionNumber::ToString() const { return fmt::format("{}.{}.{}.{}", major, minor, bugfix, other); }

// The last three numbers get two decimal digits each, so results keep the order of versions only
// while those stay below 100.
int ZRVersionNumber::ToInt() const {
    // An absurd version from a server wraps round instead of overflowing.
    return static_cast<int>(major * int64_t{1'000'000} + minor * int64_t{10'000} + bugfix * int64_t{100} + other);
}

size_t ZRVersionNumber::GetHashCode() const { return std::hash<std::string>()(ToString()) + dev; }

bool ZRVersionNumber::IsValid() const { return std::min({major, minor, bugfix, other}) >= 0 && !NotSet(); }
