#pragma once

#include "engine/core/PerRun.h"

// The player's control of the weapons, as the input sees it: whether zooming is allowed.
class PlayerWeaponControl {
public:
    static PlayerWeaponControl& GetInstance() { return PerRun<PlayerWeaponControl>(); }

    bool m_playerZoomingAllowed = true;
};
