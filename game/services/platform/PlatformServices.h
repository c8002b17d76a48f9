#pragma once

#include <string_view>

// What a phone's system offers and a desktop does not.

class DeviceUtils {
public:
    static void EnableImmersiveMode() {}  // hides the system's bars, which its keyboard brings back
};

class OpenAppStoreLinkBindings {
public:
    static void InitBindings() {}
    static void OpenAppStoreLink(std::string_view /*url*/) {}
    static void OpenGameCenterApp() {}
    static bool CanOpenNotificationSettings() { return false; }
    static bool OpenNotificationSettings() { return false; }  // whether it could
    static bool IsRegisteredForLocalNotifications() { return false; }
    static bool IsRegisteredForRemoteNotifications() { return false; }
};
