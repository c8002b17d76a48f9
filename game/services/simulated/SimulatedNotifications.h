#pragma once

#include <vector>

#include "game/services/platform/NotificationScheduler.h"
#include "game/services/simulated/SimulatedService.h"

// Stands in for a device's notifications: a list of those that would be shown.
class SimulatedNotifications final : public NotificationScheduler, public SimulatedService {
public:
    SimulatedNotifications() : SimulatedService("notifications", {"keep"}) {}

    void Enable() override {}
    void Schedule(Notification notification) override;
    void Cancel(int32_t id) override;

    const std::vector<Notification>& Pending() const { return m_pending; }

private:
    std::vector<Notification> m_pending;
};
