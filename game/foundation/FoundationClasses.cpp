#include "engine/data/ClassRegistry.h"

void RegisterFoundationClasses() {}
