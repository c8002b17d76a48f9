#include "engine/data/ClassRegistry.h"
#include "game/online/calls/NManager.h"

void RegisterCallClasses() { ClassRegistry::Add<NManager>(); }
