#include "engine/data/ClassRegistry.h"
#include "game/player/Player.h"
#include "game/player/PlayerButton.h"
#include "game/player/PlayerCameraAnimator.h"
#include "game/player/PlayerMeleeWeapon.h"
#include "game/player/PlayerShield.h"

void RegisterCrosshairClasses();
void RegisterMeleeClasses();
void RegisterWeaponEffectClasses();

void RegisterPlayerClasses() {
    ClassRegistry::Add<Player>();
    ClassRegistry::Add<PlayerButton>();
    ClassRegistry::Add<PlayerCameraAnimator>();
    ClassRegistry::Add<PlayerMeleeWeapon>();
    ClassRegistry::Add<PlayerShield>();
    RegisterCrosshairClasses();
    RegisterMeleeClasses();
    RegisterWeaponEffectClasses();
}
