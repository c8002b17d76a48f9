/*
 * Keeps one entry per effect type and works out the bonus it currently grants. RecalcStats adds up
 * the shares from the equipped items and the customisation bonus, and must run again when either
 * changes. Always-on effects grant that total at once; the others wait for OnTriggerEvent, and
 * Process then runs their timers down and ends them. The remaining functions pick a random effect
 * and convert between stat values and effect strength.
 */
#include "game/items/ItemEffects.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/core/SharedRandom.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/items/InventoryItem.h"

namespace {

constexpr float kAlwaysOnStatScale = 1.25f;

// The three zeros are chance, duration and cooldown, which an always-on effect does not use.
ItemEffect AlwaysOnEffect(EItemEffectType type, char statID, float rarity, std::string_view descTextID) {
    return {type, statID, EItemEffectTrigger::AlwaysOn, 0, 0, 0, kAlwaysOnStatScale, rarity, descTextID};
}

// GetEffect uses the enum value as an index, so the rows must stand in enum order. The stat
// letters must differ, since GetEffectFromStatID takes the first match.
std::array<ItemEffect, static_cast<size_t>(EItemEffectType::Count)> MakeEffectTable() {
    using enum EItemEffectType;
    using enum EItemEffectTrigger;
    return {{
        AlwaysOnEffect(IncreaseItemDropRate, 'L', 0.8f, "STR_ITEMEFFECT_INCREASELOOTDROPRATE"),
        AlwaysOnEffect(IncreaseResourceDropRate, 'R', 1.0f, "STR_ITEMEFFECT_INCREASERESOURCEDROPRATE"),
        AlwaysOnEffect(IncreaseShieldRechargeRate, 'S', 1.2f, "STR_ITEMEFFECT_INCREASESHIELDRECHARGERATE"),
        AlwaysOnEffect(BonusDamageVsUlveks, 'O', 0.9f, "STR_ITEMEFFECT_BONUSDAMAGEVSULVEKS"),
        AlwaysOnEffect(BonusDamageVsZovov, 'C', 0.9f, "STR_ITEMEFFECT_BONUSDAMAGEVSCHAOS"),
        // Chance, duration, cooldown, stat scale, rarity.
        {HealthGainOnKill, 'H', OnKill, 0.1f, 2, 10, 1, 0.7f, "STR_ITEMEFFECT_HEALTHGAINONKILL"},
        {DamageReduction, 'A', OnBlock, 0.5f, 5, 10, 1, 1.2f, "STR_ITEMEFFECT_DAMAGEREDUCTION"},
        {DamageIncrease, 'D', OnKill, 0.2f, 3, 9, 1, 1.0f, "STR_ITEMEFFECT_DAMAGEINCREASE"},
        {OstrevanDamageIncrease, 'Q', OnKill, 0.2f, 5, 9, 1, 1.0f, "STR_ITEMEFFECT_DAMAGEINCREASE"},
    }};
}

float EffectToPercentageAt(int level) { return GameDataLevelling::GetItemScalingData(level).fItemEffectToPercentage; }

}  // namespace

ItemEffect::ItemEffect(EItemEffectType effectType, char statID, EItemEffectTrigger trigger, float chance,
                       float duration, float cooldown, float statScale, float statRarity, std::string_view descTextID)
    : m_effectType(effectType),
      m_statID(statID),
      m_trigger(trigger),
      m_chance(chance),
      m_duration(duration),
      m_cooldown(cooldown),
      m_statScale(statScale),
      m_statRarity(statRarity),
      m_descTextID(descTextID) {}

void ItemEffect::RecalcStats(const ItemList& equippedItems, EItemEffectType customisationBonusType,
                             float customisationBonusPercent, float customisationDuration) {
    // Also cuts short a triggered effect that is running and clears its cooldown.
    m_totalStatPercentage = m_activeStatPercentage = m_timer = m_cooldownTimer = 0;
    if (customisationBonusType == m_effectType) {
        m_duration = customisationDuration;  // and so it stays, also after the livery is taken off
        // The bonus arrives in percent and is kept as a fraction: 5 becomes 0.05.
        m_totalStatPercentage = customisationBonusPercent * 0.01f;
    }
    for (const ItemPtr& item : equippedItems) {
        const ItemStats* stats = item->GetStats();
        if (stats && stats->m_eEffectType == m_effectType)
            m_totalStatPercentage += stats->m_fEffectValue / ItemStats::kHundredthsOfAPercent;
    }
    // With nothing equipped an always-on effect grants nothing, even if the customisation bonus
    // gave it a total.
    if (m_trigger == EItemEffectTrigger::AlwaysOn && !equippedItems.empty())
        m_activeStatPercentage = m_totalStatPercentage;
}

void ItemEffect::Process(float timeStep) {
    // The timer of an always-on effect stays at 0, so without this return the last line would wipe
    // its bonus.
    if (m_trigger == EItemEffectTrigger::AlwaysOn) return;
    // Clamping at exactly 0 is what makes the comparison with 0 below reliable.
    m_timer = std::max(0.f, m_timer - timeStep);
    m_cooldownTimer = std::max(0.f, m_cooldownTimer - timeStep);
    if (m_timer == 0) m_activeStatPercentage = 0;
}

// Both timers start together, so the cooldown includes the active time: HealthGainOnKill runs for
// 2 and can start again 8 after it ends. The timer is tested as well because a customised duration
// may outlast the cooldown. The random draw is made only when both are at 0.
bool ItemEffect::OnTriggerEvent() {
    if (m_cooldownTimer > 0 || m_timer > 0 || SharedRandom::Value() >= m_chance) return false;
    m_timer = m_duration;
    m_cooldownTimer = m_cooldown;
    m_activeStatPercentage = m_totalStatPercentage;
    return true;
}

ItemEffects::ItemEffects() : m_effects(MakeEffectTable()) {}

ItemEffects& ItemEffects::GetInstance() { return PerRun<ItemEffects>(); }

// The bonus is looked up once and offered to all effects; only the one of the matching type takes
// it.
void ItemEffects::RecalcStats(const ItemList& equippedItems) {
    auto bonusEffect = EItemEffectType::None;
    float percent = 0, duration = 0;
    std::string label;
    GameData::GetInstance().GetWargearData().GetCustomisationBonus(bonusEffect, percent, label, duration);
    for (ItemEffect& effect : m_effects) effect.RecalcStats(equippedItems, bonusEffect, percent, duration);
}

void ItemEffects::Process(float timeStep) {
    for (ItemEffect& effect : m_effects) effect.Process(timeStep);
}

void ItemEffects::OnTriggerEvent(EItemEffectTrigger trigger) {
    // Effects that share a trigger roll separately, so one kill can start several at once.
    for (ItemEffect& effect : m_effects)
        if (effect.GetTrigger() == trigger) effect.OnTriggerEvent();
}

float ItemEffects::GetItemEffectPercentage(EItemEffectType effectType) const {
    const ItemEffect* effect = GetEffect(effectType);
    return effect ? effect->GetActivePercentage() : 0;
}

const ItemEffect* ItemEffects::GetEffect(EItemEffectType effectType) const {
    // The cast turns a negative value into a huge index, so one comparison rejects both ends of
    // the range.
    const auto index = static_cast<size_t>(effectType);
    return index < m_effects.size() ? &m_effects[index] : nullptr;
}

std::string ItemEffects::GetFormattedEffectString(EItemEffectType effectType, float effectValue, float duration) const {
    const ItemEffect* effect = GetEffect(effectType);
    if (!effect) return {};
    // The value is in hundredths of a percent and the shown figure is cut to whole percent: 250
    // reads as 2. A duration of 0 stands for the effect's own, which customisation may have
    // replaced.
    return GameText::Format(effect->GetDescTextID(), Math::TruncateToInt(effectValue * 0.01f),
                            duration > 0 ? duration : effect->GetDuration());
}

// A weighted draw in which a higher rarity figure means a more frequent effect. The weights add up
// to 8.7; a draw of 2.5 passes the bounds 0.8 and 1.8 and stops at 3.0, the third row, which has
// 1.2 parts in 8.7.
EItemEffectType ItemEffects::GetRandomEffect(const ZRRandom* seededRNG) const {
    float sum = 0;
    for (const ItemEffect& effect : m_effects) sum += effect.GetStatRarity();

    // A seeded caller gets its draw from a branch of its own random, not the shared one, so the
    // result follows from the seed.
    const float drawn = seededRNG ? seededRNG->Branch().Range(0.f, sum) : SharedRandom::Range(0.f, sum);
    float upperBound = 0;
    for (const ItemEffect& effect : m_effects) {
        upperBound += effect.GetStatRarity();
        if (drawn <= upperBound) return effect.GetEffectType();
    }
    return EItemEffectType::None;
}

EItemEffectType ItemEffects::GetEffectFromStatID(char statID) const {
    const auto found = std::ranges::find(m_effects, statID, &ItemEffect::GetStatID);
    return found == m_effects.end() ? EItemEffectType::None : found->GetEffectType();
}

// If the level's factor and the constant multiply to 2, a stat of 40 on an always-on effect gives
// 40 * 2 * 1.25 = 100.
float ItemEffects::StatValueToEffectChance(float statValue, int level, EItemEffectType effectType) const {
    return EffectToPercentageAt(level) * statValue * ItemStats::kHundredthsOfAPercent * StatScaleOf(effectType);
}

// The inverse of StatValueToEffectChance: 100 / 2 / 1.25 leads back to 40. Change both together,
// and keep the level's factor from being 0, as it is a divisor here.
float ItemEffects::EffectChanceToStatValue(float effectChance, int level, EItemEffectType effectType) const {
    return effectChance / (EffectToPercentageAt(level) * ItemStats::kHundredthsOfAPercent) / StatScaleOf(effectType);
}

float ItemEffects::StatScaleOf(EItemEffectType effectType) const {
    const ItemEffect* effect = GetEffect(effectType);
    // An unknown type gets the neutral factor 1, which also keeps the division above defined.
    return effect ? effect->GetStatScale() : 1;
}
