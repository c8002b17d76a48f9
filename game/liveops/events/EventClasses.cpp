#include "engine/data/ClassRegistry.h"
#include "game/liveops/events/EventOverviewPanel.h"
#include "game/liveops/events/PeriodicChallengeInventoryDesc.h"
#include "game/liveops/events/PeriodicChallengeRankList.h"
#include "game/liveops/events/PeriodicChallengeRewardTier.h"
#include "game/liveops/events/PeriodicChallengeRewardTierBar.h"
#include "game/liveops/events/ServerRewardSubDialogPanel.h"
#include "game/liveops/events/UIScreen_EventDetails.h"
#include "game/liveops/events/UIScreen_EventRewards.h"
#include "game/liveops/events/UIScreen_EventsOverview.h"
#include "game/liveops/events/UIScreen_PeriodicChallengeFailureScreen.h"
#include "game/liveops/events/UIScreen_PeriodicChallengePauseMenu.h"
#include "game/liveops/events/UIScreen_PeriodicChallengeResultsScreen.h"

void RegisterEventClasses() {
    ClassRegistry::Add<EventOverviewPanel>();
    ClassRegistry::Add<PeriodicChallengeInventoryDesc>();
    ClassRegistry::Add<PeriodicChallengeInventoryDescListItem>();
    ClassRegistry::Add<PeriodicChallengeLoadoutItem>();
    ClassRegistry::Add<PeriodicChallengeRankList>();
    ClassRegistry::Add<PeriodicChallengeRankListItem>();
    ClassRegistry::Add<PeriodicChallengeRewardGridRow>();
    ClassRegistry::Add<PeriodicChallengeRewardTier>();
    ClassRegistry::Add<PeriodicChallengeRewardTierBar>();
    ClassRegistry::Add<PeriodicChallengeRewardTierBarTier>();
    ClassRegistry::Add<PeriodicChallengeRewardTierCycle>();
    ClassRegistry::Add<ServerRewardSubDialogPanel>();
    ClassRegistry::Add<UIScreen_EventDetails>();
    ClassRegistry::Add<UIScreen_EventRewards>();
    ClassRegistry::Add<UIScreen_EventsOverview>();
    ClassRegistry::Add<UIScreen_Multiplayer_Overview>();
    ClassRegistry::Add<UIScreen_PeriodicChallengeFailureScreen>();
    ClassRegistry::Add<UIScreen_PeriodicChallengePauseMenu>();
    ClassRegistry::Add<UIScreen_PeriodicChallengeResultsScreen>();
}
