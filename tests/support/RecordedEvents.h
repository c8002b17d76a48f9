#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/services/analytics/AnalyticsParameters.h"
#include "game/services/analytics/AnalyticsService.h"
#include "game/services/simulated/SimulatedServices.h"

struct NoSimulatedAnalytics {
    NoSimulatedAnalytics() { SimulatedServices::Dismiss("analytics"); }
};

// The analytics service while it lives. It has started, and keeps every event.
class RecordedEvents final : NoSimulatedAnalytics, public AnalyticsService {
public:
    // Those with such a value, as "levelUp 7"; then it forgets all.
    std::vector<std::string> Take(std::string_view key) {
        std::vector<std::string> lines;
        for (const auto& [name, parameters] : std::exchange(m_events, {}))
            if (const JsonValue* value = parameters.Find(key)) lines.push_back(name + " " + value->ToText());
        return lines;
    }
    const auto& All() const { return m_events; }

    void Initialise(std::string_view, std::function<void()> onCompleted) override { onCompleted(); }
    bool IsInitialised() const override { return true; }
    void StartDataCollection() override {}
    void StopDataCollection() override {}
    void Record(std::string_view event, const AnalyticsParameters& parameters) override {
        m_events.emplace_back(event, parameters);
    }
    void Flush() override { ++flushes; }
    std::string GetUserID() const override { return "tester"; }

    int flushes = 0;

private:
    std::vector<std::pair<std::string, AnalyticsParameters>> m_events;
};
