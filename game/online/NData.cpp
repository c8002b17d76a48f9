/*
 * Reads named values out of a JSON object and builds requests of the same form. GetString is the
 * base of the other readers: numbers and nested objects are taken from its text. Absence travels
 * as an empty optional until a helper puts a default in its place.
 */
#include "game/online/NData.h"

#include "game/foundation/data/Invariant.h"

std::optional<NData> NData::Parse(std::string_view json) {
    std::optional<JsonValue> value = JsonValue::Parse(json);
    // Only an object has named members, so valid JSON such as a list or a bare number is refused
    // too.
    if (!value || !value->As<JsonValue::Object>()) return {};
    NData data;
    data.m_data = std::move(*value);
    return data;
}

std::optional<std::string> NData::GetString(std::string_view name) const {
    const JsonValue* value = m_data.Find(name);
    // A null member counts as missing.
    if (!value || value->IsNull()) return {};
    return value->ToText();
}

std::optional<int> NData::GetInt(std::string_view name) const {
    const std::optional<std::string> text = GetString(name);
    return text ? Invariant::ParseInt(*text) : std::nullopt;
}

std::optional<NData> NData::GetNData(std::string_view name) const {
    const std::optional<std::string> text = GetString(name);
    // Parsing the text again also opens an object that was sent as a string of JSON.
    return text ? Parse(*text) : std::nullopt;
}

int NData::GetIntJson(std::string_view jsonFile, std::string_view name) const {
    const std::optional<NData> nested = GetNData(jsonFile);
    return nested ? nested->GetInt(name).value_or(0) : 0;
}

NRequestData& NRequestData::AddNumber(std::string_view name, int number) {
    auto& members = std::get<JsonValue::Object>(m_data.value);
    // A name already present gets the new number in place, so adding it twice leaves one member.
    for (auto& [key, value] : members)
        if (key == name) return value.value = int64_t{number}, *this;
    members.emplace_back(name, JsonValue{int64_t{number}});
    return *this;
}

int NDataHelper::GetIntWithDefault(const NData& data, std::string_view key, int deflt) {
    return data.GetInt(key).value_or(deflt);
}

std::string NDataHelper::GetStringWithDefault(const NData& data, std::string_view key, std::string_view deflt) {
    return data.GetString(key).value_or(std::string(deflt));
}

int NDataHelper::GetIntFromJson(const NData& data, std::string_view jsonFile, std::string_view key, int deflt) {
    const int value = data.GetIntJson(jsonFile, key);
    // GetIntJson gives 0 for whatever it cannot read, so a stored 0 yields the default as well:
    // with a default of 5, 3 stays 3 and 0 becomes 5.
    return value != 0 ? value : deflt;
}
