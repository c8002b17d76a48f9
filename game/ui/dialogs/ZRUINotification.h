#pragma once

#include "engine/scene/Component.h"

// A toast: a short notice that is shown over any screen and goes away by itself. Its object is hidden in the scene.
class ZRUINotification : public Component {
public:
    static void Describe(Fields<ZRUINotification>& f);

    virtual void Open();
    bool IsOpen() const { return m_open; }
    bool HasExpired() const { return m_timer >= m_duration; }

    void OnFrame(float dt) override;

protected:
    virtual void OnExpiry() {}

    float m_duration = 2;  // real seconds, as the timer's are
    bool m_open = false;
    float m_timer = 0;
};

// A request for a toast. A subclass carries the content, and writes it into the toast when its turn has come.
class ZRUINotificationData {
public:
    explicit ZRUINotificationData(ZRUINotification* notification) : m_notification(notification) {}
    virtual ~ZRUINotificationData() = default;

    virtual void SetUpNotification() {}  // only called while the toast exists
    ZRUINotification* GetNotification() const { return m_notification; }

protected:
    Ref<ZRUINotification> m_notification;
};
