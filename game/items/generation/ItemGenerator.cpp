/*
 * Turns a request for an item (a slot with quality, level and sub-type, the id of a named entry,
 * or a crate) into a finished item, and raises the level of an existing one. Where named items are
 * allowed one is tried first; otherwise the slot decides between the armour and the weapon
 * generator, and the helpers here serve both. Statistics come from a string of letters: each
 * letter draws a weight, and the weights split the budget of the level, with a separate budget for
 * PVP letters. An upgrade puts only the growth of those budgets through the same split. Slot,
 * sub-type, quality and level must be set on an item before its look and statistics are assigned,
 * because the helpers read them back.
 */
#include "game/items/generation/ItemGenerator.h"

#include <algorithm>
#include <limits>
#include "engine/core/SharedRandom.h"
#include "engine/math/Math.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/items/knight/WargearDatabase.h"

namespace {

// In order of quality, Common first: a budget of 100 becomes 70 for a Common item and 160 for a
// Mythical one.
constexpr ByQuality<float> kBudgetMultipliers = {0.7f, 0.85f, 1, 1.15f, 1.3f, 1.6f};

// A range test, so it relies on the armour slots standing together in ItemSlot, with Helm first
// and Legs last.
bool IsArmorSlot(ItemSlot slot) { return slot >= ItemSlot::Helm && slot <= ItemSlot::Legs; }

// To the generators a shield is a weapon: it has a template, charges and a recharge time.
bool IsTemplateSlot(ItemSlot slot) { return slot == ItemSlot::Shield || InventoryItem::SlotIsWeapon(slot); }

// An effect letter that leaves the kind open; AddToEffect picks one unless the item already has
// its effect.
constexpr char kRandomEffectID = 'X';
// Bounds of the weight drawn for one letter. Repeating a letter still tells: "sst" gives strength
// 1.6 to 2.4 against 0.8 to 1.2 for toughness.
constexpr float kLeastWeight = 0.8f;
constexpr float kMostWeight = 1.2f;
constexpr int kPVPStatsBeyondLimit = 2;
constexpr float kConsolationCrit = 10;  // hundredths of a per cent

// The roll must be below the chance, so 0 can never be met and the two lowest qualities gain no
// extra effect. A Superior item gains one about 1 time in 20.
constexpr ByQuality<float> kEffectChances = {0,
                                             0,
                                             ItemGenerator::k_fChanceOfItemEffect_Superior,
                                             ItemGenerator::k_fChanceOfItemEffect_Masterwork,
                                             ItemGenerator::k_fChanceOfItemEffect_Artifact,
                                             ItemGenerator::k_fChanceOfItemEffect_Mythical};

// One letter's claim on the budget. A letter stands at most once in a list, and its weight counts
// only in proportion to the others of its pool.
struct ItemGeneratorStat {
    char cStatID;
    float fWeight;
};
using WeightedStats = std::vector<ItemGeneratorStat>;

int GetAmountOfPVPStats(const WeightedStats& list) {
    return static_cast<int>(std::ranges::count_if(list, IsPVPStat, &ItemGeneratorStat::cStatID));
}

// A repeated letter gains weight and takes no new place, even in a full list. PVP letters are also
// tested against their own count: with a limit of 1 and one ordinary letter listed, a second
// ordinary letter is refused, but a PVP letter enters, as 0 is below 1 + 2. Refused letters
// vanish, and those kept share the whole budget.
void ApplyStats_AddStatWeight(WeightedStats& list, int limit, char statID, float weight) {
    const auto listed = std::ranges::find(list, statID, &ItemGeneratorStat::cStatID);
    if (listed != list.end())
        listed->fWeight += weight;
    else if (std::ssize(list) < limit ||
             (IsPVPStat(statID) && GetAmountOfPVPStats(list) < limit + kPVPStatsBeyondLimit))
        list.push_back({statID, weight});
}

// An item has one effect, which every further effect letter strengthens.
void AddToEffect(ItemStats& stats, char statID, float value, int level, const ZRRandom* callersRNG) {
    const ItemEffects& effects = ItemEffects::GetInstance();
    // The first effect letter settles the type. A later one of another kind only adds to that
    // effect, converted at the rate of the type in place.
    if (stats.m_eEffectType != EItemEffectType::None) {
        stats.m_fEffectValue += effects.StatValueToEffectChance(value, level, stats.m_eEffectType);
        return;
    }
    stats.m_eEffectType =
        statID == kRandomEffectID ? effects.GetRandomEffect(callersRNG) : effects.GetEffectFromStatID(statID);
    // A letter that yields no effect leaves the value alone, and its share of the budget buys
    // nothing.
    if (stats.m_eEffectType != EItemEffectType::None)
        stats.m_fEffectValue = effects.StatValueToEffectChance(value, level, stats.m_eEffectType);
}

// Adds to the statistic instead of replacing it, so that new items and upgrades can use the same
// code. `value` is the letter's share of a budget, not yet in the unit of the statistic.
void SetStatByID(ItemStats& stats, char statID, float value, int level, const ZRRandom* callersRNG) {
    const PlayerLevelScaling& row = GameDataLevelling::GetItemScalingData(level);
    // Critical statistics multiply by the row's figure and multiplayer ones divide by it: if the
    // figure doubles, the same value gives twice the critical chance but half the multiplayer
    // bonus.
    const auto critical = [&](float worth) { return worth * value * ItemStats::kHundredthsOfAPercent; };
    const auto multiplayer = [&](float worth) { return value / (worth * ItemStats::kHundredthsOfAPercent); };
    switch (statID) {
    case 's': stats.m_fStrength += value; break;
    case 't': stats.m_fToughness += value; break;
    case 'c': stats.m_fCritChance += critical(row.fCritChanceToPercentage); break;
    case 'd': stats.m_fCritDamage += critical(row.fCritDamageToPercentage); break;
    case 'p': stats.m_fMultiplayerOpponentDmgMultiplier += multiplayer(row.fPlayerDmgOnOpponentMultToPercentage); break;
    case 'r':
        stats.m_fMultiplayerOpponentDmgResistance += multiplayer(row.fOpponentDmgOnPlayerResistToPercentage);
        break;
    case 'g': stats.m_fMultiplayerFuryBuildupMultiplier += multiplayer(row.fPlayerFuryBuildupMultToPercentage); break;
    case 'f':
        stats.m_fMultiplayerFuryBuildupResistance += multiplayer(row.fOpponentFuryBuildupResistToPercentage);
        break;
    // A letter without a case above counts as an effect letter, kRandomEffectID included.
    default: AddToEffect(stats, statID, value, level, callersRNG); break;
    }
}

// The two pools are split apart: with s at 1.2, t at 0.8 and a budget of 100, strength gets 60 and
// toughness 40, whatever PVP letters are listed. A pool without letters leaves its budget unspent.
void SumWeightsAndDistributeStats(ItemStats& stats, const WeightedStats& list, int level, float budget, float pvpBudget,
                                  const ZRRandom* callersRNG) {
    float weights = 0, pvpWeights = 0;
    for (const auto& [statID, weight] : list) (IsPVPStat(statID) ? pvpWeights : weights) += weight;
    for (const auto& [statID, weight] : list) {
        const float value = IsPVPStat(statID) ? weight / pvpWeights * pvpBudget : weight / weights * budget;
        SetStatByID(stats, statID, value, level, callersRNG);
    }
}

}  // namespace

// The generators and the database receive a reference to an object still under construction, so
// their constructors may use only the members declared before them.
ItemGenerator::ItemGenerator()
    : m_defaultRNG(SharedRandom::Range(1, std::numeric_limits<int>::max())),  // a seed of 0 would never move
      m_ArmorGenerator(*this),
      m_WeaponGenerator(*this),
      m_ItemDatabase(*this) {}

ItemPtr ItemGenerator::GenerateItem(ItemSlot slot, ItemQuality quality, int level, ItemSubType subType,
                                    ZRRandom* seededRNG, char statBias, bool allowNamedItems, float pvpItemChance) {
    ZRRandom& random = SourceOrOwn(seededRNG);
    // A chance of 0 makes no draw, and the separate test keeps a roll of exactly 0 from passing
    // it. With `<=` a chance of 1 passes for every roll up to 1, which PVP crates rely on.
    const bool isPVP = pvpItemChance != 0 && random.Range(0.f, 1.f) <= pvpItemChance;

    // The roll is made only if named items are allowed. When it succeeds but no entry fits, the
    // request falls through to a random item with the same `isPVP`.
    if (allowNamedItems && random.Range(0.f, 1.f) < ForQuality(CoreValues::Get().Loot.NamedItemChance, quality, 0.f))
        if (const ItemDatabaseItem* entry = PickNamedItem(slot, subType, quality, level, isPVP, IfCallers(random)))
            return GenerateNamedItemInternal(*entry, level, quality, &random);

    if (IsArmorSlot(slot)) return m_ArmorGenerator.GenerateItem(slot, quality, level, random, isPVP, statBias);
    if (IsTemplateSlot(slot))
        return m_WeaponGenerator.GenerateItem(slot, quality, level, subType, random, isPVP, statBias);
    return nullptr;
}

ItemPtr ItemGenerator::GenerateItemFromCrate(const ItemPtr& crate, ZRRandom* seededRNG) {
    ItemPtr item;
    // The order of the cases matters: a packed item comes first, then the slot, and the id counts
    // only for a crate without a slot. A crate with none of these gives null.
    if (crate->IsAlreadyGenerated()) {
        crate->SetAlreadyGenerated(false);
        crate->UnsetAsCrate();
        // The result is the same object as the crate, so its crate marks must be cleared before it
        // is handed out.
        item = crate;
    } else if (crate->GetSlot() != ItemSlot::None) {
        item = GenerateItem(crate->GetSlot(), crate->GetQuality(), crate->GetLevel(), crate->GetSubType(), seededRNG,
                            /*statBias*/ 0, /*allowNamedItems*/ true, crate->GetIsPVPCrate() ? 1 : 0);
    } else if (!crate->GetItemId().empty()) {
        item = GenerateNamedItem(crate->GetItemId(), crate->GetLevel(), crate->GetQuality(), false, seededRNG);
    }
    if (item) item->SetNew(true);
    return item;
}

// An unknown id ends here before anything is drawn, so a seeded source keeps its state.
ItemPtr ItemGenerator::GenerateNamedItem(std::string_view id, int level, bool, ZRRandom* seededRNG) {
    const ItemDatabaseItem* entry = GetNamedItemTemplate(id);
    return entry ? GenerateNamedItemInternal(*entry, level, entry->GetDefaultQuality(), seededRNG) : nullptr;
}

// The quality is passed on as given; the entry's own list of qualities is not consulted here.
ItemPtr ItemGenerator::GenerateNamedItem(std::string_view id, int level, ItemQuality quality, bool,
                                         ZRRandom* seededRNG) {
    const ItemDatabaseItem* entry = GetNamedItemTemplate(id);
    return entry ? GenerateNamedItemInternal(*entry, level, quality, seededRNG) : nullptr;
}

ItemPtr ItemGenerator::GenerateNamedItemInternal(const ItemDatabaseItem& entry, int level, ItemQuality quality,
                                                 ZRRandom* seededRNG) {
    // GenerateItem passes in the source it has already chosen, and SourceOrOwn then hands back
    // that same one, so the draws continue in one sequence.
    ZRRandom& random = SourceOrOwn(seededRNG);
    if (IsArmorSlot(entry.m_slot)) return m_ArmorGenerator.GenerateNamedItem(entry, level, quality, random);
    if (IsTemplateSlot(entry.m_slot)) return m_WeaponGenerator.GenerateNamedItem(entry, level, quality, random);
    return nullptr;
}

// An item in a slot of neither kind is left as it is.
void ItemGenerator::UpgradeItem(InventoryItem& item, int numLevels) {
    if (IsArmorSlot(item.GetSlot())) m_ArmorGenerator.UpgradeItem(item, numLevels);
    if (IsTemplateSlot(item.GetSlot())) m_WeaponGenerator.UpgradeItem(item, numLevels);
}

const ItemDatabaseItem* ItemGenerator::PickNamedItem(ItemSlot slot, ItemSubType subType, ItemQuality quality, int level,
                                                     bool isPVP, const ZRRandom* seededRNG) const {
    return m_ItemDatabase.PickItem(slot, subType, quality, level, isPVP, seededRNG);
}

std::string ItemGenerator::GetNamedItemNameID(std::string_view id) const {
    const ItemDatabaseItem* entry = GetNamedItemTemplate(id);
    return entry ? entry->m_name : "";
}

std::string ItemGenerator::GetNamedItemNameLocalised(std::string_view id) const {
    return GameText::Get(GetNamedItemNameID(id));
}

bool ItemGenerator::QualityInString(ItemQuality quality, std::string_view qualityDigits) {
    // The position of a digit is the quality it stands for, so "024" admits Common, Superior and
    // Artifact. The null character marks a quality without a digit, which matches nothing.
    const char digit = ForQuality(std::string_view("012345"), quality, '\0');
    return digit != '\0' && qualityDigits.find(digit) != std::string_view::npos;
}

float ItemGenerator::ScaleItemBudgetForQuality(float itemBudget, ItemQuality quality) {
    return itemBudget * ForQuality(kBudgetMultipliers, quality, 1.f);
}

// The share is taken before the quality factor: a row budget of 200 at a share of 0.5 gives a
// Mythical item 160.
float ItemGenerator::GetItemBudget(int level, ItemQuality quality, float share) {
    return ScaleItemBudgetForQuality(GameDataLevelling::GetItemScalingData(level).fItemBudget * share, quality);
}

float ItemGenerator::GetItemPVPBudget(int level, ItemQuality quality) {
    return ScaleItemBudgetForQuality(GameDataLevelling::GetItemScalingData(level).fItemPVPBudget, quality);
}

int ItemGenerator::GetUpgradedLevel(const InventoryItem& item, int numLevels) {
    constexpr int kCap = GameDataLevelling::k_iItemLevelCap;
    // Capping before the addition keeps a huge stored level from overflowing the sum; capping
    // after it stops an upgrade that would pass the limit.
    return std::min(std::min(item.GetLevel(), kCap) + numLevels, kCap);  // a damaged save may hold any level
}

// Without a catalogue the item keeps the set it has, and nothing is drawn.
void ItemGenerator::AssignValidSet(InventoryItem& item, ItemSubType subType, ZRRandom& seededRNG) {
    if (const WargearDatabase* catalogue = WargearDatabase::GetInstance())
        item.SetSetID(
            catalogue->SelectValidSet(item.GetSlot(), subType, item.GetQuality(), item.GetLevel(), seededRNG));
}

void ItemGenerator::AssignRandomColors(InventoryItem& item, ZRRandom& seededRNG) {
    if (const WargearDatabase* catalogue = WargearDatabase::GetInstance())
        if (const WargearColor* color = catalogue->GetRandomDropColor(WargearColorUsage::Primary, seededRNG))
            item.SetMainColor(color->m_id);
    item.SetSecondaryColor("none");
}

// The entry's set is used only if it suits the item's slot and sub-type; otherwise a valid one is
// drawn.
void ItemGenerator::AssignNamedLook(InventoryItem& item, const ItemDatabaseItem& entry, ZRRandom& seededRNG) {
    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    if (catalogue && !entry.m_setId.empty() && catalogue->IsSetValid(entry.m_setId, item.GetSlot(), item.GetSubType()))
        item.SetSetID(entry.m_setId);
    else
        AssignValidSet(item, ItemSubType::None, seededRNG);

    // Random colours come first and the entry's own then overwrite them, so the draws made for
    // colours do not depend on which colours the entry names.
    AssignRandomColors(item, seededRNG);
    if (!entry.m_primaryColor.empty()) item.SetMainColor(entry.m_primaryColor);
    if (!entry.m_secondaryColor.empty()) item.SetSecondaryColor(entry.m_secondaryColor);
}

void ItemGenerator::ApplyStats(InventoryItem& item, std::string_view statTemplate, int itemLevel, float itemBudget,
                               float itemPVPBudget, int maxStats, bool canAddItemEffect, ZRRandom& seededRNG) const {
    WeightedStats list;
    // The weight is drawn before the limit is tested, so a refused letter uses up a draw as well.
    for (const char statID : statTemplate)
        ApplyStats_AddStatWeight(list, maxStats, statID, seededRNG.Range(kLeastWeight, kMostWeight));
    if (canAddItemEffect && seededRNG.Range(0.f, 1.f) < ForQuality(kEffectChances, item.GetQuality(), 0.f))
        ApplyStats_AddStatWeight(list, maxStats + 1, kRandomEffectID, seededRNG.Range(kLeastWeight, kMostWeight));

    // An item without statistics has still made its draws by now, so what follows from the same
    // seed is unaffected.
    if (ItemStats* stats = item.GetStats())
        SumWeightsAndDistributeStats(*stats, list, itemLevel, itemBudget, itemPVPBudget, IfCallers(seededRNG));
}

void ItemGenerator::UpgradeStats(InventoryItem& item, float itemBudget, float itemPVPBudget, int numLevels) {
    if (!item.GetStats()) return;
    ItemStats& stats = *item.GetStats();
    // A copy, because `stats` refers to the item itself and is changed below.
    const ItemStats before = stats;
    stats.m_iLevel = GetUpgradedLevel(item, numLevels);

    // Taken before anything is added, so growth goes only to what the item already has.
    const std::pair<char, bool> present[] = {
        {'s', stats.m_fStrength > 0},
        {'t', stats.m_fToughness > 0},
        {'c', stats.m_fCritChance > 0},
        {'d', stats.m_fCritDamage > 0},
        {kRandomEffectID, stats.m_eEffectType != EItemEffectType::None},
        {'p', stats.m_fMultiplayerOpponentDmgMultiplier > 0},
        {'r', stats.m_fMultiplayerOpponentDmgResistance > 0},
        {'g', stats.m_fMultiplayerFuryBuildupMultiplier > 0},
        {'f', stats.m_fMultiplayerFuryBuildupResistance > 0},
    };
    WeightedStats list;
    for (const auto& [statID, has] : present)
        if (has) list.push_back({statID, SharedRandom::Range(kLeastWeight, kMostWeight)});
    SumWeightsAndDistributeStats(stats, list, stats.m_iLevel, itemBudget, itemPVPBudget, nullptr);

    // The player has paid, so something on the item's panel must change.
    const auto readsTheSame = [&](float ItemStats::*stat) {
        return Math::TruncateToInt(stats.*stat) == Math::TruncateToInt(before.*stat);
    };
    // Strength going from 10.2 to 10.7 still reads 10, so an item without critical statistics is
    // given a small one; from 10.7 to 11.1 the change shows and nothing is added.
    if (stats.m_fCritChance == 0 && stats.m_fCritDamage == 0 && readsTheSame(&ItemStats::m_fStrength) &&
        readsTheSame(&ItemStats::m_fToughness))
        (SharedRandom::Value() < 0.5f ? stats.m_fCritDamage : stats.m_fCritChance) = kConsolationCrit;
}

// Only the difference is handed on: budgets of 100 and 120 give a Mythical item 192 - 160 = 32 to
// share out.
void ItemGenerator::UpgradeStatsByLevels(InventoryItem& item, int numLevels, float budgetShare) {
    const ItemQuality quality = item.GetQuality();
    const int from = item.GetLevel();
    const int to = GetUpgradedLevel(item, numLevels);
    UpgradeStats(item, GetItemBudget(to, quality, budgetShare) - GetItemBudget(from, quality, budgetShare),
                 GetItemPVPBudget(to, quality) - GetItemPVPBudget(from, quality), numLevels);
}
