#pragma once

#include "game/gamedata/records/GameDataNotifications.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

// Asks the player to allow notifications in the system's settings.
class UIDialog_SoftNotifications final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_SoftNotifications>& f);

    // What the notification would have been about.
    GameDataNotifications::SoftNotificationMessage m_message = GameDataNotifications::SoftNotificationMessage::None;
};
