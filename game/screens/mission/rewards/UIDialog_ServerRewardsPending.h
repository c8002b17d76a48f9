#pragma once

#include <string>
#include <vector>

#include "game/gamedata/rewards/RewardInstance.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/online/calls/NRewardsData.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class ServerRewardSubDialogPanel;

// Hands over one reward that the server has kept for the player: for an event, for a day of duels, or from support.
class UIDialog_ServerRewardsPending final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_ServerRewardsPending>& f);
    static std::string GetFinalTierCommentText(PeriodicChallengeContext context, int tier);  // empty for no such tier

    void SetUp();  // for the reward that the ServerRewardManager is handing out
    void OnPressedAcceptReward();

private:
    enum Panel { Generic, Challenge, Participation, PanelCount };

    void ShowChallengeResult();
    void ShowParticipation();
    void ShowMessage();
    ServerRewardSubDialogPanel& Show(Panel panel);

    std::vector<Ref<ServerRewardSubDialogPanel>> m_serverRewardSubDialogPanels;  // one for each Panel

    RewardList m_rewardInstanceList;
    NRewardsData m_rewardsData;
    std::string m_rewardSource;
    std::string m_rewardChallengeName = "[Unknown Periodic Challenge]";
};
