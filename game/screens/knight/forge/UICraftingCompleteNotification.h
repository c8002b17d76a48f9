#pragma once

#include "game/items/Forward.h"
#include "game/shell/dialogs/UINotification.h"

class Image;

// The toast that tells a player who is elsewhere that an item waits at the forge.
class UICraftingCompleteNotification final : public UINotification {
public:
    static void Describe(Fields<UICraftingCompleteNotification>& f);

    void SetUp(const InventoryItem& item);

private:
    Ref<TextLabel> m_nameText;
    Ref<Image> m_iconBG, m_icon;
};

class UICraftingCompleteNotificationData final : public ZRUINotificationData {
public:
    UICraftingCompleteNotificationData(ZRUINotification* notification, ItemPtr item)
        : ZRUINotificationData(notification), m_item(std::move(item)) {}

    void SetUpNotification() override;

private:
    ItemPtr m_item;
};
