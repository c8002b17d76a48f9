#include "engine/assets/ReadAhead.h"
#include "engine/data/ClassRegistry.h"
#include "game/mission/dev/AutoPlayer.h"
#include "game/mission/scripting/Spawner.h"

void RegisterMissionHostClasses();
void RegisterMissionScriptingClasses();
void RegisterPatrolClasses();
void RegisterMissionSessionLines();

void RegisterMissionClasses() {
    RegisterMissionHostClasses();
    RegisterMissionScriptingClasses();
    RegisterPatrolClasses();
    ClassRegistry::Add<AutoPlayer>();
    ReadAhead::AlsoLookIn(Spawner::kSpawnablesFolder);
    RegisterMissionSessionLines();
}
