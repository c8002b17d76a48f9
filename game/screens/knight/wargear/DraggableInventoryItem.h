/*
 * Declares the proxy that is dragged in place of a list row: Show is given the row and whether to
 * warn about requirements, GetItem gives the held item, and three overrides answer the drag's end,
 * a drop and hovering.
 */
#pragma once

#include "game/items/Forward.h"
#include "game/ui/widgets/DragAndDrop.h"

class Image;
class InventoryItemListEntry;
class TextLabel;

// What follows the finger while a row of the list is dragged.
class DraggableInventoryItem final : public ZRUIDraggable {
public:
    static void Describe(Fields<DraggableInventoryItem>& f);

    void Show(InventoryItemListEntry& entry, bool showRequirementWarning);
    const ItemPtr& GetItem() const { return m_item; }

    void End() override;
    void RespondToDrop(ZRUIDragReceiver& receiver) override;
    void Highlight(bool overReceiver) override;

private:
    Ref<Image> m_iconBG, m_icon;
    Ref<Image> m_border;
    Ref<TextLabel> m_gearScoreText;

    Ref<InventoryItemListEntry> m_entry;
    ItemPtr m_item;
};
