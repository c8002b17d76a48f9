#include "game/liveops/dailyrewards/DailyRewardsPanel.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/ui/screens/UINavButtonBadges.h"

void DailyRewardsPanel::Describe(Fields<DailyRewardsPanel>& f) {
    f.Base<TimeBasedClickablePanel>();
    FIELD(m_infoCollectReward).Required();
    FIELD(m_infoViewNextReward).Required();
    OPERATION(OnClick);
}

void DailyRewardsPanel::OnClick() {
    if (DailyRewards* rewards = DailyRewards::GetInstance()) rewards->ForceShowDialog();
}

void DailyRewardsPanel::UpdateComponents() {
    const DailyRewards* rewards = DailyRewards::GetInstance();
    const int ready = rewards ? rewards->GetNumAvailableDailyRewards() : 0;
    const int wait = rewards ? rewards->SecondsUntilNextDailyRewards() : 0;
    m_infoCollectReward->SetActive(ready > 0);
    m_infoViewNextReward->SetActive(ready == 0);
    m_badge->SetState(ready > 0, ready, true);
    m_timer->SetState(ready == 0, TimeSpan::FromSeconds(wait), false, false);
}
