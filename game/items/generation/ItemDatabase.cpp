/*
 * Loads the predefined items from XML and finds them again, by id or by a random pick among those
 * that fit. The constructor turns each element into an entry; a bad one is reported and left out,
 * and loading goes on with the next. Weapon entries name a template that is looked up in the
 * parent ItemGenerator, so its weapon templates must be loaded before this object is built. The
 * parent is used again when picking by sub-type, so it must outlive the database. Lookups return
 * pointers into the item list, which the database owns.
 */
#include "game/items/generation/ItemDatabase.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/SharedRandom.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"

namespace {

void ReportNamedItem(pugi::xml_node item, std::string_view problem) {
    Log::Error(fmt::format("ItemDatabase: the item '{}' {}", item.attribute("id").value(), problem));
}

}  // namespace

// The first character chooses the operation: "+5" adds, "-5" subtracts, "*1.5" and "x1.5"
// multiply, and a plain "5" replaces the stat. A minus sign therefore can't express a negative
// replacement. A missing attribute gives no modifier silently, while an unreadable number is
// reported; in both cases the item itself is kept.
std::optional<ItemDatabaseStatModifier> ItemDatabaseStatModifier::CreateFromXml(pugi::xml_node element,
                                                                                const char* name) {
    const std::string_view text = XmlUtil::GetAttribute(element, name).value();
    if (text.empty()) return std::nullopt;

    const ModifierOp op = text[0] == '+'                     ? ModifierOp::Add
                          : text[0] == '-'                   ? ModifierOp::Sub
                          : text[0] == '*' || text[0] == 'x' ? ModifierOp::Mul
                                                             : ModifierOp::Replace;
    // The operator is cut off before parsing, so "-5" becomes Sub with 5. Left in, the minus would
    // count twice and the stat would rise.
    if (const auto value = Invariant::ParseFloat(op == ModifierOp::Replace ? text : text.substr(1)))
        return ItemDatabaseStatModifier{op, *value};
    // The element is the Weapon node, but the id for the message is on the Item above it.
    ReportNamedItem(element.parent(), fmt::format("has no number in {}=\"{}\"", name, text));
    return std::nullopt;
}

// For a stat of 20, "+5" gives 25, "-5" gives 15, "x1.5" gives 30 and "5" gives 5.
float ItemDatabaseStatModifier::Modify(float stat) const {
    switch (m_eOp) {
    case ModifierOp::Add: return stat + m_value;
    case ModifierOp::Sub: return stat - m_value;
    case ModifierOp::Mul: return stat * m_value;
    case ModifierOp::Replace: break;
    }
    return m_value;
}

// Only the first character of the list counts: "342" gives the quality with value 3. An empty
// list, or a first character outside 1 to 4, gives Common.
ItemQuality ItemDatabaseItem::GetDefaultQuality() const {
    const char digit = m_qualities.empty() ? '0' : m_qualities.front();
    return digit >= '1' && digit <= '4' ? static_cast<ItemQuality>(digit - '0') : ItemQuality::Common;
}

bool ItemDatabaseItem::IsWeapon() const { return InventoryItem::SlotIsWeapon(m_slot); }

ItemDatabase::ItemDatabase(const ItemGenerator& parent) : m_itemGenerator(parent) {
    const ShippedXml document("LootSystem/ItemDatabase");
    for (const pugi::xml_node element : document.Root("ItemDatabase").children("Item")) AddItem(element);
}

// The entry is stored by the last line, so each early return above it drops the whole item.
void ItemDatabase::AddItem(pugi::xml_node element) {
    ItemDatabaseItem entry;
    entry.m_id = XmlUtil::GetString(element, "id");
    // The first item with an id wins; later ones are reported and dropped.
    if (FindItem(entry.m_id)) return ReportNamedItem(element, "is there twice");
    entry.m_slot = XmlUtil::GetEnum(element, "slot", ItemSlot::None);
    entry.m_qualities = XmlUtil::GetString(element, "quality");
    entry.m_name = XmlUtil::GetString(element, "name");

    const pugi::xml_node details = element.child("Details");
    if (!details) return ReportNamedItem(element, "has no Details");
    // The entry's own values are passed as the fallbacks, so a missing attribute leaves the
    // default of the struct in place.
    entry.m_randomDrop = XmlUtil::GetBool(details, "drop", entry.m_randomDrop);
    entry.m_minLevel = XmlUtil::GetInt(details, "minlevel", entry.m_minLevel);
    entry.m_maxLevel = XmlUtil::GetInt(details, "maxlevel", entry.m_maxLevel);
    entry.m_statDistribution = XmlUtil::GetString(details, "stats");

    if (const pugi::xml_node style = element.child("Style")) {
        entry.m_setId = XmlUtil::GetString(style, "set");
        entry.m_primaryColor = XmlUtil::GetString(style, "cola");
        entry.m_secondaryColor = XmlUtil::GetString(style, "colb");
    }

    if (const pugi::xml_node weapon = element.child("Weapon")) {
        entry.m_template = XmlUtil::GetString(weapon, "template");
        const WeaponItemGeneratorTemplate* pattern = m_itemGenerator.GetWeaponTemplate(entry.m_template);
        if (!pattern) return ReportNamedItem(element, fmt::format("has the unknown template '{}'", entry.m_template));
        // The template decides the slot of a weapon and overrides the slot attribute read earlier.
        entry.m_slot = pattern->eSlot;
        entry.m_damageModifier = ItemDatabaseStatModifier::CreateFromXml(weapon, "damage");
        entry.m_speedModifier = ItemDatabaseStatModifier::CreateFromXml(weapon, "speed");
        entry.m_capacityModifier = ItemDatabaseStatModifier::CreateFromXml(weapon, "capacity");
        entry.m_reloadTimeModifier = ItemDatabaseStatModifier::CreateFromXml(weapon, "reload");
        entry.m_statBudgetModifier = ItemDatabaseStatModifier::CreateFromXml(weapon, "statbudget");
        entry.m_blockModifier = ItemDatabaseStatModifier::CreateFromXml(weapon, "block");
        entry.m_blastRadiusModifier = ItemDatabaseStatModifier::CreateFromXml(weapon, "blastradius");
    }
    m_items.push_back(std::move(entry));
}

// Searches from the front and returns null for an unknown id, which AddItem relies on to detect
// duplicates.
const ItemDatabaseItem* ItemDatabase::FindItem(std::string_view itemID) const {
    const auto found = std::ranges::find(m_items, itemID, &ItemDatabaseItem::m_id);
    return found == m_items.end() ? nullptr : &*found;
}

// Only a template tells an entry's sub-type, so armour is never of one.
bool ItemDatabase::IsOfSubType(const ItemDatabaseItem& entry, ItemSubType subType) const {
    const WeaponItemGeneratorTemplate* pattern = m_itemGenerator.GetWeaponTemplate(entry.m_template);
    return pattern && pattern->subType == subType;
}

// Returns null when no entry fits, so callers need a fallback. Entries not meant as random drops
// are passed over here but can still be found by id. PVP entries and others are never mixed.
const ItemDatabaseItem* ItemDatabase::PickItem(ItemSlot slot, ItemSubType subType, ItemQuality quality, int level,
                                               bool isPVP, const ZRRandom* seededRNG) const {
    std::vector<const ItemDatabaseItem*> candidates;
    for (const ItemDatabaseItem& entry : m_items) {
        if (entry.m_slot != slot || entry.IsPVP() != isPVP || !entry.m_randomDrop) continue;
        // Both ends are inclusive: an entry for levels 5 to 10 can be picked at 5 and at 10.
        if (level < entry.m_minLevel || level > entry.m_maxLevel) continue;
        if (!ItemGenerator::QualityInString(quality, entry.m_qualities)) continue;
        if (subType == ItemSubType::None || IsOfSubType(entry, subType)) candidates.push_back(&entry);
    }
    if (candidates.empty()) return nullptr;
    const int count = static_cast<int>(candidates.size());
    // The upper bound is exclusive, so 3 candidates give an index from 0 to 2. The caller's
    // generator is const, so the draw is made on a branch of it; without one the shared random
    // source is used and the pick does not follow the caller's seed.
    return candidates[seededRNG ? seededRNG->Branch().Range(0, count) : SharedRandom::Range(0, count)];
}
