#include "engine/data/ClassRegistry.h"
#include "game/liveops/guidance/InterventionArrow.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/liveops/guidance/NewsData.h"

void RegisterGuidanceSessionLines();

void RegisterGuidanceClasses() {
    RegisterGuidanceSessionLines();
    ClassRegistry::Add<InterventionArrow>();
    ClassRegistry::Add<InterventionData>();
    ClassRegistry::Add<NewsData>();
    ClassRegistry::Add<NewsHolder>();
}
