#include "engine/data/ClassRegistry.h"

void RegisterEnemyClasses() {}
