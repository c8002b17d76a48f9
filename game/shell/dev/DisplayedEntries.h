#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "game/foundation/data/DateTime.h"

template <class T>
class Fields;

// One line in the developers' view of the traffic with the server.
class BaseDisplayedEntry {
public:
    static void Describe(Fields<BaseDisplayedEntry>& f);
    virtual ~BaseDisplayedEntry() = default;

    bool HasErrors() const { return m_hasErrors; }
    virtual bool MatchesSearch(std::span<const std::string> terms) const = 0;  // any of them
    virtual std::string Message() const = 0;
    virtual int SizeInBytes() const = 0;
    virtual bool InProgress() const = 0;
    virtual DateTime InitialTime() const = 0;

    bool m_hasErrors = false;
};

// Something that the server sent unasked.
class DisplayedMessage final : public BaseDisplayedEntry {
public:
    static void Describe(Fields<DisplayedMessage>& f);
    DisplayedMessage() = default;
    DisplayedMessage(std::string json, bool hasErrors);  // that arrived just now

    bool MatchesSearch(std::span<const std::string> terms) const override;
    std::string Message() const override { return m_requestClass + " " + m_requestEventKey; }
    int SizeInBytes() const override { return static_cast<int>(m_requestJSON.size()); }
    bool InProgress() const override { return false; }
    DateTime InitialTime() const override { return MessageTime(); }

    DateTime MessageTime() const { return DateTime::FromTicks(m_messageTime); }
    const std::string& RequestJSONPretty();

private:
    int64_t m_messageTime = 0;  // ticks
    std::string m_requestClass, m_requestEventKey, m_requestJSON;
    std::string m_requestJSONPretty;  // made when first read
};

// A request, and its response once that has come.
class DisplayedRequestResponsePair final : public BaseDisplayedEntry {
public:
    static void Describe(Fields<DisplayedRequestResponsePair>& f);

    bool MatchesSearch(std::span<const std::string> terms) const override;
    std::string Message() const override { return m_requestClass + " " + m_requestEventKey; }
    int SizeInBytes() const override { return static_cast<int>(m_responseJSON.size()); }
    bool InProgress() const override { return m_responseJSON.empty(); }
    DateTime InitialTime() const override { return RequestTime(); }

    const std::string& GUID() const { return m_guid; }
    DateTime RequestTime() const { return DateTime::FromTicks(m_requestTime); }
    DateTime ResponseTime() const { return DateTime::FromTicks(m_responseTime); }
    TimeSpan RequestResponseDuration() const { return ResponseTime() - RequestTime(); }
    double ProfilerTime() const { return m_profilerTime; }
    std::map<std::string, int>& QueryCounts() { return m_queryCounts; }
    const std::string& RequestJSONPretty();
    const std::string& ResponseJSONPretty();

    // Files hold the query counts as two lists.
    void OnBeforeSerialize();
    void OnAfterDeserialize();

    std::string m_guid;
    std::string m_requestStackTrace;  // where it was sent from
    std::string m_requestClass, m_requestEventKey, m_requestJSON, m_responseJSON;
    int64_t m_requestTime = 0, m_responseTime = 0;  // ticks
    double m_profilerTime = -1;                     // as the server reports it

private:
    std::string m_requestJSONPretty, m_responseJSONPretty;  // made when first read
    std::map<std::string, int> m_queryCounts;               // of the database, by name
    std::vector<std::string> m_queryCounts_Keys;
    std::vector<int> m_queryCounts_Values;
};
