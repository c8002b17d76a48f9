#include "engine/data/ClassRegistry.h"
#include "game/gamedata/hub/CoreValues.h"

void RegisterHubClasses() { ClassRegistry::Add<CoreValues>(); }
