#pragma once

#include "game/liveops/events/UIScreen_PeriodicChallengeBaseScreen.h"

class Image;
class LeaderboardPanel;

// A won mission of an event: the score and how it came about, and once the server has taken it the player's rank.
class UIScreen_PeriodicChallengeResultsScreen final : public UIScreen_PeriodicChallengeBaseScreen {
public:
    static void Describe(Fields<UIScreen_PeriodicChallengeResultsScreen>& f);

    void ContinueButtonPressed();

    void Enter() override;
    void Process(float fTimeStep) override;

private:
    void ShowScores();
    void ShowLeaderboard(bool requestDataNow);
    void ShowRankTier(int tier);  // from 1; less while it is not known

    void WatchAdForFreeAttempt() override;
    void FinishedWatchingAd(bool isAllowReward) override;
    void ClosedVideoAd() override;

    Ref<TextLabel> m_baseScore, m_totalScore;
    Ref<TextLabel> m_timeBonusLabel, m_timeBonusValue, m_timeValue;  // the caption, how long, and what it is worth
    Ref<TextLabel> m_healthBonusLabel, m_healthBonusValue, m_healthValue;
    Ref<Image> m_rankPicture;
    Ref<TextLabel> m_rankText, m_rankTopNText;
    Ref<LeaderboardPanel> m_leaderboardPanel;

    bool m_refreshedWhenScorePosted = false;
    std::string m_activeMissionName;  // the event's leaderboard id
};
