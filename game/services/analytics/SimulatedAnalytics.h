#pragma once

#include "game/services/analytics/AnalyticsService.h"
#include "game/services/simulated/SimulatedService.h"

// The start option that names a file: what the two services here are told is added to it, a line for each event.
// Without one nothing is kept.
constexpr const char* kEventsOption = "events";

// Stands in for the service that collects the game's events, which go nowhere.
class SimulatedAnalytics final : public SimulatedService, public AnalyticsService {
public:
    SimulatedAnalytics() : SimulatedService("analytics", {"start", "fail"}) {}

    void Initialise(std::string_view environment, std::function<void()> onCompleted) override;
    bool IsInitialised() const override { return m_isInitialised; }
    void StartDataCollection() override { m_isCollecting = true; }
    void StopDataCollection() override { m_isCollecting = false; }
    void Record(std::string_view event, const AnalyticsParameters& parameters) override;
    void Flush() override {}
    std::string GetUserID() const override { return "local-player"; }

private:
    bool m_isInitialised = false;
    bool m_isCollecting = false;
};

// Stands in for the service that learns where an installation came from.
class SimulatedAttribution final : public SimulatedService, public AttributionService {
public:
    SimulatedAttribution() : SimulatedService("attribution", {"listen"}) {}

    void SetCustomerUserID(std::string_view) override {}
    void Start(std::string_view) override {}
    void SetAppID(std::string_view) override {}
    void SetDebugLogging(bool) override {}
    void RequestConversionData() override {}
    void SendRichEvent(std::string_view name, const Values& values) override;
    void ReportPurchase(std::string_view price, std::string_view currency) override;
};
