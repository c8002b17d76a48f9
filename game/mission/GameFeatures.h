#pragma once

#include "engine/core/PerRun.h"

enum class SelectedWeaponType { Default, PrimaryCannon, CarapaceWeapon };

// What the current mission lets the player do.
class GameFeatures {
public:
    static GameFeatures& GetInstance() { return PerRun<GameFeatures>(); }

    void SetCombatDamageText(bool enabled) { m_combatDamageText = enabled; }
    bool IsZoomAvailable() const { return m_zoomAvailable; }
    bool IsWeaponAvailable(SelectedWeaponType weapon) const {
        return weapon != SelectedWeaponType::PrimaryCannon || m_cannonAvailable;
    }

    bool m_zoomAvailable = true;
    bool m_cannonAvailable = true;
    bool m_combatDamageText = false;
};
