#pragma once

// What a phone's system offers and a desktop does not.

class DeviceUtils {
public:
    static void EnableImmersiveMode() {}  // hides the system's bars, which its keyboard brings back
};

class OpenAppStoreLinkBindings {
public:
    static bool OpenNotificationSettings() { return false; }  // whether it could
    static bool IsRegisteredForLocalNotifications() { return false; }
};
