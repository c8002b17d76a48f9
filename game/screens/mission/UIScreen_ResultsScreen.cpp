#include "game/screens/mission/UIScreen_ResultsScreen.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/Culture.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/mission/score/ScoreData.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/shell/widgets/UICurrencySpew.h"
#include "game/ui/screens/ZRUITweeners.h"

void UIScreen_ResultsScreen::Describe(Fields<UIScreen_ResultsScreen>& f) {
    f.Base<MissionMenu>();
    FIELD(m_stars);
    FIELD(m_gainNames);
    FIELD(m_gainValues);
    FIELD(m_restartButton);
    FIELD(m_paySource);
}

void UIScreen_ResultsScreen::Fill() {
    const ScoreDataResults& results = ScoreData::GetResults();
    const GameDataChallenge& challenge = *GameData::GetInstance().GetSelectedChallenge();
    const bool patrol = challenge.IsPatrol();
    m_starsEarned = patrol ? static_cast<int>(results.m_patrolRank) + 1 : results.m_stars;
    m_starsStruck = results.m_firstTimeIntoResultsScreen ? 0 : m_starsEarned;
    m_untilNextStar = 0;
    for (int i = 0; m_stars && i < m_stars->ChildCount(); ++i) {
        m_stars->Child(i).SetActive(patrol || i < challenge.GetMaxPossibleStars());
        m_stars->Child(i).Child(0).SetActive(i < m_starsStruck);
    }
    if (m_restartButton) m_restartButton->SetActive(!patrol);  // a patrol that is won is gone

    // The title of a patrol is that of the next one by now.
    SetLine(patrol ? GameText::Get(challenge.GetLevel().GetName()) : challenge.GetLevel().GetMissionTitle());
    AddFigure("STR_FIGURE_KILLS", results.m_numKills);
    AddFigure("STR_FIGURE_TIME", ScoreData::FormatTimeString(results.m_timeElapsed, false));
    AddFigure("STR_FIGURE_BASE_SCORE", results.m_baseScore);
    AddFigure("STR_FIGURE_BONUSES", results.m_healthBonus + results.m_timeBonus);
    AddFigure(results.m_newHighScore ? "STR_FIGURE_NEW_BEST" : "STR_FIGURE_SCORE", results.m_totalScore);

    for (TextLabel* column : {m_gainNames, m_gainValues})
        if (column) column->SetText("");
    AddFigure(m_gainNames, m_gainValues, "STR_FIGURE_ORE",
              GameText::GetCurrencyString(ECurrencyType::Soft, results.m_softCurrencyAwarded));
    AddFigure(m_gainNames, m_gainValues, "STR_FIGURE_XP", Culture::Format("{0:n0}", results.m_xpEarned));
    AddFigure(m_gainNames, m_gainValues, "STR_FIGURE_CRATES", Culture::Format("{0:n0}", results.m_numCrates));
}

void UIScreen_ResultsScreen::Process(float fTimeStep) {
    if (m_untilPayLands && (*m_untilPayLands -= fTimeStep) <= 0) ReleasePay();
    // Not sooner: the bar is still sliding in, and the ore would fly to where it is now.
    if (GetState() != ZRUIScreenState::Active) return;
    StrikeStars(fTimeStep);
    if (ScoreData::GetResults().m_firstTimeIntoResultsScreen && m_starsStruck >= m_starsEarned) SendPay();
}

void UIScreen_ResultsScreen::StrikeStars(float seconds) {
    constexpr float kBetweenStars = 0.28f;  // seconds
    if (!m_stars || m_starsStruck >= m_starsEarned || (m_untilNextStar -= seconds) > 0) return;
    SceneObject& lit = m_stars->Child(m_starsStruck++).Child(0);
    lit.SetActive(true);
    ZRUITweener& strike = *lit.Get<ZRUITweener>();
    strike.Reset();
    strike.Play(true);
    ZRAudio::Play2D("UI_Spew_Finish");
    m_untilNextStar = kBetweenStars;
}

void UIScreen_ResultsScreen::SendPay() {
    constexpr float kFirstIconLands = 0.7f;  // seconds
    ScoreDataResults& results = ScoreData::GetResults();
    results.m_firstTimeIntoResultsScreen = false;
    UICurrencySpew* spew = UICurrencySpew::GetInstance();
    if (!spew || !m_paySource || results.m_softCurrencyAwarded <= 0) return ReleasePay();
    spew->Spew(ECurrencyType::Soft, *m_paySource, {}, false, UICurrencySpew::DEFAULT_SPEW_NUMBER);
    m_untilPayLands = kFirstIconLands;
}

void UIScreen_ResultsScreen::ReleasePay() {
    m_untilPayLands.reset();
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->LockDisplay(false, false, false);
}
