/*
 * Sets the level, fills each worn slot with a newly generated item, and recalculates the stats
 * last, when the whole set is in place.
 */
#include "tests/support/Gear.h"

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"

void WearGear(ItemQuality quality, int level) {
    GameData& data = GameData::GetInstance();
    data.GetPlayerData().SetCurrentLevel(level);
    for (ItemSlot slot : kWornSlots) {
        // Any weapon slot but the carapace repeats the subtype of the item it holds, so it must
        // not be empty.
        const ItemSubType kind = slot == ItemSlot::Weapon_Carapace ? ItemSubType::RocketLauncher
                                 : InventoryItem::SlotIsWeapon(slot)
                                     ? data.GetInventory().GetEquippedItem(slot)->GetSubType()
                                     : ItemSubType::None;
        data.GetInventory().ReplaceItem(
            slot, data.GetItemGenerator().GenerateItem(slot, quality, level, kind, nullptr, 0, true, 0));
    }
    data.GetPlayerData().RecalcStats();
}
