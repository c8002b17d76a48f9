/*
 * Declares a dialog that holds rewards between showing and awarding them. FindListed fetches it
 * from the dialog manager by name, and SetUp must fill it before the player can accept anything.
 */
#pragma once

#include <memory>
#include <string_view>

#include "game/gamedata/rewards/RewardInstance.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

class ServerRewardSubDialogPanel;
class Sprite;

// Shows rewards that are the player's for the taking, and awards them when they are accepted.
class UIDialog_GenericRewardsPending : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_GenericRewardsPending>& f);
    static UIDialog_GenericRewardsPending* FindListed() {
        return ZRUIDialogManager::GetListedDialog<UIDialog_GenericRewardsPending>("UIDialog_GenericRewardsPending");
    }

    virtual void SetUp(RewardList rewards, std::string_view messageID, std::shared_ptr<Sprite> image = nullptr);
    void OnPressedAcceptReward();

private:
    Ref<ServerRewardSubDialogPanel> m_serverRewardSubDialogPanel;

    // Filled by SetUp and emptied on acceptance, before the first reward is awarded.
    RewardList m_rewardInstanceList;
};
