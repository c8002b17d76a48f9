#pragma once

// What a phone's system offers and a desktop does not.

// The store's page for reviews.
class ZRRating {
public:
    static void GoToAppStorePageToRate() {}
    static void ShowRatingDialog(float /*delay*/) {}  // in seconds
    static void OnUserDeclinedToRate() {}
    static void OnUserDeclinedToRateForever() {}
};

class DeviceUtils {
public:
    static void EnableImmersiveMode() {}  // hides the system's bars, which its keyboard brings back
};

class OpenAppStoreLinkBindings {
public:
    static bool OpenNotificationSettings() { return false; }  // whether it could
};
