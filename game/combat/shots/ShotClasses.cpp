/*
 * Enters the shot classes, from bullets and missiles to bombs, lasers and the tube trail, in
 * ClassRegistry, with one Add call for each. The call takes the class as its template argument, so
 * a further class needs both its header included here and its own line in RegisterShotClasses.
 */
#include "engine/data/ClassRegistry.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/BulletManager.h"
#include "game/combat/shots/Missiles.h"
#include "game/combat/shots/ProjectileBeam.h"
#include "game/combat/shots/ProjectileBomb.h"
#include "game/combat/shots/ProjectileLaser.h"
#include "game/combat/shots/ProjectileLumeCannon.h"
#include "game/combat/shots/ProjectileRocket.h"
#include "game/combat/shots/RigidbodyBomb.h"
#include "game/combat/shots/TubeTrail.h"

void RegisterShotClasses() {
    ClassRegistry::Add<BulletDef>();
    ClassRegistry::Add<BulletManager>();
    ClassRegistry::Add<ProjectileBeam>();
    ClassRegistry::Add<ProjectileBomb>();
    ClassRegistry::Add<ProjectileHomingMissile>();
    ClassRegistry::Add<ProjectileLaser>();
    ClassRegistry::Add<ProjectileLumeCannon>();
    ClassRegistry::Add<ProjectileMissile>();
    ClassRegistry::Add<ProjectileRocket>();
    ClassRegistry::Add<RigidbodyBomb>();
    ClassRegistry::Add<TubeHomingMissile>();
    ClassRegistry::Add<TubeProjectile>();
    ClassRegistry::Add<TubeTrail>();
}
