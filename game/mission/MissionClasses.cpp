#include "engine/data/ClassRegistry.h"
#include "game/mission/dev/AutoPlayer.h"

void RegisterMissionHostClasses();
void RegisterMissionScriptingClasses();
void RegisterPatrolClasses();
void RegisterMissionSessionLines();

void RegisterMissionClasses() {
    RegisterMissionHostClasses();
    RegisterMissionScriptingClasses();
    RegisterPatrolClasses();
    ClassRegistry::Add<AutoPlayer>();
    RegisterMissionSessionLines();
}
