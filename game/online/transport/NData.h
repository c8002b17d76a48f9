#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "game/foundation/data/DateTime.h"
#include "game/foundation/data/JsonValue.h"

// What the game's server answers: values by name. An answer holds only texts, and a getter reads the one it finds; what
// is missing, null or unreadable is none. A copy shares the values of what it was copied from.
class NData {
public:
    // Thrown for what should be a list, an object or a date and is something else. NLogEventRequest takes an answer
    // that is damaged in this way for none.
    struct ParseFailure : std::runtime_error {
        using runtime_error::runtime_error;
    };
    struct Value;
    struct Entry;
    using Dictionary = std::vector<Entry>;  // in the order of adding

    NData();
    explicit NData(const JsonValue::Object& reply);            // each value becomes its text
    static std::optional<NData> Parse(std::string_view json);  // the same; none for what is no JSON object

    const Dictionary& BaseData() const { return *m_data; }
    std::string JSON() const;           // for the log: { "score": 7, "name": Odo}
    std::string ToJson() const;         // real JSON, with each value in its own kind
    JsonValue AsCallAttribute() const;  // both texts, as "JSON" and "BaseData": the way data travel within a call

    bool ContainsKey(std::string_view name) const { return Find(name) != nullptr; }  // with null too
    bool HasErrors() const { return ContainsKey("error"); }
    std::optional<std::string> GetString(std::string_view name) const;
    std::optional<int> GetInt(std::string_view name) const;
    std::optional<int64_t> GetLong(std::string_view name) const;
    std::optional<double> GetDouble(std::string_view name) const;
    std::optional<float> GetFloat(std::string_view name) const;
    std::optional<bool> GetBoolean(std::string_view name) const;

    // These throw.
    std::optional<DateTime> GetDate(std::string_view name) const;  // "2026-03-14T09:30Z"
    std::optional<NData> GetNData(std::string_view name) const;
    std::optional<std::vector<NData>> GetNDataList(std::string_view name) const;  // none for an empty one too
    std::optional<JsonValue::List> GetObjectList(std::string_view name) const;
    std::optional<std::vector<std::string>> GetStringList(std::string_view name) const;
    std::optional<std::vector<int>> GetIntList(std::string_view name) const;
    std::optional<std::vector<float>> GetFloatList(std::string_view name) const;
    int GetIntJson(std::string_view jsonFile, std::string_view name) const;  // a member of that object; else 0

    // Only for what the game itself has put in.
    std::optional<int64_t> GetNumber(std::string_view name) const;  // the nearest one
    std::optional<NData> GetObject(std::string_view name) const;
    std::optional<std::vector<double>> GetDoubleList(std::string_view name) const;
    std::optional<std::vector<bool>> GetBooleanList(std::string_view name) const;
    std::optional<std::vector<int64_t>> GetLongList(std::string_view name) const;

protected:
    void Set(std::string_view name, Value value);  // in the place of an earlier one

private:
    const Value* Find(std::string_view name) const;
    const JsonValue* FindPlain(std::string_view name) const;  // no data of their own
    std::optional<std::string> GetText(std::string_view name) const;
    template <class T>
    std::optional<std::vector<T>> ReadList(std::string_view name, std::string_view expected,
                                           std::optional<T> (*read)(const JsonValue& element)) const;

    std::shared_ptr<Dictionary> m_data;
};

struct NData::Value {
    JsonValue ToJsonValue() const;

    std::variant<JsonValue, NData, std::vector<NData>> held;
};

struct NData::Entry {
    std::string name;
    Value value;
};

// For the records that are read from such data.
class NDataHelper {
public:
    static int GetIntWithDefault(const NData& data, std::string_view key, int deflt);
    static std::string GetStringWithDefault(const NData& data, std::string_view key, std::string_view deflt);
    static int GetIntFromJson(const NData& data, std::string_view jsonFile, std::string_view key, int deflt);
};
