#include "game/foundation/data/JsonValue.h"

#include <nlohmann/json.hpp>

#include "game/foundation/data/Invariant.h"

namespace {

using LibraryJson = nlohmann::ordered_json;

constexpr int kDeepestJson = 64;  // the tree is walked by recursion

JsonValue FromLibrary(const LibraryJson& json) {
    if (json.is_boolean()) return {json.get<bool>()};
    if (json.is_string()) return {json.get<std::string>()};
    const bool beyondLong = json.is_number_unsigned() && json.get<uint64_t>() > INT64_MAX;
    if (json.is_number_float() || beyondLong) return {json.get<double>()};
    if (json.is_number()) return {json.get<int64_t>()};
    if (json.is_array()) {
        JsonValue::List list;
        for (const LibraryJson& item : json) list.push_back(FromLibrary(item));
        return {std::move(list)};
    }
    if (json.is_object()) {
        JsonValue::Object object;
        for (const auto& member : json.items()) object.emplace_back(member.key(), FromLibrary(member.value()));
        return {std::move(object)};
    }
    return {};
}

struct ToLibrary {
    LibraryJson operator()(std::monostate) const { return nullptr; }
    LibraryJson operator()(const auto& single) const { return single; }
    LibraryJson operator()(const JsonValue::List& list) const {
        LibraryJson json = LibraryJson::array();
        for (const JsonValue& item : list) json.push_back(std::visit(*this, item.value));
        return json;
    }
    LibraryJson operator()(const JsonValue::Object& object) const {
        LibraryJson json = LibraryJson::object();
        for (const auto& [key, member] : object) json[key] = std::visit(*this, member.value);
        return json;
    }
};

}  // namespace

std::optional<JsonValue> JsonValue::Parse(std::string_view text) {
    bool tooDeep = false;
    const auto watchDepth = [&tooDeep](int depth, LibraryJson::parse_event_t, LibraryJson&) {
        tooDeep |= depth > kDeepestJson;
        return !tooDeep;
    };
    const LibraryJson json = LibraryJson::parse(text, watchDepth, /*allow_exceptions=*/false);
    if (tooDeep || json.is_discarded()) return std::nullopt;
    return FromLibrary(json);
}

const JsonValue* JsonValue::Find(std::string_view key) const {
    if (const Object* object = As<Object>())
        for (const auto& [name, member] : *object)
            if (name == key) return &member;
    return nullptr;
}

std::string JsonValue::ToJson() const {
    return std::visit(ToLibrary(), value).dump(-1, ' ', false, LibraryJson::error_handler_t::replace);
}

std::string JsonValue::ToText() const {
    if (const auto* text = As<std::string>()) return *text;
    if (const auto* flag = As<bool>()) return std::string(Invariant::FormatBool(*flag));
    if (const auto* number = As<double>()) return Invariant::Format(*number);
    return IsNull() ? "" : ToJson();
}
