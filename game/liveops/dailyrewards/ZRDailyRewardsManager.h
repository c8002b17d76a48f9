#pragma once

#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "game/foundation/data/DateTime.h"
#include "game/liveops/dailyrewards/ZRDailyRewardsList.h"

// Hands out a reward for each day on which the player looks in: in the first week from a calendar of its own, later
// from the server's. It counts the days that were claimed, so a day missed is a day later. What it has to do with the
// rest of the game is a subclass's.
class ZRDailyRewardsManager : public Component {
public:
    enum class Modes { Unknown, StarterWeek, StarterWeekEnded, Connected };
    enum class ClaimRewardErrorTypes { UnknownOrOther, ConnectivityOrServer };
    enum class DisplayModes { Normal, SuggestSocialConnection };

    static constexpr int EPOCH_YEAR = 2000;

    static void Describe(Fields<ZRDailyRewardsManager>& f);

    virtual void OnHitTriggerPoint() { Refresh(false); }  // a moment at which the dialog may come up
    void OnLoadNewSaveGame() { Init(); }

    // The dialog's buttons. A claim that is not answered in time is given up, but an answer that comes later still
    // pays.
    virtual void UserPressed_Claim(float secondsToWait);
    virtual void UserPressed_NotNow();
    virtual void UserPressed_Never();
    virtual void UserPressed_Connect() { UserPressed_NotNow(); }
    virtual void RequestReshowDialogImmediately() { Refresh(true); }

    Modes GetMode() const { return m_mode; }
    const std::optional<DailyRewardResponse>& GetLatestServerData() const { return m_latestServerData; }

    // For developers.
    int GetDEV_AdditionalHours() const { return m_dev_additionalHours; }
    void SetDEV_AdditionalHours(int hours);
    int GetDEV_NotificationDelayMins() const { return m_notificationDelayMins; }
    void SetDEV_NotificationDelayMins(int minutes) { m_notificationDelayMins = minutes; }
    void DEV_ResetAllHistory();

    void OnCreated() override { Init(); }
    void OnApplicationPaused() override;

protected:
    bool ItsANewDay() const;
    virtual bool IsInternetConnected() const = 0;
    virtual bool IsOnlineServiceLoggedIn() const = 0;
    virtual bool IsOnlineServiceAvailable() const = 0;
    virtual bool FeatureEnabledInServerSettings() const = 0;
    virtual bool IsDailyRewardsFeatureUnlocked() const = 0;
    virtual bool IsLootScreenUnlocked() const = 0;
    virtual bool IsPlayerVIP() const = 0;
    virtual void TryShowDailyRewardsDialog(DisplayModes mode) = 0;
    virtual void CloseDialogAndGiveRewards(const std::string& rewardID, const std::string& vipRewardID, int day) = 0;
    virtual void AbortClaimAndCloseDialog(ClaimRewardErrorTypes error) = 0;

    // The saved values. Times are whole seconds since the epoch, by this clock.
    virtual bool SaveGame_GetServerRewardsActive() const = 0;
    virtual void SaveGame_SetServerRewardsActive(bool active) = 0;
    virtual int SaveGame_GetIndexOfLastReward() const = 0;
    virtual void SaveGame_SetIndexOfLastReward(int day) = 0;
    virtual int SaveGame_GetIndexOfLastVIPReward() const = 0;
    virtual void SaveGame_SetIndexOfLastVIPReward(int day) = 0;
    virtual int SaveGame_GetNextQueryTime() const = 0;
    virtual void SaveGame_SetNextQueryTime(int seconds) = 0;
    virtual int SaveGame_GetNextConnectReminderTime() const = 0;
    virtual void SaveGame_SetNextConnectReminderTime(int seconds) = 0;
    virtual int SaveGame_DEV_GetTimeshift() const = 0;
    virtual void SaveGame_DEV_SetTimeshift(int hours) = 0;

    virtual void Init();  // for the saved game that is loaded
    virtual void Refresh(bool ignoreCooldown);
    virtual void OnReceiveRewardsData(const std::optional<DailyRewardResponse>& answer);
    virtual void OnReceiveClaimRewardResponse(bool success);

    DailyRewardResponse LocalCalendar(int day) const;  // with nothing to claim

    std::optional<DailyRewardResponse> m_latestServerData;  // the last answer, local or the server's

private:
    struct Claim {
        std::string rewardID, vipRewardID;  // empty: not claimed
        int day = 0;
        bool givenUp = false;
    };

    DateTime Now() const;
    int SecondsSinceEpoch() const;
    int SecondsUntilTomorrow() const;
    void StartDailyRewardsQueryCooldown();
    int GetCurrentDesiredReward() const;

    void RefreshConnected();
    void RefreshAfterStarterWeek();
    Routine RequestNextRewards_LOCAL(bool suggestConnecting);
    void Async_RequestNextRewards_SERVER();
    void RequestMonthlyPassRewards_SERVER();

    void CloseDialogAndGrantRewards(float secondsToWait);
    void ClaimFromServer(float secondsToWait);
    Routine ClaimLocally();
    Routine GiveUpClaimAfter(float seconds);
    void CreateOrRescheduleLocalNotification(bool delayedRetry);

    ZRDailyRewardsList m_starterWeekRewardsList;
    int m_starterWeekDuration = 7;  // days
    int m_connectReminderCooldownHrs = 24;
    int DEV_FramesDelayOfflineRewards = 5;
    bool DEV_ServerSuccessOfflineRewards = true;

    Modes m_mode = Modes::Unknown;
    bool m_awaitingFirstRefresh = true;
    bool m_showSocialOverlayNextTime = false;
    int m_currentDesiredReward = -1;  // a day
    int m_startOfNextDay = 0;         // seconds since the epoch
    std::optional<Claim> m_claim;     // that has not been answered
    RoutineHandle m_localRequest, m_localClaim, m_claimTimeout;

    int m_dev_additionalHours = 0;
    int m_notificationDelayMins = 24 * 60;
    bool m_pendingLocalNotification = false;
    DateTime m_pendingNotificationDate = DateTime::MaxValue();
};
