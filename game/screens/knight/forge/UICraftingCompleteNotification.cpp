/*
 * Fills the toast for a finished item with its name and its icon. The data object carries the item
 * until SetUpNotification passes it on to the toast.
 */
#include "game/screens/knight/forge/UICraftingCompleteNotification.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/items/InventoryItem.h"
#include "game/screens/knight/forge/ItemIcons.h"

void UICraftingCompleteNotification::Describe(Fields<UICraftingCompleteNotification>& f) {
    f.Base<UINotification>();
    FIELD(m_nameText).Required();
    FIELD(m_iconBG).Required();
    FIELD(m_icon).Required();
}

void UICraftingCompleteNotification::SetUp(const InventoryItem& item) {
    m_nameText->SetText(item.GetNameText());
    ItemIcons::Show(*m_iconBG, *m_icon, item);
}

void UICraftingCompleteNotificationData::SetUpNotification() {
    auto* toast = m_notification->As<UICraftingCompleteNotification>();
    // With another kind of notification, or without an item, the toast stays as it was.
    if (toast && m_item) toast->SetUp(*m_item);
}
