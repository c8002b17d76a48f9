#pragma once

#include "game/liveops/events/UIScreen_PeriodicChallengeBaseScreen.h"

class LeaderboardPanel;

// A won mission of an event: the score and how it came about, and once the server has taken it the player's rank.
class UIScreen_PeriodicChallengeResultsScreen final : public UIScreen_PeriodicChallengeBaseScreen {
public:
    UIScreen_PeriodicChallengeResultsScreen()
        : UIScreen_PeriodicChallengeBaseScreen("DailyChallengeResultsScreen_FreeAttempt") {}
    static void Describe(Fields<UIScreen_PeriodicChallengeResultsScreen>& f);

    void ContinueButtonPressed() { ReturnToHangar(); }

    void Enter() override;
    void Process(float fTimeStep) override;

private:
    void ShowScores();
    void ShowRankTier(int tier);  // from 1; less while it is not known

    Ref<TextLabel> m_baseScore, m_totalScore;
    Ref<TextLabel> m_timeBonusLabel, m_timeBonusValue, m_timeValue;  // the caption, how long, and what it is worth
    Ref<TextLabel> m_healthBonusLabel, m_healthBonusValue, m_healthValue;
    Ref<Image> m_rankPicture;
    Ref<TextLabel> m_rankText, m_rankTopNText;
    Ref<LeaderboardPanel> m_leaderboardPanel;

    bool m_refreshedWhenScorePosted = false;
    bool m_refreshedWhenEnded = false;
};
