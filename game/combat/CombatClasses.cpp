#include "engine/data/ClassRegistry.h"
#include "game/combat/AttackableObject.h"

void RegisterCombatClasses() { ClassRegistry::Add<AttackableObject>(); }
