#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/Service.h"

class AnalyticsParameters;

// The outside service that collects the game's events.
class AnalyticsService : public Service<AnalyticsService> {
public:
    virtual ~AnalyticsService() = default;

    virtual void Initialise(std::string_view environment, std::function<void()> onCompleted) = 0;
    virtual bool IsInitialised() const = 0;
    virtual void StartDataCollection() = 0;
    virtual void StopDataCollection() = 0;
    virtual void Record(std::string_view event, const AnalyticsParameters& parameters) = 0;
    virtual void Flush() = 0;  // sends what is queued
    virtual std::string GetUserID() const = 0;
};

// The outside service that learns which advert an installation came from.
class AttributionService : public Service<AttributionService> {
public:
    using Values = std::map<std::string, std::string>;

    virtual ~AttributionService() = default;

    virtual void SetCustomerUserID(std::string_view userID) = 0;
    virtual void Start(std::string_view developerKey) = 0;
    virtual void SetAppID(std::string_view appID) = 0;
    virtual void SetDebugLogging(bool on) = 0;
    virtual void RequestConversionData() = 0;
    virtual void SendRichEvent(std::string_view name, const Values& values) = 0;
    virtual void ReportPurchase(std::string_view price, std::string_view currency) = 0;
};
