#include "game/liveops/dailyrewards/ZRDailyRewardsManager.h"

#include <algorithm>
#include <limits>

#include "engine/data/Fields.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/platform/ZRNotifications.h"
#include "game/services/purchases/ZRStoreManager.h"

namespace {

constexpr int kNever = std::numeric_limits<int>::max();

}  // namespace

void ZRDailyRewardsManager::Describe(Fields<ZRDailyRewardsManager>& f) {
    f.Base<Component>();
    FIELD(m_starterWeekRewardsList);
    FIELD(m_starterWeekDuration);
    FIELD(m_connectReminderCooldownHrs);
    FIELD(DEV_FramesDelayOfflineRewards);
    FIELD(DEV_ServerSuccessOfflineRewards);
}

// The clock is the device's, so that a day can be claimed without a connection.

DateTime ZRDailyRewardsManager::Now() const { return DateTime::UtcNow().AddHours(m_dev_additionalHours); }

int ZRDailyRewardsManager::SecondsSinceEpoch() const { return (Now() - DateTime(EPOCH_YEAR, 1, 1)).WholeSeconds(); }

int ZRDailyRewardsManager::SecondsUntilTomorrow() const {
    const DateTime now = Now();
    return (now.Date().AddDays(1) - now).WholeSeconds();
}

// The next day is at most a day away, unless it was noted while the device's clock was ahead.
bool ZRDailyRewardsManager::ItsANewDay() const {
    const DateTime now = Now(), next = DateTime(EPOCH_YEAR, 1, 1).AddSeconds(SaveGame_GetNextQueryTime());
    return now >= next || BackEndTime::IsImpossiblyLate(next, now);
}

// Counted from the answer that told of it: a claim late in the day does not put off the next.
void ZRDailyRewardsManager::StartDailyRewardsQueryCooldown() { SaveGame_SetNextQueryTime(m_startOfNextDay); }

int ZRDailyRewardsManager::GetCurrentDesiredReward() const {
    return std::max(1, SaturatingAdd(SaveGame_GetIndexOfLastReward(), ItsANewDay() ? 1 : 0));
}

void ZRDailyRewardsManager::Init() {
    m_localRequest.Stop();
    m_localClaim.Stop();
    m_claimTimeout.Stop();
    m_claim.reset();
    m_latestServerData.reset();
    m_pendingLocalNotification = false;
    m_pendingNotificationDate = DateTime::MaxValue();
    m_awaitingFirstRefresh = true;
    m_dev_additionalHours = SaveGame_DEV_GetTimeshift();
    m_currentDesiredReward = GetCurrentDesiredReward();
    if (SaveGame_GetServerRewardsActive())
        m_mode = Modes::Connected;
    else
        m_mode = SaveGame_GetIndexOfLastReward() < m_starterWeekDuration ? Modes::StarterWeek : Modes::StarterWeekEnded;
}

// Asking for the day's reward

void ZRDailyRewardsManager::Refresh(bool ignoreCooldown) {
    ignoreCooldown |= std::exchange(m_awaitingFirstRefresh, false);
    if (!IsDailyRewardsFeatureUnlocked() || (!ignoreCooldown && !ItsANewDay())) return;
    m_currentDesiredReward = GetCurrentDesiredReward();
    if (m_mode == Modes::StarterWeek && m_currentDesiredReward > m_starterWeekDuration)
        m_mode = Modes::StarterWeekEnded;
    switch (m_mode) {
    case Modes::Unknown: return;
    case Modes::StarterWeek: m_localRequest = StartRoutine(RequestNextRewards_LOCAL(false)); return;
    case Modes::StarterWeekEnded: return RefreshAfterStarterWeek();
    case Modes::Connected: return RefreshConnected();
    }
}

void ZRDailyRewardsManager::RefreshConnected() {
    if (!IsInternetConnected() || !FeatureEnabledInServerSettings()) return;
    if (IsOnlineServiceLoggedIn()) return Async_RequestNextRewards_SERVER();
    if (!IsOnlineServiceAvailable()) return;
    m_showSocialOverlayNextTime = true;
    m_localRequest = StartRoutine(RequestNextRewards_LOCAL(true));
}

void ZRDailyRewardsManager::RefreshAfterStarterWeek() {
    if (!FeatureEnabledInServerSettings()) return;
    if (IsOnlineServiceLoggedIn()) {
        SaveGame_SetServerRewardsActive(true);
        SaveGame_SetNextConnectReminderTime(0);
        m_mode = Modes::Connected;
        return Async_RequestNextRewards_SERVER();
    }
    if (IsOnlineServiceAvailable()) m_localRequest = StartRoutine(RequestNextRewards_LOCAL(true));
}

Routine ZRDailyRewardsManager::RequestNextRewards_LOCAL(bool suggestConnecting) {
    constexpr int kFramesToAnswer = 5;
    if (suggestConnecting && SecondsSinceEpoch() < SaveGame_GetNextConnectReminderTime()) co_return;
    m_showSocialOverlayNextTime = suggestConnecting;
    co_await Wait::Frames(kFramesToAnswer);
    DailyRewardResponse answer = LocalCalendar(m_currentDesiredReward);
    answer.RegRewardIsAvailable = SaveGame_GetIndexOfLastReward() < m_currentDesiredReward;
    answer.VIPRewardIsAvailable = SaveGame_GetIndexOfLastVIPReward() < m_currentDesiredReward;
    OnReceiveRewardsData(answer);
    RequestMonthlyPassRewards_SERVER();
}

DailyRewardResponse ZRDailyRewardsManager::LocalCalendar(int day) const {
    return {.IndexOfCurrentReward = day,
            .SecondsUntilNextDay = SecondsUntilTomorrow(),
            .RewardsList = m_starterWeekRewardsList};
}

void ZRDailyRewardsManager::Async_RequestNextRewards_SERVER() {
    NManager* server = NManager::GetInstance();
    if (!server) return;
    m_showSocialOverlayNextTime = false;
    server->CheckDailyRewards(
        [self = Ref<ZRDailyRewardsManager>(this)](const std::optional<DailyRewardResponse>& answer) {
            if (self) self->OnReceiveRewardsData(answer);
        },
        m_currentDesiredReward, m_dev_additionalHours);
    RequestMonthlyPassRewards_SERVER();
}

void ZRDailyRewardsManager::RequestMonthlyPassRewards_SERVER() {
    NManager* server = NManager::GetInstance();
    if (server && ZRStoreManager::IsSubscriptionValid()) server->CheckMonthlyPassRewards();
}

void ZRDailyRewardsManager::OnReceiveRewardsData(const std::optional<DailyRewardResponse>& answer) {
    if (!answer) return;
    m_latestServerData = answer;
    m_startOfNextDay = SaturatingAdd(SecondsSinceEpoch(), answer->SecondsUntilNextDay);
    // The server offers again what it has given, in case that never arrived here.
    bool& regular = m_latestServerData->RegRewardIsAvailable;
    bool& vip = m_latestServerData->VIPRewardIsAvailable;
    regular = regular && SaveGame_GetIndexOfLastReward() < answer->IndexOfCurrentReward;
    vip = vip && SaveGame_GetIndexOfLastVIPReward() < answer->IndexOfCurrentReward;
    if (!regular && !(vip && IsPlayerVIP())) return;
    m_currentDesiredReward = answer->IndexOfCurrentReward;
    TryShowDailyRewardsDialog(std::exchange(m_showSocialOverlayNextTime, false) ? DisplayModes::SuggestSocialConnection
                                                                                : DisplayModes::Normal);
}

// Claiming it

void ZRDailyRewardsManager::UserPressed_Claim(float secondsToWait) { CloseDialogAndGrantRewards(secondsToWait); }

void ZRDailyRewardsManager::CloseDialogAndGrantRewards(float secondsToWait) {
    using enum ClaimRewardErrorTypes;
    const bool canClaim = m_mode == Modes::StarterWeek || m_mode == Modes::Connected;
    if (!m_latestServerData || !canClaim) return AbortClaimAndCloseDialog(UnknownOrOther);
    if (m_claim) {  // still on its way: a second one would be refused, and could be answered before it
        m_claim->givenUp = false;
        m_claimTimeout = StartRoutine(GiveUpClaimAfter(secondsToWait));
        return;
    }
    const DailyRewardResponse& answer = *m_latestServerData;
    const auto today = answer.GetTodaysReward();
    Claim claim{.day = answer.IndexOfCurrentReward};
    if (today && answer.RegRewardIsAvailable && SaveGame_GetIndexOfLastReward() < claim.day)
        claim.rewardID = today->RewardID;
    if (today && answer.VIPRewardIsAvailable && IsPlayerVIP() && SaveGame_GetIndexOfLastVIPReward() < claim.day)
        claim.vipRewardID = today->VIPRewardID;
    if (claim.rewardID.empty() && claim.vipRewardID.empty()) {
        StartDailyRewardsQueryCooldown();
        return AbortClaimAndCloseDialog(UnknownOrOther);
    }
    m_claim = std::move(claim);
    if (m_mode == Modes::Connected) return ClaimFromServer(secondsToWait);
    if (m_starterWeekDuration < m_currentDesiredReward) m_mode = Modes::StarterWeekEnded;
    m_localClaim = StartRoutine(ClaimLocally());
}

void ZRDailyRewardsManager::ClaimFromServer(float secondsToWait) {
    NManager* server = NManager::GetInstance();
    if (!server) return OnReceiveClaimRewardResponse(false);
    m_claimTimeout = StartRoutine(GiveUpClaimAfter(secondsToWait));
    server->ClaimDailyRewardFromServer(
        [self = Ref<ZRDailyRewardsManager>(this)](bool claimed) {
            if (self) self->OnReceiveClaimRewardResponse(claimed);
        },
        !m_claim->rewardID.empty(), !m_claim->vipRewardID.empty());
}

Routine ZRDailyRewardsManager::ClaimLocally() {
    co_await Wait::Frames(DEV_FramesDelayOfflineRewards);
    OnReceiveClaimRewardResponse(DEV_ServerSuccessOfflineRewards);
}

Routine ZRDailyRewardsManager::GiveUpClaimAfter(float seconds) {
    co_await Wait::UnscaledSeconds(seconds);
    if (!m_claim) co_return;
    m_claim->givenUp = true;
    AbortClaimAndCloseDialog(ClaimRewardErrorTypes::ConnectivityOrServer);
}

// The days only move on now, so that a claim that fails costs nothing.
void ZRDailyRewardsManager::OnReceiveClaimRewardResponse(bool success) {
    if (!m_claim) return;
    const Claim claim = *std::exchange(m_claim, std::nullopt);
    m_claimTimeout.Stop();
    if (!success) {
        if (!claim.givenUp) AbortClaimAndCloseDialog(ClaimRewardErrorTypes::ConnectivityOrServer);
        return;
    }
    if (!claim.rewardID.empty()) SaveGame_SetIndexOfLastReward(claim.day);
    if (!claim.vipRewardID.empty()) SaveGame_SetIndexOfLastVIPReward(claim.day);
    StartDailyRewardsQueryCooldown();
    if (!claim.rewardID.empty()) CreateOrRescheduleLocalNotification(false);
    CloseDialogAndGiveRewards(claim.rewardID, claim.vipRewardID, claim.day);
}

void ZRDailyRewardsManager::UserPressed_NotNow() {
    constexpr int kSecondsPerHour = 3600;
    if (m_mode == Modes::Connected) SaveGame_SetNextConnectReminderTime(kNever);
    if (m_mode == Modes::StarterWeekEnded)
        SaveGame_SetNextConnectReminderTime(
            SaturatingAdd(SecondsSinceEpoch(), m_connectReminderCooldownHrs * kSecondsPerHour));
}

void ZRDailyRewardsManager::UserPressed_Never() {
    if (m_mode == Modes::Connected || m_mode == Modes::StarterWeekEnded) SaveGame_SetNextConnectReminderTime(kNever);
}

// The reminder

void ZRDailyRewardsManager::CreateOrRescheduleLocalNotification(bool delayedRetry) {
    ZRNotifications::GetInstance().CancelNotification("Daily_Reward", "");
    m_pendingLocalNotification = true;
    if (!delayedRetry || m_pendingNotificationDate == DateTime::MaxValue())
        m_pendingNotificationDate = BackEndTime::GetCurrentSyncedUTCTime().AddMinutes(m_notificationDelayMins);
}

void ZRDailyRewardsManager::OnApplicationPaused() {
    if (m_pendingLocalNotification) CreateOrRescheduleLocalNotification(true);
}

// For developers

void ZRDailyRewardsManager::SetDEV_AdditionalHours(int hours) {
    m_dev_additionalHours = hours;
    SaveGame_DEV_SetTimeshift(hours);
}

void ZRDailyRewardsManager::DEV_ResetAllHistory() {
    SaveGame_SetIndexOfLastReward(-1);
    SaveGame_SetIndexOfLastVIPReward(-1);
    SaveGame_SetNextQueryTime(std::numeric_limits<int>::min());
    SaveGame_SetServerRewardsActive(false);
    SaveGame_SetNextConnectReminderTime(0);
    NManager* server = NManager::GetInstance();
    if (server && IsOnlineServiceLoggedIn()) server->ResetDailyRewardValuesOnServer();
    SetDEV_AdditionalHours(0);
    Init();
}
