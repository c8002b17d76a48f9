/*
 * Stands between a player's wish to scrap or melt down an item and the act itself. Each check
 * first remembers the row, its item and the callbacks, then either lets the caller go on or queues
 * a dialog. The dialog's buttons later call DoDestroyAction or EndDestroyAction, which work from
 * what was remembered. There is room for one check at a time, so a new one replaces the last.
 */
#include "game/screens/knight/wargear/DestroyItemChecker.h"

#include "engine/data/Fields.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/screens/knight/wargear/InventoryItemListEntry.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

void DestroyItemChecker::Describe(Fields<DestroyItemChecker>& f) {
    f.Base<Component>();
    FIELD(m_lastItemOfSlotDialog);
    FIELD(m_lastOfSubTypeDialog);
    OPERATION(DoDestroyAction);
    OPERATION(EndDestroyAction);
}

bool DestroyItemChecker::EarlyCheck(Mode mode, InventoryItemListEntry& row, ItemCheckCallback endAction) {
    // No destroy action is stored at this stage, so confirming the dialog runs just the end action
    // and destroys nothing.
    Remember(row, nullptr, std::move(endAction));

    const GameData& data = GameData::GetInstance();
    const ItemSlot slot = row.GetItem()->GetSlot();
    const ItemList spares = data.GetInventory().GetItemListForSlot(slot, false, true);
    // Items that the crafting data leaves out don't count as spares. If none remain, the player is
    // asked.
    if (!data.GetCraftingData().LeaveOutSlotItems(spares).empty()) return true;

    if (mode == Mode::Scrapping) row.EndScrap();  // or the hold would go on under the dialog
    Ask(m_lastItemOfSlotDialog,
        GameText::Format(mode == Mode::Scrapping ? "STR_LAST_ITEM_FOR_SLOT_SCRAP" : "STR_LAST_ITEM_FOR_SLOT_CRAFT",
                         InventoryItem::GetSlotName(slot)));
    return false;
}

bool DestroyItemChecker::LateCheck(Mode mode, InventoryItemListEntry& row, ItemCheckCallback doAction,
                                   ItemCheckCallback endAction) {
    // Has to come first, since both the dialog and the direct call below rely on the remembered
    // values.
    Remember(row, std::move(doAction), std::move(endAction));

    const bool scraps = mode == Mode::Scrapping;
    const InventoryItem& item = *row.GetItem();
    const GameData& data = GameData::GetInstance();
    const ItemList ofItsKind = data.GetInventory().GetItemListBySubType(item.GetSubType(), true, false);
    // One left means that this is the last of its subtype. This is tested before the worn state,
    // so an item that is both gets the message about the last one.
    if (data.GetCraftingData().LeaveOutSlotItems(ofItsKind).size() == 1) {
        Ask(m_lastOfSubTypeDialog, GameText::Format(scraps ? "STR_LAST_SUBTYPE_SCRAP" : "STR_LAST_SUBTYPE_CRAFT",
                                                    InventoryItem::GetNameForWeaponSubtype(item.GetSubType())));
        return false;
    }
    if (item.IsEquipped()) {
        Ask(m_lastOfSubTypeDialog,
            GameText::Get(scraps ? "STR_NOT_LAST_BUT_EQUIPPED_SCRAP" : "STR_NOT_LAST_BUT_EQUIPPED_CRAFT"));
        return false;
    }
    // Nothing to ask, so it takes the same path as a confirmed dialog, at once.
    DoDestroyAction();
    return true;
}

void DestroyItemChecker::Remember(InventoryItemListEntry& row, ItemCheckCallback doAction,
                                  ItemCheckCallback endAction) {
    m_doAction = std::move(doAction);
    m_endAction = std::move(endAction);
    m_row = &row;
    // Kept beside the row because list rows are reused: the row alone would not tell which item
    // the player was asked about.
    m_item = row.GetItem();
}

void DestroyItemChecker::Ask(ZRUIDialogDefinition* dialog, std::string_view message) {
    if (dialog) dialog->SetExtendedMessage(message);
    ZRUIDialogManager::QueueDialog(dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

void DestroyItemChecker::DoDestroyAction() {
    // The action may begin a check of its own.
    const ItemCheckCallback doAction = m_doAction, endAction = m_endAction;
    const Ref<InventoryItemListEntry> row = m_row;
    // While the player was asked, the list may have given the row to another item.
    if (doAction && row && row->GetItem() == m_item) doAction(*row);
    // Runs even if the row now shows another item, so that the row can finish its hold or drag
    // although nothing was destroyed.
    if (endAction && row) endAction(*row);
}

void DestroyItemChecker::EndDestroyAction() {
    // The way out without destroying: the row is released and the destroy action is left uncalled.
    const ItemCheckCallback endAction = m_endAction;
    if (endAction && m_row) endAction(*m_row);
}
