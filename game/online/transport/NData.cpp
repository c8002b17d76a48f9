/*
 * Keeps the members of a JSON object by name, in their order, and reads them in two ways. GetText
 * and the getters built on it work on a member's text and parse it anew, which suits replies,
 * whose values are all held as text. GetNumber, GetObject and the lists of doubles, booleans and
 * longs take a value just as it was set. A missing member gives nothing, while a malformed date,
 * object or list throws ParseFailure.
 */
#include "game/online/transport/NData.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "game/foundation/data/Invariant.h"

namespace {

// Has no seconds. GetDate throws for a text that does not fit.
constexpr std::string_view kDatePattern = "yyyy-MM-ddTHH:mmZ";

// Takes out pairs of carriage return and line feed; either of them alone stays.
std::string WithoutLineEnds(std::string_view text) {
    std::string kept;
    for (size_t end; (end = text.find("\r\n")) != text.npos; text.remove_prefix(end + 2)) kept += text.substr(0, end);
    kept += text;
    return kept;
}

// Never returns, so callers may use the value right after their check.
[[noreturn]] void Fail(std::string_view name, std::string_view expected) {
    throw NData::ParseFailure(fmt::format("\"{}\" is no {}", name, expected));
}

// The elements in their own kind, none when one is of another.
template <class T>
std::optional<std::vector<T>> ElementsOf(const JsonValue* value) {
    // Kinds are not converted, and one odd element spoils the whole list: 1.5 and true give no
    // list of doubles.
    const auto* list = value ? value->As<JsonValue::List>() : nullptr;
    if (!list) return {};
    std::vector<T> elements;
    for (const JsonValue& element : *list) {
        if (!element.As<T>()) return {};
        elements.push_back(*element.As<T>());
    }
    return elements;
}

}  // namespace

NData::NData() : m_data(std::make_shared<Dictionary>()) {}

// Flattens each value to its text, nested objects and lists too, and leaves null as it is. A 5 is
// held as "5", so GetInt finds it and GetNumber does not.
NData::NData(const JsonValue::Object& reply) : NData() {
    m_data->reserve(reply.size());
    // Not by Set, which would search all earlier members for each: no name comes twice.
    for (const auto& [name, value] : reply)
        m_data->push_back({name, {value.IsNull() ? JsonValue() : JsonValue{WithoutLineEnds(value.ToText())}}});
}

// Nothing for malformed text, and also for valid JSON that is no object, such as a list.
std::optional<NData> NData::Parse(std::string_view json) {
    const std::optional<JsonValue> value = JsonValue::Parse(json);
    const auto* object = value ? value->As<JsonValue::Object>() : nullptr;
    return object ? std::optional(NData(*object)) : std::nullopt;
}

JsonValue NData::Value::ToJsonValue() const {
    const auto fromData = [](const NData& data) {
        JsonValue::Object object;
        for (const auto& [name, value] : data.BaseData()) object.emplace_back(name, value.ToJsonValue());
        return JsonValue{std::move(object)};
    };
    if (const auto* data = std::get_if<NData>(&held)) return fromData(*data);
    const auto* objects = std::get_if<std::vector<NData>>(&held);
    // Whatever is neither an object nor a list of objects must be a plain value. A further kind
    // needs its own branch above, or std::get throws.
    if (!objects) return std::get<JsonValue>(held);
    JsonValue::List list;
    for (const NData& data : *objects) list.push_back(fromData(data));
    return {std::move(list)};
}

// Unlike ToJson, this writes texts without quotes: a 5 and the text Bob give { "n": 5, "who":
// Bob}. Parse would not read that back.
std::string NData::JSON() const {
    std::string entries;
    for (const auto& [name, value] : *m_data)
        entries += fmt::format("{}\"{}\": {}", entries.empty() ? "" : ", ", name, value.ToJsonValue().ToText());
    return "{ " + entries + "}";
}

std::string NData::ToJson() const { return Value{*this}.ToJsonValue().ToJson(); }

// Holds the same data twice, as an object and as the text that JSON writes.
JsonValue NData::AsCallAttribute() const {
    return {JsonValue::Object{{"BaseData", Value{*this}.ToJsonValue()}, {"JSON", JsonValue{JSON()}}}};
}

// A known name keeps its place and gets the new value, so names stay unique.
void NData::Set(std::string_view name, Value value) {
    const auto entry = std::ranges::find(*m_data, name, &Entry::name);
    if (entry != m_data->end()) {
        entry->value = std::move(value);
    } else {
        m_data->push_back({std::string(name), std::move(value)});
    }
}

// Points into the dictionary, and adding a member may move the entries, so use it before the next
// Set.
const NData::Value* NData::Find(std::string_view name) const {
    const auto entry = std::ranges::find(*m_data, name, &Entry::name);
    return entry != m_data->end() ? &entry->value : nullptr;
}

// Null also for a member that holds an object or a list of objects, so GetText finds nothing
// there.
const JsonValue* NData::FindPlain(std::string_view name) const {
    const Value* value = Find(name);
    return value ? std::get_if<JsonValue>(&value->held) : nullptr;
}

// A JSON null counts as missing.
std::optional<std::string> NData::GetText(std::string_view name) const {
    const JsonValue* value = FindPlain(name);
    return value && !value->IsNull() ? std::optional(value->ToText()) : std::nullopt;
}

// Converts nothing: a number put in by Set is no string here, though GetText would give its
// digits.
std::optional<std::string> NData::GetString(std::string_view name) const {
    const JsonValue* value = FindPlain(name);
    const auto* text = value ? value->As<std::string>() : nullptr;
    return text ? std::optional(*text) : std::nullopt;
}

// A missing member is passed on as an empty text. Unlike GetDate, this does not throw for a text
// that is no number.
std::optional<int> NData::GetInt(std::string_view name) const {
    return Invariant::ParseInt(GetText(name).value_or(""));
}

std::optional<int64_t> NData::GetLong(std::string_view name) const {
    return Invariant::ParseLong(GetText(name).value_or(""));
}

std::optional<double> NData::GetDouble(std::string_view name) const {
    return Invariant::ParseDouble(GetText(name).value_or(""));
}

std::optional<float> NData::GetFloat(std::string_view name) const {
    const std::optional<double> value = GetDouble(name);
    return value ? std::optional(static_cast<float>(*value)) : std::nullopt;
}

std::optional<bool> NData::GetBoolean(std::string_view name) const {
    return Invariant::ParseBool(GetText(name).value_or(""));
}

std::optional<DateTime> NData::GetDate(std::string_view name) const {
    const std::optional<std::string> text = GetText(name);
    if (!text) return {};
    const std::optional<DateTime> date = DateTime::ParseExact(*text, kDatePattern);
    if (!date) Fail(name, "date");
    return date;
}

std::optional<NData> NData::GetNData(std::string_view name) const {
    // An object put in by Set is taken as it is; one from a reply is text and has to be parsed.
    if (const Value* value = Find(name))
        if (const auto* data = std::get_if<NData>(&value->held)) return *data;
    const std::optional<std::string> text = GetText(name);
    if (!text) return {};
    std::optional<NData> data = Parse(*text);
    if (!data) Fail(name, "object");
    return data;
}

std::optional<JsonValue::List> NData::GetObjectList(std::string_view name) const {
    const std::optional<std::string> text = GetText(name);
    if (!text) return {};
    const std::optional<JsonValue> value = JsonValue::Parse(*text);
    const auto* list = value ? value->As<JsonValue::List>() : nullptr;
    // The elements may be of any kind; ReadList checks them.
    if (!list) Fail(name, "list");
    return *list;
}

// Passes each element to "read" and throws at the first that it turns down, so no list comes back
// with gaps. "read" is a plain function pointer, so the lambdas given to it cannot capture
// anything.
template <class T>
std::optional<std::vector<T>> NData::ReadList(std::string_view name, std::string_view expected,
                                              std::optional<T> (*read)(const JsonValue& element)) const {
    const std::optional<JsonValue::List> list = GetObjectList(name);
    if (!list) return {};
    std::vector<T> elements;
    for (const JsonValue& element : *list) {
        std::optional<T> value = read(element);
        if (!value) Fail(name, expected);
        elements.push_back(std::move(*value));
    }
    return elements;
}

std::optional<std::vector<NData>> NData::GetNDataList(std::string_view name) const {
    // An empty object stands for no list here. Without this line GetObjectList would throw, as it
    // is no list.
    if (GetText(name) == "{}") return {};
    auto objects = ReadList<NData>(name, "list of objects", [](const JsonValue& element) {
        const auto* object = element.As<JsonValue::Object>();
        return object ? std::optional(NData(*object)) : std::nullopt;
    });
    // An empty list gives nothing as well, so a result has at least one object. GetStringList, by
    // contrast, returns an empty list as such.
    return objects && !objects->empty() ? std::move(objects) : std::nullopt;
}

std::optional<std::vector<std::string>> NData::GetStringList(std::string_view name) const {
    return ReadList<std::string>(name, "list of texts", [](const JsonValue& element) {
        // Numbers and booleans are taken as their text; nested objects and lists make ReadList
        // throw.
        const bool isText = !element.As<JsonValue::Object>() && !element.As<JsonValue::List>();
        return isText ? std::optional(element.ToText()) : std::nullopt;
    });
}

std::optional<std::vector<int>> NData::GetIntList(std::string_view name) const {
    // Goes by the text, so a number in quotes counts too: ["3", 4] gives 3 and 4.
    return ReadList<int>(name, "list of whole numbers",
                         [](const JsonValue& element) { return Invariant::ParseInt(element.ToText()); });
}

std::optional<std::vector<float>> NData::GetFloatList(std::string_view name) const {
    return ReadList<float>(name, "list of numbers",
                           [](const JsonValue& element) { return Invariant::ParseFloat(element.ToText()); });
}

// Gives 0 for a missing object, a missing member and a stored 0 alike, but throws when the
// member's text is no object.
int NData::GetIntJson(std::string_view jsonFile, std::string_view name) const {
    const std::optional<NData> nested = GetNData(jsonFile);
    return nested ? nested->GetInt(name).value_or(0) : 0;
}

std::optional<int64_t> NData::GetNumber(std::string_view name) const {
    const JsonValue* value = FindPlain(name);
    if (!value) return {};
    if (const auto* whole = value->As<int64_t>()) return *whole;
    const auto* real = value->As<double>();
    // In the usual rounding mode 2.5 gives 2 and 3.5 gives 4.
    return real ? std::optional<int64_t>(std::llrint(*real)) : std::nullopt;  // halves to the even one
}

// Does not parse text as GetNData does, so it finds objects put in by Set, not those of a reply.
std::optional<NData> NData::GetObject(std::string_view name) const {
    const Value* value = Find(name);
    const auto* data = value ? std::get_if<NData>(&value->held) : nullptr;
    return data ? std::optional(*data) : std::nullopt;
}

std::optional<std::vector<double>> NData::GetDoubleList(std::string_view name) const {
    return ElementsOf<double>(FindPlain(name));
}

std::optional<std::vector<bool>> NData::GetBooleanList(std::string_view name) const {
    return ElementsOf<bool>(FindPlain(name));
}

std::optional<std::vector<int64_t>> NData::GetLongList(std::string_view name) const {
    return ElementsOf<int64_t>(FindPlain(name));
}

// The default also stands in for a text that is no whole number.
int NDataHelper::GetIntWithDefault(const NData& data, std::string_view key, int deflt) {
    return data.GetInt(key).value_or(deflt);
}

std::string NDataHelper::GetStringWithDefault(const NData& data, std::string_view key, std::string_view deflt) {
    return data.GetString(key).value_or(std::string(deflt));
}

// GetIntJson tells a missing value by 0, so a stored 0 gives the default too: with a default of 5
// it comes back as 5.
int NDataHelper::GetIntFromJson(const NData& data, std::string_view jsonFile, std::string_view key, int deflt) {
    const int value = data.GetIntJson(jsonFile, key);
    return value != 0 ? value : deflt;
}
