/*
 * Switches the panel between a reward to collect, with its count on the badge, and a countdown to
 * the next; a click opens the dialog.
 */
#include "game/liveops/dailyrewards/DailyRewardsPanel.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/ui/screens/UINavButtonBadges.h"

void DailyRewardsPanel::Describe(Fields<DailyRewardsPanel>& f) {
    f.Base<TimeBasedClickablePanel>();
    FIELD(m_infoCollectReward);
    FIELD(m_infoViewNextReward);
    OPERATION(OnClick);
}

void DailyRewardsPanel::OnClick() {
    if (DailyRewards* rewards = DailyRewards::GetInstance()) rewards->ForceShowDialog();
}

void DailyRewardsPanel::UpdateComponents() {
    const DailyRewards* rewards = DailyRewards::GetInstance();
    // Before the manager exists this counts as nothing ready and no time left, so the view of the
    // next reward is shown. The badge and the timer may be missing, and the two are never switched
    // on together.
    const int ready = rewards ? rewards->GetNumAvailableDailyRewards() : 0;
    const int wait = rewards ? rewards->SecondsUntilNextDailyRewards() : 0;
    SceneUtil::SetActive(m_infoCollectReward, ready > 0);
    SceneUtil::SetActive(m_infoViewNextReward, ready == 0);
    if (m_badge) m_badge->SetState(ready > 0, ready, true);
    if (m_timer) m_timer->SetState(ready == 0, TimeSpan::FromSeconds(wait), false, false);
}
