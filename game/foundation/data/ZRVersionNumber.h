#pragma once

#include <compare>
#include <cstddef>
#include <string>
#include <string_view>
#include <tuple>

// A version of the game, as releases, saves and the server name it. `dev` counts in no comparison.
struct ZRVersionNumber {
    // "5.12.3.40dev", "ver5.2". What does not parse is 0, and so is a text of a single number.
    static ZRVersionNumber ConvertFromString(std::string_view text);

    static std::string GetAppVersion();
    static std::string GetCurrentVersionNumberStr() { return GetAppVersion(); }
    static ZRVersionNumber GetCurrentVersionNumber() { return ConvertFromString(GetAppVersion()); }
    static ZRVersionNumber GetVersionFirstPlayed(std::string_view stored);  // the current one for an empty text

    static bool IsMajorUpdate(const ZRVersionNumber& newer, const ZRVersionNumber& older);  // by major or minor
    static bool IsMinorUpdate(const ZRVersionNumber& newer, const ZRVersionNumber& older);  // by the other two only

    static int CheckValue(int first, int second) { return (first > second) - (first < second); }
    static int strToInt(std::string_view text);  // 0 when it is no number

    std::string ToString() const;  // "5.12.3.40"
    int ToInt() const;             // 5120340
    size_t GetHashCode() const;
    bool IsDevBuild() const { return dev; }
    bool NotSet() const { return *this == ZRVersionNumber(); }
    bool IsValid() const;

    bool operator==(const ZRVersionNumber& version) const { return (*this <=> version) == 0; }
    std::strong_ordering operator<=>(const ZRVersionNumber& version) const {
        return std::tie(major, minor, bugfix, other) <=>
               std::tie(version.major, version.minor, version.bugfix, version.other);
    }

    int major = 0;
    int minor = 0;
    int bugfix = 0;
    int other = 0;
    bool dev = false;
};
