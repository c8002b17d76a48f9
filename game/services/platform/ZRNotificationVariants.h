/*
 * Declares the two kinds of ZRNotifications that reach a real scheduler. Both say that they are
 * registered, which keeps the base from storing reminders. To be the one that GetInstance returns,
 * an object has to be given to UseInstance; Init must follow, because UseInstance alone does not
 * run Init_Internal.
 */
#pragma once

#include "engine/core/Signal.h"
#include "game/services/platform/ZRNotifications.h"

// Schedules with the device itself.
class ZRNotificationsAndroid : public ZRNotifications {
public:
    static void Describe(Fields<ZRNotificationsAndroid>& f);

    // Reached from OnFrame in the base, once a frame.
    void Update_Internal() override { ProcessLocalNotifications(); }
    void RegisterForRemoteNotifications(std::function<void()>, std::function<void()>, bool) override {}
    // Must stay true: otherwise the base would store each new reminder as unsent, although it has
    // been scheduled here as well.
    bool IsRegisteredForRemoteNotifications() const override { return true; }
    void CreateNotification(std::string_view profileId, std::string_view title, std::string_view body,
                            std::string_view actionText, DateTime fireTime, const Info& info,
                            std::string_view key) override;
    void CancelNotification(std::string_view key, std::string_view value) override;
    std::string GetDeviceTokenInfo() const override { return "None :( commented out on android"; }
    std::string GetCurrentDeviceToken() override { return "Android device token not supported yet"; }
};

// Schedules through a package, which also passes on what the player opens.
class ZRPluginNotifications : public ZRNotifications {
public:
    static void Describe(Fields<ZRPluginNotifications>& f);

    void Init_Internal() override;
    void Update_Internal() override { ProcessLocalNotifications(); }
    void RegisterForRemoteNotifications(std::function<void()>, std::function<void()>, bool) override {}
    // True from the start, whether or not a token has come; the token's arrival is told by
    // OnRemoteRegistrationSucceeded.
    bool IsRegisteredForRemoteNotifications() const override { return true; }
    bool IsRegisteredForLocalNotifications() const override { return true; }
    void CreateNotification(std::string_view profileId, std::string_view title, std::string_view body,
                            std::string_view actionText, DateTime fireTime, const Info& info,
                            std::string_view key) override;
    void CancelNotification(std::string_view key, std::string_view value) override;
    void OnRemoteRegistrationSucceeded(const std::string& token) override;
    std::string GetDeviceTokenInfo() const override;
    std::string GetCurrentDeviceToken() override;

private:
    std::string m_deviceToken;  // that came in this run
    // Filled by Init_Internal. The listener behind m_registered captures this, so it must not
    // outlive the object.
    Subscription m_clicked, m_registered;
};
