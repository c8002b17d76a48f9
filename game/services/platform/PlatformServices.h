#pragma once

#include <string>

// What a phone's system offers and a desktop does not.

// The social network.
class FB {
public:
    static bool IsLoggedIn() { return false; }
};

// The platform's games service.
class ZRGPGServicesManager {
public:
    static bool IsAuthenticated() { return false; }
    static std::string GetLocalPlayerID() { return {}; }
};

// The store's page for reviews.
class ZRRating {
public:
    static void GoToAppStorePageToRate() {}
};

class OpenAppStoreLinkBindings {
public:
    static bool OpenNotificationSettings() { return false; }  // whether it could
};
