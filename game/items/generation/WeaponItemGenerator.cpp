#include "game/items/generation/WeaponItemGenerator.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"

namespace {

using WeaponValues = WeaponItemGeneratorStats;
using ScalingPoint = WeaponItemGeneratorStatScalingPoint;

constexpr ByQuality<int> kWeaponStatLimits = {0, 0, 1, 2, 3, 4};
constexpr float kQualityStep = 0.25f;  // of the way from the low values to the high ones, which Artifact reaches
constexpr float kJitter = 0.05f;       // of the same way
constexpr float kMilliseconds = 1000;  // in a second

// In the order in which their jitters are drawn.
constexpr std::pair<const char*, float WeaponValues::*> kWeaponValues[] = {
    {"damage", &WeaponValues::fDamage},         {"blastradius", &WeaponValues::fBlastRadius},
    {"speed", &WeaponValues::fSpeed},           {"reloadtime", &WeaponValues::fReloadTime},
    {"capacity", &WeaponValues::fCapacity},     {"block", &WeaponValues::fBlock},
    {"statbudget", &WeaponValues::fStatBudget},
};

WeaponValues ReadWeaponValues(pugi::xml_node element) {
    WeaponValues values;
    for (const auto& [name, value] : kWeaponValues) values.*value = XmlUtil::GetFloat(element, name);
    return values;
}

WeaponItemGeneratorTemplate ReadWeaponTemplate(pugi::xml_node element) {
    std::vector<ScalingPoint> points;
    for (const pugi::xml_node point : element.children("Stats"))
        points.push_back({XmlUtil::GetInt(point, "Level"), ReadWeaponValues(point.child("LowQ")),
                          ReadWeaponValues(point.child("HighQ"))});
    return {.strId = XmlUtil::GetString(element, "id"),
            .eSlot = XmlUtil::GetEnum(element, "slot", ItemSlot::None),
            .strName = XmlUtil::GetString(element, "name"),
            .subType = XmlUtil::GetEnum(element, "subtype", ItemSubType::None),
            .strSetID = XmlUtil::GetString(element, "set"),
            .strAllowedQualities = XmlUtil::GetString(element, "quality"),
            .iMinLevel = XmlUtil::GetInt(element, "minlevel", 1),
            .statScalingPoints = std::move(points)};
}

// Not by ZRMath's form, which between equal ends can fall a hair short: a capacity of 3 would be read as 2.
WeaponValues Blend(const WeaponValues& from, const WeaponValues& to, float fraction) {
    WeaponValues values;
    for (const auto& [name, value] : kWeaponValues)
        values.*value = Math::LerpUnclamped(from.*value, to.*value, fraction);
    return values;
}

// A level that no two points bracket, also one below the first, lies on the line through the last two.
ScalingPoint PointAtLevel(const std::vector<ScalingPoint>& points, int level) {
    if (points.empty()) return {};
    if (points.size() == 1) return points.front();
    auto from = std::ranges::adjacent_find(
        points, [&](const ScalingPoint& a, const ScalingPoint& b) { return a.level <= level && level <= b.level; });
    if (from == points.end()) from -= 2;
    const ScalingPoint& to = from[1];

    const auto levelsPastFrom = [&](int other) { return static_cast<float>(other) - static_cast<float>(from->level); };
    const float fraction = from->level < to.level ? levelsPastFrom(level) / levelsPastFrom(to.level) : 0;
    return {level, Blend(from->lowQualityStats, to.lowQualityStats, fraction),
            Blend(from->highQualityStats, to.highQualityStats, fraction)};
}

WeaponValues WithDamageOfLevel(WeaponValues values, int level) {
    values.fDamage *= GameDataLevelling::GetItemScalingData(level).fBaseDamageScale;
    return values;
}

void StoreWeaponValues(const WeaponValues& values, ItemStats& stats) {
    stats.m_fWeaponDamage = values.fDamage;
    stats.m_fReloadRate = values.fReloadTime * kMilliseconds;
    stats.m_fAttackRate = values.fSpeed > 0 ? 1 / values.fSpeed * kMilliseconds : 0;
    stats.m_fWeaponCapacity = values.fCapacity;
    stats.m_fBlockPercent = values.fBlock;
    stats.m_fBlastRadius = values.fBlastRadius;
}

int WeaponStatLimit(ItemSlot slot, ItemQuality quality) {
    const bool oneMore = slot == ItemSlot::Weapon_Melee && quality != ItemQuality::Common;
    return ForQuality(kWeaponStatLimits, quality, 0) + (oneMore ? 1 : 0);
}

}  // namespace

WeaponValues WeaponItemGeneratorTemplate::GetWeaponStats(int level, ItemQuality quality, ZRRandom* seededRNG) const {
    const ScalingPoint point = PointAtLevel(statScalingPoints, level);
    const float position = static_cast<float>(quality) * kQualityStep;
    WeaponValues values;
    for (const auto& [name, value] : kWeaponValues) {
        const float jitter = seededRNG ? seededRNG->Range(-kJitter, kJitter) : SharedRandom::Range(-kJitter, kJitter);
        values.*value = Math::Lerp(point.lowQualityStats.*value, point.highQualityStats.*value, position + jitter);
    }
    return values;
}

WeaponItemGenerator::WeaponItemGenerator(const ItemGenerator& parent) : m_ItemGenerator(parent) {
    const ShippedXml document("LootSystem/WeaponItemGenerator");
    const pugi::xml_node root = document.Root("WeaponItemGenerator");
    for (const pugi::xml_node element : root.children("Template")) m_Templates.push_back(ReadWeaponTemplate(element));
    m_Suffixes.Load(root);
}

std::vector<ItemSubType> WeaponItemGenerator::GetSubtypes(ItemSlot slot) const {
    std::vector<ItemSubType> subTypes;
    for (const WeaponItemGeneratorTemplate& pattern : m_Templates)
        if (pattern.eSlot == slot && !std::ranges::count(subTypes, pattern.subType))
            subTypes.push_back(pattern.subType);
    return subTypes;
}

const WeaponItemGeneratorTemplate* WeaponItemGenerator::GetTemplate(std::string_view id) const {
    const auto found = std::ranges::find(m_Templates, id, &WeaponItemGeneratorTemplate::strId);
    return found == m_Templates.end() ? nullptr : &*found;
}

const WeaponItemGeneratorTemplate* WeaponItemGenerator::ChooseTemplate(ItemSlot slot, ItemQuality quality, int level,
                                                                       ItemSubType subType, ZRRandom& seededRNG) const {
    std::vector<ItemSubType> subTypes = GetSubtypes(slot);
    if (subType != ItemSubType::None) std::erase_if(subTypes, [&](ItemSubType other) { return other != subType; });
    if (subTypes.empty()) return nullptr;
    const ItemSubType drawn = PickOne(subTypes, seededRNG);

    std::vector<const WeaponItemGeneratorTemplate*> valid;
    for (const WeaponItemGeneratorTemplate& pattern : m_Templates)
        if (pattern.eSlot == slot && pattern.subType == drawn && level >= pattern.iMinLevel &&
            ItemGenerator::QualityInString(quality, pattern.strAllowedQualities))
            valid.push_back(&pattern);
    return valid.empty() ? nullptr : PickOne(valid, seededRNG);
}

ItemPtr WeaponItemGenerator::GenerateItem(ItemSlot slot, ItemQuality quality, int level, ItemSubType subType,
                                          ZRRandom& seededRNG, bool itemIsPVP, char statBias) const {
    const WeaponItemGeneratorTemplate* pattern = ChooseTemplate(slot, quality, level, subType, seededRNG);
    if (!pattern) return nullptr;

    auto item = std::make_shared<InventoryItem>(slot, quality, level);
    item->SetName(pattern->strName);
    item->SetSubType(pattern->subType);
    if (pattern->strSetID.empty())
        ItemGenerator::AssignValidSet(*item, pattern->subType, seededRNG);
    else
        item->SetSetID(pattern->strSetID);

    const WeaponValues values = WithDamageOfLevel(pattern->GetWeaponStats(level, quality, &seededRNG), level);
    StoreWeaponValues(values, *item->GetStats());
    if (const ItemGeneratorSuffix* suffix = m_Suffixes.ChooseFor(*item, itemIsPVP, statBias, seededRNG))
        m_ItemGenerator.ApplyStats(*item, suffix->strStatTemplate, level,
                                   ItemGenerator::GetItemBudget(level, quality, values.fStatBudget),
                                   itemIsPVP ? ItemGenerator::GetItemPVPBudget(level, quality) : 0,
                                   WeaponStatLimit(slot, quality), /*canAddItemEffect*/ true, seededRNG);
    ItemGenerator::AssignRandomColors(*item, seededRNG);
    item->SetNew(true);
    return item;
}

ItemPtr WeaponItemGenerator::GenerateNamedItem(const ItemDatabaseItem& entry, int level, ItemQuality quality,
                                               ZRRandom& seededRNG) const {
    const WeaponItemGeneratorTemplate* pattern = GetTemplate(entry.m_template);
    if (!pattern) return nullptr;

    auto item = std::make_shared<InventoryItem>(entry.m_slot, quality, level);
    item->SetName(entry.m_name);
    item->SetSubType(pattern->subType);

    WeaponValues values = WithDamageOfLevel(pattern->GetWeaponStats(level, quality, &seededRNG), level);
    float budget = ItemGenerator::GetItemBudget(level, quality);  // the whole of it, whatever the template's share
    const auto modify = [](float& value, const std::optional<ItemDatabaseStatModifier>& modifier) {
        if (modifier) value = modifier->Modify(value);
    };
    modify(values.fDamage, entry.m_damageModifier);
    modify(values.fReloadTime, entry.m_reloadTimeModifier);
    modify(values.fSpeed, entry.m_speedModifier);
    modify(values.fCapacity, entry.m_capacityModifier);
    modify(values.fBlock, entry.m_blockModifier);
    modify(values.fBlastRadius, entry.m_blastRadiusModifier);
    modify(budget, entry.m_statBudgetModifier);

    StoreWeaponValues(values, *item->GetStats());
    m_ItemGenerator.ApplyStats(*item, entry.m_statDistribution, level, budget,
                               entry.IsPVP() ? ItemGenerator::GetItemPVPBudget(level, quality) : 0,
                               ItemGenerator::kAnyNumberOfStats, /*canAddItemEffect*/ false, seededRNG);
    ItemGenerator::AssignNamedLook(*item, entry, seededRNG);
    item->SetNew(true);
    return item;
}

const WeaponItemGeneratorTemplate* WeaponItemGenerator::UpgradeTemplateFor(const InventoryItem& item) const {
    const WeaponItemGeneratorTemplate* first = nullptr;
    for (const WeaponItemGeneratorTemplate& pattern : m_Templates) {
        if (pattern.subType != item.GetSubType() || pattern.iMinLevel != 1) continue;
        if (pattern.strSetID == item.GetSetID()) return &pattern;
        if (!first) first = &pattern;
    }
    return first;
}

void WeaponItemGenerator::UpgradeItem(InventoryItem& item, int numLevels) const {
    const WeaponItemGeneratorTemplate* reference = UpgradeTemplateFor(item);
    // It has been paid for, so without a template it still gains what armour would.
    if (!reference || !item.GetStats()) return ItemGenerator::UpgradeStatsByLevels(item, numLevels, /*budgetShare*/ 1);

    const int level = ItemGenerator::GetUpgradedLevel(item, numLevels);
    const WeaponValues values = WithDamageOfLevel(reference->GetWeaponStats(level, item.GetQuality(), nullptr), level);
    ItemStats fresh;
    StoreWeaponValues(values, fresh);

    ItemStats& stats = *item.GetStats();
    for (const auto time : {&ItemStats::m_fReloadRate, &ItemStats::m_fAttackRate})
        stats.*time = std::min(stats.*time, fresh.*time);
    for (const auto amount : {&ItemStats::m_fWeaponDamage, &ItemStats::m_fWeaponCapacity, &ItemStats::m_fBlockPercent,
                              &ItemStats::m_fBlastRadius})
        stats.*amount = std::max(stats.*amount, fresh.*amount);
    ItemGenerator::UpgradeStatsByLevels(item, numLevels, values.fStatBudget);
}
