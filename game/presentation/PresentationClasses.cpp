#include "engine/data/ClassRegistry.h"

void RegisterPresentationClasses() {}
