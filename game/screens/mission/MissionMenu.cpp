/*
 * Handles the buttons of a menu over a stopped mission and writes its two columns of figures.
 * Enter empties the columns and then lets a derived screen write its own through Fill and
 * AddFigure, whose overloads all end in the static one. The buttons tell Game how the menu was
 * left, and skip that if there is no Game.
 */
#include "game/screens/mission/MissionMenu.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/mission/host/Game.h"
#include "game/presentation/audio/ZRAudio.h"

void MissionMenu::Describe(Fields<MissionMenu>& f) {
    f.Base<UIScreen>();
    FIELD(m_line);
    FIELD(m_figureNames);
    FIELD(m_figureValues);
    OPERATION(ResumeButtonPressed);
    OPERATION(RestartButtonPressed);
    OPERATION(LeaveButtonPressed);
}

void MissionMenu::Enter() {
    for (TextLabel* column : {m_figureNames, m_figureValues})
        if (column) column->SetText("");
    // Without a walker the table stays empty, so Fill can count on one when called from here.
    if (Game::GetWalker()) Fill();
}

void MissionMenu::SetLine(const std::string& text) const {
    if (m_line) m_line->SetText(text);
}

void MissionMenu::AddFigure(std::string_view nameID, const std::string& value) const {
    AddFigure(m_figureNames, m_figureValues, nameID, value);
}

void MissionMenu::AddFigure(std::string_view nameID, int value) const {
    AddFigure(nameID, Culture::Format("{0:n0}", value));
}

void MissionMenu::AddFigure(TextLabel* names, TextLabel* values, std::string_view nameID, const std::string& value) {
    // Both columns or neither: a line in just one would put names beside the wrong values.
    if (!names || !values) return;
    // The names decide the gap for both columns. The first figure gets none, and each later one
    // starts a new line in both.
    const std::string gap = names->Text().empty() ? "" : "\n";
    names->SetText(names->Text() + gap + GameText::Get(nameID));
    values->SetText(values->Text() + gap + value);
}

void MissionMenu::ResumeButtonPressed() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Resume);
    if (ZRAudio* audio = ZRAudio::GetInstance()) audio->OnExitPause();
}

void MissionMenu::RestartButtonPressed() {
    GameData::GetInstance().GetPlayerData().DoIntegrityCheckForMissionStart([] {
        // Game is looked up when the check calls back, not when the button is pressed.
        if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::Restart);
    });
}

void MissionMenu::LeaveButtonPressed() {
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
}
