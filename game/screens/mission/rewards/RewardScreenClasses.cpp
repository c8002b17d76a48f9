#include "engine/data/ClassRegistry.h"
#include "game/screens/mission/rewards/RewardItemListEntry.h"
#include "game/screens/mission/rewards/UIItemRewardDisplay.h"
#include "game/screens/mission/rewards/UIRewardToolTip.h"
#include "game/screens/mission/rewards/UIRewardView.h"

void RegisterRewardScreenClasses() {
    ClassRegistry::Add<RewardItemListEntry>();
    ClassRegistry::Add<UIItemRewardDisplay>();
    ClassRegistry::Add<UIRewardToolTip>();
    ClassRegistry::Add<UIRewardView>();
    ClassRegistry::Add<UIRewardViewLarge>();
    ClassRegistry::Add<UIRewardViewSimple>();
}
