#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/items/generation/LootData.h"

class ItemGenerator;
struct ItemDatabaseItem;

struct WeaponItemGeneratorStats {
    float fDamage = 0;       // of a shot, before the level's damage scale
    float fSpeed = 0;        // shots per second; 0 for a weapon that does not repeat
    float fReloadTime = 0;   // seconds for each shot or charge
    float fCapacity = 0;     // shots or charges
    float fBlock = 0;        // per cent
    float fBlastRadius = 0;  // hundredths of a metre
    float fStatBudget = 0;   // the share of an armour item's budget that it gets for strength and the like
};

struct WeaponItemGeneratorStatScalingPoint {
    int level = 0;
    WeaponItemGeneratorStats lowQualityStats;
    WeaponItemGeneratorStats highQualityStats;
};

// One pattern of weapon or shield, and how its values grow.
struct WeaponItemGeneratorTemplate {
    // Draws seven times, from the shared source when given none. Without scaling points all values are 0.
    WeaponItemGeneratorStats GetWeaponStats(int level, ItemQuality quality, ZRRandom* seededRNG) const;

    std::string strId;
    ItemSlot eSlot = ItemSlot::None;
    std::string strName;  // a text id
    ItemSubType subType = ItemSubType::None;
    std::string strSetID;  // empty: one is drawn
    std::string strAllowedQualities;
    int iMinLevel = 1;
    std::vector<WeaponItemGeneratorStatScalingPoint> statScalingPoints;  // by level
};

// Makes shields and weapons from the templates of "LootSystem/WeaponItemGenerator".
class WeaponItemGenerator {
public:
    explicit WeaponItemGenerator(const ItemGenerator& parent);

    std::vector<ItemSubType> GetSubtypes(ItemSlot slot) const;
    const WeaponItemGeneratorTemplate* GetTemplate(std::string_view id) const;

    // Null when the sub-type that it draws has no template for this level and quality.
    ItemPtr GenerateItem(ItemSlot slot, ItemQuality quality, int level, ItemSubType subType, ZRRandom& seededRNG,
                         bool itemIsPVP, char statBias) const;
    // Null when the entry's template does not exist.
    ItemPtr GenerateNamedItem(const ItemDatabaseItem& entry, int level, ItemQuality quality, ZRRandom& seededRNG) const;
    // Towards the template of its sub-type and set that starts at level 1. No value ever gets worse.
    void UpgradeItem(InventoryItem& item, int numLevels) const;

private:
    const WeaponItemGeneratorTemplate* ChooseTemplate(ItemSlot slot, ItemQuality quality, int level,
                                                      ItemSubType subType, ZRRandom& seededRNG) const;
    // The first of the sub-type where none has the item's set. Null when none starts at level 1.
    const WeaponItemGeneratorTemplate* UpgradeTemplateFor(const InventoryItem& item) const;

    const ItemGenerator& m_ItemGenerator;
    std::vector<WeaponItemGeneratorTemplate> m_Templates;
    ItemGeneratorSuffixes m_Suffixes;
};
