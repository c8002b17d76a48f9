#pragma once

#include "game/items/Forward.h"
#include "game/ui/dialogs/ZRUINotification.h"

// Asks for the toast that tells the player that an item waits at the forge.
class UICraftingCompleteNotificationData final : public ZRUINotificationData {
public:
    UICraftingCompleteNotificationData(ZRUINotification* notification, ItemPtr item)
        : ZRUINotificationData(notification), m_item(std::move(item)) {}

private:
    ItemPtr m_item;
};
