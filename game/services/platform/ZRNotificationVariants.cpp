/*
 * Hands reminders to the device's scheduler and takes them back, in two variants that share their
 * helpers. Both turn a fire time into a delay in seconds, and a key, or a delivery's value, into a
 * number by which the scheduler knows the reminder. The number is computed anew when cancelling,
 * so nothing has to be remembered between runs. The second variant also listens to the scheduler
 * for clicks and for the device token.
 */
#include "game/services/platform/ZRNotificationVariants.h"

#include <cmath>

#include "engine/data/Fields.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/platform/NotificationScheduler.h"
#include "game/services/platform/ZRNotificationResponder.h"

namespace notification_variants {

constexpr std::string_view kDeliveryKey = "DeliveryID";  // is told apart by its value
constexpr double kShortestDelay = 1;                     // seconds; anything sooner is dropped

// Scheduling and cancelling must find the same one.
int32_t HashOf(std::string_view text) {
    // This is 32-bit FNV-1a. The unsigned product wraps as intended, and the cast to uint8_t gives
    // the same result whether char is signed or not. Changing it would leave reminders scheduled
    // by an earlier run out of reach of Cancel.
    uint32_t hash = 2166136261u;
    for (const char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
    return static_cast<int32_t>(hash);
}

// "DeliveryID" with the value "42" hashes "42". With an empty value it hashes "DeliveryID" itself,
// and for other keys the value plays no part.
int32_t IDOf(std::string_view key, std::string_view value) {
    return HashOf(key == kDeliveryKey && !value.empty() ? value : key);
}

// A delivery in the information goes before the key. With {"DeliveryID": "42"} and the key "Daily"
// the number comes from "42", so cancelling has to name "DeliveryID" and "42", not "Daily".
int32_t IDOf(const ZRNotifications::Info& info, std::string_view key) {
    const auto delivery = info.find(std::string(kDeliveryKey));
    return delivery == info.end() ? HashOf(key) : IDOf(kDeliveryKey, delivery->second);
}

double SecondsUntil(DateTime fireTime) { return BackEndTime::TimeUntil(fireTime).TotalSeconds(); }

void Cancel(std::string_view key, std::string_view value) {
    if (NotificationScheduler::Exists()) NotificationScheduler::Instance().Cancel(IDOf(key, value));
}

}  // namespace notification_variants

void ZRNotificationsAndroid::Describe(Fields<ZRNotificationsAndroid>& f) { f.Base<ZRNotifications>(); }

void ZRNotificationsAndroid::CreateNotification(std::string_view profileId, std::string_view title,
                                                std::string_view body, std::string_view actionText, DateTime fireTime,
                                                const Info& info, std::string_view key) {
    using namespace notification_variants;
    // The base returns at once here, since IsRegisteredForRemoteNotifications is true, and so
    // keeps no second copy.
    ZRNotifications::CreateNotification(profileId, title, body, actionText, fireTime, info, key);
    const double delay = SecondsUntil(fireTime);
    // Also catches fire times that have passed, whose delay is negative.
    if (delay <= kShortestDelay || !NotificationScheduler::Exists()) return;
    // The delay is rounded to the nearest second: 1.4 becomes 1 and 1.6 becomes 2. It cannot
    // become 0, because it is above 1 here.
    NotificationScheduler::Instance().Schedule({.id = IDOf(info, key),
                                                .delay = std::llround(delay),
                                                .title = std::string(title),
                                                .body = std::string(body),
                                                .ticker = std::string(body)});
}

void ZRNotificationsAndroid::CancelNotification(std::string_view key, std::string_view value) {
    ZRNotifications::CancelNotification(key, value);
    notification_variants::Cancel(key, value);
}

void ZRPluginNotifications::Describe(Fields<ZRPluginNotifications>& f) { f.Base<ZRNotifications>(); }

// Both listeners are in place before Enable, so nothing that it raises at once is missed. Without
// a scheduler no listener is set.
void ZRPluginNotifications::Init_Internal() {
    if (!NotificationScheduler::Exists()) return;
    NotificationScheduler& package = NotificationScheduler::Instance();
    m_clicked = package.clicked.Listen([](const Info& info) {
        // A click that comes while no responder exists is dropped.
        if (ZRNotificationResponder* responder = ZRNotificationResponder::GetInstance())
            responder->OnLocalNotification(info);
    });
    m_registered = package.registrationIDSent.Listen([this](const std::string& token) {
        if (!token.empty()) OnRemoteRegistrationSucceeded(token);
    });
    package.Enable();
}

void ZRPluginNotifications::CreateNotification(std::string_view profileId, std::string_view title,
                                               std::string_view body, std::string_view actionText, DateTime fireTime,
                                               const Info& info, std::string_view key) {
    using namespace notification_variants;
    ZRNotifications::CreateNotification(profileId, title, body, actionText, fireTime, info, key);
    const double delay = SecondsUntil(fireTime);
    if (delay <= kShortestDelay || !NotificationScheduler::Exists()) return;
    // Here the fraction is cut off, so 1.6 becomes 1. The information goes along, and a click
    // brings it back to the listener in Init_Internal.
    NotificationScheduler::Instance().Schedule({.id = IDOf(info, key),
                                                .delay = static_cast<int64_t>(delay),
                                                .title = std::string(title),
                                                .body = std::string(body),
                                                .info = info,
                                                .profile = std::string(profileId)});
}

void ZRPluginNotifications::CancelNotification(std::string_view key, std::string_view value) {
    ZRNotifications::CancelNotification(key, value);
    notification_variants::Cancel(key, value);
}

// Stores the token before the base tells the game's callback, so the callback can already read it
// from here.
void ZRPluginNotifications::OnRemoteRegistrationSucceeded(const std::string& token) {
    m_deviceToken = m_cachedDeviceToken = token;
    ZRNotifications::OnRemoteRegistrationSucceeded(token);
}

// A token from this run goes before a cached one, and the text says which of the two it is.
std::string ZRPluginNotifications::GetDeviceTokenInfo() const {
    if (!m_deviceToken.empty()) return " Live: " + m_deviceToken;
    return m_cachedDeviceToken.empty() ? "None" : " Cached: " + m_cachedDeviceToken;
}

std::string ZRPluginNotifications::GetCurrentDeviceToken() {
    // Renews the cache too, in case SetCachedDeviceToken has put another token there since.
    if (!m_deviceToken.empty()) m_cachedDeviceToken = m_deviceToken;
    return m_cachedDeviceToken;
}
