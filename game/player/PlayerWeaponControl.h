#pragma once

#include "engine/core/PerRun.h"

// Turns the player's input into aiming, zooming and firing. So far it only says whether zooming is allowed.
class PlayerWeaponControl {
public:
    static PlayerWeaponControl& GetInstance() { return PerRun<PlayerWeaponControl>(); }

    bool m_playerZoomingAllowed = true;
};
