#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "game/foundation/data/JsonValue.h"

// The named values of one event, in the order in which they were added. A name stands only once.
class AnalyticsParameters {
public:
    void Add(std::string_view key, std::string_view text) { Put(key, std::string(text)); }
    void Add(std::string_view key, const char* text) { Put(key, std::string(text)); }
    void Add(std::string_view key, std::integral auto number) { Put(key, static_cast<int64_t>(number)); }
    void Add(std::string_view key, bool flag) { Put(key, flag); }
    void Add(std::string_view key, float number) { Put(key, static_cast<double>(number)); }
    void Add(std::string_view key, NamedEnum auto value) { Add(key, EnumName(value)); }
    void Add(std::string_view key, AnalyticsParameters nested) { Put(key, std::move(nested.m_values)); }
    void Add(std::string_view key, JsonValue::List list) { Put(key, std::move(list)); }
    void AddUnlessEmpty(std::string_view key, std::string_view text) {
        if (!text.empty()) Add(key, text);
    }

    const JsonValue* Find(std::string_view key) const;
    std::string ToJson() const { return JsonValue{m_values}.ToJson(); }
    JsonValue ToValue() && { return {std::move(m_values)}; }

private:
    void Put(std::string_view key, decltype(JsonValue::value) value);

    JsonValue::Object m_values;
};
