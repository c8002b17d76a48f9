#include "game/screens/knight/wargear/WargearItemInfoPanel.h"

#include "engine/canvas/UIRect.h"
#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/items/InventoryItem.h"

namespace wargear_item_info_panel {

// Without the last line's end, which would leave a gap below it.
std::string BodyOf(const InventoryItem& item) { return std::string(Strings::Trim(item.GetInfoPanelText())); }

void FitFrame(UIRect* frame, const TextLabel* text) {
    if (frame && text) frame->SetSize(Axis::Vertical, text->PreferredHeight() + ItemInfoPanel::kFrameMargin);
}

}  // namespace wargear_item_info_panel

void ItemInfoPanel::Describe(Fields<ItemInfoPanel>& f) {
    f.Base<Component>();
    FIELD(m_frame);
    FIELD(m_text);
}

void ItemInfoPanel::ShowItem(const ItemPtr& item) {
    if (m_text && item) m_text->SetText(wargear_item_info_panel::BodyOf(*item));
    wargear_item_info_panel::FitFrame(m_frame, m_text);
}

void WargearItemInfoPanel::Describe(Fields<WargearItemInfoPanel>& f) {
    f.Base<Component>();
    FIELD(m_frame);
    FIELD(m_text);
    FIELD(m_title);
}

void WargearItemInfoPanel::ShowItem(const ItemPtr& item, TitleModes titleMode) {
    m_shownItem = item;
    if (m_text)
        m_text->SetText(item ? wargear_item_info_panel::BodyOf(*item)
                             : GameText::Get("STR_CARAPACE_WEAPON_UNLOCK_MSG"));
    if (m_title && !item) {
        m_title->SetText(GameText::Get("STR_ITEMSLOTNAME_CARAPACEWPN"));
    } else if (m_title) {
        switch (titleMode) {
        case TitleModes::SlotName: m_title->SetText(InventoryItem::GetSlotName(item->GetSlot())); break;
        case TitleModes::Equipped: m_title->SetText(GameText::Get("STR_EQUIPPED")); break;
        case TitleModes::Selected: m_title->SetText(GameText::Get("STR_SELECTED")); break;
        }
    }
    UpdateBounds();
}

void WargearItemInfoPanel::ShowEmpty() {
    m_shownItem = nullptr;
    if (m_text) m_text->SetText("\n\n\n");
    UpdateBounds();
}

void WargearItemInfoPanel::UpdateBounds() { wargear_item_info_panel::FitFrame(m_frame, m_text); }
