#include "game/gamedata/records/GameDataNotifications.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/gamedata/hub/GameData.h"
#include "game/services/platform/ZRNotifications.h"

namespace {

// The brackets are for a device id, which is always empty.
constexpr std::string_view kAttemptedToRegisterKey = "Notifications[].HasAttemptedToRegister";

std::string ReminderKey(GameDataNotifications::SoftNotificationMessage message, std::string_view counter) {
    return fmt::format("Notifications[].{}.{}", EnumName(message), counter);
}

}  // namespace

GameDataNotifications::GameDataNotifications() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void GameDataNotifications::VisitKeys(const auto& visit) {
    for (const SoftNotificationMessage message : EnumValues<SoftNotificationMessage>()) {
        SoftNotificationState& state = m_softNotificationState[static_cast<size_t>(message)];
        visit(ReminderKey(message, "numTimesDisplayed"), state.numTimesDisplayed, kSavedCount);
        visit(ReminderKey(message, "callsSinceLastDisplayed"), state.callsSinceLastDisplayed, kSavedCount);
    }
    visit(kAttemptedToRegisterKey, m_hasAttemptedToRegister);
}

void GameDataNotifications::Load(const ZRKeyValueStore& store) { VisitKeys(SavedKeyReader{store}); }

void GameDataNotifications::Save(ZRKeyValueStore& store) { VisitKeys(SavedKeyWriter{store}); }

void GameDataNotifications::CreateNotification(std::string_view profileId, std::string_view androidTitle,
                                               std::string_view body, std::string_view iosAction, DateTime fireDate,
                                               const std::map<std::string, std::string>& info,
                                               std::string_view windowsProfile, SoftNotificationMessage) {
    ZRNotifications& service = ZRNotifications::GetInstance();
    if (service.IsRegisteredForRemoteNotifications()) {
        GameData::GetInstance().RequestSaveGame();
    } else {
        Log::Info("GameDataNotifications: Can't create notification as not registered for notifications");
    }
    // The service keeps it until the player has allowed them.
    if (!body.empty())
        service.CreateNotification(profileId, androidTitle, body, iosAction, fireDate, info, windowsProfile);
}

void GameDataNotifications::DoSoftNotificationRequest(SoftNotificationMessage message,
                                                      std::string_view windowsProfile) {
    CreateNotification({}, {}, {}, {}, DateTime::MinValue(), {}, windowsProfile, message);
}
