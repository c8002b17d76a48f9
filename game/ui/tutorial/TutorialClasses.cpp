#include "engine/data/ClassRegistry.h"
#include "game/ui/tutorial/ZRTutorialStage.h"

void RegisterTutorialClasses() { ClassRegistry::Add<ZRTutorialStage>(); }
