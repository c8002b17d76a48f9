#pragma once

#include <array>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

struct PeriodicChallengeKnight;

// All the wargear and unopened crates that the player owns, with at most one item worn in each slot.
// Look-ups give null when they find nothing; lists are copies, in the inventory's order unless they say otherwise.
class Inventory final : public ISaveGameHandler {
public:
    enum class LimitStatus { Below, Soft, Severe, Hard, SuperHard, UltraHard };
    friend ENUM_NAMES(LimitStatus, Below, Soft, Severe, Hard, SuperHard, UltraHard);

    using WeaponLoadout = std::array<ItemSubType, 4>;  // gun, cannon, carapace weapon, melee

    Inventory();  // registers Load and Save with the game data

    void Load(const ZRKeyValueStore& kvs) override;  // the set "default", when it holds no item
    void Save(ZRKeyValueStore& kvs) override;        // sorts the inventory
    // Adds a set of "LootSystem/DefaultInventory", or with a knight puts it on that knight alone.
    void LoadDefaultInventory(std::string_view name, KnightState* targetKnight = nullptr);

    // Items go by value wherever the call may change the list that the caller took them from.
    void AddItem(ItemPtr item);     // the first of its slot is worn at once
    void RemoveItem(ItemPtr item);  // refreshes nothing
    // Refreshes the knight's state, statistics, paint and model, also for null. A crate is refused.
    void EquipItem(ItemPtr item);
    void EquipItemAndRefreshKnight(ItemPtr item);
    void EquipByChoice(const ItemPtr& item);  // of the player's: it also counts for the achievements, and is saved
    void UnEquipItem(ItemSlot slot);          // refreshes nothing
    // Wears it in place of what is worn in the item's own slot, which is lost. Refreshes the knight's state alone.
    void ReplaceItem(ItemSlot, ItemPtr item);
    ItemPtr EquipBestItem(ItemSlot slot, ItemSubType subType) { return EquipBestItemOfGearScore(slot, subType, 0); }
    ItemPtr EquipBestItemOfGearScore(ItemSlot slot, ItemSubType subType, float minGearScore);
    bool CanEquipBestItem(ItemSlot slot, ItemSubType subType) const {
        return CanEquipBestItemOfGearScore(slot, subType, 0);
    }
    bool CanEquipBestItemOfGearScore(ItemSlot slot, ItemSubType subType, float minGearScore) const;

    // For the wargear screen to highlight.
    void MarkSlotAsNewlyEquipped(ItemSlot slot);
    const std::vector<ItemSlot>& GetSlotsMarkedAsNewlyEquipped() const { return m_SlotsNewlyEquipped; }
    void ClearSlotsMarkedAsNewlyEquipped() { m_SlotsNewlyEquipped.clear(); }

    // Null when nothing can be made of the crate. It is then kept, but not counted or listed until the next start.
    ItemPtr CreateItemFromCrate(ItemPtr crate);
    void AddGeneratedItemAsCrate(ItemPtr item, ItemCrateType type);
    void AddGeneratedItemsAsCrates(const ItemList& items, ItemCrateType type);
    void GivePlayerRandomCrates();
    int GetNumCrates() const;
    ItemList GetAllCrates() const;  // both in opening order
    ItemList GetCrates(ItemQuality quality) const;

    void UpdateLimitStatus();
    bool UpdateAndCheckLimitStatus(LimitStatus testLimit);        // whether it is below
    LimitStatus GetLimitStatus() const { return m_limitStatus; }  // as last graded
    int GetNumNonCrates() const;
    int GetNumItemsIfKnownToBeNoCrates() const { return static_cast<int>(m_ItemList.size()); }

    // `sort` is by gear score, unless the list is for crafting or upgrading. See ItemOrderings.h.
    const ItemList& GetAllItems() const { return m_ItemList; }
    ItemPtr GetEquippedItem(ItemSlot slot) const;
    ItemList GetEquippedItems() const;
    ItemPtr GetWorstEquippedItem() const;
    ItemList GetNonCrates(bool sort) const;
    ItemList GetItemListForSlot(ItemSlot slot, bool includeEquipped, bool sort) const;
    ItemList GetItemListBySubType(ItemSubType subType, bool includeEquipped, bool sort) const;
    ItemList GetNewItemListForSlot(ItemSlot slot, ItemQuality& bestQuality) const;
    ItemList GetItemListForCrafting(bool sort, int gearScoreLimit) const;
    ItemList GetItemListForUpgrading(bool sort, int gearScoreLimit, bool missionRequirements) const;
    ItemList GetItemsNearestToGearScore(int targetGearScore, bool includeEquipped) const;
    ItemList GetWorstItems(int numWorst);  // spare ones, the weakest first; sorts the inventory
    static int GetUpgradeSortOrder(ItemSubType subType);

    // The strongest; None is any sub-type. On a tie the later, for the last what is worn. Only the first counts crates.
    ItemPtr FindCurrentBestItem(ItemSlot slot, ItemSubType subType, float minGearScore = 0) const;
    ItemPtr FindCurrentBestItem_Valor(ItemSlot slot) const;
    ItemPtr FindBestWearableItem(ItemSlot slot, ItemSubType subType, float minGearScore = 0) const;
    ItemPtr FindBestReplacementItem(const InventoryItem& item, const ItemList& itemsToExclude = {}) const;

    // Whether a new multiplayer item lies unworn that is worth wearing.
    bool CheckForPotentUnequippedPVPItems() const;
    static int GearValueOfPVPStats();

    // The knight of a periodic challenge: equal arguments give equal items. The inventory is not touched.
    static void GeneratePeriodicChallengeSpecialKnightInventory(const PeriodicChallengeKnight& knight, int seed,
                                                                const WeaponLoadout& loadout, KnightState& knightState);
    // The active challenge's four weapons; null for one that cannot be made.
    static ItemList PeakAtDailyChallengeWeapons(ItemQuality quality, int level, int seed);

private:
    static inline const ZRModuleLog s_Log{"Inventory"};

    bool Holds(const ItemPtr& item) const;
    bool IsOpenableCrate(const ItemPtr& item) const;

    ItemList m_ItemList;
    std::vector<ItemSlot> m_SlotsNewlyEquipped;
    LimitStatus m_limitStatus = LimitStatus::Below;
    ItemList m_unopenableCrates;
};
