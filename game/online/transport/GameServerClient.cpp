/*
 * Picks the server at the start: a host in the local settings gives a deployed one, an empty host
 * the one inside the game.
 */
#include "game/online/transport/GameServerClient.h"

#include "engine/core/PerRun.h"
#include "game/online/server/GameServer.h"
#include "game/online/transport/DeployedServerClient.h"

void GameServerClient::Start() {
    if (Exists()) return;
    const DeployedServerClient::Settings settings = DeployedServerClient::ReadLocalSettings();
    if (settings._host.empty()) {
        GameServer::Create();
    } else {
        PerRun<std::unique_ptr<GameServerClient>>() = std::make_unique<DeployedServerClient>(settings);
    }
}
