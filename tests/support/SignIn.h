#pragma once

#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/services/simulated/SimulatedServices.h"

// The games service takes a frame for it.
inline void SignInToGamesService() {
    SimulatedServices::Make();
    ZRGPGServicesManager::GetInstance().Initialise({});
}
