#include "game/foundation/data/JsonValue.h"

#include <nlohmann/json.hpp>
#include <unordered_map>

#include "game/foundation/data/Invariant.h"

namespace {

using LibraryJson = nlohmann::ordered_json;

constexpr size_t kDeepestJson = 64;  // the tree is walked by recursion

// Puts the tree together as the text is read. The library's own ordered tree searches all earlier members for each new
// one, so that a long answer from a broken server would stop the game for half a minute.
class TreeBuilder : public nlohmann::json_sax<LibraryJson> {
public:
    JsonValue TakeTree() { return std::move(m_root); }

    bool null() override { return Add({}); }
    bool boolean(bool flag) override { return Add({flag}); }
    bool number_integer(int64_t number) override { return Add({number}); }
    bool number_unsigned(uint64_t number) override {
        return number > INT64_MAX ? Add({static_cast<double>(number)}) : Add({static_cast<int64_t>(number)});
    }
    bool number_float(double number, const std::string&) override { return Add({number}); }
    bool string(std::string& text) override { return Add({std::move(text)}); }
    bool binary(binary_t&) override { return false; }  // there is none in text

    bool start_array(size_t) override { return Open({JsonValue::List()}); }
    bool end_array() override { return Close(); }
    bool start_object(size_t) override { return Open({JsonValue::Object()}); }
    bool end_object() override { return Close(); }
    bool key(std::string& name) override {
        Level& level = m_open.back();
        auto& members = std::get<JsonValue::Object>(level.value.value);
        const auto [known, isNew] = level.members.try_emplace(name, members.size());
        if (isNew) members.emplace_back(std::move(name), JsonValue());
        level.member = known->second;
        return true;
    }

    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }

private:
    // A list or an object whose end has not been read yet.
    struct Level {
        JsonValue value;
        std::unordered_map<std::string, size_t> members;  // of two equal keys the last wins, in the first one's place
        size_t member = 0;                                // whose value comes next
    };

    bool Open(JsonValue empty) {
        if (m_open.size() > kDeepestJson) return false;
        m_open.push_back({.value = std::move(empty)});
        return true;
    }

    bool Close() {
        JsonValue whole = std::move(m_open.back().value);
        m_open.pop_back();
        return Add(std::move(whole));
    }

    bool Add(JsonValue value) {
        if (m_open.empty()) {
            m_root = std::move(value);
        } else if (auto* list = std::get_if<JsonValue::List>(&m_open.back().value.value)) {
            list->push_back(std::move(value));
        } else {
            std::get<JsonValue::Object>(m_open.back().value.value)[m_open.back().member].second = std::move(value);
        }
        return true;
    }

    JsonValue m_root;
    std::vector<Level> m_open;  // from the outermost in
};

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
        // Added as to the vector that it is: by key, it would search all earlier members for each.
        std::vector<std::pair<const std::string, LibraryJson>>& members = json.get_ref<LibraryJson::object_t&>();
        for (const auto& [key, member] : object) members.emplace_back(key, std::visit(*this, member.value));
        return json;
    }
};

}  // namespace

std::optional<JsonValue> JsonValue::Parse(std::string_view text) {
    TreeBuilder builder;
    if (!LibraryJson::sax_parse(text, &builder)) return std::nullopt;
    return builder.TakeTree();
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
