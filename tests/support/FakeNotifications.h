/*
 * Keeps the created notifications in the order of creation, and drops those whose info matches a
 * cancelled key and value. Nothing here watches the time, so an entry stays past its fire time.
 */
#pragma once

#include <vector>

#include "game/services/platform/ZRNotifications.h"

// The device's pending notifications.
struct FakeNotifications : ZRNotifications {
    struct Pending {
        std::string body;
        DateTime fireTime;
        Info info;
    };

    FakeNotifications() { UseInstance(*this); }
    bool IsRegisteredForRemoteNotifications() const override { return allowed; }
    void CreateNotification(std::string_view, std::string_view, std::string_view body, std::string_view,
                            DateTime fireTime, const Info& info, std::string_view) override {
        pending.push_back({std::string(body), fireTime, info});
    }
    void CancelNotification(std::string_view key, std::string_view value) override {
        std::erase_if(pending, [&](const Pending& notification) {
            const auto found = notification.info.find(std::string(key));
            // An empty value matches whatever the key holds. A notification without the key stays
            // in either case.
            return found != notification.info.end() && (value.empty() || found->second == value);
        });
    }

    std::vector<Pending> pending;
    bool allowed = true;  // by the player
};
