#include "game/liveops/events/UIScreen_PeriodicChallengeResultsScreen.h"

#include <utility>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/EventAttempt.h"
#include "game/liveops/multiplayer/LeaderboardPanel.h"
#include "game/mission/score/ScoreData.h"
#include "game/services/platform/ZRRating.h"
#include "game/shell/widgets/UICurrencyBar.h"

namespace event_results {

std::string Points(int points) { return Culture::Format("{0:n0}", points); }

}  // namespace event_results

void UIScreen_PeriodicChallengeResultsScreen::Describe(Fields<UIScreen_PeriodicChallengeResultsScreen>& f) {
    f.Base<UIScreen_PeriodicChallengeBaseScreen>();
    FIELD(m_baseScore).Required();
    FIELD(m_totalScore).Required();
    FIELD(m_timeBonusLabel).Required();
    FIELD(m_timeBonusValue).Required();
    FIELD(m_timeValue).Required();
    FIELD(m_healthBonusLabel).Required();
    FIELD(m_healthBonusValue).Required();
    FIELD(m_healthValue).Required();
    FIELD(m_rankPicture).Required();
    FIELD(m_rankText).Required();
    FIELD(m_rankTopNText).Required();
    FIELD(m_leaderboardPanel).Required();
    OPERATION(ContinueButtonPressed);
}

void UIScreen_PeriodicChallengeResultsScreen::Enter() {
    UIScreen_PeriodicChallengeBaseScreen::Enter();
    m_refreshedWhenScorePosted = m_refreshedWhenEnded = false;
    m_leaderboardPanel->RefreshEvent(m_activeMissionName, false);
    m_leaderboardPanel->Reset();
    ShowScores();
    ShowRankTier(-1);

    constexpr float kRatingDelay = 2;  // seconds
    PlayFanfare("MissionSuccess");
    if (std::exchange(ScoreData::GetResults().m_showReviewGameDialog, false)) ZRRating::ShowRatingDialog(kRatingDelay);
}

void UIScreen_PeriodicChallengeResultsScreen::ShowScores() {
    using namespace event_results;
    const ScoreDataResults& results = ScoreData::GetResults();
    m_baseScore->SetText(Points(results.m_baseScore));
    m_timeValue->SetText(Points(results.m_timeBonus));
    m_healthValue->SetText(Points(results.m_healthBonus));
    m_totalScore->SetText(Points(results.m_totalScore));
    m_timeBonusLabel->SetText(GameText::Get("STR_TIME_BONUS"));
    m_healthBonusLabel->SetText(GameText::Get("STR_HEALTH_BONUS"));
    m_timeBonusValue->SetText(ScoreData::FormatTimeString(results.m_timeDiffInSeconds, false, 0, true));
    m_healthBonusValue->SetText(GameText::Format("STR_VALUE_PERCENTAGE_1DP", results.m_healthBonusPercentage));
}

void UIScreen_PeriodicChallengeResultsScreen::ShowRankTier(int tier) {
    ShowRank(tier, PeriodicChallengeContext::Singleplayer, {*m_rankPicture, *m_rankText, *m_rankTopNText});
}

void UIScreen_PeriodicChallengeResultsScreen::Process(float fTimeStep) {
    UIScreen_PeriodicChallengeBaseScreen::Process(fTimeStep);
    if (GetState() == ZRUIScreenState::Active)
        if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->LockDisplay(false, false, false);
    if (m_refreshedWhenScorePosted || !m_activePeriodicChallenge) return;
    if (!m_activePeriodicChallenge->ScorePosted()) {
        // No place is worked out for a score that comes after the end.
        if (EventAttempt::IsOpen(m_activePeriodicChallenge.get()) || std::exchange(m_refreshedWhenEnded, true)) return;
        m_rankText->SetText(GameText::Get("STR_EVENT_HAS_ENDED"));
        m_leaderboardPanel->RefreshEvent(m_activeMissionName, true);
        return;
    }
    m_refreshedWhenScorePosted = true;
    m_leaderboardPanel->RefreshEvent(m_activeMissionName, true);
    ShowRankTier(m_activePeriodicChallenge->GetLBRankTier());
}
