/*
 * Turns the raw numbers of an item into what the player reads and into measures for comparing and
 * crafting. For a comparison table, AddUsedStatIDs picks the rows, GetStatHeadingText names them,
 * and GetValueText prints what GetValue has converted to display units. GetInfoPanelText takes
 * another path, building its lines straight from the fields, but shares the helpers for rates,
 * reloads and block with the table. Throughout, a field of 0 means that the item lacks that
 * statistic.
 */
#include "game/items/ItemStats.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

#include "engine/math/Math.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemEffects.h"
#include "game/items/knight/WargearDatabase.h"

namespace {

// Sprite numbers are kept as text because they are only pasted into a sprite tag.
constexpr std::string_view c_spriteID_FullUpgradeDot = "13";
constexpr std::string_view c_spriteID_EmptyUpgradeDot = "14";
constexpr float kMillisecondsPerSecond = 1000;

// Fractions are cut off, so 99.9 is shown as 99.
int Whole(float value) { return Math::TruncateToInt(value); }

// The rate is an interval, so it has to be inverted: 250 ms is 0.25 s, which gives 4 shots a
// second. An interval of 0 means no repeated fire and must not reach the division.
float ShotsPerSecond(const ItemStats& stats) {
    return stats.m_fAttackRate == 0 ? 0 : 1 / (stats.m_fAttackRate / kMillisecondsPerSecond);
}

// With 4 shots a second of 50 damage this is 200. It is 0 for a weapon without an attack rate,
// which is why the panel and the rows fall back to the damage of one shot.
float DamagePerSecond(const ItemStats& stats) { return ShotsPerSecond(stats) * stats.m_fWeaponDamage; }

// For a shield to recharge, or a whole magazine to fill.
float ReloadSeconds(const ItemStats& stats, const InventoryItem& item) {
    // At a rate of 500 a magazine of 6 takes 0.5 * 6 = 3 seconds, while a shield takes 0.5
    // whatever its capacity.
    const float seconds = stats.m_fReloadRate / kMillisecondsPerSecond;
    return item.GetSlot() == ItemSlot::Shield ? seconds : seconds * stats.m_fWeaponCapacity;
}

// The share for each level is cut before it is multiplied: 2.9 at level 10 gives 20, not 29. That
// way the total agrees with the whole share and the level that GetValueText prints beside it. The
// product is 64 bits wide so that a high level cannot overflow it.
int64_t TotalBlock(const ItemStats& stats) { return int64_t{stats.m_iLevel} * Whole(stats.m_fBlockPercent); }

std::string EffectText(const ItemStats& stats) {
    return ItemEffects::GetInstance().GetFormattedEffectString(stats.m_eEffectType, stats.m_fEffectValue, 0);
}

// Empty for a statistic that the item does not have.
std::string PanelLine(float statistic, std::string_view key, std::string_view colorTag, const TextArgument& value) {
    // Presence is judged by the raw statistic and not by the printed value, so a strength of 0.4
    // still gets a line, which reads 0. The line brings its own line break, so absent ones leave
    // no gap.
    return statistic == 0 ? "" : GameText::Format(key, colorTag, value) + "\n";
}

constexpr std::string_view kPlainStatTag = "<#ffffffff>";

std::string WeaponLines(const ItemStats& stats, const InventoryItem& item) {
    const bool lightning = item.GetSubType() == ItemSubType::LightningCannon;
    const bool gatling = item.GetSubType() == ItemSubType::GatlingCannon;
    const bool shield = item.GetSlot() == ItemSlot::Shield;
    // Chooses between damage per second and damage per shot, as the former is 0 without an attack
    // rate.
    const bool repeats = stats.m_fAttackRate != 0;

    std::string text;
    const auto add = [&](float statistic, std::string_view key, const TextArgument& value) {
        text += PanelLine(statistic, key, kPlainStatTag, value);
    };
    // A lightning cannon is labelled as damage per second even without an attack rate, and then
    // the number is its plain weapon damage.
    add(stats.m_fWeaponDamage, repeats || lightning ? "STR_ITEMSTATPANEL_WEAPONDPS" : "STR_ITEMSTATPANEL_WEAPONDAMAGE",
        Whole(repeats ? DamagePerSecond(stats) : stats.m_fWeaponDamage));
    add(stats.m_fBlastRadius, lightning ? "STR_ITEMSTATPANEL_ARCRADIUS" : "STR_ITEMSTATPANEL_BLASTRADIUS",
        Whole(stats.m_fBlastRadius));
    // The test is on the share for each level, but the number shown is the total for the item's
    // level.
    add(stats.m_fBlockPercent, "STR_ITEMSTATPANEL_SHIELDBLOCK", TotalBlock(stats));
    // Rounded here, not cut: an interval of 300 ms is 3.33 shots a second and shows 3, while 280
    // ms is 3.57 and shows 4.
    add(stats.m_fAttackRate, gatling ? "STR_ITEMSTATPANEL_WEAPONSPEED_GATLING" : "STR_ITEMSTATPANEL_WEAPONSPEED",
        Culture::ToString(Math::RoundToInt(ShotsPerSecond(stats)), "n0"));
    add(stats.m_fWeaponCapacity,
        shield    ? "STR_ITEMSTATPANEL_SHIELDCAPACITY"
        : gatling ? "STR_ITEMSTATPANEL_WEAPONCAPACITY_GATLING"
                  : "STR_ITEMSTATPANEL_WEAPONCAPACITY",
        Whole(stats.m_fWeaponCapacity));
    add(stats.m_fReloadRate, shield ? "STR_ITEMSTATPANEL_SHIELDRELOAD_SPR" : "STR_ITEMSTATPANEL_WEAPONRELOAD",
        ReloadSeconds(stats, item));
    return text;
}

std::string KnightLines(const ItemStats& stats) {
    const auto points = [](float statistic, std::string_view key) {
        return PanelLine(statistic, key, kPlainStatTag, Whole(statistic));
    };
    // These are stored in hundredths of a per cent, so 1250 is passed to the text as 12.5.
    const auto critical = [](float statistic, std::string_view key) {
        return PanelLine(statistic, key, "<#22ff22>", ItemStats::GetCritPercentage(statistic));
    };
    return points(stats.m_fStrength, "STR_ITEMSTATPANEL_STRENGTH") +
           points(stats.m_fToughness, "STR_ITEMSTATPANEL_TOUGHNESS") +
           critical(stats.m_fCritChance, "STR_ITEMSTATPANEL_CRITCHANCE") +
           critical(stats.m_fCritDamage, "STR_ITEMSTATPANEL_CRITDAMAGE") +
           (stats.m_fEffectValue == 0 ? "" : "<#ffff44>" + EffectText(stats) + "\n");
}

// The panel shows these percentages as points, ten for each per cent, so 1.5 reads as 15.
// GetValueText prints the same fields as percentages, unscaled.
std::string MultiplayerLines(const ItemStats& stats) {
    constexpr float kPointsPerPercent = 10;
    const auto line = [](float statistic, std::string_view key, std::string_view colorTag) {
        return PanelLine(statistic, key, colorTag, Math::RoundToInt(statistic * kPointsPerPercent));
    };
    return line(stats.m_fMultiplayerOpponentDmgMultiplier, "STR_ITEMSTATPANEL_PVP_OPPONENT_DMG_MULT_NO_PERCENT",
                "<#FF2424>") +
           line(stats.m_fMultiplayerOpponentDmgResistance, "STR_ITEMSTATPANEL_PVP_OPPONENT_DMG_RESIST_NO_PERCENT",
                "<#4FE5D5>") +
           line(stats.m_fMultiplayerFuryBuildupMultiplier, "STR_ITEMSTATPANEL_PVP_FURY_BUILDUP_MULT_NO_PERCENT",
                "<#E0E449>") +
           line(stats.m_fMultiplayerFuryBuildupResistance, "STR_ITEMSTATPANEL_PVP_FURY_BUILDUP_RESIST_NO_PERCENT",
                "<#CE3AC2>");
}

}  // namespace

// Gives the number behind a row in the units of display, so times become shots a second or seconds
// and critical values become per cent. GetValueText starts from this, so a change of unit here
// changes the printed text as well.
float ItemStats::GetValue(StatID statID, const InventoryItem& item) const {
    switch (statID) {
    // A type has no number, so it falls through to the 0 at the end.
    case StatID::Type: break;
    case StatID::GearScore: return static_cast<float>(item.CalcGearScore());
    case StatID::Quality: return static_cast<float>(item.GetQuality());
    case StatID::Strength: return m_fStrength;
    case StatID::Toughness: return m_fToughness;
    case StatID::WeaponDamage: return m_fWeaponDamage;
    case StatID::WeaponDamagePerSecond: return DamagePerSecond(*this);
    case StatID::Capacity: return m_fWeaponCapacity;
    // Rounding has to happen here, because GetValueText cuts the fraction off: 3.57 would
    // otherwise read 3.
    case StatID::AttackRate: return Math::Round(ShotsPerSecond(*this));
    case StatID::Reload: return ReloadSeconds(*this, item);
    case StatID::BlastRadius: return m_fBlastRadius;
    case StatID::BlockPercent: return m_fBlockPercent;
    case StatID::CritChance: return GetCritPercentage(m_fCritChance);
    case StatID::CritDamage: return GetCritPercentage(m_fCritDamage);
    case StatID::Effect: return m_fEffectValue;
    case StatID::PVPOpponentDmgMult: return m_fMultiplayerOpponentDmgMultiplier;
    case StatID::PVPOpponentDmgResist: return m_fMultiplayerOpponentDmgResistance;
    case StatID::PVPFuryBuildupMult: return m_fMultiplayerFuryBuildupMultiplier;
    case StatID::PVPFuryBuildupResist: return m_fMultiplayerFuryBuildupResistance;
    }
    return 0;
}

int ItemStats::Compare(const ItemStats& other) const {
    // Gives 1, 0 or -1 for one statistic. Only who leads matters, not by how much, so a small lead
    // in toughness cancels a huge deficit in strength.
    const auto lead = [&](float ItemStats::*stat) { return (this->*stat > other.*stat) - (this->*stat < other.*stat); };
    int count = -lead(&ItemStats::m_fAttackRate) - lead(&ItemStats::m_fReloadRate);  // shorter times are better
    for (const auto stat : {&ItemStats::m_fStrength, &ItemStats::m_fToughness, &ItemStats::m_fCritChance,
                            &ItemStats::m_fCritDamage, &ItemStats::m_fWeaponDamage, &ItemStats::m_fWeaponCapacity,
                            &ItemStats::m_fBlockPercent, &ItemStats::m_fBlastRadius, &ItemStats::m_fEffectValue})
        count += lead(stat);

    // A net lead of 1 or 2 gives grade 1, of 3 or 4 gives 2, and of 5 or more gives 3. The grade
    // is worked out on the absolute count and the sign put back afterwards, so both directions
    // round alike.
    const int grade = std::min((std::abs(count) + 1) / 2, 3);  // one for every two leads begun
    return count < 0 ? -grade : grade;
}

std::vector<ItemStats::StatID>& ItemStats::AddUsedStatIDs(std::vector<StatID>& usedStatIDs) const {
    // The order here is the order of the rows. The first three carry a constant 1 so that they
    // pass the test for absence, and the damage row takes one of two kinds depending on whether
    // there is an attack rate.
    const std::pair<StatID, float> rows[] = {
        {StatID::Type, 1},
        {StatID::GearScore, 1},
        {StatID::Quality, 1},
        {m_fAttackRate == 0 ? StatID::WeaponDamage : StatID::WeaponDamagePerSecond, m_fWeaponDamage},
        {StatID::BlastRadius, m_fBlastRadius},
        {StatID::BlockPercent, m_fBlockPercent},
        {StatID::AttackRate, m_fAttackRate},
        {StatID::Capacity, m_fWeaponCapacity},
        {StatID::Reload, m_fReloadRate},
        {StatID::Strength, m_fStrength},
        {StatID::Toughness, m_fToughness},
        {StatID::CritChance, m_fCritChance},
        {StatID::CritDamage, m_fCritDamage},
        {StatID::Effect, m_fEffectValue},
        {StatID::PVPOpponentDmgMult, m_fMultiplayerOpponentDmgMultiplier},
        {StatID::PVPOpponentDmgResist, m_fMultiplayerOpponentDmgResistance},
        {StatID::PVPFuryBuildupMult, m_fMultiplayerFuryBuildupMultiplier},
        {StatID::PVPFuryBuildupResist, m_fMultiplayerFuryBuildupResistance},
    };
    // Skipping what is listed already lets a caller pass one list through several items and get
    // the union. Rows that only a later item has go to the end.
    for (const auto& [id, statistic] : rows)
        if (statistic != 0 && !std::ranges::count(usedStatIDs, id)) usedStatIDs.push_back(id);
    return usedStatIDs;
}

// Strength and toughness are points already, whereas the other fields were scaled by level. Those
// are turned back into points first, so that the shares compare like with like. The order of the
// array is a contract with whoever reads it by index.
std::array<float, ItemStats::BiasableStatsCount> ItemStats::GetStatBiases() const {
    const PlayerLevelScaling& row = GameDataLevelling::GetItemScalingData(m_iLevel);
    // Undoes the scaling of the level: with a factor of 0.001, a critical chance of 500 becomes
    // 500 / (0.001 * 10000) = 50 points. An absent statistic skips the division, so its factor may
    // even be 0.
    const auto toStatValue = [](float statistic, float factor) {
        return statistic == 0 ? 0 : statistic / (factor * kHundredthsOfAPercent);
    };
    std::array biases = {
        m_fStrength,
        m_fToughness,
        toStatValue(m_fCritChance, row.fCritChanceToPercentage),
        toStatValue(m_fCritDamage, row.fCritDamageToPercentage),
        m_fEffectValue == 0
            ? 0
            : ItemEffects::GetInstance().EffectChanceToStatValue(m_fEffectValue, m_iLevel, m_eEffectType),
        toStatValue(m_fMultiplayerFuryBuildupMultiplier, row.fPlayerFuryBuildupMultToPercentage),
        toStatValue(m_fMultiplayerFuryBuildupResistance, row.fOpponentFuryBuildupResistToPercentage),
        toStatValue(m_fMultiplayerOpponentDmgMultiplier, row.fPlayerDmgOnOpponentMultToPercentage),
        toStatValue(m_fMultiplayerOpponentDmgResistance, row.fOpponentDmgOnPlayerResistToPercentage),
    };
    const float sum = std::accumulate(biases.begin(), biases.end(), 0.f);
    // Strength 30 and toughness 10 alone become 0.75 and 0.25. An item without such statistics
    // keeps nine zeros, as dividing by their sum would give NaN.
    if (sum > 0)
        for (float& bias : biases) bias /= sum;
    return biases;
}

std::string ItemStats::GetInfoPanelText(const InventoryItem& item, bool includeQualityAndGear) const {
    std::string text;
    if (includeQualityAndGear) {
        text = fmt::format("{}, <#ffffff>{}\n", InventoryItem::GetQualityName(item.GetQuality()),
                           GameText::GetGearScoreString(item.CalcGearScore()));
        // Few languages have room for them beside that. A common item has none.
        if (const std::string upgrades = GetCurrentUpgradeStateString(item); !upgrades.empty()) text += upgrades + "\n";
    }
    // Each part is empty or ends in a line break, so they can be joined as they are, and the whole
    // text ends in one too.
    return text + WeaponLines(*this, item) + KnightLines(*this) + MultiplayerLines(*this);
}

std::string ItemStats::GetValueText(StatID statID, const InventoryItem& item) const {
    const float value = GetValue(statID, item);
    switch (statID) {
    case StatID::Type: {
        // A subtype without a definition falls back to the item's own type text.
        const WargearItemDef* def = WargearDatabase::GetItemDef(item.GetSubType());
        return def ? GameText::Get(def->GetStringID()) : item.GetTypeText();
    }
    case StatID::Quality: return InventoryItem::GetQualityName(item.GetQuality());
    case StatID::Strength:
    case StatID::Toughness: return GameText::Format("STR_PLUS_INT", Whole(value));
    case StatID::GearScore:
    case StatID::WeaponDamage:
    case StatID::Capacity:
    case StatID::AttackRate:
    case StatID::BlastRadius: return std::to_string(Whole(value));
    // A negative attack rate reads as 0 here.
    case StatID::WeaponDamagePerSecond: return std::to_string(m_fAttackRate > 0 ? Whole(value) : 0);
    case StatID::Reload:
        // The shield text is given the bare number, while a weapon's seconds are first formatted
        // to one decimal place.
        if (item.GetSlot() == ItemSlot::Shield) return GameText::Format("STR_SHIELDRELOAD_SPR", value);
        return GameText::Format("STR_WEAPONRELOAD_SECS", Culture::ToString(value, "n1"));
    case StatID::BlockPercent:
        // Total first, then its parts: 2.9 at level 10 prints 20, followed by the text for 2 and
        // 10.
        return fmt::format("{} {}", TotalBlock(*this), GameText::Format("STR_SHIELDBLOCKINFO", Whole(value), m_iLevel));
    case StatID::CritChance:
    case StatID::CritDamage: return GameText::Format("STR_CRIT", Whole(value));
    case StatID::Effect: return EffectText(*this);
    case StatID::PVPOpponentDmgMult:
    case StatID::PVPOpponentDmgResist:
    case StatID::PVPFuryBuildupMult:
    case StatID::PVPFuryBuildupResist: return GameText::Format("STR_VALUE_PERCENTAGE", value);
    }
    return {};
}

// The same field means different things on different items, so a shield and a lightning cannon get
// headings of their own for some rows.
std::string ItemStats::GetStatHeadingText(StatID statID, ItemSlot slot, ItemSubType subtype) {
    const bool shield = slot == ItemSlot::Shield;
    switch (statID) {
    case StatID::Type: return GameText::Get("STR_TYPE");
    case StatID::GearScore: return GameText::Get("STR_GEARSCORE_HEADER");
    case StatID::Quality: return GameText::Get("STR_QUALITY");
    case StatID::Strength: return GameText::Get("STR_STRENGTH");
    case StatID::Toughness: return GameText::Get("STR_TOUGHNESS");
    case StatID::WeaponDamage: return GameText::Get("STR_WEAPONDAMAGE");
    case StatID::WeaponDamagePerSecond: return GameText::Get("STR_WEAPONDPS");
    case StatID::Capacity: return GameText::Get(shield ? "STR_SHIELDCAPACITY" : "STR_WEAPONCAPACITY");
    case StatID::AttackRate: return GameText::Get("STR_WEAPONSPEED");
    case StatID::Reload: return GameText::Get(shield ? "STR_SHIELDRELOAD" : "STR_WEAPONRELOAD");
    case StatID::BlastRadius:
        return GameText::Get(subtype == ItemSubType::LightningCannon ? "STR_ARCRADIUS" : "STR_BLASTRADIUS");
    case StatID::BlockPercent: return GameText::Get("STR_SHIELDBLOCK");
    case StatID::CritChance: return GameText::Get("STR_CRITCHANCE");
    case StatID::CritDamage: return GameText::Get("STR_CRITDAMAGE");
    case StatID::Effect: return GameText::Get("STR_SPECIAL");
    case StatID::PVPOpponentDmgMult: return GameText::Get("STR_PVP_OPP_DMG_MULT");
    case StatID::PVPOpponentDmgResist: return GameText::Get("STR_PVP_OPP_DMG_RESIST");
    case StatID::PVPFuryBuildupMult:
    case StatID::PVPFuryBuildupResist: break;
    }
    return {};
}

std::string ItemStats::GetCurrentUpgradeStateString(const InventoryItem& item) {
    return GetCurrentUpgradeStateString(item.GetNumUpgrades(), item.GetMaxNumUpgrades());
}

// With 2 of 5 this gives two full dots and three empty ones. A total of 0 gives an empty string,
// by which GetInfoPanelText knows to leave the line out, and a count above the total just fills
// all the dots.
std::string ItemStats::GetCurrentUpgradeStateString(int solidDots, int totalDots) {
    std::string dots;
    for (int i = 0; i < totalDots; ++i)
        dots += fmt::format("<sprite={0}>", i < solidDots ? c_spriteID_FullUpgradeDot : c_spriteID_EmptyUpgradeDot);
    return dots;
}
