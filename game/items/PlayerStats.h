#pragma once

#include <string>

#include "game/items/ItemEnums.h"

// What a loadout does for its knight in a mission. KnightState::RecalcStats fills it.
struct PlayerStats {
    // The columns of the player's info panel, a value a line. They always show the own player's statistics.
    static std::string GetInfoPanelText();
    static std::string GetInfoPanelText_SplitLeft();    // hit points, toughness and its bonus
    static std::string GetInfoPanelText_SplitCentre();  // strength and its bonus
    static std::string GetInfoPanelText_SplitRight();   // critical chance and damage

    int m_iItemStrength = 0;  // sums over the worn items, in the units of ItemStats
    int m_iItemToughness = 0;
    int m_iItemCritChance = 0;
    int m_iItemCritDamage = 0;
    float m_fHPScale = 0;                // factor on the base hit points
    float m_fToughnessAsPercentage = 0;  // fraction
    float m_fBaseDamageScale = 0;        // factor
    float m_fCritChance = 0;             // fraction
    float m_fCritDamage = 0;             // fraction
    float m_fGunDamage = 0;
    float m_fCannonDamage = 0;
    float m_fCarapaceDamage = 0;
    float m_fMeleeDamage = 0;
    float m_fCannonBlastRadius = 0;  // metres
    float m_fCarapaceBlastRadius = 0;
    ItemSubType m_gunSubtype{};  // None for an empty slot, once filled
    ItemSubType m_cannonSubtype{};
    ItemSubType m_carapaceSubtype{};
    ItemSubType m_meleeSubtype{};
    float m_fShieldBlockValue = 0;  // fraction
    int m_iShieldBlockLevel = 0;
};
