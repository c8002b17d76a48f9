#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "game/items/Forward.h"

class InventoryItemListEntry;
class ZRUIDialogDefinition;

// Asks before the last spare item of a slot, the last of its kind or a worn one is scrapped or melted down. The buttons
// of its dialogs are bound to the last two operations.
class DestroyItemChecker final : public Component {
public:
    enum class Mode { Crafting, Scrapping };
    using ItemCheckCallback = std::function<void(InventoryItemListEntry&)>;

    static void Describe(Fields<DestroyItemChecker>& f);

    // When the player begins to hold or drag the item: whether to go on. If not, `endAction` follows the dialog.
    bool EarlyCheck(Mode mode, InventoryItemListEntry& row, ItemCheckCallback endAction);
    // When it would be destroyed: whether `doAction` and `endAction` have run. If not, the player is being asked.
    bool LateCheck(Mode mode, InventoryItemListEntry& row, ItemCheckCallback doAction, ItemCheckCallback endAction);

    void DoDestroyAction();
    void EndDestroyAction();

private:
    void Remember(InventoryItemListEntry& row, ItemCheckCallback doAction, ItemCheckCallback endAction);
    static void Ask(ZRUIDialogDefinition* dialog, std::string_view message);

    Ref<ZRUIDialogDefinition> m_lastItemOfSlotDialog;
    Ref<ZRUIDialogDefinition> m_lastOfSubTypeDialog;

    // Of the last check, until the next.
    ItemCheckCallback m_doAction, m_endAction;
    Ref<InventoryItemListEntry> m_row;
    ItemPtr m_item;  // which the row showed then
};
