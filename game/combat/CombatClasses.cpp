#include "engine/data/ClassRegistry.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/effects/DamageFXElement.h"

void RegisterCombatClasses() {
    ClassRegistry::Add<AttackableObject>();
    ClassRegistry::Add<DamageFXElement>();
}
