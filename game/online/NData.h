#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/foundation/data/JsonValue.h"

// What the game's server answers: values by name. Each is read as text, and one that is missing or unreadable is none.
class NData {
public:
    NData() = default;
    static std::optional<NData> Parse(std::string_view json);  // none for what is no JSON object

    bool ContainsKey(std::string_view name) const { return m_data.Find(name) != nullptr; }
    std::optional<std::string> GetString(std::string_view name) const;
    std::optional<int> GetInt(std::string_view name) const;
    std::optional<NData> GetNData(std::string_view name) const;              // an object, or the JSON text of one
    int GetIntJson(std::string_view jsonFile, std::string_view name) const;  // of that object; else 0

protected:
    JsonValue m_data{JsonValue::Object()};
};

// What the game tells it. The values keep their kinds.
class NRequestData : public NData {
public:
    NRequestData& AddNumber(std::string_view name, int number);  // replaces an earlier one
    std::string ToJson() const { return m_data.ToJson(); }
};

// For the records that are read from such data.
class NDataHelper {
protected:
    static int GetIntWithDefault(const NData& data, std::string_view key, int deflt);
    static std::string GetStringWithDefault(const NData& data, std::string_view key, std::string_view deflt);
    static int GetIntFromJson(const NData& data, std::string_view jsonFile, std::string_view key, int deflt);
};
