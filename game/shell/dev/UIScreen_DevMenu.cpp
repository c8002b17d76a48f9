/*
 * Runs the developers' menu: its buttons flip game switches, change the picture, alter the saved
 * game and try out services such as notifications, adverts and sales. Game flags and progress live
 * in the shared GameData, while the touch display flag and a working copy of the fake medal counts
 * live in the screen. Entering the screen runs UpdateUI, which refills the labels and reloads the
 * medal copy from the player data. An operation changes the state first and then calls
 * WriteSwitches or WriteSales where a label depends on it. The helpers in dev_menu hold the steps
 * that several operations share.
 */
#include "game/shell/dev/UIScreen_DevMenu.h"

#include <fmt/format.h>

#include "engine/app/Engine.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/widgets/Selectable.h"
#include "game/foundation/data/ZRJSONUtil.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/ZRLanguages.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/dailyrewards/ZRDailyRewardsDebugUI.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndDebug.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/player/weapons/PlayerCarapaceWeapon.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/services/adverts/ZRAdvertising.h"
#include "game/services/adverts/ZRAdvertisingInterstitial.h"
#include "game/services/adverts/ZRAdvertisingOfferwall.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsService.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRNotifications.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"
#include "game/shell/dev/DevLabel.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace dev_menu {

// Counted in calls of Process, not in seconds, so the wait shrinks as the frame rate rises: at 60
// frames per second it is a little over a quarter of a second.
constexpr int kFramesBetweenQualityChanges = 16;
// Granted for each of the five kinds in AddConsumables, so one press adds 45,005 items in all.
constexpr int kConsumablesGranted = 9001;
constexpr int kXPGranted = 50'000;
constexpr int kNotificationDelay = 10;  // seconds

// Kept through PerRun and not as a field of the screen. WriteSwitches, ChangeUnlockMissionCount
// and UnlockXAmountMissions all reach the count that way, so the number on the label is the number
// that gets unlocked. It starts at 1.
struct Remembered {
    int m_unlockMissionCount = 1;
};

GameData& Data() { return GameData::GetInstance(); }
std::string OnOff(bool on) { return on ? "ON" : "OFF"; }
std::string YesNo(bool yes) { return yes ? "YES" : "NO"; }

// The overlays hang below the Global object, not below this screen, so they are found by name
// among its descendants. Without a Global the call does nothing.
void ShowOverlay(std::string_view name, bool shown) {
    if (const Global* global = Global::GetInstance())
        SceneUtil::SetActive(global->Object().FindDescendant(name), shown);
}

// Does nothing while there is no BackEnd. StartAfresh calls it at once, UnlockXAmountMissions by
// way of the delayed routine below.
void RefreshBackEndSupport() {
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->UpdateBackEndSupported(false, false);
}

// A coroutine that waits one second before the refresh. The BackEnd is looked up after the wait,
// so one that has gone away in the meantime is simply skipped.
Routine RefreshBackEndSupportSoon() {
    co_await Wait::Seconds(1);
    RefreshBackEndSupport();
}

// Puts the message into the dialog definition before queueing it, so the dialog opens with the new
// text. A screen that has no definition bound shows nothing, and the operation that called this
// still completes its other work.
void Tell(ZRUIDialogDefinition* dialog, std::string_view message) {
    if (!dialog) return;
    dialog->SetExtendedMessage(message);
    ZRUIDialogManager::QueueDialog(dialog, ZRUIDialogManager::BackgroundMode::Solid, 0);
}

// Steps to the next enumerator and wraps round after the last. With values 0, 1 and 2 and last =
// 2, it gives 0 to 1, 1 to 2 and 2 to 0. This relies on the enumerators being consecutive and the
// first being zero, because Level{} is the zero value.
template <class Level>
Level After(Level level, Level last) {
    return level == last ? Level{} : static_cast<Level>(static_cast<int>(level) + 1);
}

}  // namespace dev_menu

// Lists the fields and operations that the engine can bind to this screen. A label or button
// handler added to the class must be added here too, or it is not registered.
void UIScreen_DevMenu::Describe(Fields<UIScreen_DevMenu>& f) {
    f.Base<UIScreen>();
    FIELD(m_lockToggleText);
    FIELD(m_autoLoadoutButtonText);
    FIELD(m_wargearCheatsButtonText);
    FIELD(m_interventionsButtonText);
    FIELD(m_qualityButton);
    FIELD(m_resolutionButton);
    FIELD(m_bloomButton);
    FIELD(m_lutButton);
    FIELD(m_fakeMissionsButtonText);
    FIELD(m_languageText);
    FIELD(m_hideHUDButtonText);
    FIELD(m_showFPSButtonText);
    FIELD(m_unlockXMissionsText);
    FIELD(m_showTouchesButtonText);
    FIELD(m_showGameplaySafezoneText);
    FIELD(m_meleeDebugButtonText);
    FIELD(m_togglePatrolUnitDespawnDebugButtonText);
    FIELD(m_toggleMigrationPhaseButtonText);
    FIELD(m_toggleAdDebugText);
    FIELD(m_abTestOutput);
    FIELD(m_iapSaleOutput);
    FIELD(m_simulateAskToBuyText);
    FIELD(m_debugAdvertsDialogDef);
    FIELD(m_localNotificationDialogDef);
    FIELD(m_incrFakeCampaignMedalBtn);
    FIELD(m_incrFakePatrolMedalBtn);
    OPERATION(DevFEButtonPressed);
    OPERATION(RealFEButtonPressed);
    OPERATION(OpenPatrolSeedTestDialogBtnPressed);
    OPERATION(ExitApplication);
    OPERATION(AutoLoadoutToggle);
    OPERATION(WargearCheatsToggle);
    OPERATION(ToggleInterventions);
    OPERATION(ToggleFakeMissions);
    OPERATION(ToggleHideHUD);
    OPERATION(ToggleMeleeDebug);
    OPERATION(TogglePatrolUnitDespawnAssert);
    OPERATION(ShowGameplaySafeZoneToggle);
    OPERATION(ToggleShowFPS);
    OPERATION(ShowTouchesToggle);
    OPERATION(ToggleShowMPDevMenu);
    OPERATION(ToggleDevText);
    OPERATION(ToggleWeaponControl);
    OPERATION(QualityButtonPressed);
    OPERATION(ResolutionButtonPressed);
    OPERATION(ToggleBloom);
    OPERATION(ToggleLUT);
    OPERATION(AddSoftCurrency);
    OPERATION(AddHardCurrency);
    OPERATION(AddValourMedalCurrency);
    OPERATION(AddConsumables);
    OPERATION(Add50kXP);
    OPERATION(UnlockAllMissions);
    OPERATION(UnlockAllChallenges);
    OPERATION(IncreaseUnlockMissionCount);
    OPERATION(DecreaseUnlockMissionCount);
    OPERATION(UnlockXAmountMissions);
    OPERATION(UnlockAllCustomisation);
    OPERATION(ToggleFakeMedalCounts);
    OPERATION(IncreaseFakeCampaignMedalCount);
    OPERATION(IncreaseFakePatrolMedalCount);
    OPERATION(ResetGameData);
    OPERATION(ResetGameData_NoInterventions);
    OPERATION(PlayPrologue);
    OPERATION(ResetAchievements);
    OPERATION(UnlockAchievement);
    OPERATION(LogFBAchievements);
    OPERATION(RefreshSocialFriendList);
    OPERATION(MarkTestEventCompleted);
    OPERATION(RequestGSForPendingRewards);
    OPERATION(ToggleDailyRewardsDebugUI);
    OPERATION(CreateLocalNotification);
    OPERATION(ReportPurchaseToAppsFlyer);
    OPERATION(ToggleSimulateAskToBuy);
    OPERATION(ToggleAdvertsDebug);
    OPERATION(SetDefaultAds);
    OPERATION(SetSupersonicAds);
    OPERATION(SetAppLovinAds);
    OPERATION(SetChartboostAds);
    OPERATION(SetEngineAds);
    OPERATION(SetAdColonyAds);
    OPERATION(SetVungleAds);
    OPERATION(SetNoAds);
    OPERATION(DisplayRewardedVideoAdvert);
    OPERATION(DisplayOfferwall);
    OPERATION(DisplayInterstitial);
    OPERATION(KillActiveSales);
    OPERATION(CreateFakeSales);
    OPERATION(CreateMultiplayerSale);
    OPERATION(FetchSales);
    OPERATION(FetchTimedEvents);
    OPERATION(RefreshCurrentSales);
    // These six names stay registered but lead to an empty method, so a button still bound to one
    // of them can be pressed without effect.
    for (const char* name :
         {"AwardSimpleCollectionToken", "ResetEntireCollectionEvent", "CycleThroughCloudMigrationPhases",
          "UpdateMigrationButton", "TestPromotedPurchaseWithRelaunch", "TestPromotedPurchaseNoRelaunch"})
        f.Operation(name, &UIScreen_DevMenu::Retired);
    // Registered apart from the others because this operation carries an int, which the handler's
    // signature has to accept.
    f.Operation("ShowInfoPanelForCollection", &UIScreen_DevMenu::RetiredWithNumber);
}

// The base class enters first; the labels are then filled from the current state, so changes made
// while the screen was closed show up.
void UIScreen_DevMenu::InternalEnter(ZRUIScreenActivate eScreenActivate) {
    UIScreen::InternalEnter(eScreenActivate);
    UpdateUI();
}

// Counts the frames that QualityButtonPressed waits for, and rewrites the language label on each
// call, so a change of language or culture shows without a call to UpdateUI.
void UIScreen_DevMenu::Process(float) {
    ++m_iQualityButtonBodge;
    WriteLabel(m_languageText,
               fmt::format("{} [{}]", ZRLanguages::GetCurrentLanguageID(), ZRLanguages::GetCurrentCulture()));
}

// Refreshes the whole screen: the switches, the sales text, the fake medals and the Ask To Buy
// label. Operations that touch only a switch call WriteSwitches instead, which leaves the sales
// text and the medal copy alone.
void UIScreen_DevMenu::UpdateUI() {
    WriteSwitches();
    WriteSales();
    const GameDataPlayer& player = dev_menu::Data().GetPlayerData();
    // The stored values must be read before HandOverFakeMedals runs, since it writes these fields
    // back to the player data and would otherwise replace them with the screen's old copy.
    m_fakeMedalCounts = player.GetUseFakeMedalCount();
    m_fakeCampaignMedalCount = player.GetFakeCampaignMedalCount();
    m_fakePatrolMedalCount = player.GetNumPatrolMedals();
    HandOverFakeMedals();
    // This switches nothing; it is called here only to fill its label.
    ToggleSimulateAskToBuy();
}

// Rewrites the set of switch labels from the current state instead of just the one that changed,
// so an operation need not know which label shows its flag. It only reads, and may be called at
// any time after a change.
void UIScreen_DevMenu::WriteSwitches() {
    using namespace dev_menu;
    using Performance = PerformanceManager;
    const GameData& data = Data();
    WriteLabel(m_autoLoadoutButtonText, "Auto Loadout: " + OnOff(data.AutoLoadoutEnabled));
    WriteLabel(m_wargearCheatsButtonText, "WARGEAR CHEATS: " + OnOff(data.WargearCheatButtonsEnabled));
    WriteLabel(m_qualityButton, fmt::format("Perf: {}", EnumName(Performance::GetPerformanceLevel())));
    WriteLabel(m_resolutionButton, fmt::format("Resolution: {}\n", EnumName(Performance::GetOutputResolution())));
    // The stored flag is the negative one, so it is inverted for the label: InterventionsDisabled
    // = true reads "Interventions: OFF".
    WriteLabel(m_interventionsButtonText, "Interventions: " + OnOff(!data.InterventionsDisabled));
    WriteLabel(m_fakeMissionsButtonText, "FAKE MISSIONS (" + OnOff(data.FakeMissionsEnabled) + ")");
    WriteLabel(m_hideHUDButtonText, data.HideHUD ? "HUD: HIDDEN" : "HUD: ON");
    WriteLabel(m_unlockXMissionsText, fmt::format("Unlock {} Missions", PerRun<Remembered>().m_unlockMissionCount));
    WriteLabel(m_meleeDebugButtonText, "Melee Debug Text: " + OnOff(data.MeleeDebugTextEnabled));
    WriteLabel(m_togglePatrolUnitDespawnDebugButtonText,
               "Toggle Patrol Unit Despawn: " + OnOff(data.PatrolUnitDespawnAssertEnabled));
    WriteLabel(m_showGameplaySafezoneText, "Show Gameplay Safezone In HUD: " + OnOff(data.ShowGameplaySafezone));
    WriteLabel(m_bloomButton, "Allow Bloom: " + YesNo(Performance::BloomEnabled(false)));
    WriteLabel(m_lutButton, "Allow Color LUT: " + YesNo(Performance::ColorGradingEnabled(false)));
    WriteLabel(m_toggleAdDebugText, data.GetAdvertisingData().IsDebug() ? "Adverts Debug: On" : "Adverts Debug: Off");
    WriteLabel(m_showFPSButtonText, "Show FPS: " + OnOff(data.ShowFPS));
    WriteLabel(m_showTouchesButtonText, "Show Touches: " + OnOff(m_showingTouches));
    WriteLabel(m_lockToggleText,
               PlayerCarapaceWeapon::ControlToggle() ? "Type Locking: Enabled" : "Type Locking: Disabled");
}

// This dialog is fetched by its listed name and not from a bound field, and is queued without an
// extended message.
void UIScreen_DevMenu::OpenPatrolSeedTestDialogBtnPressed() {
    ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialog("UIDialog_DEVSeededPatrolTest"),
                                   ZRUIDialogManager::BackgroundMode::Solid, 0);
}

void UIScreen_DevMenu::ExitApplication() { Engine::Instance().Quit(); }

// Switches

void UIScreen_DevMenu::Flip(bool GameData::*flag, Saved saved) {
    // The pointer to member lets one body serve many switches: it picks the flag, inverts it in
    // GameData, asks for a save if wanted, and then redraws the labels from the new value.
    GameData& data = dev_menu::Data();
    data.*flag = !(data.*flag);
    // The save is requested after the flag has changed, so that it covers the new value. Switches
    // passed with Saved::No change without asking for a save here.
    if (saved == Saved::Yes) data.RequestSaveGame();
    WriteSwitches();
}

void UIScreen_DevMenu::AutoLoadoutToggle() { Flip(&GameData::AutoLoadoutEnabled, Saved::No); }
void UIScreen_DevMenu::WargearCheatsToggle() { Flip(&GameData::WargearCheatButtonsEnabled, Saved::Yes); }
void UIScreen_DevMenu::ToggleInterventions() { Flip(&GameData::InterventionsDisabled, Saved::Yes); }
void UIScreen_DevMenu::ToggleFakeMissions() { Flip(&GameData::FakeMissionsEnabled, Saved::Yes); }
void UIScreen_DevMenu::ToggleHideHUD() { Flip(&GameData::HideHUD, Saved::Yes); }
void UIScreen_DevMenu::ToggleMeleeDebug() { Flip(&GameData::MeleeDebugTextEnabled, Saved::No); }
void UIScreen_DevMenu::TogglePatrolUnitDespawnAssert() { Flip(&GameData::PatrolUnitDespawnAssertEnabled, Saved::No); }
void UIScreen_DevMenu::ShowGameplaySafeZoneToggle() { Flip(&GameData::ShowGameplaySafezone, Saved::Yes); }
void UIScreen_DevMenu::ToggleShowMPDevMenu() { Flip(&GameData::ShowMPDevMenu, Saved::Yes); }
// This flag lives in BackEndDebug, so Flip, which takes a member of GameData, cannot serve it. The
// accessor's result is assigned to directly.
void UIScreen_DevMenu::ToggleDevText() { BackEndDebug::ShowBackEndDebug() = !BackEndDebug::ShowBackEndDebug(); }

// Flip runs first, so the overlay is given the new value: with ShowFPS false before the press, it
// becomes true and the canvas is shown.
void UIScreen_DevMenu::ToggleShowFPS() {
    Flip(&GameData::ShowFPS, Saved::Yes);
    dev_menu::ShowOverlay("Debug_PerformanceCanvas", dev_menu::Data().ShowFPS);
}

// The flag belongs to the screen and not to GameData, so no save is requested. The overlay and the
// label are both set from the new value.
void UIScreen_DevMenu::ShowTouchesToggle() {
    m_showingTouches = !m_showingTouches;
    dev_menu::ShowOverlay("Debug_MultiTouchDisplay", m_showingTouches);
    WriteSwitches();
}

// The setting is held by PlayerCarapaceWeapon, outside GameData, so it is inverted through its
// accessor and only the labels are redrawn here.
void UIScreen_DevMenu::ToggleWeaponControl() {
    PlayerCarapaceWeapon::ControlToggle() = !PlayerCarapaceWeapon::ControlToggle();
    WriteSwitches();
}

// The picture

void UIScreen_DevMenu::QualityButtonPressed() {
    // Ignores presses that come too soon: with 15 frames counted the press is dropped, with 16 it
    // goes through. The counter starts at 0, so the same wait applies when the screen has just
    // been created.
    if (m_iQualityButtonBodge < dev_menu::kFramesBetweenQualityChanges) return;
    m_iQualityButtonBodge = 0;
    // Moves one level up, and from Ultra back to the level with the value zero.
    PerformanceManager::SetPerformanceLevel(
        dev_menu::After(PerformanceManager::GetPerformanceLevel(), EPerformanceLevel::Ultra));
    // Setting a level and applying it are separate steps. The player's wargear is set up again
    // only after the new level has been applied.
    PerformanceManager::ApplyCurrentLevels();
    WargearManagers::Get(KnightInstance::Player).Reinit();
    UpdateUI();
}

void UIScreen_DevMenu::ResolutionButtonPressed() {
    using enum EUserResolutionLevels;
    const EUserResolutionLevels now = PerformanceManager::GetOutputResolution();
    // Cycles Full, Reduced, Lowest and back to Full. A value other than Full or Reduced also leads
    // to Full, so the button cannot get stuck.
    PerformanceManager::SetOutputResolution(now == Full ? Reduced : now == Reduced ? Lowest : Full);
    PerformanceManager::ApplyCurrentLevels();
    WriteSwitches();
}

void UIScreen_DevMenu::ToggleBloom() {
    // Inverts the value that the label reads, with the same argument as in WriteSwitches, so that
    // a press and its label agree.
    PerformanceManager::SetBloomEnabled(!PerformanceManager::BloomEnabled(false));
    WriteSwitches();
}

void UIScreen_DevMenu::ToggleLUT() {
    PerformanceManager::SetColorGradingEnabled(!PerformanceManager::ColorGradingEnabled(false));
    WriteSwitches();
}

// The saved game

void UIScreen_DevMenu::AddCurrency(int amount, ECurrencyType type) {
    dev_menu::Data().GetPlayerData().AddCurrency(amount, type);
    dev_menu::Data().RequestSaveGame();
}

// Adds the same amount to each listed kind. A new kind of consumable is not granted until it is
// added to this list.
void UIScreen_DevMenu::AddConsumables() {
    using enum EConsumable;
    for (EConsumable kind : {Revive, BoostXP, BoostLoot, BoostCurrency, BoostKnight})
        dev_menu::Data().GetConsumables().AddConsumables(kind, dev_menu::kConsumablesGranted);
}

void UIScreen_DevMenu::Add50kXP() { dev_menu::Data().GetPlayerData().AddXPAndCheckForLevelUp(dev_menu::kXPGranted); }
void UIScreen_DevMenu::UnlockAllMissions() { GameDataUnlocking::UnlockAllMissions(); }
void UIScreen_DevMenu::UnlockAllChallenges() { GameDataUnlocking::UnlockAllChallenges(); }
void UIScreen_DevMenu::UnlockAllCustomisation() { dev_menu::Data().GetUnlockDefs().UnlockAll(); }

// Takes +1 or -1 from the two buttons and redraws, so that the "Unlock N Missions" label follows
// the count.
void UIScreen_DevMenu::ChangeUnlockMissionCount(int change) {
    PerRun<dev_menu::Remembered>().m_unlockMissionCount += change;
    WriteSwitches();
}

void UIScreen_DevMenu::UnlockXAmountMissions() {
    // Missions are unlocked first and the challenges are brought up to date afterwards, so that
    // the update sees the new missions.
    GameDataUnlocking::UnlockMissionsInOrder(PerRun<dev_menu::Remembered>().m_unlockMissionCount, true);
    GameDataUnlocking::UpdateChallengeUnlocking();
    // The back end check is not made here but one second later, in a routine started on this
    // screen.
    StartRoutine(dev_menu::RefreshBackEndSupportSoon());
}

// Turning the fake counts off also clears both of them: with 3 campaign and 2 patrol medals, a
// press leaves 0 and 0, and the next press turns the feature on again from zero.
void UIScreen_DevMenu::ToggleFakeMedalCounts() {
    m_fakeMedalCounts = !m_fakeMedalCounts;
    if (!m_fakeMedalCounts) m_fakeCampaignMedalCount = m_fakePatrolMedalCount = 0;
    HandOverFakeMedals();
}

// Changes the screen's copy and passes it on at once; the same holds for the patrol count below.
void UIScreen_DevMenu::IncreaseFakeCampaignMedalCount() {
    ++m_fakeCampaignMedalCount;
    HandOverFakeMedals();
}

void UIScreen_DevMenu::IncreaseFakePatrolMedalCount() {
    ++m_fakePatrolMedalCount;
    HandOverFakeMedals();
}

// Sends the switch and both counts to the player data together, so they cannot drift apart, and
// lets the two increase buttons be pressed only while fake counts are on. It has to follow each
// change to the three fields. A button that is not bound is skipped.
void UIScreen_DevMenu::HandOverFakeMedals() {
    if (m_incrFakeCampaignMedalBtn) m_incrFakeCampaignMedalBtn->SetInteractable(m_fakeMedalCounts);
    if (m_incrFakePatrolMedalBtn) m_incrFakePatrolMedalBtn->SetInteractable(m_fakeMedalCounts);
    dev_menu::Data().GetPlayerData().SetUseFakeMedalCounts(m_fakeMedalCounts, m_fakeCampaignMedalCount,
                                                           m_fakePatrolMedalCount);
}

// Serves both reset buttons. The order matters: the data is reset and saved first, then the
// knight, the back end and the labels are refreshed from it, and only then does the player go to
// the name screen.
void UIScreen_DevMenu::StartAfresh(bool disableInterventions) {
    GameData& data = dev_menu::Data();
    data.ResetToDefaults();
    // Set after the reset, which would otherwise be free to overwrite it, and before the save
    // request, so that the choice is saved too.
    if (disableInterventions) data.InterventionsDisabled = true;
    data.RequestSaveGame();
    WargearManagers::Get(KnightInstance::Player).RefreshKnight();
    dev_menu::RefreshBackEndSupport();
    UpdateUI();
    GoToScreen("EnterName");
    // The screen change does not depend on the front end; only the camera move is left out when
    // there is none.
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ChangeCamera("FEScreen_ViewKnight", true);
}

// Resets the game and goes straight into the first challenge of the first level. The reset and the
// save request come before the checks, so they take effect even if the prologue cannot start.
void UIScreen_DevMenu::PlayPrologue() {
    GameData& data = dev_menu::Data();
    data.ResetToDefaults();
    data.RequestSaveGame();
    // Fetched after the reset, so the pointer refers to the level data as it stands afterwards.
    GameDataLevel* first = data.GetLevel(0);
    if (!first || !FrontEnd::GetInstance()) return;
    // The level, the challenge and the prologue state are all set before ExitFE leaves the front
    // end.
    data.SetSelectedLevel(first);
    data.SetSelectedChallenge(first->GetChallenge(0));
    data.BeginPrologue();
    FrontEnd::GetInstance()->ExitFE();
}

// Services

void UIScreen_DevMenu::ResetAchievements() { AchievementManager::GetInstance().ResetAchievements(); }

void UIScreen_DevMenu::UnlockAchievement() { AchievementManager::GetInstance().UnlockFirstLocked(); }

// Logs the title and address of each achievement handed to the callback; an empty list logs
// nothing. The callback captures nothing, so it does not depend on this screen still being open
// when the answer arrives.
void UIScreen_DevMenu::LogFBAchievements() {
    ZRFacebookInterface::GetInstance().GetAchievements([](bool, const std::vector<JsonValue>& achievements) {
        for (const JsonValue& achievement : achievements)
            Log::Info(fmt::format("Achievement Unlocked: {} url: {}", ZRJSONUtil::GetString(achievement, "title"),
                                  ZRJSONUtil::GetString(achievement, "url")));
    });
}

void UIScreen_DevMenu::RefreshSocialFriendList() {
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->TestGetFriends();
}

void UIScreen_DevMenu::MarkTestEventCompleted() {
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->MarkTestEventCompleted();
}

void UIScreen_DevMenu::RequestGSForPendingRewards() { ServerRewardManager::GetInstance().RefreshServerRewards(); }

// The overlay may not exist, in which case the press does nothing.
void UIScreen_DevMenu::ToggleDailyRewardsDebugUI() {
    if (ZRDailyRewardsDebugUI* overlay = ZRDailyRewardsDebugUI::GetInstance()) overlay->ToggleVisible();
}

// Schedules a test notification ten seconds ahead: pressed at 12:00:00 synced UTC time, it is set
// for 12:00:10. The text is long on purpose, as it asks how the platform cuts or expands it.
void UIScreen_DevMenu::CreateLocalNotification() {
    using namespace dev_menu;
    const std::string key = "Test_Notification";
    const DateTime fireTime = BackEndTime::GetCurrentSyncedUTCTime() + TimeSpan::FromSeconds(kNotificationDelay);
    // The dictionary stores the fire time as text under the notification's own key; the cancel
    // call below reads that entry back.
    ZRNotifications::Info info = {{key, fireTime.ToString()}};
    Analytics::GetCastedInstance().AddAnalyticsToInfoDict(info, "TestNotification");
    // The cancel call for this key comes before the new notification is created; the other way
    // round it could hit the new one.
    ZRNotifications::GetInstance().CancelNotification(key, info[key]);
    Data().GetNotifications().CreateNotification(
        "test", "TEST NOTIFICATION TITLE",
        "This is a test notification with a longer than average message. Will it display sensibly on Android this "
        "time? Will it be expandable, or limited to two lines, or still truncated to a single line???...",
        "test the thing", fireTime, info, key, GameDataNotifications::SoftNotificationMessage::None);
    // Built from the same constant as the fire time, so the message stays right if the delay is
    // changed.
    Tell(m_localNotificationDialogDef, fmt::format("Local notification will be shown in {} secs.", kNotificationDelay));
}

// Sends a made-up purchase of one item at 13.37 USD, with the numbers passed as text. Without an
// attribution service nothing is sent.
void UIScreen_DevMenu::ReportPurchaseToAppsFlyer() {
    if (!AttributionService::Exists()) return;
    AttributionService::Instance().SendRichEvent("af_purchase", {{"af_currency", "USD"},
                                                                 {"af_revenue", "13.37"},
                                                                 {"af_quantity", "1"},
                                                                 {"af_content_id", "purchase_test_item_af"}});
}

// Changes no setting: it writes a fixed text, which is why UpdateUI can call it to fill the label.
void UIScreen_DevMenu::ToggleSimulateAskToBuy() {
    WriteLabel(m_simulateAskToBuyText, "Simulate Ask To Buy: Not Available");
}

// Adverts and sales

void UIScreen_DevMenu::ToggleAdvertsDebug() {
    // The flag sits in the advertising data and not directly in GameData, so this repeats by hand
    // the invert, save and redraw steps of Flip.
    GameDataAdvertising& adverts = dev_menu::Data().GetAdvertisingData();
    adverts.SetIsDebug(!adverts.IsDebug());
    dev_menu::Data().RequestSaveGame();
    WriteSwitches();
}

// Stores the provider's name and requests the save before the dialog appears, because the choice
// is meant to be picked up by the next launch of the app.
void UIScreen_DevMenu::SetAdProvider(std::string_view provider) {
    dev_menu::Data().GetAdvertisingData().SetDebugAdProvider(std::string(provider));
    dev_menu::Data().RequestSaveGame();
    dev_menu::Tell(m_debugAdvertsDialogDef,
                   "In order to test different advert providers you need to relaunch the app. Press Continue to quit "
                   "this app.");
}

void UIScreen_DevMenu::DisplayRewardedVideoAdvert() { ZRAdvertisingRewardedVideo::DisplayVideoAdvert({}, {}); }
void UIScreen_DevMenu::DisplayOfferwall() { ZRAdvertisingOfferwall::DisplayOfferwall(); }
void UIScreen_DevMenu::DisplayInterstitial() { ZRAdvertisingInterstitial::DisplayInterstitialAdvert(); }

// Shows the sale manager's own description of its state, replacing whatever stood there, including
// the "Fetching sales" text.
void UIScreen_DevMenu::WriteSales() {
    WriteLabel(m_iapSaleOutput, IAPSaleManager::GetInstance().DEBUG_GetStateString());
}

// The sales are ended first, so the text and the save that follow reflect the new state.
void UIScreen_DevMenu::KillActiveSales() {
    IAPSaleManager::GetInstance().KillAllSales();
    CreateFakeSales();
}

// Creates no sale itself: it writes the current sale state to the label and saves at once.
// KillActiveSales and CreateMultiplayerSale use it as their last step.
void UIScreen_DevMenu::CreateFakeSales() {
    WriteSales();
    dev_menu::Data().SaveGameNow();
}

void UIScreen_DevMenu::CreateMultiplayerSale() {
    IAPSaleManager::GetInstance().GenerateMultiplayerIAPSale();
    CreateFakeSales();
}

// Starts the refresh and puts a notice in place of the sale state. Nothing here waits for the
// result; it appears once RefreshCurrentSales or UpdateUI writes the label again.
void UIScreen_DevMenu::FetchSales() {
    NakamaSalesManager::RefreshSalesData();
    WriteLabel(m_iapSaleOutput,
               " IAP SALES STATE:\n==========================\n\nFetching sales. Reload screen or hit refresh to see "
               "results...");
}

// Makes the same request as FetchSales but puts its notice in the other output label, leaving the
// sale text as it is.
void UIScreen_DevMenu::FetchTimedEvents() {
    NakamaSalesManager::RefreshSalesData();
    WriteLabel(m_abTestOutput, " Fetching Timed Events. Reload screen or hit refresh to see results...");
}

// Drops expired sales before refreshing the loaded ones, and writes the label last so that it
// shows the outcome of both steps.
void UIScreen_DevMenu::RefreshCurrentSales() {
    IAPSaleManager::GetInstance().RemoveExpiredSales();
    IAPSaleManager::GetInstance().RefreshLoadedSales();
    WriteSales();
}
