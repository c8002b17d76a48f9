/*
 * Fills the forge's small panels when their Refresh is called: one passes the finished item on to
 * an item info panel, the other writes the crafting level and its FacilityGL value into a label.
 */
#include "game/screens/knight/forge/CraftingPanels.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/screens/knight/wargear/WargearItemInfoPanel.h"

void Crafting_CompletedItem::Describe(Fields<Crafting_CompletedItem>& f) {
    f.Base<Component>();
    FIELD(m_itemInfo).Required();
}

void Crafting_CompletedItem::Refresh(const ItemPtr& item) { m_itemInfo->ShowItem(item); }

void Crafting_Facilities::Describe(Fields<Crafting_Facilities>& f) {
    f.Base<Component>();
    FIELD(m_facilitesInfoText).Required();
}

void Crafting_Facilities::Refresh() {
    const int level = GameData::GetInstance().GetCraftingData().GetCraftingLevel();
    // The level is itself the index, with no offset, so FacilityGL needs an entry for whatever
    // level the player can reach.
    m_facilitesInfoText->SetText(
        GameText::Format("STR_ALLOWS_CRAFTING_TO_X", level, CoreValues::Get().FacilityGL.at(level)));
}

void Crafting_Workbench::Describe(Fields<Crafting_Workbench>& f) { f.Base<Component>(); }
