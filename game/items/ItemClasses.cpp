#include "engine/data/ClassRegistry.h"
#include "game/items/knight/WargearDatabase.h"

void RegisterItemClasses() { ClassRegistry::Add<WargearDatabase>(); }
