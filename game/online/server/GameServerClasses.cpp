#include "engine/data/ClassRegistry.h"
#include "game/online/server/GameServer.h"
#include "game/online/server/GameServerData.h"

void RegisterGameServerSessionLines();

void RegisterGameServerClasses() {
    ClassRegistry::Add<GameServer>();
    ClassRegistry::Add<GameServerData>();
    RegisterGameServerSessionLines();
}
