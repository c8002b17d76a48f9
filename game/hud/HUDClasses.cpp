#include "engine/data/ClassRegistry.h"

void RegisterHUDClasses() {}
