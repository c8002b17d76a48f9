#pragma once

#include <vector>

#include "game/foundation/text/ZRLanguages.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class TextLabel;
class UINavButton;
class ZRSpriteToggle;
class ZRUIDialogDefinition;

// The player's options, and the way to help. The picture is left to a PerformanceSettingsUI. Leaving saves the game.
class UIScreen_Settings final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_Settings>& f);

    void ToggleMusic();
    void ToggleSFX();
    void ToggleVO();
    void ToggleCombatDamageText();

    void OpenFaqPageAndSetupSatisfactionDialog();  // it asks when the player comes back
    static void OnHelpSatisfactionYes();
    static void OnHelpSatisfactionNo();
    void ShowReviewSystemNotAvailableDialog();
    static void TriggerNetworkServicesErrorDialog();

    void InternalEnter(ZRUIScreenActivate eScreenActivate) override;
    void InternalBeginExit(ZRUIScreenActivate eScreenActivate, ZRUIScreen* nextScreen) override;
    void Process(float fTimeStep) override;

private:
    void RefreshSwitches();
    void RefreshTexts();
    void ShowTMALLButton();

    Ref<ZRUIDialogDefinition> m_ReviewSystemNotAvailableDialogDef, m_supportDialogDef, m_helpSatisfactionDialog;
    Ref<ZRSpriteToggle> m_musicSpriteToggle, m_SFXSpriteToggle, m_VOSpriteToggle, m_DamageTextSpriteToggle;
    Ref<TextLabel> m_playerIDText, m_gameVersionText, m_debugInfoText, m_languageText;
    Ref<UINavButton> m_restorePurchaseBtn;
    Ref<UINavButton> m_tmallButton;  // a link to a shop, for the regions in which the server names one

    ZRLanguage m_writtenIn = ZRLanguage::None;
};

// Arranges the settings' two columns for this platform.
class SettingsScreenOrganiser final : public Component {
public:
    static void Describe(Fields<SettingsScreenOrganiser>& f);
    void OnCreated() override;

private:
    Ref<SceneObject> LeftColumn, RightColumn;
    std::vector<Ref<SceneObject>> MoveToLeftOnAndroid, MoveToRightOnAndroid, ShowOnlyOnAndroid;
    bool UseAndroidBehaviourOnWin10 = false;
};
