/*
 * Keeps the one shared notifications object and the behaviour for when no device takes reminders.
 * CreateNotification then stores the newest reminder, CancelNotification can remove it, and
 * OnFrame passes it on once the object counts as registered. Registration results go to the two
 * callbacks set through InitRemoteCallbacks.
 */
#include "game/services/platform/ZRNotifications.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <utility>

#include "engine/core/LetterCase.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/online/facade/BackEndTime.h"

void ZRNotifications::Describe(Fields<ZRNotifications>& f) { f.Base<Component>(); }

ZRNotifications& ZRNotifications::GetInstance() {
    if (!s_instance) Init();
    return *s_instance;
}

// Makes the base kind only if UseInstance has not supplied another, so a variant has to be set
// before. Init_Internal runs on each call, also for an object that already exists.
void ZRNotifications::Init() {
    if (!s_instance) {
        SceneObject& object = SceneObject::Create("[ZRNotifications]");
        object.KeepAcrossScenes();
        s_instance = &object.Add<ZRNotifications>();
    }
    s_instance->Init_Internal();
}

void ZRNotifications::InitRemoteCallbacks(std::function<void(const std::string&)> succeeded,
                                          std::function<void(const std::string&)> failed) {
    GetInstance().m_onRemoteRegistrationSucceededCallback = std::move(succeeded);
    GetInstance().m_onRemoteRegistrationFailedCallback = std::move(failed);
}

// Without a device, registering fails at once, before this returns.
void ZRNotifications::RegisterForRemoteNotifications(std::function<void()>, std::function<void()> onFailure, bool) {
    if (onFailure) onFailure();
}

void ZRNotifications::CreateNotification(std::string_view profileId, std::string_view title, std::string_view body,
                                         std::string_view actionText, DateTime fireTime, const Info& info,
                                         std::string_view key) {
    if (IsRegisteredForRemoteNotifications()) return;
    // Replaces a reminder that is still waiting; there is room for one.
    m_unsentNotification = {std::string(profileId),  std::string(title), std::string(body),
                            std::string(actionText), fireTime,           info,
                            std::string(key)};
}

// With {"DeliveryID": "42"} waiting, "DeliveryID" with "42" or with an empty value removes it,
// while "DeliveryID" with "7" leaves it.
void ZRNotifications::CancelNotification(std::string_view key, std::string_view value) {
    if (!m_unsentNotification) return;
    const auto found = m_unsentNotification->m_info.find(std::string(key));
    if (found != m_unsentNotification->m_info.end() && (value.empty() || found->second == value))
        m_unsentNotification.reset();
}

void ZRNotifications::OnRemoteRegistrationSucceeded(const std::string& token) {
    if (m_onRemoteRegistrationSucceededCallback) m_onRemoteRegistrationSucceededCallback(token);
}

void ZRNotifications::OnRemoteRegistrationFailed(const std::string& error) {
    if (m_onRemoteRegistrationFailedCallback) m_onRemoteRegistrationFailedCallback(error);
}

std::string ZRNotifications::CleanDeviceToken(std::string_view token) {
    std::string clean = LowerCase(token);
    std::erase(clean, '-');
    return clean;
}

// The bytes 0A and FF become "0A-FF" and then "0aff", the same form as a token that came as text.
std::string ZRNotifications::CleanDeviceToken(std::span<const uint8_t> bytes) {
    return CleanDeviceToken(fmt::format("{:02X}", fmt::join(bytes, "-")));
}

void ZRNotifications::OnFrame(float) {
    if (m_unsentNotification && IsRegisteredForRemoteNotifications()) {
        // Taken out before CreateNotification runs, because that may store a reminder again. The
        // local copy also keeps the texts alive that are passed on as views.
        const NotificationStore unsent = std::move(*std::exchange(m_unsentNotification, std::nullopt));
        // One whose time passed while it waited is dropped silently; one due right now still goes
        // on.
        if (unsent.m_time >= BackEndTime::GetCurrentSyncedUTCTime()) {
            Log::Info("ZRNotifications: Creating unsent notification");
            CreateNotification(unsent.m_profileId, unsent.m_androidTitle, unsent.m_bodyText, unsent.m_iosAction,
                               unsent.m_time, unsent.m_info, unsent.m_win10Profile);
        }
    }
    Update_Internal();
}
