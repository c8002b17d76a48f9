#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/Service.h"
#include "game/foundation/data/DateTime.h"

// The device's local notifications. A platform that has them keeps a subclass alive.
class ZRNotifications : public Service<ZRNotifications> {
public:
    using Info = std::map<std::string, std::string>;

    static ZRNotifications* GetInstance() { return Exists() ? &Instance() : nullptr; }
    virtual ~ZRNotifications() = default;

    virtual bool IsRegisteredForRemoteNotifications() const = 0;
    virtual void RegisterForRemoteNotifications(std::function<void()> /*onSuccess*/,
                                                std::function<void()> /*onFailure*/, bool /*forceRequest*/) {}
    virtual void CreateNotification(std::string_view profileId, std::string_view title, std::string_view body,
                                    std::string_view actionText, DateTime fireTime, const Info& info,
                                    std::string_view key) = 0;
    // The pending one whose information holds the key, and the value unless that is empty.
    virtual void CancelNotification(std::string_view key, std::string_view value) = 0;

    std::string m_cachedDeviceToken;  // for pushed ones; empty without
};
