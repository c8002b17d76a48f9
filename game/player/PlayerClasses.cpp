#include "engine/data/ClassRegistry.h"
#include "game/player/Player.h"
#include "game/player/PlayerCameraAnimator.h"
#include "game/player/PlayerMeleeWeapon.h"

void RegisterPlayerClasses() {
    ClassRegistry::Add<Player>();
    ClassRegistry::Add<PlayerCameraAnimator>();
    ClassRegistry::Add<PlayerMeleeWeapon>();
}
