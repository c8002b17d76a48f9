/*
 * Adds six melee classes to the ClassRegistry and then calls RegisterMeleeSessionLines, which is
 * declared here by hand and not through a header.
 */
#include "engine/data/ClassRegistry.h"
#include "game/player/melee/AttackableMeleeOpponent.h"
#include "game/player/melee/MeleeDef.h"
#include "game/player/melee/MeleeEnemy.h"
#include "game/player/melee/MeleePlayer.h"
#include "game/player/melee/MeleeSequence.h"

void RegisterMeleeSessionLines();

void RegisterMeleeClasses() {
    ClassRegistry::Add<AttackableMeleeOpponent>();
    ClassRegistry::Add<MeleeAnimator>();
    ClassRegistry::Add<MeleeDef>();
    ClassRegistry::Add<MeleeEnemy>();
    ClassRegistry::Add<MeleePlayer>();
    ClassRegistry::Add<MeleeSequence>();
    RegisterMeleeSessionLines();
}
