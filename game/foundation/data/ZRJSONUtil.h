#pragma once

#include "game/foundation/data/JsonValue.h"

// Typed members of a JSON object. The fallback stands for one that is missing, null, unreadable or out of range.
// A text is read as an invariant number, a flag as 1 or 0, and a fraction rounds to the nearest, a half to the even.
class ZRJSONUtil {
public:
    static std::string GetString(const JsonValue& object, std::string_view key, std::string_view fallback = {});
    static int GetInt(const JsonValue& object, std::string_view key, int fallback = 0);
    static int64_t GetLong(const JsonValue& object, std::string_view key, int64_t fallback = 0);
    static float GetFloat(const JsonValue& object, std::string_view key, float fallback = 0);
    static double GetDouble(const JsonValue& object, std::string_view key, double fallback = 0);
    // True for "true", "True", "TRUE", "1" and "1.0"; false for any other value.
    static bool GetBool(const JsonValue& object, std::string_view key, bool fallback = false);
    static std::vector<std::string> GetStringList(const JsonValue& object, std::string_view key);
};

// The same, but the text of null is "NULL".
class ZRBackEndUtil : public ZRJSONUtil {
public:
    static std::string GetString(const JsonValue& object, std::string_view key, std::string_view fallback = {});
};

// The same, but null is the empty text, 0 or false, and a flag is "true" or "false" in any case, or a number.
class DictUtil {
public:
    static std::string GetString(const JsonValue& object, std::string_view key, std::string_view fallback = {});
    static int GetInt(const JsonValue& object, std::string_view key, int fallback = 0);
    static bool GetBool(const JsonValue& object, std::string_view key, bool fallback = false);
    static float GetFloat(const JsonValue& object, std::string_view key, float fallback = 0);
    static double GetDouble(const JsonValue& object, std::string_view key, double fallback = 0);
};

class JsonHelper {
public:
    static std::string FormatJson(std::string_view compact);  // one member a line, indented with tabs
};
