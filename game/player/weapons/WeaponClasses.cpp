#include "engine/data/ClassRegistry.h"
#include "game/player/weapons/CarapaceLaunchers.h"
#include "game/player/weapons/PlayerGatlingCannon.h"
#include "game/player/weapons/PlayerGun.h"
#include "game/player/weapons/PlayerLightningCannon.h"

void RegisterWeaponClasses() {
    ClassRegistry::Add<PlayerAutoCannon>();
    ClassRegistry::Add<PlayerCannon>();
    ClassRegistry::Add<PlayerGatlingCannon>();
    ClassRegistry::Add<PlayerGun>();
    ClassRegistry::Add<PlayerLightningCannon>();
    ClassRegistry::Add<PlayerMissileLauncher>();
    ClassRegistry::Add<PlayerRocketLauncher>();
}
