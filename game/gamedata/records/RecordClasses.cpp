/*
 * Adds three record types to the class registry from one function for start-up code to call.
 */
#include "engine/data/ClassRegistry.h"
#include "game/gamedata/records/CodexData.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/gamedata/records/UnlockDefs.h"

void RegisterRecordClasses() {
    ClassRegistry::Add<CodexData>();
    ClassRegistry::Add<ScoreDefs>();
    ClassRegistry::Add<UnlockDefs>();
}
