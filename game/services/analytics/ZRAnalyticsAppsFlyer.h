#pragma once

#include <string_view>

// Starts the service that learns which advert this installation came from.
class ZRAnalyticsAppsFlyer {
public:
    // Of the two apps this platform's is named. Without a customer ID the service makes up its own.
    void Init(std::string_view developerKey, std::string_view iOSAppID, std::string_view androidAppID,
              std::string_view customerUserID);
};
