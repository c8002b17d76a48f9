/*
 * Sets up the attribution service in a fixed sequence, and does nothing where there is none: the
 * customer ID, if given, goes in before the start, and the conversion data is asked for last.
 */
#include "game/services/analytics/ZRAnalyticsAppsFlyer.h"

#include "game/services/analytics/AnalyticsService.h"

void ZRAnalyticsAppsFlyer::Init(std::string_view developerKey, std::string_view /*iOSAppID*/,
                                std::string_view androidAppID, std::string_view customerUserID) {
    if (!AttributionService::Exists()) return;
    AttributionService& service = AttributionService::Instance();
    if (!customerUserID.empty()) service.SetCustomerUserID(customerUserID);
    service.Start(developerKey);
    service.SetAppID(androidAppID);
    service.SetDebugLogging(false);
    service.RequestConversionData();
}
