#pragma once

class InventoryItemListEntry;

// Who owns a list of items, and hears what the player does with its rows.
class IInventoryItemListParent {
public:
    virtual void OnItemSelected(InventoryItemListEntry& entry) = 0;
    virtual void OnItemDeselected(InventoryItemListEntry& entry) = 0;
    virtual void OnItemScrapStart(InventoryItemListEntry& entry) = 0;
    virtual void OnItemScrapped(InventoryItemListEntry& entry) = 0;
    virtual void OnItemDragStart(InventoryItemListEntry& entry) = 0;
    virtual void OnItemDragEnd(InventoryItemListEntry& entry) = 0;
    virtual void OnItemDragEquipped(InventoryItemListEntry& entry) = 0;

protected:
    ~IInventoryItemListParent() = default;
};
