#pragma once

#include <string>
#include <string_view>

#include "game/foundation/data/DateTime.h"
#include "game/foundation/data/JsonValue.h"
#include "game/foundation/data/ZRVersionNumber.h"

// One file of settings by which the game is tuned while it is out: a value for each key, and others in its place for a
// platform, for a region or for both.
//
//     {"Sharing.PhotoSharing": {"d": true, "o": [{"p": "android", "o": false},
//                                                {"p": "android", "r": "CN", "o": true}]}}
//
// A look-up for no platform or no region hands in an empty one. It gives the fallback for a key that is missing.
class ZRServerSettingsParser {
public:
    using Text = std::string_view;

    ZRServerSettingsParser() = default;
    explicit ZRServerSettingsParser(Text settings) { Parse(settings); }

    bool Parse(Text json);  // false for what is no JSON object, which changes nothing
    bool Load(Text fileName);
    void Save(Text fileName) const;
    void Set(Text key, JsonValue value);  // for every platform and region

    // None for a key without a value. An entry for both beats all others; of the rest the last that fits holds.
    const JsonValue* Get(Text key, Text platform, Text region) const;

    bool GetBool(Text key, bool fallback, Text platform, Text region) const;
    int GetInt(Text key, int fallback, Text platform, Text region) const;
    std::string GetString(Text key, Text fallback, Text platform, Text region) const;  // empty for what is no text
    float GetFloat(Text key, float fallback, Text platform, Text region) const;
    // "31/12/2026 18:30:00", the day first and UTC unless it says otherwise. The result is the device's local time.
    DateTime GetDateTime(Text key, DateTime fallback, Text platform, Text region) const;
    // "8:30:00", "2:8:30:00" with days, "2:8:30:00:500" with milliseconds. One number alone is ticks of 100 ns.
    TimeSpan GetTimeSpan(Text key, TimeSpan fallback, Text platform, Text region) const;
    ZRVersionNumber GetVersionNumber(Text key, ZRVersionNumber fallback, Text platform, Text region) const;

private:
    const std::string* FindText(Text key, Text platform, Text region) const;

    JsonValue parameters;  // an object, once a file has been read
};
