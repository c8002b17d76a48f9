/*
 * Declares the developers' menu screen, whose public methods are mainly button handlers. Many are
 * thin wrappers that fix one argument and pass it to a private helper: the currency buttons go to
 * AddCurrency, the provider buttons to SetAdProvider, the two resets to StartAfresh. The helpers
 * do the change, request a save where one is wanted and refresh the labels. The label, dialog and
 * button references are bound from outside through Describe, while the plain fields at the end
 * hold the screen's own state.
 */
#pragma once

#include <string_view>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/ui/screens/UIScreen.h"

// A forward declaration is enough for the pointer to member that Flip takes, so users of this
// header need not include GameData.
class GameData;
class Selectable;
class TextLabel;
class ZRUIDialogDefinition;

// The developers' switches and cheats. They change the saved game freely, and their labels are not translated.
class UIScreen_DevMenu final : public UIScreen {
public:
    static void Describe(Fields<UIScreen_DevMenu>& f);

    // Fills the labels each time the screen is entered.
    void InternalEnter(ZRUIScreenActivate eScreenActivate) override;
    void Process(float fTimeStep) override;
    // Reloads the fake medal fields from the player data as well as the labels, so a change to
    // them that has not been handed over is lost.
    void UpdateUI();

    void DevFEButtonPressed() { GoToScreen("DevMissions"); }
    void RealFEButtonPressed() { GoToScreen("Home"); }
    void OpenPatrolSeedTestDialogBtnPressed();
    void ExitApplication();

    // Switches
    void AutoLoadoutToggle();
    void WargearCheatsToggle();
    void ToggleInterventions();
    void ToggleFakeMissions();
    void ToggleHideHUD();
    void ToggleMeleeDebug();
    void TogglePatrolUnitDespawnAssert();
    void ShowGameplaySafeZoneToggle();
    void ToggleShowFPS();
    void ShowTouchesToggle();
    void ToggleShowMPDevMenu();
    void ToggleDevText();
    void ToggleWeaponControl();

    // The picture
    void QualityButtonPressed();
    void ResolutionButtonPressed();
    void ToggleBloom();
    void ToggleLUT();

    // The saved game
    void AddSoftCurrency(int amount) { AddCurrency(amount, ECurrencyType::Soft); }
    // The amount comes with the operation, so each button can grant its own sum; the wrapper only
    // fixes the currency.
    void AddHardCurrency(int amount) { AddCurrency(amount, ECurrencyType::Hard); }
    void AddValourMedalCurrency(int amount) { AddCurrency(amount, ECurrencyType::ValourMedal); }
    void AddConsumables();
    void Add50kXP();
    void UnlockAllMissions();
    void UnlockAllChallenges();
    // Both buttons share one helper, which also redraws the label.
    void IncreaseUnlockMissionCount() { ChangeUnlockMissionCount(1); }
    void DecreaseUnlockMissionCount() { ChangeUnlockMissionCount(-1); }
    void UnlockXAmountMissions();
    void UnlockAllCustomisation();
    void ToggleFakeMedalCounts();
    void IncreaseFakeCampaignMedalCount();
    void IncreaseFakePatrolMedalCount();
    void ResetGameData() { StartAfresh(false); }
    // Differs from ResetGameData only in setting InterventionsDisabled after the reset.
    void ResetGameData_NoInterventions() { StartAfresh(true); }
    void PlayPrologue();

    // Services
    void ResetAchievements();
    void UnlockAchievement();
    void LogFBAchievements();
    void RefreshSocialFriendList();
    void MarkTestEventCompleted();
    void RequestGSForPendingRewards();
    void ToggleDailyRewardsDebugUI();
    void CreateLocalNotification();
    void ReportPurchaseToAppsFlyer();
    void ToggleSimulateAskToBuy();

    // Adverts and sales
    void ToggleAdvertsDebug();
    void SetDefaultAds() { SetAdProvider("Default"); }
    // The name passed on is the one that is stored, and it need not match the method's name, as
    // here.
    void SetSupersonicAds() { SetAdProvider("IronSource"); }
    void SetAppLovinAds() { SetAdProvider("AppLovin"); }
    void SetChartboostAds() { SetAdProvider("Chartboost"); }
    void SetEngineAds() { SetAdProvider("EngineAds"); }
    void SetAdColonyAds() { SetAdProvider("AdColony"); }
    void SetVungleAds() { SetAdProvider("Vungle"); }
    void SetNoAds() { SetAdProvider("NoAds"); }
    void DisplayRewardedVideoAdvert();
    void DisplayOfferwall();
    void DisplayInterstitial();
    void KillActiveSales();
    void CreateFakeSales();
    void CreateMultiplayerSale();
    void FetchSales();
    void FetchTimedEvents();
    void RefreshCurrentSales();

private:
    // Tells Flip whether to request a save; an enum reads more clearly at the call than a bare
    // bool would.
    enum class Saved { No, Yes };

    // The flag must be a bool member of GameData; switches kept elsewhere have handlers of their
    // own.
    void Flip(bool GameData::*flag, Saved saved);
    void AddCurrency(int amount, ECurrencyType type);
    void ChangeUnlockMissionCount(int change);
    void StartAfresh(bool disableInterventions);
    void SetAdProvider(std::string_view provider);
    // Must be called after a change to the three fake medal fields, or the player data keeps the
    // old values.
    void HandOverFakeMedals();
    void WriteSwitches();
    void WriteSales();
    // Deliberately empty targets for operation names that are still registered in Describe.
    void Retired() {}
    void RetiredWithNumber(int) {}

    Ref<TextLabel> m_lockToggleText, m_autoLoadoutButtonText, m_wargearCheatsButtonText, m_interventionsButtonText;
    Ref<TextLabel> m_qualityButton, m_resolutionButton, m_bloomButton, m_lutButton;
    Ref<TextLabel> m_fakeMissionsButtonText, m_languageText, m_hideHUDButtonText, m_showFPSButtonText;
    Ref<TextLabel> m_unlockXMissionsText, m_showTouchesButtonText, m_showGameplaySafezoneText, m_meleeDebugButtonText;
    Ref<TextLabel> m_togglePatrolUnitDespawnDebugButtonText, m_toggleMigrationPhaseButtonText, m_toggleAdDebugText;
    Ref<TextLabel> m_abTestOutput, m_iapSaleOutput, m_simulateAskToBuyText;
    Ref<ZRUIDialogDefinition> m_debugAdvertsDialogDef, m_localNotificationDialogDef;
    Ref<Selectable> m_incrFakeCampaignMedalBtn, m_incrFakePatrolMedalBtn;

    int m_iQualityButtonBodge = 0;  // frames since the quality last changed
    // Lives only as long as the screen object and is not saved.
    bool m_showingTouches = false;
    // This and the two counts are a working copy; UpdateUI replaces them with the player's values.
    bool m_fakeMedalCounts = false;
    int m_fakeCampaignMedalCount = 0;
    int m_fakePatrolMedalCount = 0;
};
