#pragma once

#include <string>

#include "game/foundation/save/CloudSaveService.h"

// The platform's games service. A desktop has none, so one is simulated: it is signed in from the start of the game,
// and keeps the cloud's saved game as a file in the data folder's "cloud". Another device's save can be put there.
class ZRGPGServicesManager {
public:
    static void SignIn();  // a port's own CloudSaveService, if one is alive, stays
    static bool IsAuthenticated() { return CloudSaveService::Exists() && CloudSaveService::Instance().IsSignedIn(); }
    static std::string GetLocalPlayerID() { return IsAuthenticated() ? "local-player" : ""; }
};
