#pragma once

#include "game/ui/actions/TimeBasedClickablePanel.h"

// Shows on the supplies page whether a daily reward waits, or how long until the next.
class DailyRewardsPanel final : public TimeBasedClickablePanel {
public:
    static void Describe(Fields<DailyRewardsPanel>& f);

    void OnClick() override;
    void UpdateComponents() override;

private:
    Ref<SceneObject> m_infoCollectReward, m_infoViewNextReward;
};
