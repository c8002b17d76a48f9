/*
 * Registers the components of the daily rewards and then their session lines, all through one
 * call.
 */
#include "engine/data/ClassRegistry.h"
#include "game/liveops/dailyrewards/DailyRewardTile.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/liveops/dailyrewards/DailyRewardsPanel.h"
#include "game/liveops/dailyrewards/ZRDailyRewardsDebugUI.h"

// Defined in DailyRewardsSessionLines.cpp; the two signatures must agree, or the link fails.
void RegisterDailyRewardsSessionLines();

void RegisterDailyRewardsClasses() {
    ClassRegistry::Add<DailyRewardTile>();
    ClassRegistry::Add<DailyRewardVIPBanner>();
    ClassRegistry::Add<DailyRewards>();
    ClassRegistry::Add<DailyRewardsPanel>();
    ClassRegistry::Add<ZRDailyRewardsDebugUI>();

    RegisterDailyRewardsSessionLines();
}
