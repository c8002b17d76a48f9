#include "game/shell/dev/DisplayedEntries.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/foundation/data/ZRJSONUtil.h"

namespace displayed_entries {

bool HoldsAny(const std::string& text, std::span<const std::string> terms) {
    return std::ranges::any_of(terms, [&](const std::string& term) { return text.find(term) != text.npos; });
}

const std::string& Pretty(const std::string& json, std::string& kept) {
    if (kept.empty()) kept = JsonHelper::FormatJson(json);
    return kept;
}

}  // namespace displayed_entries

void BaseDisplayedEntry::Describe(Fields<BaseDisplayedEntry>& f) { FIELD(m_hasErrors); }

void DisplayedMessage::Describe(Fields<DisplayedMessage>& f) {
    f.Base<BaseDisplayedEntry>();
    FIELD(m_messageTime);
    FIELD(m_requestClass);
    FIELD(m_requestEventKey);
    FIELD(m_requestJSON);
}

DisplayedMessage::DisplayedMessage(std::string json, bool hasErrors)
    : m_messageTime(DateTime::Now().Ticks()), m_requestJSON(std::move(json)) {
    m_hasErrors = hasErrors;
    const JsonValue message = JsonValue::Parse(m_requestJSON).value_or(JsonValue{});
    m_requestClass = ZRJSONUtil::GetString(message, "@class");
    m_requestEventKey = ZRJSONUtil::GetString(message, "extCode", "MISSING");
}

bool DisplayedMessage::MatchesSearch(std::span<const std::string> terms) const {
    return displayed_entries::HoldsAny(m_requestJSON, terms);
}

const std::string& DisplayedMessage::RequestJSONPretty() {
    return displayed_entries::Pretty(m_requestJSON, m_requestJSONPretty);
}

void DisplayedRequestResponsePair::Describe(Fields<DisplayedRequestResponsePair>& f) {
    f.Base<BaseDisplayedEntry>();
    FIELD(m_guid);
    FIELD(m_requestStackTrace);
    FIELD(m_requestClass);
    FIELD(m_requestEventKey);
    FIELD(m_requestJSON);
    FIELD(m_responseJSON);
    FIELD(m_requestTime);
    FIELD(m_responseTime);
    FIELD(m_profilerTime);
    FIELD(m_queryCounts_Keys);
    FIELD(m_queryCounts_Values);
}

bool DisplayedRequestResponsePair::MatchesSearch(std::span<const std::string> terms) const {
    return displayed_entries::HoldsAny(m_requestJSON, terms) || displayed_entries::HoldsAny(m_responseJSON, terms);
}

const std::string& DisplayedRequestResponsePair::RequestJSONPretty() {
    return displayed_entries::Pretty(m_requestJSON, m_requestJSONPretty);
}

const std::string& DisplayedRequestResponsePair::ResponseJSONPretty() {
    return displayed_entries::Pretty(m_responseJSON, m_responseJSONPretty);
}

void DisplayedRequestResponsePair::OnBeforeSerialize() {
    m_queryCounts_Keys.clear();
    m_queryCounts_Values.clear();
    for (const auto& [name, count] : m_queryCounts) {
        m_queryCounts_Keys.push_back(name);
        m_queryCounts_Values.push_back(count);
    }
}

void DisplayedRequestResponsePair::OnAfterDeserialize() {
    m_queryCounts.clear();
    for (size_t i = 0; i < std::min(m_queryCounts_Keys.size(), m_queryCounts_Values.size()); ++i)
        m_queryCounts[m_queryCounts_Keys[i]] = m_queryCounts_Values[i];
}
