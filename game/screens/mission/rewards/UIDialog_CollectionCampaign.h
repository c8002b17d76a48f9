#pragma once

#include <string_view>

#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

// Shows how far a collection of tokens has come, and grants its livery once it is complete.
class UIDialog_CollectionCampaign : public ZRUIDialogBase {
public:
    static UIDialog_CollectionCampaign* FindListed(std::string_view name) {
        return dynamic_cast<UIDialog_CollectionCampaign*>(ZRUIDialogManager::GetListedDialog(name));
    }

    virtual void SetupAndQueueDialog(std::string_view campaignReference, std::string_view rewardUnlockID) = 0;
};
