#include "game/services/analytics/AnalyticsParameters.h"

#include <algorithm>
#include <cassert>

const JsonValue* AnalyticsParameters::Find(std::string_view key) const {
    const auto found = std::ranges::find(m_values, key, &JsonValue::Object::value_type::first);
    return found == m_values.end() ? nullptr : &found->second;
}

void AnalyticsParameters::Put(std::string_view key, decltype(JsonValue::value) value) {
    assert(!Find(key) && "an event names a value twice");
    m_values.emplace_back(key, JsonValue{std::move(value)});
}
