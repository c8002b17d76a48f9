/*
 * Adds the combat components to ClassRegistry, then has effects, scenery and shots add theirs. The
 * three functions are declared here by hand, so a change to a name or parameter list must be made
 * in both places.
 */
#include "engine/data/ClassRegistry.h"
#include "game/combat/ArmorDef.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackableDestructibleBodyPart.h"
#include "game/combat/UnitHighlightManager.h"

void RegisterCombatEffectClasses();
void RegisterSceneryClasses();
void RegisterShotClasses();

void RegisterCombatClasses() {
    ClassRegistry::Add<ArmorDef>();
    ClassRegistry::Add<AttackDef>();
    ClassRegistry::Add<AttackableDestructibleBodyPart>();
    ClassRegistry::Add<AttackableObject>();
    ClassRegistry::Add<UnitHighlightManager>();

    RegisterCombatEffectClasses();
    RegisterSceneryClasses();
    RegisterShotClasses();
}
