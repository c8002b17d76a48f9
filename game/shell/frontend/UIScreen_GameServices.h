#pragma once

#include "game/services/platform/ZRFacebook.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class ZRUIDialogDefinition;

// The page of the platform's services. It pays, once in a saved game, for logging in to the social network.
class UIScreen_GameServices final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_GameServices>& f);

    void TriggerNetworkServicesErrorDialog();

    void Enter() override;
    void Exit() override { GiveCallbackBack(); }
    void OnDestroyed() override { GiveCallbackBack(); }

private:
    void LoginCallback(bool success, bool firstLogin);
    void GiveCallbackBack();

    Ref<ZRUIDialogDefinition> m_networkServiceErrorDialogDef;
    Ref<ZRUIDialogDefinition> m_facebookRewardDialogDef;

    bool m_holdsCallback = false;
    ZRFacebookInterface::LoggedInDelegate m_earlierCallback;  // the game server's
};
