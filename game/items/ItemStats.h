#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"

namespace pugi {
class xml_node;
}

// The numbers of one item. A statistic of 0 is absent: it is neither shown nor stored.
// Wherever an `item` is asked for, it is the one that has these statistics.
struct ItemStats {
    // The rows that a comparison of items can show.
    enum class StatID {
        Type,
        GearScore,
        Quality,
        Strength,
        Toughness,
        WeaponDamage,
        WeaponDamagePerSecond,
        Capacity,
        AttackRate,
        Reload,
        BlastRadius,
        BlockPercent,
        CritChance,
        CritDamage,
        Effect,
        PVPOpponentDmgMult,
        PVPOpponentDmgResist,
        PVPFuryBuildupMult,
        PVPFuryBuildupResist,
    };

    static constexpr int BiasableStatsCount = 9;
    static constexpr float kHundredthsOfAPercent = 10000;  // in a whole

    bool operator==(const ItemStats&) const = default;
    void Copy(const ItemStats& stats) { *this = stats; }
    void SaveToXml(pugi::xml_node xmlStats) const;
    void LoadFromXml(pugi::xml_node xmlStats);
    void LimitValues(float highest);  // all but the level, and none below 0

    static float GetCritPercentage(float statValue) { return statValue * 0.01f; }
    float GetValue(StatID statID, const InventoryItem& item) const;
    int Compare(const ItemStats& other) const;  // -3 (much worse) to 3 (much better)
    // Appends the rows that this item shows and the list lacks.
    std::vector<StatID>& AddUsedStatIDs(std::vector<StatID>& usedStatIDs) const;
    // Shares of 1, by which crafting steers towards an ingredient: strength, toughness, critical chance, critical
    // damage, effect, fury build-up, fury resistance, damage to an opponent, resistance to an opponent.
    std::array<float, BiasableStatsCount> GetStatBiases() const;

    std::string GetInfoPanelText(const InventoryItem& item, bool includeQualityAndGear) const;
    std::string GetValueText(StatID statID, const InventoryItem& item) const;
    static std::string GetStatHeadingText(StatID statID, ItemSlot slot, ItemSubType subtype);
    static std::string GetCurrentUpgradeStateString(const InventoryItem& item);
    static std::string GetCurrentUpgradeStateString(int solidDots, int totalDots);

    int m_iLevel = 1;
    float m_fStrength = 0;        // points
    float m_fToughness = 0;       // points
    float m_fCritChance = 0;      // hundredths of a per cent
    float m_fCritDamage = 0;      // hundredths of a per cent
    float m_fWeaponDamage = 0;    // of one shot or blow
    float m_fWeaponCapacity = 0;  // shots in a magazine, or a shield's charges
    float m_fAttackRate = 0;      // milliseconds between shots or blows
    float m_fReloadRate = 0;      // milliseconds for each shot of capacity, or to recharge a shield
    float m_fBlockPercent = 0;    // for each item level
    float m_fBlastRadius = 0;     // hundredths of a metre
    float m_fEffectValue = 0;     // hundredths of a per cent
    EItemEffectType m_eEffectType = EItemEffectType::None;
    float m_fMultiplayerOpponentDmgMultiplier = 0;  // per cent
    float m_fMultiplayerOpponentDmgResistance = 0;  // per cent
    float m_fMultiplayerFuryBuildupMultiplier = 0;  // per cent
    float m_fMultiplayerFuryBuildupResistance = 0;  // per cent
};
