#pragma once

#include <string>
#include <string_view>

#include "game/liveops/events/UIScreen_PeriodicChallengeBaseScreen.h"

class Image;
class LeaderboardPanel;
struct MultiplayerRankPointsChangeData;

// The end of a duel: what it has changed in the season, once the server has said so.
class UIScreen_MultiplayerResultsScreen final : public UIScreen_PeriodicChallengeBaseScreen {
public:
    static constexpr float c_TimeToFadeOutGameMusic = 1;  // seconds
    static constexpr int c_invalidRank = -1;
    static constexpr float k_halfCurrencyIconW = 20;  // canvas units

    static void Describe(Fields<UIScreen_MultiplayerResultsScreen>& f);
    static std::string GetDisplayErrorForBackednError(std::string_view error);

    void ContinueButtonPressed();

    void Enter() override;
    void Process(float fTimeStep) override;

private:
    enum class Content { Loading, Loaded, Error };

    void ShowContent(Content content);
    void ShowRankPointChange(const MultiplayerRankPointsChangeData& change);
    void SpewMedals(int count) const;
    void RefreshLeaderboard(bool requestDataNow);
    void SetRank(int rankTier);  // from 1
    static void OnExitScreen();

    void WatchAdForFreeAttempt() override;
    void FinishedWatchingAd(bool isAllowReward) override;
    void ClosedVideoAd() override;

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
    std::string m_activeMissionName;  // the season's leaderboard id
};
