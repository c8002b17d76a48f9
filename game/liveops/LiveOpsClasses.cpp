#include "engine/data/ClassRegistry.h"
#include "game/liveops/InterventionArrow.h"

void RegisterLiveOpsClasses() { ClassRegistry::Add<InterventionArrow>(); }
