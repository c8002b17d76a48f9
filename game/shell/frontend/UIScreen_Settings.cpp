#include "game/shell/frontend/UIScreen_Settings.h"

#include <fmt/format.h>

#include <utility>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/data/ZRVersionNumber.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/animation/SmallMotions.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/presentation/audio/ExternalAudioHandler.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"

namespace settings_screen {

// The screen is unloaded while the help pages are shown.
struct Help {
    bool s_needToShowSatisfactionDialog = false;
};

void RecordHelpAnswer(std::string_view answer) {
    Analytics::GetCastedInstance().RecordEvent_Support(Analytics::ESupportType::FAQ, answer);
}

void OnTMALLButtonPress() {
    const std::string address = ServerSettingsInterface::GetString("Settings.TMALLButtonURL");
    if (!address.empty()) UIActions::LinkOutToWebpage(address);
}

}  // namespace settings_screen

void UIScreen_Settings::Describe(Fields<UIScreen_Settings>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_ReviewSystemNotAvailableDialogDef);
    FIELD(m_supportDialogDef);
    FIELD(m_helpSatisfactionDialog);
    FIELD(m_musicSpriteToggle);
    FIELD(m_SFXSpriteToggle);
    FIELD(m_VOSpriteToggle);
    FIELD(m_DamageTextSpriteToggle);
    FIELD(m_playerIDText);
    FIELD(m_gameVersionText);
    FIELD(m_debugInfoText);
    FIELD(m_languageText);
    FIELD(m_restorePurchaseBtn);
    FIELD(m_tmallButton);
    OPERATION(ToggleMusic);
    OPERATION(ToggleSFX);
    OPERATION(ToggleVO);
    OPERATION(ToggleCombatDamageText);
    OPERATION(OpenFaqPageAndSetupSatisfactionDialog);
    OPERATION(OnHelpSatisfactionYes);
    OPERATION(OnHelpSatisfactionNo);
    OPERATION(ShowReviewSystemNotAvailableDialog);
}

void UIScreen_Settings::InternalEnter(ZRUIScreenActivate eScreenActivate) {
    UIFrontEndScreen::InternalEnter(eScreenActivate);
    RefreshSwitches();
    RefreshTexts();
    if (m_debugInfoText) m_debugInfoText->Object().SetActive(false);
    if (ServerSettingsInterface::GetBool("Settings.TMALLButtonActive", false)) ShowTMALLButton();
    if (std::exchange(PerRun<settings_screen::Help>().s_needToShowSatisfactionDialog, false))
        UIActions::RequestDialog(m_helpSatisfactionDialog.Get());
}

void UIScreen_Settings::InternalBeginExit(ZRUIScreenActivate eScreenActivate, ZRUIScreen* nextScreen) {
    UIFrontEndScreen::InternalBeginExit(eScreenActivate, nextScreen);
    GameData::GetInstance().SaveGameNow();
}

void UIScreen_Settings::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    if (m_restorePurchaseBtn) m_restorePurchaseBtn->SetInteractable(!UIActions::IsRestorePurchasesInProgress());
    if (m_writtenIn != ZRLanguages::GetCurrentLanguage()) RefreshTexts();
}

void UIScreen_Settings::ToggleMusic() {
    UIActions::ToggleMusic();
    RefreshSwitches();
}

void UIScreen_Settings::ToggleSFX() {
    UIActions::ToggleSFX();
    RefreshSwitches();
}

void UIScreen_Settings::ToggleVO() {
    UIActions::ToggleVO();
    RefreshSwitches();
}

void UIScreen_Settings::ToggleCombatDamageText() {
    UIActions::ToggleCombatDamageText();
    RefreshSwitches();
}

void UIScreen_Settings::RefreshSwitches() {
    const GameDataSettings& settings = GameData::GetInstance().GetSettings();
    if (m_musicSpriteToggle) m_musicSpriteToggle->Toggle(settings.MusicVolume > 0 && !ExternalAudioHandler::Active());
    if (m_SFXSpriteToggle) m_SFXSpriteToggle->Toggle(settings.SfxVolume > 0);
    if (m_VOSpriteToggle) m_VOSpriteToggle->Toggle(settings.VOVolume > 0);
    if (m_DamageTextSpriteToggle) m_DamageTextSpriteToggle->Toggle(settings.CombatDamageTextEnabled);
}

void UIScreen_Settings::RefreshTexts() {
    m_writtenIn = ZRLanguages::GetCurrentLanguage();
    const std::string& language = GameText::Get("STR_SETTINGS_LANGUAGE");
    if (m_languageText) m_languageText->SetText(language == ZRText::kMissing ? "" : language);
    if (m_gameVersionText)
        m_gameVersionText->SetText(fmt::format("v{} - {}", ZRVersionNumber::GetCurrentVersionNumber().ToString(),
                                               ZRSettings::GetInstance().BundleVersion));
    if (!m_playerIDText) return;
    const BackEnd* server = BackEnd::IfLoggedIn();
    m_playerIDText->Object().SetActive(server != nullptr);
    if (server) m_playerIDText->SetPlainText("PlayerID: " + server->NakamaUserID());
}

void UIScreen_Settings::ShowTMALLButton() {
    if (!m_tmallButton) return;
    m_tmallButton->Object().SetActive(true);
    m_tmallButton->SetEnabled(true);
    m_tmallButton->onClick.RemoveAllListeners();
    m_tmallButton->onClick.Listen(*this, settings_screen::OnTMALLButtonPress);
}

void UIScreen_Settings::OpenFaqPageAndSetupSatisfactionDialog() {
    PerRun<settings_screen::Help>().s_needToShowSatisfactionDialog = true;
    UIActions::LinkOutToFAQ();
}

void UIScreen_Settings::OnHelpSatisfactionYes() { settings_screen::RecordHelpAnswer("Yes"); }

void UIScreen_Settings::OnHelpSatisfactionNo() { settings_screen::RecordHelpAnswer("No"); }

void UIScreen_Settings::ShowReviewSystemNotAvailableDialog() {
    UIActions::RequestDialog(m_ReviewSystemNotAvailableDialogDef.Get());
}

void UIScreen_Settings::TriggerNetworkServicesErrorDialog() {
    if (auto* notice = ZRUIDialogManager::GetListedDialogDef("DialogDef_GameCenterDisabled"))
        UIActions::RequestDialog(notice);
}

void SettingsScreenOrganiser::Describe(Fields<SettingsScreenOrganiser>& f) {
    f.Base<Component>();
    FIELD(LeftColumn);
    FIELD(RightColumn);
    FIELD(MoveToLeftOnAndroid);
    FIELD(MoveToRightOnAndroid);
    FIELD(ShowOnlyOnAndroid);
    FIELD(UseAndroidBehaviourOnWin10);
}

void SettingsScreenOrganiser::OnCreated() {
    SceneUtil::SetActive(ShowOnlyOnAndroid, true);
    for (SceneObject* row : MoveToLeftOnAndroid)
        if (row && LeftColumn) row->SetParent(LeftColumn, Keep::LocalPlace);
    for (SceneObject* row : MoveToRightOnAndroid)
        if (row && RightColumn) row->SetParent(RightColumn, Keep::LocalPlace);
}
