#pragma once

#include "engine/scene/Component.h"

// Reminds the player who has stayed away for two days, and for a week.
class NotificationsManager final : public Component {
public:
    static void Describe(Fields<NotificationsManager>& f);

    static void Create48hNotification();
    static void Create1WeekNotification();

    void OnApplicationPaused() override { Refresh(); }
    void OnApplicationResumed() override { Refresh(); }

private:
    static void Refresh();
    static void UpdateTimedNotifications();
};
