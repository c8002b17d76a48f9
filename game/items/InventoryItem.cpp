/*
 * Works out what follows from an item's slot, quality, level and upgrade count: gear score,
 * upgrade prices, and the names and colours the player reads. Level comes from the optional
 * statistics and counts as 0 without them, so the scores and prices still compute for such an
 * item. Price and score lookups go through NearestEntry, which tolerates values outside a table.
 * An item may also be marked as a crate, which names it after the crate type unless it was
 * generated beforehand, so that flag has to be set before SetAsCrate.
 */
#include "game/items/InventoryItem.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/math/Math.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/WargearDatabase.h"

namespace {

constexpr float k_fGSGlobalModifier = 5;
// Indexed by the numeric value of ItemQuality, so the entries must stay in enum order.
constexpr std::array k_aGSQualityModifiers = {0.6f, 0.8f, 1.0f, 1.2f, 1.4f, 1.6f};

constexpr Color s_ItemQualityColor_None = Color::FromRgb(0xC8C8C8);
constexpr Color s_ItemQualityColor_Reinforced = Color::FromRgb(0x14E5A4);
constexpr Color s_ItemQualityColor_Superior = Color::FromRgb(0x41C8FF);
constexpr Color s_ItemQualityColor_Masterwork = Color::FromRgb(0xA56CFF);
constexpr Color s_ItemQualityColor_Artifact = Color::FromRgb(0xFF900E);
constexpr Color s_ItemQualityColor_Mythical = Color::FromRgb(0xDC1A25);
constexpr Color s_ItemWarningColour = Color::FromRgb(0xD04036);

// Indexed by the numeric value of ItemSlot. If kNumItemSlots grows without a new string here, the
// extra entry is a null pointer, from which GetSlotNameStringID would build a std::string.
constexpr std::array<const char*, kNumItemSlots> s_strItemSlotNameIDs = {
    "STR_ITEMSLOTNAME_NONE",        "STR_ITEMSLOTNAME_HELM",  "STR_ITEMSLOTNAME_CARAPACE",
    "STR_ITEMSLOTNAME_PAULDRONS",   "STR_ITEMSLOTNAME_CHEST", "STR_ITEMSLOTNAME_LEGS",
    "STR_ITEMSLOTNAME_SHIELD",      "STR_ITEMSLOTNAME_GUN",   "STR_ITEMSLOTNAME_CANNON",
    "STR_ITEMSLOTNAME_CARAPACEWPN", "STR_ITEMSLOTNAME_MELEE"};

// A saved item may carry any level and count of upgrades, and a tuning table may be short.
template <class Table>
typename Table::value_type NearestEntry(const Table& table, int index) {
    // With no entries the upper bound below would be -1, and std::clamp is undefined when its
    // bounds are reversed.
    if (table.empty()) return {};
    // In a table of six, index 9 reads entry 5 and index -1 reads entry 0.
    return table[std::clamp(index, 0, static_cast<int>(table.size()) - 1)];
}

}  // namespace

// Only the level is filled in; the other statistics keep their defaults until something sets them.
InventoryItem::InventoryItem(ItemSlot slot, ItemQuality quality, int level)
    : m_eSlot(slot), m_eQuality(quality), m_Stats(ItemStats{.m_iLevel = level}) {}

// A slot without a definition leaves the sub-type as it was.
void InventoryItem::SetNonWeaponSubTypeFromSlot() {
    if (const WargearItemDef* def = WargearDatabase::FindItemDef(m_eSlot)) m_subType = def->subType;
}

// Compares with zero rather than testing for a positive value, so a penalty counts as a PVP stat
// too.
bool InventoryItem::HasPVPStats() const {
    return m_Stats &&
           (m_Stats->m_fMultiplayerOpponentDmgMultiplier != 0 || m_Stats->m_fMultiplayerOpponentDmgResistance != 0 ||
            m_Stats->m_fMultiplayerFuryBuildupMultiplier != 0 || m_Stats->m_fMultiplayerFuryBuildupResistance != 0);
}

// The statistic is held in percent: 15 comes back as 0.15. An item without statistics gives 0,
// which means no bonus.
float InventoryItem::GetMultiplayerOpponentDmgMultiplier() const {
    return m_Stats ? m_Stats->m_fMultiplayerOpponentDmgMultiplier / 100 : 0;
}

float InventoryItem::GetMultiplayerOpponentDmgResist() const {
    return m_Stats ? m_Stats->m_fMultiplayerOpponentDmgResistance / 100 : 0;
}

float InventoryItem::GetMultiplayerFuryBuildupMultiplier() const {
    return m_Stats ? m_Stats->m_fMultiplayerFuryBuildupMultiplier / 100 : 0;
}

float InventoryItem::GetMultiplayerFuryBuildupResistance() const {
    return m_Stats ? m_Stats->m_fMultiplayerFuryBuildupResistance / 100 : 0;
}

float InventoryItem::GetQualityModifier(ItemQuality quality) {
    return NearestEntry(k_aGSQualityModifiers, static_cast<int>(quality));
}

// Level 7 with modifier 0.8 gives 7 * 5 * 0.8 = 28. With the present modifiers a level is worth 3,
// 4, 5, 6, 7 or 8 points, so rounding only removes floating-point error; truncating could lose a
// point.
int InventoryItem::CalcGearScore(int level, ItemQuality quality) {
    return Math::RoundToInt(static_cast<float>(level) * k_fGSGlobalModifier * GetQualityModifier(quality));
}

// Above Common the allowance grows with the numeric quality: value 2 allows 3 upgrades, value 3
// allows 4.
int InventoryItem::GetMaxNumUpgrades() const {
    return m_eQuality == ItemQuality::Common ? 0 : static_cast<int>(m_eQuality) + 1;
}

// The guard asks only whether one upgrade is left, so the caller must keep numUpgrades within the
// remainder. The counter is raised first, and UpgradeItem receives the item with the new count.
void InventoryItem::Upgrade(int numUpgrades) {
    if (!HasUpgradesLeft()) return;
    m_upgrades += numUpgrades;
    GameData::GetInstance().GetItemGenerator().UpgradeItem(*this, numUpgrades);
}

int InventoryItem::CalcUpgradeCost(int itemLevel, int upgrades, ItemQuality itemQuality) {
    const auto& crafting = CoreValues::Get().CrBase;
    // Levels count from 1 and the table from 0, so level 1 reads the first entry.
    const float base =
        NearestEntry(crafting.SCG, itemLevel - 1) * NearestEntry(crafting.QCMs, static_cast<int>(itemQuality)).S;
    // The upgrades already made select the factor for the next one. With a base of 150 and a
    // factor of 0.25 the price is 37.5, cut to 37. The floor of 1 keeps an upgrade from being
    // free, even where an empty table makes the product 0.
    return std::max(1, Math::TruncateToInt(NearestEntry(crafting.UM, upgrades) * base));
}

// Zero can only mean that no upgrade is to be had, since the static overload returns at least 1.
int InventoryItem::CalcUpgradeCost() const {
    if (m_eQuality == ItemQuality::Common || !HasUpgradesLeft()) return 0;
    return CalcUpgradeCost(GetLevel(), m_upgrades, m_eQuality);
}

// Counts one level for each upgrade still open. Level 10 at quality value 2 with 1 of 3 upgrades
// used can reach level 12, a score of 60.
bool InventoryItem::CanBeUpgradedToGearScore(int targetGearScore) const {
    return CalcGearScore(GetLevel() + GetMaxNumUpgrades() - m_upgrades, m_eQuality) >= targetGearScore;
}

// Prices the upgrades one by one, as both level and count rise with each. From level 10 at quality
// value 2, unused, a target of 58 takes two: level 11 scores 55, level 12 scores 60. An
// unreachable target yields the cost of all that are left, so ask CanBeUpgradedToGearScore first.
int InventoryItem::GetCostOfUpgradingToGearScore(int targetGearScore, int& numUpgrades) const {
    int cost = 0;
    numUpgrades = 0;
    while (m_upgrades + numUpgrades < GetMaxNumUpgrades()) {
        cost += CalcUpgradeCost(GetLevel() + numUpgrades, m_upgrades + numUpgrades, m_eQuality);
        ++numUpgrades;
        // Tested after the step, so one upgrade is priced even if the item already meets the
        // target.
        if (CalcGearScore(GetLevel() + numUpgrades, m_eQuality) >= targetGearScore) break;
    }
    return cost;
}

void InventoryItem::Equip(bool equip) {
    m_bEquipped = equip;
    if (equip) m_bNew = false;
}

void InventoryItem::SetAsCrate(ItemCrateType type, bool shouldGeneratePVPItem) {
    m_bCrate = true;
    m_crateType = type;
    m_bIsPVPCrate = shouldGeneratePVPItem;
    // A generated item keeps its own name inside the box; only a recipe is named after the crate.
    if (m_bAlreadyGenerated) return;

    switch (type) {
    case ItemCrateType::Weapon: m_strNameID = "STRI_CRATE_WEAPON"; break;
    case ItemCrateType::Armor: m_strNameID = "STRI_CRATE_ARMOR"; break;
    case ItemCrateType::Bonus:
    case ItemCrateType::ValourChest: m_strNameID = "STRI_CRATE_BONUS"; break;
    case ItemCrateType::Crafted: m_strNameID = "STRI_CRATE_CRAFTED"; break;
    case ItemCrateType::QuestReward: m_strNameID = "STRI_CRATE_QUEST"; break;
    // These types leave the name as it was.
    case ItemCrateType::Supply:
    case ItemCrateType::SalvagedOre:
    case ItemCrateType::Invalid:
    case ItemCrateType::DailyReward: break;
    }
}

// The name and the already-generated flag stay as they are.
void InventoryItem::UnsetAsCrate() {
    m_bCrate = false;
    m_bIsPVPCrate = false;
    m_crateType = ItemCrateType::Invalid;
}

// Given A, then B, then reset, the item wears A and remembers B as the set before the reset.
// Choosing a set other than the original clears that memory.
void InventoryItem::SetSetID(std::string setID) {
    if (m_originalSetID.empty()) m_originalSetID = setID;
    // Without this return a second reset in a row would overwrite the remembered B with A.
    if (setID == m_strSetID) return;
    // Has to run before the move below, because it needs both the old and the new set id.
    m_setIDBeforeReset = setID == m_originalSetID ? m_strSetID : "";
    m_strSetID = std::move(setID);
}

void InventoryItem::ResetSetIDToOriginal() {
    if (!m_originalSetID.empty()) SetSetID(m_originalSetID);
}

// Searches the text ids, not the translated words, so the answer does not depend on the language.
// The three ids are joined without a separator.
bool InventoryItem::ContainsName(std::string_view nameSegmentStrID) const {
    return GetFullStrNameById().find(nameSegmentStrID) != std::string::npos;
}

Color InventoryItem::GetQualityColor(ItemQuality quality) {
    switch (quality) {
    case ItemQuality::Reinforced: return s_ItemQualityColor_Reinforced;
    case ItemQuality::Superior: return s_ItemQualityColor_Superior;
    case ItemQuality::Masterwork: return s_ItemQualityColor_Masterwork;
    case ItemQuality::Artifact: return s_ItemQualityColor_Artifact;
    case ItemQuality::Mythical: return s_ItemQualityColor_Mythical;
    case ItemQuality::Common:
    case ItemQuality::Count: break;
    }
    return s_ItemQualityColor_None;
}

Color InventoryItem::GetWarningColor() { return s_ItemWarningColour; }

std::string InventoryItem::GetStyledTextColor(Color color) { return GameText::GetRichTextColorTag(color); }

// Puts prefix P, name N and suffix S in the language's order: N S P for pt_BR, N P S for the
// noun-first list, P N S otherwise.
std::string InventoryItem::GetFullName() const {
    using enum ZRLanguage;
    constexpr std::array kNounFirst = {fr_FR, it_IT, es_ES, ru_RU, es_MX, fr_CA};
    // Both helpers bring their own space, so an absent part leaves no stray blank.
    const auto after = [](const std::string& id) { return id.empty() ? "" : " " + GameText::Get(id); };
    const auto before = [](const std::string& id) { return id.empty() ? "" : GameText::Get(id) + " "; };

    const ZRLanguage language = ZRLanguages::GetCurrentLanguage();
    const std::string& name = GameText::Get(m_strNameID);
    if (language == pt_BR) return name + after(m_strNameSuffixID) + after(m_strNamePrefixID);
    if (std::ranges::count(kNounFirst, language)) return name + after(m_strNamePrefixID) + after(m_strNameSuffixID);
    return before(m_strNamePrefixID) + name + after(m_strNameSuffixID);
}

std::string InventoryItem::GetNameText() const { return GetStyledTextColor(GetQualityColor()) + GetFullName(); }

std::string InventoryItem::GetInfoPanelText() const {
    const std::string title = fmt::format("{}<size=32>{}\n", GetStyledTextColor(GetQualityColor()), GetFullName());
    return m_Stats ? title + "<size=28>" + m_Stats->GetInfoPanelText(*this, true) : title;
}

std::string InventoryItem::GetItemStatsText() const { return m_Stats ? m_Stats->GetInfoPanelText(*this, false) : "?"; }

std::string InventoryItem::GetLevelText(bool isShort) const {
    // Level 0 is also what an item without statistics reports, so it shows no level text.
    if (GetLevel() <= 0) return {};
    return isShort ? std::to_string(GetLevel()) : fmt::format("lv {0}", GetLevel());
}

std::string InventoryItem::GetTypeText() const {
    switch (m_eSlot) {
    case ItemSlot::Helm:
    case ItemSlot::Carapace:
    case ItemSlot::Pauldrons:
    case ItemSlot::Chest:
    case ItemSlot::Legs: return GameText::Get("STR_ITEMTYPE_ARMOR");
    case ItemSlot::Shield: return GameText::Get("STR_ITEMTYPE_SHIELD");
    case ItemSlot::Weapon_Gun:
    case ItemSlot::Weapon_Cannon:
    case ItemSlot::Weapon_Carapace: return GameText::Get("STR_ITEMTYPE_WEAPON");
    case ItemSlot::Weapon_Melee: return GameText::Get("STR_ITEMTYPE_MELEEWEAPON");
    case ItemSlot::None: break;
    }
    return GameText::Get("STR_ITEMTYPE_UNKNOWN");
}

std::string InventoryItem::GetSlotName(ItemSlot slot) { return GameText::Get(GetSlotNameStringID(slot)); }

std::string InventoryItem::GetSlotNameStringID(ItemSlot slot) {
    // A slot value outside the table gets the nearest name instead of reading past the end.
    return NearestEntry(s_strItemSlotNameIDs, static_cast<int>(slot));
}

std::string InventoryItem::GetQualityName(ItemQuality quality) { return GameText::Get(GetQualityStrID(quality)); }

std::string InventoryItem::GetQualityStrID(ItemQuality quality) {
    // The number is the enum value, so quality 3 gives STRI_QUALITY_Q3; renumbering the enum would
    // point at other texts.
    return fmt::format("STRI_QUALITY_Q{0}", static_cast<int>(quality));
}

std::string InventoryItem::GetNameForWeaponSubtype(ItemSubType subType) {
    return GameText::Get(GetNameForWeaponSubtypeStringID(subType));
}

std::string InventoryItem::GetNameForWeaponSubtypeStringID(ItemSubType subType) {
    return fmt::format("STRI_WEAPONSUBTYPE_{0}", EnumName(subType));
}
