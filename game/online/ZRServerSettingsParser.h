#pragma once

#include <string>
#include <string_view>

#include "game/foundation/data/DateTime.h"
#include "game/foundation/data/ZRVersionNumber.h"

// The server's settings, by key, platform and region. Without a document every look-up gives its fallback.
class ZRServerSettingsParser {
public:
    using Text = std::string_view;

    bool GetBool(Text /*key*/, bool fallback, Text /*platform*/, Text /*region*/) const { return fallback; }
    int GetInt(Text, int fallback, Text, Text) const { return fallback; }
    std::string GetString(Text, Text fallback, Text, Text) const { return std::string(fallback); }
    DateTime GetDateTime(Text, DateTime fallback, Text, Text) const { return fallback; }
    ZRVersionNumber GetVersionNumber(Text, ZRVersionNumber fallback, Text, Text) const { return fallback; }
};
