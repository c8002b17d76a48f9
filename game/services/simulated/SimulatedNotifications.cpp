#include "game/services/simulated/SimulatedNotifications.h"

void SimulatedNotifications::Schedule(Notification notification) {
    Cancel(notification.id);
    m_pending.push_back(std::move(notification));
}

void SimulatedNotifications::Cancel(int32_t id) {
    std::erase_if(m_pending, [id](const Notification& pending) { return pending.id == id; });
}
