#include "engine/data/ClassRegistry.h"
#include "game/ui/screens/ZRUIScreenGroup.h"

void RegisterUIClasses() { ClassRegistry::Add<ZRUIScreenGroup>(); }
