/*
 * Builds random and named armour and raises the level of existing pieces. The constructor reads
 * the tables of names, prefixes and suffixes from XML, and the other methods only read them. A
 * random piece starts bare, gets its words, takes its stats from the template of the chosen
 * suffix, and ends with a set and colours. A named piece skips those tables and takes its name,
 * stats and look from its database entry. Budgets and stats come from the parent ItemGenerator,
 * which is held by reference and must outlive this object.
 */
#include "game/items/generation/ArmorItemGenerator.h"

#include <fmt/format.h>

#include "game/foundation/data/XmlUtil.h"
#include "game/foundation/text/Culture.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"

namespace {

// The most stats a random piece may get, by quality; the fourth and fifth qualities share a limit
// of 4.
constexpr ByQuality<int> kArmorStatLimits = {1, 2, 3, 4, 4, 5};

ItemPtr MakeBareArmor(ItemSlot slot, ItemQuality quality, int level) {
    auto item = std::make_shared<InventoryItem>(slot, quality, level);
    item->SetNonWeaponSubTypeFromSlot();
    item->SetNew(true);
    return item;
}

}  // namespace

ArmorItemGenerator::ArmorItemGenerator(const ItemGenerator& parent) : m_ItemGenerator(parent) {
    const ShippedXml document("LootSystem/ArmorItemGenerator");
    const pugi::xml_node root = document.Root("ArmorItemGenerator");
    for (const pugi::xml_node name : root.children("Name"))
        m_SlotNames.push_back({XmlUtil::GetEnum(name, "slot", ItemSlot::None), XmlUtil::GetString(name, "text"),
                               XmlUtil::GetInt(name, "count", 1)});
    // A prefix without level bounds suits levels from 1 up to the player's level cap.
    for (const pugi::xml_node prefix : root.children("Prefix"))
        m_Prefixes.push_back({XmlUtil::GetInt(prefix, "minlevel", 1),
                              XmlUtil::GetInt(prefix, "maxlevel", GameDataLevelling::GetPlayerLevelCap()),
                              XmlUtil::GetString(prefix, "text"), XmlUtil::GetString(prefix, "quality")});
    m_Suffixes.Load(root);
}

// The steps share one random generator, so reordering them, or adding a draw between them, gives a
// different item for the same seed.
ItemPtr ArmorItemGenerator::GenerateItem(ItemSlot slot, ItemQuality quality, int level, ZRRandom& seededRNG,
                                         bool itemIsPVP, char statBias) const {
    ItemPtr item = MakeBareArmor(slot, quality, level);
    ChooseName(*item, seededRNG);
    ChoosePrefix(*item, seededRNG);
    // Without a fitting suffix no stats are applied, but the piece still gets its set and colours.
    if (const ItemGeneratorSuffix* suffix = m_Suffixes.ChooseFor(*item, itemIsPVP, statBias, seededRNG))
        m_ItemGenerator.ApplyStats(*item, suffix->strStatTemplate, level, ItemGenerator::GetItemBudget(level, quality),
                                   itemIsPVP ? ItemGenerator::GetItemPVPBudget(level, quality) : 0,
                                   ForQuality(kArmorStatLimits, quality, 1), /*canAddItemEffect*/ true, seededRNG);
    ItemGenerator::AssignValidSet(*item, ItemSubType::None, seededRNG);
    ItemGenerator::AssignRandomColors(*item, seededRNG);
    return item;
}

void ArmorItemGenerator::ChooseName(InventoryItem& item, ZRRandom& seededRNG) const {
    for (const ArmorItemGeneratorSlotName& family : m_SlotNames) {
        if (family.eSlot != item.GetSlot()) continue;
        // The upper bound of Range is exclusive, so the 1 is added to count from one: a family of
        // 12 gives "01" to "12". Each family for the slot takes a draw, as the loop does not stop
        // at the first.
        const std::string number = fmt::format("{:02}", seededRNG.Range(0, family.iNameCount) + 1);
        item.SetName(Culture::Format(family.strID, number));
    }
}

void ArmorItemGenerator::ChoosePrefix(InventoryItem& item, ZRRandom& seededRNG) const {
    std::vector<const ArmorItemGeneratorPrefix*> candidates;
    // Both level bounds are inclusive: a prefix for 10 to 20 suits level 10 and level 20. If none
    // fits, the item keeps no prefix and no random number is drawn.
    for (const ArmorItemGeneratorPrefix& prefix : m_Prefixes)
        if (item.GetLevel() >= prefix.iMinLevel && item.GetLevel() <= prefix.iMaxLevel &&
            ItemGenerator::QualityInString(item.GetQuality(), prefix.strAllowedQualities))
            candidates.push_back(&prefix);
    if (!candidates.empty()) item.SetNamePrefix(PickOne(candidates, seededRNG)->strTextID);
}

// The level and quality are taken as given and not checked against the entry's own range. Unlike a
// random piece, it has no limit by quality on its number of stats and can't gain an item effect
// here.
ItemPtr ArmorItemGenerator::GenerateNamedItem(const ItemDatabaseItem& entry, int level, ItemQuality quality,
                                              ZRRandom& seededRNG) const {
    ItemPtr item = MakeBareArmor(entry.m_slot, quality, level);
    item->SetName(entry.m_name);
    m_ItemGenerator.ApplyStats(*item, entry.m_statDistribution, level, ItemGenerator::GetItemBudget(level, quality),
                               entry.IsPVP() ? ItemGenerator::GetItemPVPBudget(level, quality) : 0,
                               ItemGenerator::kAnyNumberOfStats, /*canAddItemEffect*/ false, seededRNG);
    ItemGenerator::AssignNamedLook(*item, entry, seededRNG);
    return item;
}

void ArmorItemGenerator::UpgradeItem(InventoryItem& item, int numLevels) const {
    ItemGenerator::UpgradeStatsByLevels(item, numLevels, /*budgetShare*/ 1);
}
