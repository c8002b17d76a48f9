#pragma once

#include <optional>
#include <string>

#include "game/liveops/dailyrewards/ZRDailyRewardsManager.h"

class UIDialog_DailyRewards;

// The game's daily rewards, on the object that outlives all scenes. It decides when the dialog may come up: by itself
// only until the supplies page is open, which has a panel for it.
class DailyRewards : public ZRDailyRewardsManager {
public:
    static void Describe(Fields<DailyRewards>& f);
    static DailyRewards* GetInstance() { return s_instance; }  // the first one that was made

    // The player asks for it. Whoever has signed in since the last answer sees it once the server has given its own.
    void ForceShowDialog();
    bool IsInternetConnected_() const { return IsInternetConnected(); }
    int GetNumAvailableDailyRewards() const;
    int SecondsUntilNextDailyRewards() const;

    void OnCreated() override;
    void OnFrame(float dt) override;

protected:
    bool IsInternetConnected() const override;
    bool IsOnlineServiceLoggedIn() const override;
    bool IsOnlineServiceAvailable() const override;
    bool FeatureEnabledInServerSettings() const override;
    bool IsDailyRewardsFeatureUnlocked() const override;
    bool IsLootScreenUnlocked() const override;
    bool IsPlayerVIP() const override;
    void TryShowDailyRewardsDialog(DisplayModes mode) override;
    void CloseDialogAndGiveRewards(const std::string& rewardID, const std::string& vipRewardID, int day) override;
    void AbortClaimAndCloseDialog(ClaimRewardErrorTypes error) override;

    bool SaveGame_GetServerRewardsActive() const override;
    void SaveGame_SetServerRewardsActive(bool active) override;
    int SaveGame_GetIndexOfLastReward() const override;
    void SaveGame_SetIndexOfLastReward(int day) override;
    int SaveGame_GetIndexOfLastVIPReward() const override;
    void SaveGame_SetIndexOfLastVIPReward(int day) override;
    int SaveGame_GetNextQueryTime() const override;
    void SaveGame_SetNextQueryTime(int seconds) override;
    int SaveGame_GetNextConnectReminderTime() const override;
    void SaveGame_SetNextConnectReminderTime(int seconds) override;
    int SaveGame_DEV_GetTimeshift() const override;
    void SaveGame_DEV_SetTimeshift(int hours) override;

    void Init() override;
    void Refresh(bool ignoreCooldown) override;
    void OnReceiveRewardsData(const std::optional<DailyRewardResponse>& answer) override;

private:
    void LookForNextDay();
    bool IsLeftWithoutServer() const;  // the first week is over, and no server goes on
    std::string WhyNoMoreCome() const;
    static bool MayShowDialog();
    static bool IsLeavingVIPScreen();

    static inline Ref<DailyRewards> s_instance;

    bool m_requestShowDailyRewardDialog = false;
    DateTime m_lastDaySeen;
    DisplayModes m_dialogDisplayMode = DisplayModes::Normal;
    Ref<UIDialog_DailyRewards> m_createdDialog;    // until it is closed
    std::optional<std::string> m_awaitedOnScreen;  // where the player waits for an answer to see it
};
