#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "game/foundation/data/DateTime.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

// The records' way to the device's notifications, and whether the player was asked to allow them.
class GameDataNotifications final : public ISaveGameHandler {
public:
    enum class SoftNotificationMessage { Crafting, SupplyRun, Patrol, Repairs, Count, None };
    friend ENUM_NAMES(SoftNotificationMessage, Crafting, SupplyRun, Patrol, Repairs);

    GameDataNotifications();
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    // Nothing is scheduled without a body. The date is UTC.
    void CreateNotification(std::string_view profileId, std::string_view androidTitle, std::string_view body,
                            std::string_view iosAction, DateTime fireDate,
                            const std::map<std::string, std::string>& info, std::string_view windowsProfile,
                            SoftNotificationMessage message);
    void DoSoftNotificationRequest(SoftNotificationMessage message, std::string_view windowsProfile);
    bool CheckIfSoftNotificationIsNeeded(SoftNotificationMessage) const { return false; }

    bool HasAttemptedToRegisterForNotifications() const { return m_hasAttemptedToRegister; }
    void SetHasAttemptedToRegisterForNotifications(bool attempted) { m_hasAttemptedToRegister = attempted; }

private:
    void VisitKeys(const auto& visit);

    // The game shows no reminders of its own to allow notifications, so these only pass from save to save.
    struct SoftNotificationState {
        int numTimesDisplayed = 0;
        int callsSinceLastDisplayed = 0;
    };

    std::array<SoftNotificationState, static_cast<size_t>(SoftNotificationMessage::Count)> m_softNotificationState;
    bool m_hasAttemptedToRegister = false;
};
