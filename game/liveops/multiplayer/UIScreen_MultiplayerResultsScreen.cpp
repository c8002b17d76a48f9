/*
 * Shows whether the last match was won as soon as the screen opens, then waits for the season data
 * to say what it did to the player's rank points. Enter puts up the loading content; Process asks
 * on every frame and, once an answer is there, switches to the new points, medals and rank, or to
 * an error text. m_refreshedWhenScorePosted keeps that switch to once a visit, and ShowContent
 * keeps one of the three contents up at a time. The optional leaderboard is refreshed at both
 * moments, but told to request data only at the second.
 */
#include "game/liveops/multiplayer/UIScreen_MultiplayerResultsScreen.h"

#include <fmt/format.h>
#include <algorithm>
#include <utility>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/multiplayer/LeaderboardPanel.h"
#include "game/mission/score/ScoreData.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/shell/widgets/UICurrencySpew.h"

namespace multiplayer_results {

// Limits the animation, not the reward: with 40 medals earned 25 fly, while the label still reads
// "x 40".
constexpr int kMostFlyingMedals = 25;

GameDataMultiplayer& Season() { return GameData::GetInstance().GetMultiplayerData(); }

}  // namespace multiplayer_results

void UIScreen_MultiplayerResultsScreen::Describe(Fields<UIScreen_MultiplayerResultsScreen>& f) {
    f.Base<UIScreen_PeriodicChallengeBaseScreen>();
    FIELD(m_outcome).Required();
    FIELD(m_rankPointsChangeValue).Required();
    FIELD(m_rankPointsTotal).Required();
    FIELD(m_valourMedalsGaigned).Required();
    FIELD(m_valourMedalsSpewPos).Required();
    FIELD(m_errorPostingScoreMsg).Required();
    FIELD(m_rankImg).Required();
    FIELD(m_rank).Required();
    FIELD(m_rankTopN).Required();
    FIELD(m_leaderboard);
    FIELD(m_loadingContent).Required();
    FIELD(m_loadedContent).Required();
    FIELD(m_devContent);
    OPERATION(ContinueButtonPressed);
}

void UIScreen_MultiplayerResultsScreen::Enter() {
    UIScreen_PeriodicChallengeBaseScreen::Enter();
    SceneUtil::SetActive(m_devContent, false);
    RefreshLeaderboard(false);
    ShowContent(Content::Loading);
    // Cleared on every visit. If the answer is there already, the first Process replaces the
    // loading content.
    m_refreshedWhenScorePosted = false;

    const bool won = multiplayer_results::Season().GetLastMatchResult();
    m_outcome->SetText(won ? GameText::Get("STR_MP_WON") : "<#ff8a7a>" + GameText::Get("STR_MP_LOST"));
    PlayFanfare(won ? "MissionSuccess" : "MissionFail");
}

void UIScreen_MultiplayerResultsScreen::Process(float fTimeStep) {
    using namespace multiplayer_results;
    UIScreen_PeriodicChallengeBaseScreen::Process(fTimeStep);
    if (GetState() == ZRUIScreenState::Active)
        if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->LockDisplay(false, false, false);
    if (m_refreshedWhenScorePosted || !Season().GetIsRankPointChangeAvailable()) return;
    // Set before anything is shown, so that later frames neither ask for the leaderboard again nor
    // start the medals twice.
    m_refreshedWhenScorePosted = true;
    RefreshLeaderboard(true);
    // An answer can be available and yet hold no change. The custom error then picks the text that
    // is shown instead.
    if (const auto& change = Season().GetRankPointChange()) return ShowRankPointChange(*change);
    m_errorPostingScoreMsg->SetText(GetDisplayErrorForBackednError(Season().GetRankPointCustomError()));
    ShowContent(Content::Error);
}

void UIScreen_MultiplayerResultsScreen::ShowContent(Content content) {
    m_loadingContent->SetActive(content == Content::Loading);
    m_loadedContent->SetActive(content == Content::Loaded);
    m_errorPostingScoreMsg->Object().SetActive(content == Content::Error);
}

// The medals are the player's already: the season has added them as the answer came.
void UIScreen_MultiplayerResultsScreen::ShowRankPointChange(const MultiplayerRankPointsChangeData& change) {
    ShowContent(Content::Loaded);
    // The plus in the format gives gains a sign as well: 12 becomes "+12", -8 stays "-8" and 0
    // becomes "+0".
    m_rankPointsChangeValue->SetText(fmt::format("{:+}", change.RankPointDifferenceFromOld));
    m_rankPointsTotal->SetText(Culture::Format("{0:n0}", change.NewRankPoints));
    m_valourMedalsGaigned->SetText(fmt::format("x {}", change.ValourMedalsEarnedForMatch));
    // Whoever comes back from the shop has not earned them again.
    if (std::exchange(ScoreData::GetResults().m_firstTimeIntoResultsScreen, false))
        SpewMedals(std::min(change.ValourMedalsEarnedForMatch, multiplayer_results::kMostFlyingMedals));
    SetRank(change.Rank);
}

void UIScreen_MultiplayerResultsScreen::SpewMedals(int count) const {
    constexpr bool kAllAtOnce = false;
    UICurrencySpew* spew = UICurrencySpew::GetInstance();
    // A match that earned nothing ends here, as does a scene without the spew widget.
    if (!spew || count <= 0) return;
    // Reads the width of the medal label, so its text must have been set before. A text 60 units
    // wide gives 20 - 60 = -40, a shift towards negative x that grows with the text.
    const Vec3 offset(k_halfCurrencyIconW - m_valourMedalsGaigned->TextBounds().width, 0, 0);
    spew->Spew(ECurrencyType::ValourMedal, *m_valourMedalsSpewPos, offset, kAllAtOnce, count);
}

void UIScreen_MultiplayerResultsScreen::RefreshLeaderboard(bool requestDataNow) {
    if (!m_leaderboard) return;
    m_leaderboard->RefreshEvent(m_activeMissionName, requestDataNow);
    if (!requestDataNow) m_leaderboard->Reset();
}

void UIScreen_MultiplayerResultsScreen::SetRank(int rankTier) {
    ShowRank(rankTier, PeriodicChallengeContext::Multiplayer, {*m_rankImg, *m_rank, *m_rankTopN});
}

std::string UIScreen_MultiplayerResultsScreen::GetDisplayErrorForBackednError(std::string_view error) {
    if (error == "no_connection") return GameText::Get("STR_TOOLTIP_PC_DISCONNECTED");
    if (error == "match_challenge_index_mismatch") return GameText::Get("STR_REPORT_MP_MATCH_WRONG_SEASON");
    // Any other error, an empty one included, gets this general text.
    return GameText::Get("STR_PC_UNAVAILABLE_DIALOG_HEADER");
}
