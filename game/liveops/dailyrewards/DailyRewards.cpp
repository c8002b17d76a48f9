/*
 * Ties the daily rewards to the rest of the game: it answers the base class from the saved game,
 * the services and the feature locks, and decides when the dialog is shown. A request from the
 * base class is only noted for OnFrame, while a player's own goes straight to ForceShowDialog.
 * That opens the dialog from the last answer or a local calendar, or asks the server again and
 * waits for OnReceiveRewardsData. A claim ends in CloseDialogAndGiveRewards or
 * AbortClaimAndCloseDialog, and both let go of the dialog.
 */
#include "game/liveops/dailyrewards/DailyRewards.h"

#include <fmt/format.h>

#include <utility>

#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/mission/rewards/UIDialog_DailyRewards.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/shell/widgets/UIFeatureToolTip.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace daily_rewards {

// Fetched afresh at each use, so that no reference to the player's data is held from one call to
// the next.
GameDataPlayer& Profile() { return GameData::GetInstance().GetPlayerData(); }

// It begins some seconds late, so that the server's has begun as well.
DateTime Today() { return BackEndTime::GetCurrentSyncedUTCTime().AddSeconds(-3).Date(); }

UIDialog_DailyRewards* FindDialog() {
    return ZRUIDialogManager::GetListedDialog<UIDialog_DailyRewards>("UIDialog_DailyRewards");
}

}  // namespace daily_rewards

using daily_rewards::Profile;

void DailyRewards::Describe(Fields<DailyRewards>& f) { f.Base<ZRDailyRewardsManager>(); }

// The saved game tells when it is loaded.
void DailyRewards::OnCreated() {
    // A second object does not take over: GetInstance goes on returning the first.
    if (!s_instance) s_instance = this;
    if (GameData::IsInitialised()) ZRDailyRewardsManager::OnCreated();
}

void DailyRewards::Init() {
    // Cleared before the base class runs, so that a request it raises while it initialises is not
    // wiped.
    m_requestShowDailyRewardDialog = false;
    ZRDailyRewardsManager::Init();
}

void DailyRewards::Refresh(bool ignoreCooldown) {
    m_requestShowDailyRewardDialog = false;
    // A new query also ends any wait for the previous answer. Whoever wants to wait for this one
    // must therefore set the screen after calling Refresh.
    m_awaitedOnScreen.reset();
    ZRDailyRewardsManager::Refresh(ignoreCooldown);
}

void DailyRewards::OnReceiveRewardsData(const std::optional<DailyRewardResponse>& answer) {
    // Noted for a failed answer too, which keeps LookForNextDay from asking again on the same day.
    m_lastDaySeen = daily_rewards::Today();
    if (answer) m_dialogDisplayMode = DisplayModes::Normal;  // until TryShowDailyRewardsDialog says otherwise
    ZRDailyRewardsManager::OnReceiveRewardsData(answer);
    // The wait ends with whatever answer comes first, even a failed one. The dialog opens only if
    // the player is still on the screen where it was asked for and no switch is under way; an
    // empty wait equals no screen name.
    const std::optional<std::string> screen = std::exchange(m_awaitedOnScreen, std::nullopt);
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const bool isStaying = !screens.IsLoadingNextScreen() && screens.GetNextScreen() == screens.GetCurrentScreen();
    const bool isAwaited = isStaying && screen == screens.GetCurrentScreenName();
    if (answer && isAwaited) ForceShowDialog();
}

// The dialog

void DailyRewards::TryShowDailyRewardsDialog(DisplayModes mode) {
    // Nothing opens here. OnFrame looks at the request and may hold it back or drop it.
    m_dialogDisplayMode = mode;
    m_requestShowDailyRewardDialog = true;
}

// Home and the supplies page count down to it, and the player may wait there. An open calendar stays as it is.
void DailyRewards::LookForNextDay() {
    if (!m_latestServerData || !IsLootScreenUnlocked() || ZRUIDialogManager::IsDialogActiveOrQueued()) return;
    // The device's clock may reach midnight a little after the server's.
    const DateTime today = daily_rewards::Today();
    // Today() runs three seconds late: at 00:00:02 UTC it still gives the old day, and from
    // 00:00:03 the new one. The cheap comparison comes first, as this runs every frame.
    if (m_lastDaySeen >= today || !ItsANewDay()) return;
    // Set before the query, so that the frames until the answer do not each send another.
    m_lastDaySeen = today;
    Refresh(false);
}

// True both during the switch, when VIP is the outgoing screen, and afterwards, while it is still
// named as the previous one.
bool DailyRewards::IsLeavingVIPScreen() {
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const ZRUIScreen* outgoing = screens.GetOutgoingScreen();
    return (outgoing && outgoing->ScreenName == ZRUIScreenManager::VIP_SCREEN_ID) ||
           screens.GetPreviousScreenName() == ZRUIScreenManager::VIP_SCREEN_ID;
}

bool DailyRewards::MayShowDialog() {
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const ZRUIScreen* screen = screens.GetCurrentScreen();
    return screen && screen->GetState() == ZRUIScreenState::Active && !screens.IsLoadingNextScreen() &&
           !ZRUIDialogManager::IsDialogActiveOrQueued() && !ZRCloudSaveManager::MayReplaceGame();
}

// A request is dropped, not postponed, when supplies are open or the player is neither at Home nor
// coming from VIP. At Home it waits from frame to frame until MayShowDialog agrees; coming from
// VIP it skips that test.
void DailyRewards::OnFrame(float) {
    LookForNextDay();
    if (!m_requestShowDailyRewardDialog) return;
    const bool leavingVIP = IsLeavingVIPScreen();
    const bool atHome = ZRUIScreenManager::GetInstance().GetCurrentScreenName() == ZRUIScreenManager::HOME_SCREEN_ID;
    if (IsLootScreenUnlocked() || !(leavingVIP || atHome)) {
        m_requestShowDailyRewardDialog = false;
        return;
    }
    if (!leavingVIP && !MayShowDialog()) return;
    m_createdDialog = daily_rewards::FindDialog();
    // A dialog that is already filled is left alone. ForceShowDialog clears the request once it
    // has queued the dialog; if it returns early for lack of data, the request stands for the next
    // frame.
    if (m_createdDialog && !m_createdDialog->IsPopulated()) ForceShowDialog();
}

bool DailyRewards::IsLeftWithoutServer() const { return GetMode() != Modes::StarterWeek && !IsOnlineServiceLoggedIn(); }

// The order matters: signing in is suggested only when there is a connection and the service is
// active. If progress still blocks the service, the text tells when it opens. An empty string
// means that there is nothing to explain.
std::string DailyRewards::WhyNoMoreCome() const {
    if (!IsLeftWithoutServer()) return "";
    if (!IsInternetConnected()) return GameText::Get("STR_DAILYREWARD_NO_CONNECTION");
    if (IsOnlineServiceAvailable()) return GameText::Get("STR_DAILYREWARD_CONNECT_HINT");
    if (NManager::GetActivationStatus() != NakamaActivationStatus::Blocked_FromProgress) return "";
    return UIFeatureToolTip::WhenItOpens(FeatureAccess::DailyChallenge);
}

void DailyRewards::ForceShowDialog() {
    // The last answer was for a player who was not signed in, so it is out of date by now. The
    // query ignores the cooldown because the player is waiting.
    if (m_dialogDisplayMode == DisplayModes::SuggestSocialConnection && IsOnlineServiceLoggedIn()) {
        Refresh(true);
        // Must follow Refresh, which resets this field.
        m_awaitedOnScreen = ZRUIScreenManager::GetInstance().GetCurrentScreenName();
        return;
    }
    m_createdDialog = daily_rewards::FindDialog();
    // Without an answer the dialog can still open from the local calendar, but only when no server
    // is expected to go on with the rewards.
    if (!m_createdDialog || (!m_latestServerData && !IsLeftWithoutServer())) return;
    m_requestShowDailyRewardDialog = false;
    DailyRewardResponse shown = m_latestServerData.value_or(LocalCalendar(SaveGame_GetIndexOfLastReward()));
    // With an empty list, past, current and future rewards all come back empty, so no local
    // rewards are passed off as the server's.
    if (!m_latestServerData && GetMode() == Modes::Connected) shown.RewardsList = {};  // the server has its own
    m_createdDialog->SetupAndQueueDialog(m_dialogDisplayMode, shown,
                                         {.isVIP = IsPlayerVIP(),
                                          .regularRewardAvailable = shown.RegRewardIsAvailable,
                                          .vipRewardAvailable = shown.VIPRewardIsAvailable,
                                          .whyNoMore = shown.RegRewardIsAvailable ? "" : WhyNoMoreCome()},
                                         true);
}

// Either ID may be empty, when just one of the two rewards was claimed. An ID for which no reward
// can be created is passed over, and the other is still given.
void DailyRewards::CloseDialogAndGiveRewards(const std::string& rewardID, const std::string& vipRewardID, int day) {
    GameData& data = GameData::GetInstance();
    RewardList rewards;
    for (const std::string& id : {rewardID, vipRewardID}) {
        if (id.empty()) continue;
        RewardPtr reward = data.GetRewardSystem().CreateRewardInstance(id, "", Profile().GetCurrentLevel());
        if (!reward) continue;
        reward->Award(ItemCrateType::DailyReward);
        rewards.push_back(std::move(reward));
    }
    data.SaveGameNow();  // the server gives it only once

    // The member is emptied first, so that nothing called from here on finds a dialog that is
    // about to close.
    UIDialog_DailyRewards* dialog = m_createdDialog;
    m_createdDialog = nullptr;
    if (!rewards.empty()) {
        // An answer that came too late for the dialog leaves the crates to Home.
        const std::string screen = ZRUIScreenManager::GetInstance().GetCurrentScreenName();
        if (dialog) UIScreen_OpenSalvage::EnterSalvageScreen(screen, nullptr, screen);
        // Both rewards of day 3 give DlyRtn_D_3_reg_vip, the regular one alone DlyRtn_D_3_reg. The
        // endings follow the IDs, not the rewards that were created.
        const std::string product =
            fmt::format("DlyRtn_D_{}{}{}", day, rewardID.empty() ? "" : "_reg", vipRewardID.empty() ? "" : "_vip");
        Analytics::GetCastedInstance().RecordEvent_Transaction(
            AnalyticsHelper::CreateReceiveTransaction("Daily Retention", product,
                                                      AnalyticsHelper::CreateProducts(rewards)),
            false);
    }
    // The kept answer is corrected by hand, so that the badge and a reopened dialog do not offer
    // the same reward again before the next answer.
    if (m_latestServerData) {
        if (!rewardID.empty()) m_latestServerData->RegRewardIsAvailable = false;
        if (!vipRewardID.empty()) m_latestServerData->VIPRewardIsAvailable = false;
    }
    if (dialog) dialog->Close();
}

// Does nothing if no dialog is held. Only a failure of connection or server is explained to the
// player; other errors just close the dialog.
void DailyRewards::AbortClaimAndCloseDialog(ClaimRewardErrorTypes error) {
    UIDialog_DailyRewards* dialog = m_createdDialog;
    m_createdDialog = nullptr;
    if (!dialog) return;
    if (error == ClaimRewardErrorTypes::ConnectivityOrServer)
        dialog->CloseAndShowClaimErroMsg();
    else
        dialog->Close();
}

// Gives 0 to 2. A reward counts when the answer offers it and the saved game has not reached its
// day: on day 5, with regular day 4 and VIP day 5 claimed, a VIP gets 1. An unknown day of -1 is
// not above a saved -1, so it counts nothing.
int DailyRewards::GetNumAvailableDailyRewards() const {
    if (!m_latestServerData) return 0;
    const int day = m_latestServerData->IndexOfCurrentReward;
    const bool regular = m_latestServerData->RegRewardIsAvailable && SaveGame_GetIndexOfLastReward() < day;
    const bool vip =
        IsPlayerVIP() && m_latestServerData->VIPRewardIsAvailable && SaveGame_GetIndexOfLastVIPReward() < day;
    return regular + vip;
}

// Counts to midnight UTC, without the three seconds of Today(): 22:30 gives 5400.
int DailyRewards::SecondsUntilNextDailyRewards() const {
    const DateTime now = BackEndTime::GetCurrentSyncedUTCTime();
    return (now.Date().AddDays(1) - now).WholeSeconds();
}

// What the rest of the game says

bool DailyRewards::IsInternetConnected() const { return ZRInternet::IsConnected(); }
bool DailyRewards::IsOnlineServiceLoggedIn() const { return BackEnd::IfLoggedIn(); }
bool DailyRewards::IsOnlineServiceAvailable() const {
    return NManager::GetActivationStatus() == NakamaActivationStatus::Active;
}
bool DailyRewards::FeatureEnabledInServerSettings() const {
    return ServerSettingsInterface::GetBool("DailyRewards.Enabled", false);
}
bool DailyRewards::IsDailyRewardsFeatureUnlocked() const {
    return GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::DailyRewards);
}
bool DailyRewards::IsLootScreenUnlocked() const {
    return GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::SupplyRun);
}
bool DailyRewards::IsPlayerVIP() const { return Profile().GetVIPLevel() > 0; }

bool DailyRewards::SaveGame_GetServerRewardsActive() const { return Profile().DR_GetServerRewardsActive(); }
void DailyRewards::SaveGame_SetServerRewardsActive(bool active) { Profile().DR_SetServerRewardsActive(active); }
int DailyRewards::SaveGame_GetIndexOfLastReward() const { return Profile().DR_GetLastRewardIndex_Reg(); }
void DailyRewards::SaveGame_SetIndexOfLastReward(int day) { Profile().DR_SetLastRewardIndex_Reg(day); }
int DailyRewards::SaveGame_GetIndexOfLastVIPReward() const { return Profile().DR_GetLastRewardIndex_VIP(); }
void DailyRewards::SaveGame_SetIndexOfLastVIPReward(int day) { Profile().DR_SetLastRewardIndex_VIP(day); }
int DailyRewards::SaveGame_GetNextQueryTime() const { return Profile().DR_GetNextQueryTimeInSeconds(); }
void DailyRewards::SaveGame_SetNextQueryTime(int seconds) { Profile().DR_SetNextQueryTimeInSeconds(seconds); }
int DailyRewards::SaveGame_GetNextConnectReminderTime() const { return Profile().DR_GetNextConnectReminderTime(); }
// Asks for a save by itself, whereas the other setters here change only the profile and leave
// saving to their callers.
void DailyRewards::SaveGame_SetNextConnectReminderTime(int seconds) {
    Profile().DR_SetNextConnectReminderTime(seconds);
    GameData::GetInstance().RequestSaveGame();
}
int DailyRewards::SaveGame_DEV_GetTimeshift() const { return Profile().DR_DEV_GetTimeshift(); }
void DailyRewards::SaveGame_DEV_SetTimeshift(int hours) { Profile().DR_DEV_SetTimeshift(hours); }
