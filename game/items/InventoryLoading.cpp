// Where an Inventory's items come from: the saved game, the default sets, and the seeds of periodic challenges.

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/data/XmlFile.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemOrderings.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/PeriodicChallengeData.h"

namespace {

constexpr std::string_view kNumItemsKey = "Inventory.NumItems";
constexpr std::string_view kDefaultInventoryPath = "LootSystem/DefaultInventory";

// The order of the draws is part of what a challenge's seed means.
constexpr std::array kChallengeArmorSlots = {ItemSlot::Chest,     ItemSlot::Helm,   ItemSlot::Legs,
                                             ItemSlot::Pauldrons, ItemSlot::Shield, ItemSlot::Carapace};
constexpr std::array kChallengeWeaponSlots = {ItemSlot::Weapon_Gun, ItemSlot::Weapon_Cannon, ItemSlot::Weapon_Carapace,
                                              ItemSlot::Weapon_Melee};

// Pads the index to six digits, so 7 gives Inventory.Items[000007]. Save and Load must build the
// same key, or saved items are not found again.
std::string SavedItemKey(int index) { return fmt::format("Inventory.Items[{:06}]", index); }

// Ignores a null item and one without a slot, so callers can pass on a generator's result
// unchecked.
void PutOnKnight(KnightState& knight, const ItemPtr& item) {
    if (item && item->GetSlot() != ItemSlot::None) knight.GetSlot(item->GetSlot()).PopulateFromItem(item);
}

// Draws from the caller's random, so successive calls continue one sequence and their order
// affects the result.
ItemPtr GenerateChallengeItem(ItemSlot slot, ItemSubType subType, ItemQuality quality, int level, ZRRandom& random) {
    return GameData::GetInstance().GetItemGenerator().GenerateItem(slot, quality, level, subType, &random,
                                                                   /*statBias*/ 0,
                                                                   /*allowNamedItems*/ true, /*pvpItemChance*/ 0);
}

ItemList GenerateDailyPlayArmor(ItemQuality quality, int level, int seed) {
    // Armour and weapons each start a fresh random from the seed. That lets
    // PeakAtDailyChallengeWeapons produce the weapons without generating the armour first.
    ZRRandom random(static_cast<uint32_t>(seed));
    ItemList armor;
    for (const ItemSlot slot : kChallengeArmorSlots)
        armor.push_back(GenerateChallengeItem(slot, ItemSubType::None, quality, level, random));
    return armor;
}

// The loadout is matched by position with kChallengeWeaponSlots, so it must hold sub-types for
// gun, cannon, carapace and melee in that order.
ItemList GenerateDailyPlayWeapons(ItemQuality quality, int level, int seed, const Inventory::WeaponLoadout& loadout) {
    ZRRandom random(static_cast<uint32_t>(seed));
    ItemList weapons;
    for (size_t i = 0; i < kChallengeWeaponSlots.size(); ++i)
        weapons.push_back(GenerateChallengeItem(kChallengeWeaponSlots[i], loadout[i], quality, level, random));
    return weapons;
}

}  // namespace

Inventory::Inventory() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void Inventory::Save(ZRKeyValueStore& kvs) {
    kvs.SetInt(kNumItemsKey, GetNumItemsIfKnownToBeNoCrates());
    // Sorts the live list itself, so the inventory's own order changes with a save.
    SortItems(m_ItemList, InventoryItemComparerForSave());
    int index = 0;
    // Dereferences the items unchecked: the list must hold no null, which is why both loading
    // paths drop failed items.
    for (const ItemPtr& item : m_ItemList) kvs.SetString(SavedItemKey(index++), item->ToXmlText());
    // Removes what a longer earlier save left behind: with 5 items now and 8 before, keys 5 to 7
    // go, and the loop stops at the first absent key.
    for (; kvs.ContainsKey(SavedItemKey(index)); ++index) kvs.Remove(SavedItemKey(index));
}

void Inventory::Load(const ZRKeyValueStore& kvs) {
    m_ItemList.clear();
    m_unopenableCrates.clear();
    // Every item takes a key of its own, so there cannot be more items than keys. A count of
    // 2000000 in a store of 300 keys tries at most 300.
    const int count = std::min(kvs.GetInt(kNumItemsKey), kvs.GetNumKeys());  // a damaged count can be huge
    // An unreadable entry is skipped and the rest still load; if none can be read, the default set
    // takes over.
    for (int index = 0; index < count; ++index)
        if (ItemPtr item = InventoryItem::FromXmlText(kvs.GetString(SavedItemKey(index))))
            m_ItemList.push_back(std::move(item));

    if (m_ItemList.empty())
        LoadDefaultInventory("default");
    else
        UpdateLimitStatus();
    // Comes last because the default set puts items on through EquipItem, and loading should not
    // leave slots marked as newly equipped.
    ClearSlotsMarkedAsNewlyEquipped();
}

// With a target knight the items go straight onto it at its level, and the player's list and the
// equipped attribute are left out. Otherwise they join the list at the player's level.
void Inventory::LoadDefaultInventory(std::string_view name, KnightState* targetKnight) {
    const auto asset = Assets::Load<TextAsset>(kDefaultInventoryPath);
    const auto file = asset ? XmlFile::Parse(asset->fileName, asset->text) : nullptr;
    // A missing asset, a failed parse or another root element ends the call with nothing added.
    if (!file || std::string_view(file->Root().name()) != "Inventories") return;

    GameData& data = GameData::GetInstance();
    const int level = targetKnight ? targetKnight->m_level : data.GetPlayerData().GetCurrentLevel();
    for (const pugi::xml_node set : file->Root().children("Inventory")) {
        // The search goes on after a match, so sets that share a name are added together.
        if (name != set.attribute("name").value()) continue;
        for (const pugi::xml_node entry : set.children("Item")) {
            const ItemPtr item = data.GetItemGenerator().GenerateNamedItem(entry.attribute("id").value(), level,
                                                                           /*assertOnFailure*/ true, nullptr);
            if (!item) continue;
            if (targetKnight) {
                PutOnKnight(*targetKnight, item);
                continue;
            }
            m_ItemList.push_back(item);
            // The item is already in the list when it is equipped.
            if (XmlUtil::GetBool(entry, "equipped")) EquipItem(item);
        }
    }
}

// Both calls take the same seed, so the knight's weapons match those from
// PeakAtDailyChallengeWeapons for equal quality, level, seed and loadout.
void Inventory::GeneratePeriodicChallengeSpecialKnightInventory(const PeriodicChallengeKnight& knight, int seed,
                                                                const WeaponLoadout& loadout,
                                                                KnightState& knightState) {
    for (const ItemPtr& item : GenerateDailyPlayArmor(knight.Quality, knight.Level, seed))
        PutOnKnight(knightState, item);
    for (const ItemPtr& item : GenerateDailyPlayWeapons(knight.Quality, knight.Level, seed, loadout))
        PutOnKnight(knightState, item);
}

ItemList Inventory::PeakAtDailyChallengeWeapons(ItemQuality quality, int level, int seed) {
    const auto* challenge = GameData::GetInstance().GetActivePeriodicChallenge();
    // Without a challenge there is no loadout, so the result is four null items; callers must
    // check an entry before using it.
    if (!challenge) return ItemList(kChallengeWeaponSlots.size());
    return GenerateDailyPlayWeapons(quality, level, seed, challenge->GetWeaponLoadout());
}
