#include "game/screens/mission/UIScreen_FailureScreen.h"

#include "engine/data/Fields.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataFailureTips.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/ui/screens/UINavButton.h"

namespace failure_screen {

GameDataConsumable& Revives() { return *GameData::GetInstance().GetConsumables().Get(EConsumable::Revive); }
bool CanRevive() {
    return Game::GetInstance() && GameData::GetInstance().IsReviveAllowed() && Revives().GetCount() > 0;
}

}  // namespace failure_screen

void UIScreen_FailureScreen::Describe(Fields<UIScreen_FailureScreen>& f) {
    f.Base<MissionMenu>();
    FIELD(m_restartButton);
    FIELD(m_reviveButton);
    OPERATION(ReviveButtonPressed);
}

void UIScreen_FailureScreen::Fill() {
    using namespace failure_screen;
    const ScoreDataResults& results = ScoreData::GetResults();
    const std::string& reason = Game::GetInstance()->GetLevelManager()->GetFailureMessageID();
    SetLine(GameText::ReplaceTokens(
        GameText::Get(reason.empty() ? GameData::GetInstance().GetFailureTips().GetTip() : reason)));
    AddFigure("STR_FIGURE_KILLS", results.m_numKills);
    AddFigure("STR_FIGURE_ORE", results.m_softCurrencyAwarded);
    if (GameData::GetInstance().IsReviveAllowed()) {
        AddFigure(CanRevive() ? "STR_FIGURE_CRATES_AT_STAKE" : "STR_FIGURE_CRATES_LOST", results.m_numCrates);
        AddFigure("STR_FIGURE_REVIVES", Revives().GetCount());
    }
    if (m_reviveButton) m_reviveButton->SetActive(CanRevive());
    if (m_restartButton) m_restartButton->SetHighlighted(!CanRevive());
}

void UIScreen_FailureScreen::ReviveButtonPressed() {
    using namespace failure_screen;
    if (!CanRevive()) return;
    Revives().Consume(1);
    ++ScoreData::GetResults().m_reviveCount;
    GameData::GetInstance().GetPlayerData().UseARevive();
    Game::GetInstance()->ExitUI(EExitUIType::Revive);
}
