/*
 * Puts four crosshair types into the ClassRegistry when its one function is called.
 */
#include "engine/data/ClassRegistry.h"
#include "game/player/crosshairs/AmmoCrosshairs.h"

void RegisterCrosshairClasses() {
    ClassRegistry::Add<BaseCrosshair>();
    ClassRegistry::Add<BrennetCrosshair>();
    ClassRegistry::Add<CannonCrosshair>();
    ClassRegistry::Add<GatlingCrosshair>();
}
