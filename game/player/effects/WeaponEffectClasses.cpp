/*
 * Adds eight weapon effect classes to the ClassRegistry in one call.
 */
#include "engine/data/ClassRegistry.h"
#include "game/player/effects/GunBarrelHeatGlow.h"
#include "game/player/effects/GunBarrelRecoil.h"
#include "game/player/effects/GunGatlingSpin.h"
#include "game/player/effects/LightningCannonCable.h"
#include "game/player/effects/MuzzleFlash.h"
#include "game/player/effects/ShellEjector.h"

void RegisterWeaponEffectClasses() {
    ClassRegistry::Add<ContinuousMuzzleFlash>();
    ClassRegistry::Add<GunBarrelHeatGlow>();
    ClassRegistry::Add<GunBarrelRecoil>();
    ClassRegistry::Add<GunGatlingSpin>();
    ClassRegistry::Add<LightningCannonCable>();
    ClassRegistry::Add<MuzzleFlash>();
    ClassRegistry::Add<ShellEjector>();
    // The casing's class needs its own entry, as it sits on the casing's object, where the ejector
    // looks it up after taking it from the pool.
    ClassRegistry::Add<ShellEjectorShell>();
}
