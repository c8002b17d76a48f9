#include "engine/data/ClassRegistry.h"
#include "game/presentation/input/Haptics.h"

void RegisterDeviceInputClasses() { ClassRegistry::Add<Haptics>(); }
