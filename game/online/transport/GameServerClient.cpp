#include "game/online/transport/GameServerClient.h"

#include "game/online/server/GameServer.h"

void GameServerClient::Start() {
    if (!Exists()) GameServer::Create();
}
