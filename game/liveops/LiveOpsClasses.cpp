#include "engine/data/ClassRegistry.h"
#include "game/liveops/DailyRewardTile.h"
#include "game/liveops/InterventionArrow.h"
#include "game/liveops/ZRCollectableCounter.h"

void RegisterEventClasses();
void RegisterMultiplayerClasses();
void RegisterServerSettingsClasses();

void RegisterLiveOpsClasses() {
    RegisterServerSettingsClasses();
    RegisterEventClasses();
    RegisterMultiplayerClasses();
    ClassRegistry::Add<DailyRewardTile>();
    ClassRegistry::Add<DailyRewardVIPBanner>();
    ClassRegistry::Add<InterventionArrow>();
    ClassRegistry::Add<ZRCollectableCounter>();
}
