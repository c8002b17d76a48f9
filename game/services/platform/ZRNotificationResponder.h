/*
 * Declares the scene component that receives opened notifications, as text from the device or as
 * ready pairs from the game's own code.
 */
#pragma once

#include <string_view>

#include "game/services/platform/ZRNotifications.h"

// Hears of the notification that has opened the game, and tells analytics.
class ZRNotificationResponder final : public Component {
public:
    static void Describe(Fields<ZRNotificationResponder>& f);
    static ZRNotificationResponder* GetInstance() { return s_instance; }

    void OnLocalNotification(std::string_view text);  // "key=value&key=value"
    void OnLocalNotification(ZRNotifications::Info info);
    static ZRNotifications::Info ParseUserInfoString(std::string_view text);
    static void OnDisplayDebugMessage(std::string_view text);

    void OnCreated() override;

private:
    // Set in OnCreated, so GetInstance gives null before that and callers have to check.
    static inline Ref<ZRNotificationResponder> s_instance;
};
