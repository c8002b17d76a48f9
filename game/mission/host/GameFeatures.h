#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/PerRun.h"
#include "engine/core/Signal.h"
#include "engine/scene/Component.h"

enum class SelectedWeaponType { Default, PrimaryCannon, CarapaceWeapon };
ENUM_NAMES(SelectedWeaponType, Default, PrimaryCannon, CarapaceWeapon);

struct GameFeaturesData {
    static void Describe(Fields<GameFeaturesData>& f);

    bool BasicWeapon = false;
    bool BasicZoom = false;
    bool CannonWeapon = false;
    bool CarapaceWeapon = false;
    bool Shield = false;
    bool CombatDamageText = false;
};

// What the player may do at the moment. Scripts and lessons take abilities away and give them back.
class GameFeatures {
public:
    static GameFeatures& GetInstance() { return PerRun<GameFeatures>(); }

    // These two cover zoom as well, leave the damage numbers alone, and tell nobody.
    static void Init() { GetInstance().ResetAllWeaponsAndShield(true); }
    void ResetAllWeaponsAndShield(bool available);

    bool IsWeaponAvailable(SelectedWeaponType weapon) const;
    bool IsAnyWeaponAvailable() const;
    bool IsShieldAvailable() const { return m_playerCurrentAvailableAbilities.Shield; }
    bool IsZoomAvailable() const { return m_playerCurrentAvailableAbilities.BasicZoom; }
    bool IsDamageTextEnabled() const { return m_playerCurrentAvailableAbilities.CombatDamageText; }
    GameFeaturesData GetGameFeaturesData() const { return m_playerCurrentAvailableAbilities; }

    void SetWeaponAvailability(SelectedWeaponType weapon, bool available);  // its display on the HUD follows
    void SetShieldAvailability(bool available) { Set(&GameFeaturesData::Shield, available); }
    void SetZoomAvailability(bool available) { Set(&GameFeaturesData::BasicZoom, available); }
    void SetCombatDamageText(bool enabled) { Set(&GameFeaturesData::CombatDamageText, enabled); }

    Signal<> OnGameFeaturesDataChanged;

private:
    using Flag = bool GameFeaturesData::*;
    static Flag FlagOf(SelectedWeaponType weapon);  // none for a value that is no weapon
    void Set(Flag flag, bool value);

    GameFeaturesData m_playerCurrentAvailableAbilities;
};

// Marks an object for developers; it does nothing in play.
class GameFeaturesDebugTool final : public Component {
public:
    static void Describe(Fields<GameFeaturesDebugTool>& f);
};
