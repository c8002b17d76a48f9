/*
 * Sets a button's badge from the number of completed pipelines.
 */
#include "game/screens/knight/forge/Crafting_ItemsToCollectNotification.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/ui/screens/UINavButtonBadges.h"

void Crafting_ItemsToCollectNotification::Describe(Fields<Crafting_ItemsToCollectNotification>& f) {
    f.Base<Component>();
    FIELD(m_craftingNotification).Required();
}

void Crafting_ItemsToCollectNotification::Refresh() {
    const int waiting = GameData::GetInstance().GetCraftingData().GetNumCompletedPipelines();
    // The count passed on is at least 1 even when nothing waits; in that case both flags are
    // false.
    m_craftingNotification->SetState(waiting > 0, std::max(waiting, 1), waiting > 0);
}
