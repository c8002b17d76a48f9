#pragma once

#include <string>
#include <vector>

#include "game/gamedata/rewards/RewardInstance.h"
#include "game/liveops/dailyrewards/DailyRewardTile.h"
#include "game/liveops/dailyrewards/ZRDailyRewardsManager.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class TextLabel;
class ZRTweenLayout;
class ZRUIDialogDefinition;
class ZRUIScreenButton;

// The calendar of daily rewards: a row of days with today in it, and large tiles for today, tomorrow and the next
// milestone. DailyRewards fills it and hears of its buttons.
class UIDialog_DailyRewards final : public ZRUIDialogBase {
public:
    using DisplayModes = ZRDailyRewardsManager::DisplayModes;

    static void Describe(Fields<UIDialog_DailyRewards>& f);

    struct Situation {
        bool isVIP = false;
        bool regularRewardAvailable = false;  // today's
        bool vipRewardAvailable = false;
        std::string whyNoMore;  // why no more rewards come; empty while they do
    };
    // Nothing when it holds a calendar already, unless it is forced.
    void SetupAndQueueDialog(DisplayModes mode, DailyRewardResponse reply, Situation situation, bool forceRepopulate);
    bool IsPopulated() const { return m_isPopulated; }
    void CloseAndShowClaimErroMsg();

    void UI_ClaimRewardPressed();
    void UI_NotNowPressed();
    void UI_NeverPressed();
    void UI_ConnectPressed();
    void UI_BackPressed();

    using ZRUIDialogBase::Open;
    void Open() override;
    void Close() override;
    void OnFrame(float dt) override;

private:
    using Days = ZRDailyRewardsList::Days;

    static RewardPtr MakeReward(const std::string& setID);
    void ShowRow(const DailyRewardResponse& reply, DailyRewardTile::TimeStates today);
    void AddDot(int number, float width, const ZRDailyRewardsList::DailyRewardInfo& info,
                DailyRewardTile::TimeStates state, int day, bool special);
    void ShowTiles(const DailyRewardResponse& reply, DailyRewardTile::TimeStates today);
    void ShowVIPBanner(const DailyRewardResponse& reply, Situation situation);
    void ShowSubtitle(Situation situation);
    void ShowButtons(bool canClaim);
    void DestroyAllTiles();

    Ref<DailyRewardTile> m_dotTemplate;  // hidden; its copies stand beside it
    Ref<DailyRewardTile> m_rewardTile_Today, m_rewardTile_Tomorrow, m_rewardTile_Milestone;
    Ref<DailyRewardVIPBanner> m_vipBanner;
    Ref<SceneObject> m_rewardDotContainer;
    Ref<ZRTweenLayout> m_leftDotBookend;
    int m_pastRewardsToShow = 2;  // days
    int m_futureRewardsToShow = 12;
    Ref<SceneObject> m_connectHintText;
    Ref<ZRUIScreenButton> m_devCancelButton, m_claimButton, m_improveButton, m_notNowButton, m_neverButton,
        m_connectButton, m_backButton;
    Ref<SceneObject> m_claimWaitSpinner;
    Ref<SceneObject> m_connectTooltipObject;  // while there is no connection
    float m_animDelayPerDot = 0.2f;           // seconds
    std::string m_dialogDisplaySound;
    Ref<TextLabel> m_subtitle;
    float m_secondsToWaitForClaimResponse = 2;
    Ref<ZRUIDialogDefinition> m_claimErrorDialogDef;

    std::vector<Ref<DailyRewardTile>> m_dotsList;
    DisplayModes m_currentDisplayMode = DisplayModes::Normal;
    bool m_isPopulated = false;
    int m_frames = 0;
};
