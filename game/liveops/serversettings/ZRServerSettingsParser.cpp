#include "game/liveops/serversettings/ZRServerSettingsParser.h"

#include <algorithm>
#include <cstdio>

#include "engine/core/Strings.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/save/ZRFile.h"

namespace server_settings_parser {

constexpr TimeSpan kUnclearSpan = TimeSpan::FromMinutes(1);

enum class Match { None, Partial, Exact };

bool IsText(const JsonValue* value, std::string_view text) {
    const std::string* held = value ? value->As<std::string>() : nullptr;
    return held && *held == text;
}

Match Compare(const JsonValue& entry, std::string_view platform, std::string_view region) {
    const JsonValue* forPlatform = entry.Find("p");
    const JsonValue* forRegion = entry.Find("r");
    if (!platform.empty() && !region.empty() && forPlatform && forRegion)
        return IsText(forPlatform, platform) && IsText(forRegion, region) ? Match::Exact : Match::None;
    if (!platform.empty() && forPlatform) return IsText(forPlatform, platform) ? Match::Partial : Match::None;
    return !region.empty() && IsText(forRegion, region) ? Match::Partial : Match::None;
}

// What a text says of its zone is cut off it. None: UTC.
std::optional<TimeSpan> TakeZone(std::string_view& text) {
    text = Strings::Trim(text);
    if (text.ends_with('Z')) text.remove_suffix(1);
    if (text.ends_with("GMT")) text.remove_suffix(3);
    constexpr size_t kOffsetLength = 6;  // "+02:00"
    if (text.size() <= kOffsetLength) return {};
    const std::string offset(text.substr(text.size() - kOffsetLength));
    int hours = 0, minutes = 0;
    if ((offset[0] != '+' && offset[0] != '-') || std::sscanf(offset.c_str() + 1, "%2d:%2d", &hours, &minutes) != 2)
        return {};
    text.remove_suffix(kOffsetLength);
    const TimeSpan span(hours, minutes, 0);
    return offset[0] == '-' ? -span : span;
}

std::optional<DateTime> ParseDate(std::string_view text) {
    const TimeSpan zone = TakeZone(text).value_or(TimeSpan());
    DateTime moment;
    if (ParseValue(Strings::Trim(text), moment)) return moment - zone;

    int day = 0, month = 0, year = 0, hour = 0, minute = 0, second = 0, length = 0;
    const std::string british(text);
    if (std::sscanf(british.c_str(), "%2d/%2d/%4d%n", &day, &month, &year, &length) != 3) return {};
    const std::string time(Strings::Trim(british.substr(length)));
    if (!time.empty() && std::sscanf(time.c_str(), "%2d:%2d:%2d", &hour, &minute, &second) < 2) return {};
    const bool exists = year >= 1 && month >= 1 && month <= 12 && day >= 1 && day <= DateTime::DaysInMonth(year, month);
    if (!exists || std::min({hour, minute, second}) < 0 || hour > 23 || minute > 59 || second > 59) return {};
    return DateTime(year, month, day, hour, minute, second) - zone;
}

std::vector<int> Numbers(std::string_view text, char separator) {
    std::vector<int> numbers;
    for (std::string_view part : Strings::Split(text, separator))
        numbers.push_back(Invariant::ParseInt(part).value_or(0));
    return numbers;
}

}  // namespace server_settings_parser

bool ZRServerSettingsParser::Parse(Text json) {
    std::optional<JsonValue> parsed = JsonValue::Parse(json);
    if (!parsed || !parsed->As<JsonValue::Object>()) return false;
    parameters = std::move(*parsed);
    return true;
}

bool ZRServerSettingsParser::Load(Text fileName) {
    const std::optional<std::string> text = ZRFile::LoadString(fileName);
    return text && Parse(*text);
}

void ZRServerSettingsParser::Save(Text fileName) const { ZRFile::SaveString(fileName, parameters.ToJson()); }

void ZRServerSettingsParser::Set(Text key, JsonValue value) {
    if (!parameters.As<JsonValue::Object>()) parameters.value = JsonValue::Object();
    auto& settings = std::get<JsonValue::Object>(parameters.value);
    std::erase_if(settings, [&](const auto& setting) { return setting.first == key; });
    settings.emplace_back(key, JsonValue{JsonValue::Object{{"d", std::move(value)}}});
}

const JsonValue* ZRServerSettingsParser::Get(Text key, Text platform, Text region) const {
    using namespace server_settings_parser;
    const JsonValue* setting = parameters.Find(key);
    const JsonValue* value = setting ? setting->Find("d") : nullptr;
    if (!value) return nullptr;
    const JsonValue* overrides = setting->Find("o");
    const auto* entries = overrides ? overrides->As<JsonValue::List>() : nullptr;
    static const JsonValue::List kNone;
    for (const JsonValue& entry : entries ? *entries : kNone) {
        const JsonValue* other = entry.Find("o");
        const Match match = other ? Compare(entry, platform, region) : Match::None;
        if (match == Match::None) continue;
        value = other;
        if (match == Match::Exact && !value->IsNull()) break;
    }
    return value->IsNull() ? nullptr : value;
}

const std::string* ZRServerSettingsParser::FindText(Text key, Text platform, Text region) const {
    const JsonValue* value = Get(key, platform, region);
    return value ? value->As<std::string>() : nullptr;
}

bool ZRServerSettingsParser::GetBool(Text key, bool fallback, Text platform, Text region) const {
    const JsonValue* value = Get(key, platform, region);
    const bool* flag = value ? value->As<bool>() : nullptr;
    return flag ? *flag : fallback;
}

int ZRServerSettingsParser::GetInt(Text key, int fallback, Text platform, Text region) const {
    const JsonValue* value = Get(key, platform, region);
    const int64_t* number = value ? value->As<int64_t>() : nullptr;
    return number ? static_cast<int32_t>(*number) : fallback;  // a longer one keeps its low 32 bits
}

std::string ZRServerSettingsParser::GetString(Text key, Text fallback, Text platform, Text region) const {
    const JsonValue* value = Get(key, platform, region);
    if (!value) return std::string(fallback);
    const std::string* text = value->As<std::string>();
    return text ? *text : "";
}

float ZRServerSettingsParser::GetFloat(Text key, float fallback, Text platform, Text region) const {
    const std::string* text = FindText(key, platform, region);
    return text ? Invariant::ParseFloat(*text).value_or(fallback) : fallback;
}

DateTime ZRServerSettingsParser::GetDateTime(Text key, DateTime fallback, Text platform, Text region) const {
    const std::string* text = FindText(key, platform, region);
    const std::optional<DateTime> moment = text ? server_settings_parser::ParseDate(*text) : std::nullopt;
    return moment ? moment->ToLocalTime() : fallback;
}

TimeSpan ZRServerSettingsParser::GetTimeSpan(Text key, TimeSpan fallback, Text platform, Text region) const {
    const std::string* text = FindText(key, platform, region);
    if (!text) return fallback;
    const std::vector<int> parts = server_settings_parser::Numbers(*text, ':');
    switch (parts.size()) {
    case 1: return TimeSpan::FromTicks(Invariant::ParseLong(*text).value_or(0));
    case 3: return TimeSpan(parts[0], parts[1], parts[2]);
    case 4: return TimeSpan(parts[0], parts[1], parts[2], parts[3]);
    case 5: return TimeSpan(parts[0], parts[1], parts[2], parts[3], parts[4]);
    default: return server_settings_parser::kUnclearSpan;
    }
}

ZRVersionNumber ZRServerSettingsParser::GetVersionNumber(Text key, ZRVersionNumber fallback, Text platform,
                                                         Text region) const {
    const std::string* text = FindText(key, platform, region);
    if (!text) return fallback;
    const std::vector<int> parts = server_settings_parser::Numbers(*text, '.');
    if (parts.size() < 3) return {};
    return {.major = parts[0], .minor = parts[1], .bugfix = parts[2], .other = parts.size() > 3 ? parts[3] : 0};
}
