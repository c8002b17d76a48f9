#pragma once

#include <array>
#include <string>
#include <string_view>

#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

class ZRRandom;

// One special effect, pooled over all that the knight wears. It is always on, or else fires by chance at an event, runs
// for its duration and cannot fire again until its cooldown, counted from the firing, is over.
class ItemEffect {
public:
    ItemEffect(EItemEffectType effectType, char statID, EItemEffectTrigger trigger, float chance, float duration,
               float cooldown, float statScale, float statRarity, std::string_view descTextID);

    void RecalcStats(const ItemList& equippedItems, EItemEffectType customisationBonusType,
                     float customisationBonusPercent, float customisationDuration);
    void Process(float timeStep);
    bool OnTriggerEvent();  // whether it fired

    EItemEffectType GetEffectType() const { return m_effectType; }
    char GetStatID() const { return m_statID; }
    EItemEffectTrigger GetTrigger() const { return m_trigger; }
    float GetDuration() const { return m_duration; }
    float GetStatScale() const { return m_statScale; }
    float GetStatRarity() const { return m_statRarity; }
    std::string_view GetDescTextID() const { return m_descTextID; }
    float GetActivePercentage() const { return m_activeStatPercentage; }
    float GetNormalizedTimer() const { return m_duration > 0 ? m_timer / m_duration : 0; }

private:
    EItemEffectType m_effectType;
    char m_statID;  // the letter by which stat templates ask for it
    EItemEffectTrigger m_trigger;
    float m_chance;      // 0 to 1
    float m_duration;    // seconds
    float m_cooldown;    // seconds
    float m_statScale;   // strength for a stat point
    float m_statRarity;  // its weight in a random pick
    std::string_view m_descTextID;

    float m_totalStatPercentage = 0;  // fractions, both
    float m_activeStatPercentage = 0;
    float m_timer = 0;
    float m_cooldownTimer = 0;
};

// The one table of effects, which missions ask how strong each is at the moment.
class ItemEffects {
public:
    ItemEffects();
    static ItemEffects& GetInstance();

    void RecalcStats(const ItemList& equippedItems);  // with the bonus of the livery or emblem; all go idle
    void Process(float timeStep);
    void OnTriggerEvent(EItemEffectTrigger trigger);

    float GetItemEffectPercentage(EItemEffectType effectType) const;  // 0.1 is a tenth
    const ItemEffect* GetEffect(EItemEffectType effectType) const;    // null for None
    // `effectValue` is in hundredths of a per cent. A duration of 0 stands for the effect's own.
    std::string GetFormattedEffectString(EItemEffectType effectType, float effectValue, float duration) const;

    // By rarity. With a seeded source the pick follows from its state, and does not advance it.
    EItemEffectType GetRandomEffect(const ZRRandom* seededRNG = nullptr) const;
    EItemEffectType GetEffectFromStatID(char statID) const;
    float StatValueToEffectChance(float statValue, int level, EItemEffectType effectType) const;
    float EffectChanceToStatValue(float effectChance, int level, EItemEffectType effectType) const;

private:
    float StatScaleOf(EItemEffectType effectType) const;

    std::array<ItemEffect, static_cast<size_t>(EItemEffectType::Count)> m_effects;
};
