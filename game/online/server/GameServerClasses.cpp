#include "engine/data/ClassRegistry.h"
#include "game/online/server/GameServer.h"

void RegisterGameServerSessionLines();

void RegisterGameServerClasses() {
    ClassRegistry::Add<GameServer>();
    RegisterGameServerSessionLines();
}
