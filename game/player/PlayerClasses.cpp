#include "engine/data/ClassRegistry.h"
#include "game/player/Player.h"
#include "game/player/PlayerCameraAnimator.h"

void RegisterPlayerClasses() {
    ClassRegistry::Add<Player>();
    ClassRegistry::Add<PlayerCameraAnimator>();
}
