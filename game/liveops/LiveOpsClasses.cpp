/*
 * Enters the live operations classes in the class registry, by calling one function for each group
 * of them and then adding the collectable counter directly.
 */
#include "engine/data/ClassRegistry.h"
#include "game/liveops/guidance/ZRCollectableCounter.h"

void RegisterDailyRewardsClasses();
void RegisterEventClasses();
void RegisterGuidanceClasses();
void RegisterMultiplayerClasses();
void RegisterQuestClasses();
void RegisterServerSettingsClasses();

void RegisterLiveOpsClasses() {
    RegisterGuidanceClasses();
    RegisterServerSettingsClasses();
    RegisterDailyRewardsClasses();
    RegisterEventClasses();
    RegisterMultiplayerClasses();
    RegisterQuestClasses();
    ClassRegistry::Add<ZRCollectableCounter>();
}
