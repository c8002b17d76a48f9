#include "game/screens/knight/loot/LootItemListEntry.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/knight/wargear/InventoryItemListEntry.h"
#include "game/screens/mission/rewards/RewardItemListEntry.h"

void LootItemListEntry::Describe(Fields<LootItemListEntry>& f) {
    f.Base<Component>();
    OPERATION(OnPressed);
}

void LootItemListEntry::OnPressed() {
    if (UIScreen_OpenSalvage* screen = UIScreen_OpenSalvage::GetInstance())
        screen->OnListItemPressed(Object().Get<WargearItemListEntry>(), Object().Get<RewardItemListEntry>());
}
