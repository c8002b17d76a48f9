#pragma once

#include "engine/core/EnumNames.h"

// The weapon that a tutorial's step is about.
enum class TutorialWeaponType { ScorvaGun, GatlingCannon, ThermalCannon, BattleCannon, CarapaceWeapon, Brennet };
ENUM_NAMES(TutorialWeaponType, ScorvaGun, GatlingCannon, ThermalCannon, BattleCannon, CarapaceWeapon, Brennet);
