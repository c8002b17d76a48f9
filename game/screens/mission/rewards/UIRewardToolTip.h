#pragma once

#include "game/gamedata/rewards/RewardInstance.h"
#include "game/ui/dialogs/ZRUIToolTip.h"

// Says what a kind of reward is good for.
class UIRewardToolTip final : public ZRUIToolTip {
public:
    static void Describe(Fields<UIRewardToolTip>& f);

    void SetRewardInstance(RewardPtr reward) { m_rewardInstance = std::move(reward); }

private:
    bool SetUpPositionAndText() override;

    RewardPtr m_rewardInstance;
};
