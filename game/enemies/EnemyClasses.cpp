/*
 * Adds the component classes of enemies and their weapons to the class registry, one call for each
 * type, and then hands over to three functions for large enemies, infantry and vehicles.
 */
#include "engine/data/ClassRegistry.h"
#include "game/enemies/AttackableWaypointNPC.h"
#include "game/enemies/BehaviourHandlerAttack.h"
#include "game/enemies/BehaviourHandlerChasisMovement.h"
#include "game/enemies/BehaviourHandlerFaceTargetAttack.h"
#include "game/enemies/BehaviourHandlerSpawnUnits.h"
#include "game/enemies/BehaviourHandlerTankAttack.h"
#include "game/enemies/BehaviourHandlerTankFaceTargetAttack.h"
#include "game/enemies/BehaviourHandlerTurretAttack.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/BehaviourHandlerWaypointSlideMovement.h"
#include "game/enemies/BehaviourHandlerWaypointTiltMovement.h"
#include "game/enemies/NPCMissileLauncher.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/Turret.h"

// Declared here and not through a header, so name and signature must match the definitions or the
// program does not link.
void RegisterLargeEnemyClasses();
void RegisterInfantryClasses();
void RegisterVehicleClasses();

void RegisterEnemyClasses() {
    // Some types in this list have no include of their own name, such as this one. They come in
    // through the other headers, so check the list before removing an include.
    ClassRegistry::Add<AttackableAnimationEventDoNothing>();
    ClassRegistry::Add<AttackableWaypointNPC>();
    ClassRegistry::Add<BehaviourHandlerAttack>();
    ClassRegistry::Add<BehaviourHandlerChasisMovement>();
    ClassRegistry::Add<BehaviourHandlerDestroyableSubTurret>();
    ClassRegistry::Add<BehaviourHandlerFaceTargetAttack>();
    ClassRegistry::Add<BehaviourHandlerSpawnUnits>();
    ClassRegistry::Add<BehaviourHandlerSpawnVisibleUnits>();
    ClassRegistry::Add<BehaviourHandlerTankAttack>();
    ClassRegistry::Add<BehaviourHandlerTankFaceTargetAttack>();
    ClassRegistry::Add<BehaviourHandlerTurretAttack>();
    ClassRegistry::Add<BehaviourHandlerWaypointMovement>();
    ClassRegistry::Add<BehaviourHandlerWaypointSlideMovement>();
    ClassRegistry::Add<BehaviourHandlerWaypointTiltMovement>();
    ClassRegistry::Add<NPCMissileLauncher>();
    ClassRegistry::Add<NPCWeapon>();
    ClassRegistry::Add<Turret>();
    // A single call to RegisterEnemyClasses covers these groups too.
    RegisterLargeEnemyClasses();
    RegisterInfantryClasses();
    RegisterVehicleClasses();
}
