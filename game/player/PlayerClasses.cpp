#include "engine/data/ClassRegistry.h"
#include "game/player/FootstepAudio.h"
#include "game/player/Player.h"
#include "game/player/PlayerButton.h"
#include "game/player/PlayerCameraAnimator.h"
#include "game/player/PlayerMeleeWeapon.h"
#include "game/player/PlayerShield.h"
#include "game/player/ShieldImpactEffect.h"

void RegisterCrosshairClasses();
void RegisterMeleeClasses();
void RegisterPlayerSessionLines();
void RegisterWeaponClasses();
void RegisterWeaponEffectClasses();

void RegisterPlayerClasses() {
    ClassRegistry::Add<FootstepAudio>();
    ClassRegistry::Add<Player>();
    ClassRegistry::Add<PlayerButton>();
    ClassRegistry::Add<PlayerCameraAnimator>();
    ClassRegistry::Add<PlayerMeleeWeapon>();
    ClassRegistry::Add<PlayerShield>();
    ClassRegistry::Add<ShieldImpactEffect>();
    RegisterCrosshairClasses();
    RegisterMeleeClasses();
    RegisterWeaponClasses();
    RegisterWeaponEffectClasses();
    RegisterPlayerSessionLines();
}
