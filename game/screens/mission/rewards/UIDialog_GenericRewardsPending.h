#pragma once

#include <string_view>

#include "game/gamedata/rewards/RewardInstance.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

// Shows rewards that are the player's for the taking, and awards them when they are claimed.
class UIDialog_GenericRewardsPending : public ZRUIDialogBase {
public:
    static UIDialog_GenericRewardsPending* FindListed() {
        return dynamic_cast<UIDialog_GenericRewardsPending*>(
            ZRUIDialogManager::GetListedDialog("UIDialog_GenericRewardsPending"));
    }

    virtual void SetUp(RewardList rewards, std::string_view messageID) = 0;
};
