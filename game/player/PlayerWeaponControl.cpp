#include "game/player/PlayerWeaponControl.h"

PlayerWeaponControl& PlayerWeaponControl::GetInstance() { return PerRun<PlayerWeaponControl>(); }
void PlayerWeaponControl::ToggleSelection(SelectedWeaponType) {}
void PlayerWeaponControl::Init(Player&) {}
void PlayerWeaponControl::Process(float, bool) {}
void PlayerWeaponControl::OnInputStateChanged(TouchState, TouchState) {}
void PlayerWeaponControl::OnGameFeaturesStateChange() {}
void PlayerWeaponControl::ForceStopShooting() {}
void PlayerWeaponControl::ForceHideCrosshairs() {}
bool PlayerWeaponControl::TrySelectWeapon(SelectedWeaponType) { return {}; }
Vec2 PlayerWeaponControl::GetAimPosition(Vec2, float) const { return {}; }
void PlayerWeaponControl::OnTutorialScreenEnabled() {}
