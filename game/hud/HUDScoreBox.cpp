#include "game/hud/HUDScoreBox.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/foundation/text/GameText.h"
#include "game/mission/score/ScoreData.h"

void HUDScoreBox::Describe(Fields<HUDScoreBox>& f) {
    f.Base<Component>();
    FIELD(m_scoreText).Required();
    FIELD(m_timeText).Required();
    FIELD(m_multiplierBar).Required();
    FIELD(m_multiplierLevels).Required();
    FIELD(m_scoreEventRoot).Required();
    FIELD(m_scoreEventText).Required();
    FIELD(m_scoreEventScore).Required();
    FIELD(m_scoreEventTweenIn).Required();
    FIELD(m_scoreEventTweenOut).Required();
}

void HUDScoreBox::OnEnabled() {
    m_shown = {};
    m_scoreEventRoot->SetActive(false);
    m_scoreEventTweenIn->Reset();
    m_scoreEventTweenOut->Reset();
}

void HUDScoreBox::OnFrame(float) {
    ScoreData& score = ScoreData::GetInstance();
    const auto changes = [](int& shown, int now) { return std::exchange(shown, now) != now; };
    if (changes(m_shown.score, score.GetScore())) m_scoreText->SetText(Culture::ToString(m_shown.score, "n0"));
    if (changes(m_shown.multiplierLevel, score.GetMultiplierLevel()))
        for (int i = 0; i < std::ssize(m_multiplierLevels); ++i)
            m_multiplierLevels[i]->SetActive(i == m_shown.multiplierLevel);
    m_multiplierBar->SetFillAmount(score.GetMultiplierBarPercent());
    if (changes(m_shown.second, Math::CeilToInt(score.GetElapsedTime())))
        m_timeText->SetText(ScoreData::FormatTimeString(score.GetElapsedTime(), false));

    // Where the score is hidden, as in the prologue, no tweener ends, and bonuses would wait for the next mission.
    const bool seen = m_scoreText->Object().IsActiveInHierarchy();
    if (!seen || (!m_scoreEventTweenIn->IsTweening() && !m_scoreEventTweenOut->IsTweening())) UpdatePopup(score);
}

void HUDScoreBox::UpdatePopup(ScoreData& score) {
    const ScoreDataEventPopup* popup = score.GetCurrentScoreEventPopup();
    m_scoreEventRoot->SetActive(popup != nullptr);
    const bool isNew = !std::exchange(m_shown.hasPopup, popup != nullptr);
    if (!popup) return;
    if (isNew) {
        m_scoreEventTweenOut->Skip();  // it has left the last one unseen
        m_scoreEventTweenIn->Reset();
        m_scoreEventTweenIn->Play(true);
    }
    if (isNew || popup->count != m_shown.popupCount || popup->level != m_shown.popupLevel) {
        m_shown.popupCount = popup->count;
        m_shown.popupLevel = popup->level;
        m_scoreEventText->SetText(popup->text);
        m_scoreEventScore->SetText(GameText::Format("STR_NPOINTS", popup->score));
    }
    if (isNew || popup->show) return;
    m_scoreEventTweenOut->Play(false);
    m_shown.hasPopup = false;
    score.PopScorePopup();
}
