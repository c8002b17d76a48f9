#include "engine/data/ClassRegistry.h"
#include "game/liveops/InterventionArrow.h"
#include "game/liveops/ZRCollectableCounter.h"

void RegisterLiveOpsClasses() {
    ClassRegistry::Add<InterventionArrow>();
    ClassRegistry::Add<ZRCollectableCounter>();
}
