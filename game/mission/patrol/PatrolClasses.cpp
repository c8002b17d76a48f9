/*
 * Enters the patrol components and data types in ClassRegistry, one Add call each and without
 * conditions, so the debug and test classes are included. A new class for the registry needs its
 * own line.
 */
#include "engine/data/ClassRegistry.h"
#include "game/mission/patrol/OnlyAgainst.h"
#include "game/mission/patrol/OnlyIfDrawn.h"
#include "game/mission/patrol/PatrolManager.h"
#include "game/mission/patrol/PatrolSection.h"
#include "game/mission/patrol/PatrolSpawner.h"
#include "game/mission/patrol/PatrolWidgets.h"

void RegisterPatrolClasses() {
    ClassRegistry::Add<OnlyAgainst>();
    ClassRegistry::Add<OnlyIfDrawn>();
    ClassRegistry::Add<PatrolDebugInfo>();
    ClassRegistry::Add<PatrolEnemyDef>();
    ClassRegistry::Add<PatrolGamePlay>();
    ClassRegistry::Add<PatrolManager>();
    ClassRegistry::Add<PatrolsDisplay>();
    ClassRegistry::Add<PatrolSection>();
    ClassRegistry::Add<PatrolSpawner>();
    ClassRegistry::Add<PatrolTester>();
}
