#include "engine/data/ClassRegistry.h"

void RegisterMissionClasses() {}
