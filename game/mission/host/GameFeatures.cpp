#include "game/mission/host/GameFeatures.h"

#include "engine/data/Fields.h"
#include "game/hud/HUD.h"
#include "game/mission/host/Game.h"

void GameFeaturesData::Describe(Fields<GameFeaturesData>& f) {
    FIELD(BasicWeapon);
    FIELD(BasicZoom);
    FIELD(CannonWeapon);
    FIELD(CarapaceWeapon);
    FIELD(Shield);
    FIELD(CombatDamageText);
}

void GameFeaturesDebugTool::Describe(Fields<GameFeaturesDebugTool>& f) { f.Base<Component>(); }

void GameFeatures::ResetAllWeaponsAndShield(bool available) {
    GameFeaturesData& now = m_playerCurrentAvailableAbilities;
    now.BasicWeapon = now.BasicZoom = now.CannonWeapon = now.CarapaceWeapon = now.Shield = available;
}

GameFeatures::Flag GameFeatures::FlagOf(SelectedWeaponType weapon) {
    switch (weapon) {
    case SelectedWeaponType::Default: return &GameFeaturesData::BasicWeapon;
    case SelectedWeaponType::PrimaryCannon: return &GameFeaturesData::CannonWeapon;
    case SelectedWeaponType::CarapaceWeapon: return &GameFeaturesData::CarapaceWeapon;
    }
    return nullptr;
}

bool GameFeatures::IsWeaponAvailable(SelectedWeaponType weapon) const {
    const Flag flag = FlagOf(weapon);
    return !flag || m_playerCurrentAvailableAbilities.*flag;
}

bool GameFeatures::IsAnyWeaponAvailable() const {
    const GameFeaturesData& now = m_playerCurrentAvailableAbilities;
    return now.BasicWeapon || now.CannonWeapon || now.CarapaceWeapon;
}

void GameFeatures::SetWeaponAvailability(SelectedWeaponType weapon, bool available) {
    if (const Flag flag = FlagOf(weapon)) m_playerCurrentAvailableAbilities.*flag = available;
    if (const Game* game = Game::GetInstance(); game && game->GetHUD())
        game->GetHUD()->ToggleCooldownSet(weapon, available);
    OnGameFeaturesDataChanged.Emit();
}

void GameFeatures::Set(Flag flag, bool value) {
    m_playerCurrentAvailableAbilities.*flag = value;
    OnGameFeaturesDataChanged.Emit();
}
