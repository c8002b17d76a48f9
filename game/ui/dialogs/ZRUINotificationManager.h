#pragma once

#include <deque>
#include <memory>
#include <string_view>
#include <vector>

#include "game/ui/dialogs/ZRUINotification.h"

// Shows toasts one at a time, in the order in which they were raised; in a mission, not before its results. It lives in
// the notification scene.
class ZRUINotificationManager final : public Component {
public:
    static void Describe(Fields<ZRUINotificationManager>& f);
    static bool IsInitialised() { return s_instance != nullptr; }

    static ZRUINotification* GetListedNotification(std::string_view notificationName);  // by its object's name
    static void QueueEntry(std::unique_ptr<ZRUINotificationData> entry);                // dropped without a manager

    static bool MayOpenToast();  // until then they queue
    static bool IsNotificationActive();
    static ZRUINotification* GetActiveNotification();
    static int GetQueuedNotificationCount();

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    static inline Ref<ZRUINotificationManager> s_instance;

    std::vector<Ref<ZRUINotification>> m_externallyReferencedNotifications;

    std::deque<std::unique_ptr<ZRUINotificationData>> m_notificationQueue;
    Ref<ZRUINotification> m_activeNotification;
};
