#pragma once

#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "game/foundation/data/DateTime.h"

// Reminders that the device shows while the game is closed. This base has no device to hand them to: it only keeps the
// newest. The two variants schedule them.
class ZRNotifications : public Component {
public:
    using Info = std::map<std::string, std::string>;  // goes along, and comes back when the reminder opens the game

    static void Describe(Fields<ZRNotifications>& f);
    ZRNotifications() = default;

    static ZRNotifications& GetInstance();  // the first call makes one that has no device
    static void Init();
    static void UseInstance(ZRNotifications& instance) { s_instance = &instance; }  // until it is gone
    static void InitRemoteCallbacks(std::function<void(const std::string& token)> succeeded,
                                    std::function<void(const std::string& error)> failed);

    virtual void Init_Internal() {}
    virtual void Update_Internal() {}
    virtual void RegisterForRemoteNotifications(std::function<void()> onSuccess, std::function<void()> onFailure,
                                                bool forceRequest);
    virtual bool IsRegisteredForRemoteNotifications() const { return false; }
    virtual bool IsRegisteredForLocalNotifications() const { return false; }
    virtual void ProcessLocalNotifications() {}
    virtual void ClearReceivedLocalNotifications() { m_unsentNotification.reset(); }
    // The key is the entry of `info` by which it can be cancelled.
    virtual void CreateNotification(std::string_view profileId, std::string_view title, std::string_view body,
                                    std::string_view actionText, DateTime fireTime, const Info& info,
                                    std::string_view key);
    // The one whose information holds the key, and the value unless that is empty.
    virtual void CancelNotification(std::string_view key, std::string_view value);
    virtual void OnRemoteRegistrationSucceeded(const std::string& token);
    virtual void OnRemoteRegistrationFailed(const std::string& error);
    virtual std::string GetDeviceTokenInfo() const { return "NotSupported"; }
    virtual std::string GetCurrentDeviceToken() { return m_cachedDeviceToken; }

    static std::string CleanDeviceToken(std::string_view token);  // lower case, without dashes
    static std::string CleanDeviceToken(std::span<const uint8_t> bytes);
    const std::string& GetCachedDeviceToken() const { return m_cachedDeviceToken; }
    void SetCachedDeviceToken(std::string token) { m_cachedDeviceToken = std::move(token); }

    std::function<void(const std::string& token)> m_onRemoteRegistrationSucceededCallback;
    std::function<void(const std::string& error)> m_onRemoteRegistrationFailedCallback;

    void OnFrame(float dt) override;

    std::string m_cachedDeviceToken;  // for pushed ones; empty without

private:
    struct NotificationStore {
        std::string m_profileId;
        std::string m_androidTitle;
        std::string m_bodyText;
        std::string m_iosAction;
        DateTime m_time;  // UTC
        Info m_info;
        std::string m_win10Profile;  // the key
    };

    static inline Ref<ZRNotifications> s_instance;

    std::optional<NotificationStore> m_unsentNotification;  // the newest that no device has taken
};
