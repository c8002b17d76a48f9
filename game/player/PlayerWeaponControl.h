#pragma once

#include "engine/core/PerRun.h"

// The player's control of the weapons, as the cameras and gestures see it: whether zooming is allowed.
class PlayerWeaponControl {
public:
    static PlayerWeaponControl& GetInstance() { return PerRun<PlayerWeaponControl>(); }

    bool m_playerZoomingAllowed = true;
};
