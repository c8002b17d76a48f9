#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/runtime/ZRRandom.h"
#include "game/items/generation/ArmorItemGenerator.h"
#include "game/items/generation/ItemDatabase.h"
#include "game/items/generation/WeaponItemGenerator.h"

// Makes every new item (random ones, named ones, the contents of crates) and raises the level of old ones. Whatever
// gives an item gives null when none can be made. Sub-type None is any; a `statBias` is a stat letter, or 0 for none.
//
// Equal seeds give equal items, so the number and the order of the draws are part of what a saved seed means. Without
// a seeded source it draws from its own.
class ItemGenerator {
public:
    static constexpr float k_fChanceOfItemEffect_Superior = 0.05f;
    static constexpr float k_fChanceOfItemEffect_Masterwork = 0.25f;
    static constexpr float k_fChanceOfItemEffect_Artifact = 0.8f;
    static constexpr float k_fChanceOfItemEffect_Mythical = 1;
    static constexpr int kAnyNumberOfStats = 100;

    ItemGenerator();
    ItemGenerator(const ItemGenerator&) = delete;
    ItemGenerator& operator=(const ItemGenerator&) = delete;

    ZRRandom& GetRNG() { return m_defaultRNG; }

    ItemPtr GenerateItem(ItemSlot slot, ItemQuality quality, int level, ItemSubType subType, ZRRandom* seededRNG,
                         char statBias, bool allowNamedItems, float pvpItemChance);
    // A crate that was packed with its item becomes that item.
    ItemPtr GenerateItemFromCrate(const ItemPtr& crate, ZRRandom* seededRNG);
    // At the entry's default quality, or at the one given.
    ItemPtr GenerateNamedItem(std::string_view id, int level, bool assertOnFailure, ZRRandom* seededRNG);
    ItemPtr GenerateNamedItem(std::string_view id, int level, ItemQuality quality, bool assertOnFailure,
                              ZRRandom* seededRNG);
    ItemPtr GenerateNamedItemInternal(const ItemDatabaseItem& entry, int level, ItemQuality quality,
                                      ZRRandom* seededRNG);
    void UpgradeItem(InventoryItem& item, int numLevels);

    // Named items and weapon templates. Look-ups give null or an empty text for an unknown id.
    const ItemDatabase& GetItemDatabase() const { return m_ItemDatabase; }
    const ItemDatabaseItem* PickNamedItem(ItemSlot slot, ItemSubType subType, ItemQuality quality, int level,
                                          bool isPVP, const ZRRandom* seededRNG = nullptr) const;
    const ItemDatabaseItem* GetNamedItemTemplate(std::string_view id) const { return m_ItemDatabase.FindItem(id); }
    bool DoesNamedItemExist(std::string_view id) const { return GetNamedItemTemplate(id) != nullptr; }
    std::string GetNamedItemNameID(std::string_view id) const;
    std::string GetNamedItemNameLocalised(std::string_view id) const;
    const WeaponItemGeneratorTemplate* GetWeaponTemplate(std::string_view id) const {
        return m_WeaponGenerator.GetTemplate(id);
    }
    bool DoesWeaponTemplateExist(std::string_view id) const { return GetWeaponTemplate(id) != nullptr; }
    std::vector<ItemSubType> GetWeaponSubtypes(ItemSlot slot) const { return m_WeaponGenerator.GetSubtypes(slot); }

    // What the armour and weapon generators have in common.
    static bool QualityInString(ItemQuality quality, std::string_view qualityDigits);
    static float ScaleItemBudgetForQuality(float itemBudget, ItemQuality quality);
    static float GetItemBudget(int level, ItemQuality quality, float share = 1);
    static float GetItemPVPBudget(int level, ItemQuality quality);
    static int GetUpgradedLevel(const InventoryItem& item, int numLevels);
    static void AssignValidSet(InventoryItem& item, ItemSubType subType, ZRRandom& seededRNG);
    static void AssignRandomColors(InventoryItem& item, ZRRandom& seededRNG);
    static void AssignNamedLook(InventoryItem& item, const ItemDatabaseItem& entry, ZRRandom& seededRNG);
    // Shares the budgets out among the letters of the template, of which at most `maxStats` different ones count.
    void ApplyStats(InventoryItem& item, std::string_view statTemplate, int itemLevel, float itemBudget,
                    float itemPVPBudget, int maxStats, bool canAddItemEffect, ZRRandom& seededRNG) const;
    // Shares what the budgets have grown by among the statistics that the item has, and sets its level.
    static void UpgradeStats(InventoryItem& item, float itemBudget, float itemPVPBudget, int numLevels);
    static void UpgradeStatsByLevels(InventoryItem& item, int numLevels, float budgetShare);  // works out that growth

private:
    ZRRandom& SourceOrOwn(ZRRandom* seededRNG) { return seededRNG ? *seededRNG : m_defaultRNG; }
    const ZRRandom* IfCallers(const ZRRandom& source) const { return &source == &m_defaultRNG ? nullptr : &source; }

    ZRRandom m_defaultRNG;
    ArmorItemGenerator m_ArmorGenerator;
    WeaponItemGenerator m_WeaponGenerator;
    ItemDatabase m_ItemDatabase;  // after the weapon templates, to which its entries point
};
