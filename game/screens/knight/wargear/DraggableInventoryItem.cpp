/*
 * Provides the icon that follows the finger when an item is dragged from the wargear list. Show
 * copies the look of the row's item and starts the drag; the drop and the end are then passed back
 * to that row, which does the equipping. The row and its item are remembered together, so that a
 * drop can tell whether the row still shows what was picked up.
 */
#include "game/screens/knight/wargear/DraggableInventoryItem.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/InventoryItem.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/screens/knight/wargear/InventoryItemListEntry.h"
#include "game/shell/widgets/UIIcons.h"

namespace draggable_inventory_item {
constexpr Color kAwayFromReceiver{0.5f, 0.5f, 0.5f, 1};
}

void DraggableInventoryItem::Describe(Fields<DraggableInventoryItem>& f) {
    f.Base<ZRUIDraggable>();
    FIELD(m_iconBG).Required();
    FIELD(m_icon).Required();
    FIELD(m_border);
    FIELD(m_gearScoreText).Required();
}

void DraggableInventoryItem::Show(InventoryItemListEntry& entry, bool showRequirementWarning) {
    m_entry = &entry;
    m_item = entry.GetItem();
    const InventoryItem& item = *m_item;
    // The warning colour needs both the caller's wish and an item that fails the mission's entry
    // conditions. It then replaces the quality colour on the icon and the white of the score.
    const bool warns = showRequirementWarning && !item.GetSatisfiesMissionEntryConditions();
    const UIIcons& icons = UIIcons::GetInstance();
    m_iconBG->SetSprite(icons.GetWargearIconSmall(item.GetSubType(), true));
    m_iconBG->SetColor(Color::White());
    m_icon->SetSprite(icons.GetWargearIconSmall(item.GetSubType(), false));
    m_icon->SetColor(warns ? InventoryItem::GetWarningColor() : item.GetQualityColor());
    m_gearScoreText->SetText(GameText::GetGearScoreString(item.CalcGearScore()));
    m_gearScoreText->SetColor(warns ? InventoryItem::GetWarningColor() : Color::White());
    if (!WargearTutorialsChecker::IsWargearDragEquipTutorialComplete()) ZRInterventionSystem::Refresh();
    // Comes last, so that the icon is fully dressed before it is activated.
    ActivateAndBeginDrag();
}

void DraggableInventoryItem::End() {
    // Unlike a drop, the end is reported whatever item the row now shows, since the row has to
    // leave its dragging state in any case.
    if (m_entry) m_entry->OnDragEnd();
}

void DraggableInventoryItem::RespondToDrop(ZRUIDragReceiver&) {
    // A second finger may have opened another list meanwhile, which gave the row to another item.
    if (m_entry && m_entry->GetItem() == m_item) m_entry->OnDragEquip();
}

void DraggableInventoryItem::Highlight(bool overReceiver) {
    // White leaves the border sprite in its own colours over a receiver; elsewhere the grey halves
    // them. The border is optional.
    if (m_border) m_border->SetColor(overReceiver ? Color::White() : draggable_inventory_item::kAwayFromReceiver);
}
