#include "engine/data/ClassRegistry.h"
#include "game/liveops/InterventionArrow.h"
#include "game/liveops/guidance/ZRCollectableCounter.h"

void RegisterDailyRewardsClasses();
void RegisterEventClasses();
void RegisterMultiplayerClasses();
void RegisterQuestClasses();
void RegisterServerSettingsClasses();

void RegisterLiveOpsClasses() {
    RegisterServerSettingsClasses();
    RegisterDailyRewardsClasses();
    RegisterEventClasses();
    RegisterMultiplayerClasses();
    RegisterQuestClasses();
    ClassRegistry::Add<InterventionArrow>();
    ClassRegistry::Add<ZRCollectableCounter>();
}
