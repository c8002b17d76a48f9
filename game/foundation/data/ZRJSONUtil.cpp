/*
 * Reads members of a JSON object as the type the caller wants, whatever kind of value they hold.
 * Two helpers convert a member to a double or a whole number or give none, and the getters add the
 * fallback; those for int and float take the wider number first and then check its range. The
 * other two readers treat null in their own way and leave the rest mostly to ZRJSONUtil.
 * FormatJson stands apart and works on text without parsing it.
 */
#include "game/foundation/data/ZRJSONUtil.h"

#include <cfloat>
#include <cmath>
#include <utility>

#include "game/foundation/data/Invariant.h"

namespace {

// The largest int64_t has no exact double, so the bound is the power of two just above it.
constexpr double kFirstBeyondLong = 0x1p63;
constexpr double kFirstBeyondDecimal = 0x1p96;

std::optional<double> MemberAsDouble(const JsonValue* member) {
    if (!member) return std::nullopt;
    if (const auto* number = member->As<double>()) return *number;
    if (const auto* whole = member->As<int64_t>()) return static_cast<double>(*whole);
    if (const auto* flag = member->As<bool>()) return *flag ? 1 : 0;
    if (const auto* text = member->As<std::string>()) return Invariant::ParseDouble(*text);
    // Null, a list and an object have no number.
    return std::nullopt;
}

std::optional<int64_t> MemberAsLong(const JsonValue* member) {
    if (!member) return std::nullopt;
    // Whole numbers do not pass through a double, which would lose digits above 2^53.
    if (const auto* whole = member->As<int64_t>()) return *whole;
    if (const auto* text = member->As<std::string>()) return Invariant::ParseLong(*text);
    const std::optional<double> number = MemberAsDouble(member);
    // Put as a negated "less than" so that not-a-number, for which each comparison is false, is
    // refused as well.
    if (!number || !(std::abs(*number) < kFirstBeyondLong)) return std::nullopt;
    // In the default rounding mode 2.5 becomes 2 and 3.5 becomes 4.
    return std::llrint(*number);
}

// Tells a member that is null from one that is missing, since the latter still gets the fallback.
bool HoldsNull(const JsonValue& object, std::string_view key) {
    const JsonValue* member = object.Find(key);
    return member && member->IsNull();
}

}  // namespace

std::string ZRJSONUtil::GetString(const JsonValue& object, std::string_view key, std::string_view fallback) {
    const JsonValue* member = object.Find(key);
    // ToText() gives an empty text for null, so null is caught here to let the fallback through.
    return member && !member->IsNull() ? member->ToText() : std::string(fallback);
}

int ZRJSONUtil::GetInt(const JsonValue& object, std::string_view key, int fallback) {
    const int64_t number = GetLong(object, key, fallback);
    // 3,000,000,000 fits a long but not an int, and gives the fallback instead of a wrapped
    // number.
    return std::in_range<int>(number) ? static_cast<int>(number) : fallback;
}

int64_t ZRJSONUtil::GetLong(const JsonValue& object, std::string_view key, int64_t fallback) {
    return MemberAsLong(object.Find(key)).value_or(fallback);
}

float ZRJSONUtil::GetFloat(const JsonValue& object, std::string_view key, float fallback) {
    const double number = GetDouble(object, key, fallback);
    // Infinity and not-a-number fail this comparison too.
    return std::abs(number) <= FLT_MAX ? static_cast<float>(number) : fallback;
}

double ZRJSONUtil::GetDouble(const JsonValue& object, std::string_view key, double fallback) {
    return MemberAsDouble(object.Find(key)).value_or(fallback);
}

bool ZRJSONUtil::GetBool(const JsonValue& object, std::string_view key, bool fallback) {
    // The fallback goes in as a text that the next line understands. It serves for missing and
    // null only: "yes" is false even when the fallback is true.
    const std::string text = GetString(object, key, fallback ? "1" : "0");
    return text == "true" || text == "True" || text == "TRUE" || text == "1" || text == "1.0";
}

std::vector<std::string> ZRJSONUtil::GetStringList(const JsonValue& object, std::string_view key) {
    std::vector<std::string> texts;
    const JsonValue* member = object.Find(key);
    // A member that is missing or no list gives an empty result; null items stay in their places
    // as empty texts.
    if (const auto* list = member ? member->As<JsonValue::List>() : nullptr)
        for (const JsonValue& item : *list) texts.push_back(item.ToText());
    return texts;
}

std::string ZRBackEndUtil::GetString(const JsonValue& object, std::string_view key, std::string_view fallback) {
    // The getters inherited from ZRJSONUtil still call its own GetString, so GetBool never meets
    // this "NULL".
    return HoldsNull(object, key) ? "NULL" : ZRJSONUtil::GetString(object, key, fallback);
}

std::string DictUtil::GetString(const JsonValue& object, std::string_view key, std::string_view fallback) {
    return HoldsNull(object, key) ? "" : ZRJSONUtil::GetString(object, key, fallback);
}

int DictUtil::GetInt(const JsonValue& object, std::string_view key, int fallback) {
    return HoldsNull(object, key) ? 0 : ZRJSONUtil::GetInt(object, key, fallback);
}

bool DictUtil::GetBool(const JsonValue& object, std::string_view key, bool fallback) {
    const JsonValue* member = object.Find(key);
    // Only a text is read as a word. Other kinds count as numbers, where anything but 0 is true
    // and null is 0.
    if (const auto* text = member ? member->As<std::string>() : nullptr)
        return Invariant::ParseBool(*text).value_or(fallback);
    return GetDouble(object, key, fallback ? 1 : 0) != 0;
}

float DictUtil::GetFloat(const JsonValue& object, std::string_view key, float fallback) {
    const double number = GetDouble(object, key, fallback);
    // The limit is lower than that of ZRJSONUtil: 1e30 gives the fallback here, although a float
    // could hold it.
    return std::abs(number) < kFirstBeyondDecimal ? static_cast<float>(number) : fallback;
}

double DictUtil::GetDouble(const JsonValue& object, std::string_view key, double fallback) {
    return HoldsNull(object, key) ? 0 : ZRJSONUtil::GetDouble(object, key, fallback);
}

// Copies the text in one pass and adds breaks outside quotes, so {"a":1} becomes a brace, an
// indented "a": 1 and a brace on three lines. White space already in the input is kept, which is
// why it should be compact.
std::string JsonHelper::FormatJson(std::string_view compact) {
    std::string text;
    size_t depth = 0;
    const auto breakLine = [&] { text.append("\n").append(depth, '\t'); };
    bool quoted = false;
    bool escaped = false;
    for (char c : compact) {
        if (c == '"' && !escaped) quoted = !quoted;
        // Set after the quote test, which needs the state left by the character before. The second
        // of two backslashes clears it, so a quote after such a pair ends the text.
        escaped = c == '\\' && !escaped;
        if (!quoted && (c == '}' || c == ']')) {
            // The depth drops before the break, to align the closing bracket with the line that
            // opened it. The test keeps a surplus bracket from wrapping the unsigned depth.
            if (depth > 0) --depth;
            breakLine();
        }
        text += c;
        if (quoted) continue;
        if (c == '{' || c == '[') ++depth;
        if (c == '{' || c == '[' || c == ',') breakLine();
        if (c == ':') text += ' ';
    }
    return text;
}
