#pragma once

#include "game/ui/actions/TimeBasedClickablePanel.h"

// Shows whether a daily reward waits, or how long until the next. Home's button has the badge alone.
class DailyRewardsPanel final : public TimeBasedClickablePanel {
public:
    static void Describe(Fields<DailyRewardsPanel>& f);

    void OnClick() override;
    void UpdateComponents() override;

private:
    Ref<SceneObject> m_infoCollectReward, m_infoViewNextReward;
};
