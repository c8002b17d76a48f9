#include "engine/data/ClassRegistry.h"
#include "game/screens/mission/rewards/RewardItemListEntry.h"
#include "game/screens/mission/rewards/UIDialog_CollectionCampaign.h"
#include "game/screens/mission/rewards/UIDialog_DailyRewards.h"
#include "game/screens/mission/rewards/UIDialog_GenericRewardsPending.h"
#include "game/screens/mission/rewards/UIDialog_ServerRewardsPending.h"
#include "game/screens/mission/rewards/UIItemRewardDisplay.h"
#include "game/screens/mission/rewards/UIRewardToolTip.h"
#include "game/screens/mission/rewards/UIRewardView.h"

void RegisterRewardSessionLines();

void RegisterRewardScreenClasses() {
    RegisterRewardSessionLines();
    ClassRegistry::Add<RewardItemListEntry>();
    ClassRegistry::Add<UIDialog_CollectionCampaign>();
    ClassRegistry::Add<UIDialog_DailyRewards>();
    ClassRegistry::Add<UIDialog_GenericRewardsPending>();
    ClassRegistry::Add<UIDialog_ServerRewardsPending>();
    ClassRegistry::Add<UIItemRewardDisplay>();
    ClassRegistry::Add<UIRewardToolTip>();
    ClassRegistry::Add<UIRewardView>();
    ClassRegistry::Add<UIRewardViewLarge>();
    ClassRegistry::Add<UIRewardViewSimple>();
}
