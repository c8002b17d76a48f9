#include "game/shell/frontend/UIScreen_GameServices.h"

#include "engine/data/Fields.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

void UIScreen_GameServices::Describe(Fields<UIScreen_GameServices>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_networkServiceErrorDialogDef);
    FIELD(m_facebookRewardDialogDef);
    OPERATION(TriggerNetworkServicesErrorDialog);
}

void UIScreen_GameServices::Enter() {
    if (!std::exchange(m_holdsCallback, true))
        m_earlierCallback = std::exchange(ZRFacebookInterface::GetInstance().m_facebookLoginCallback,
                                          [this](bool success, bool first) { LoginCallback(success, first); });
    UIFrontEndScreen::Enter();
}

void UIScreen_GameServices::GiveCallbackBack() {
    if (std::exchange(m_holdsCallback, false))
        ZRFacebookInterface::GetInstance().m_facebookLoginCallback = std::exchange(m_earlierCallback, {});
}

void UIScreen_GameServices::LoginCallback(bool success, bool firstLogin) {
    if (m_earlierCallback) m_earlierCallback(success, firstLogin);
    GameData& data = GameData::GetInstance();
    if (!success || std::exchange(data.GetSettings().FacebookLoginRewarded, true)) return;

    const auto& reward = CoreValues::Get().FBR;
    const int gold = reward.H > 0 ? reward.H : reward.S;
    if (ZRUIDialogDefinition* thanks = m_facebookRewardDialogDef) {
        thanks->SetDialog(ZRUIDialogManager::GetListedDialog("UIDialog_CurrencyMessage"));
        thanks->SetExtendedMessage(
            GameText::GetCurrencyString("STRDLG_FACEBOOK_REWARD_MSG", ECurrencyType::Hard, gold));
        UIActions::RequestDialog(thanks);
    }
    data.GetPlayerData().AddCurrency(gold, ECurrencyType::Hard);
    data.RequestSaveGame();
}

void UIScreen_GameServices::TriggerNetworkServicesErrorDialog() {
    if (m_networkServiceErrorDialogDef) UIActions::RequestDialog(m_networkServiceErrorDialogDef.Get());
}
