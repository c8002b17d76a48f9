#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// A parsed JSON value as a plain tree. The members of an object keep their order.
struct JsonValue {
    using List = std::vector<JsonValue>;
    using Object = std::vector<std::pair<std::string, JsonValue>>;

    static std::optional<JsonValue> Parse(std::string_view text);  // none when it is malformed or absurdly deep

    template <class T>
    const T* As() const {
        return std::get_if<T>(std::addressof(value));  // for a plain &, clang needs Object whole
    }
    bool IsNull() const { return As<std::monostate>() != nullptr; }
    const JsonValue* Find(std::string_view key) const;  // none also when this is no object

    std::string ToJson() const;  // compact
    // A text as it is, an invariant number, "True" or "False", nothing for null, JSON for a list or an object.
    std::string ToText() const;

    std::variant<std::monostate, bool, int64_t, double, std::string, List, Object> value;
};

// A list of texts or numbers.
template <class Items>
JsonValue ToJsonList(const Items& items) {
    JsonValue::List list;
    for (const auto& item : items) list.push_back({item});
    return {std::move(list)};
}
