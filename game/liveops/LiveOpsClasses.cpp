#include "engine/data/ClassRegistry.h"
#include "game/liveops/DailyRewardTile.h"
#include "game/liveops/InterventionArrow.h"
#include "game/liveops/ZRCollectableCounter.h"
#include "game/liveops/events/ServerRewardSubDialogPanel.h"
#include "game/liveops/multiplayer/FriendsListPanel.h"
#include "game/liveops/multiplayer/LeaderboardPanel.h"

void RegisterServerSettingsClasses();

void RegisterLiveOpsClasses() {
    RegisterServerSettingsClasses();
    ClassRegistry::Add<DailyRewardTile>();
    ClassRegistry::Add<DailyRewardVIPBanner>();
    ClassRegistry::Add<FriendsListPanel>();
    ClassRegistry::Add<InterventionArrow>();
    ClassRegistry::Add<ServerRewardSubDialogPanel>();
    ClassRegistry::Add<LeaderboardPanel>();
    ClassRegistry::Add<ZRCollectableCounter>();
}
