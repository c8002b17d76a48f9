#pragma once

#include <string>
#include <string_view>

#include "game/liveops/events/UIScreen_PeriodicChallengeBaseScreen.h"

class LeaderboardPanel;
struct MultiplayerRankPointsChangeData;

// The end of a duel: what it has changed in the season, once the server has said so. Its layout has no button for
// another attempt, which would not be reported as a match, and be fought for nothing.
class UIScreen_MultiplayerResultsScreen final : public UIScreen_PeriodicChallengeBaseScreen {
public:
    static constexpr int c_invalidRank = -1;
    static constexpr float k_halfCurrencyIconW = 20;  // canvas units

    UIScreen_MultiplayerResultsScreen()
        : UIScreen_PeriodicChallengeBaseScreen("MultiplayerResultsScreen_FreeAttempt") {}
    static void Describe(Fields<UIScreen_MultiplayerResultsScreen>& f);
    static std::string GetDisplayErrorForBackednError(std::string_view error);

    void ContinueButtonPressed() { ReturnToHangar(); }

    void Enter() override;
    void Process(float fTimeStep) override;

private:
    enum class Content { Loading, Loaded, Error };

    void ShowContent(Content content);
    void ShowRankPointChange(const MultiplayerRankPointsChangeData& change);
    void SpewMedals(int count) const;
    void RefreshLeaderboard(bool requestDataNow);
    void SetRank(int rankTier);  // from 1

    Ref<TextLabel> m_outcome;  // won or lost
    Ref<TextLabel> m_rankPointsChangeValue, m_rankPointsTotal;
    Ref<TextLabel> m_valourMedalsGaigned;
    Ref<SceneObject> m_valourMedalsSpewPos;
    Ref<TextLabel> m_errorPostingScoreMsg;
    Ref<Image> m_rankImg;
    Ref<TextLabel> m_rank, m_rankTopN;
    Ref<LeaderboardPanel> m_leaderboard;
    Ref<SceneObject> m_loadingContent, m_loadedContent;
    Ref<SceneObject> m_devContent;  // may be none

    bool m_refreshedWhenScorePosted = false;
};
