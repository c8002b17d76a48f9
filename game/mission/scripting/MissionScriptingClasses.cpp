#include "engine/data/ClassRegistry.h"
#include "game/mission/scripting/CustomSpawnLocationData.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/KeyEventObject.h"
#include "game/mission/scripting/KeyEventSub.h"
#include "game/mission/scripting/NameScope.h"
#include "game/mission/scripting/Objectives.h"
#include "game/mission/scripting/PauseObjectives.h"
#include "game/mission/scripting/SpawnSequencer.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/WaypointCommandSequencer.h"

void RegisterMissionScriptingClasses() {
    ClassRegistry::Add<CustomSpawnLocationData>();
    ClassRegistry::Add<KeyEvent_ObjectiveCompleted>();
    ClassRegistry::Add<KeyEvent_PlayerReachedPoint>();
    ClassRegistry::Add<KeyEvent_UnitDestroyed>();
    ClassRegistry::Add<KeyEvent_UnitHealthUnder>();
    ClassRegistry::Add<KeyEventListener>();
    ClassRegistry::Add<KeyEventSub_Command>();
    ClassRegistry::Add<KeyEventSub_Cue>();
    ClassRegistry::Add<KeyEventSub_GameFeatures>();
    ClassRegistry::Add<KeyEventSub_KillUnit>();
    ClassRegistry::Add<KeyEventSub_Player>();
    ClassRegistry::Add<KeyEventSub_Split>();
    ClassRegistry::Add<KeyEventAttackableObject>();
    ClassRegistry::Add<KeyEventObject>();
    ClassRegistry::Add<NameScope>();
    ClassRegistry::Add<ObjectiveHealthBar>();
    ClassRegistry::Add<ObjectiveKillUnits>();
    ClassRegistry::Add<ObjectiveStopUnits>();
    ClassRegistry::Add<ObjectiveTimeLimit>();
    ClassRegistry::Add<PauseObjectives>();
    ClassRegistry::Add<Spawner>();
    ClassRegistry::Add<SpawnSequencer>();
    ClassRegistry::Add<WaypointCommandSequencer>();
}
