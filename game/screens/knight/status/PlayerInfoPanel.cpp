/*
 * Fills the panel with the player's level and three ready-made columns of statistics text. The
 * values are read when Show is called and don't follow later changes, so it has to be called again
 * to bring them up to date.
 */
#include "game/screens/knight/status/PlayerInfoPanel.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/PlayerStats.h"

void PlayerInfoPanel::Describe(Fields<PlayerInfoPanel>& f) {
    f.Base<Component>();
    FIELD(Frame);
    FIELD(Title);
    FIELD(ValuesLeft).Required();
    FIELD(ValuesCentre).Required();
    FIELD(ValuesRight).Required();
    OPERATION(Show);
}

void PlayerInfoPanel::Show() {
    if (Title)
        Title->SetText(
            GameText::Format("STR_LEVEL_X_KNIGHT", GameData::GetInstance().GetPlayerData().GetCurrentLevel()));
    ValuesLeft->SetText(PlayerStats::GetInfoPanelText_SplitLeft());
    ValuesCentre->SetText(PlayerStats::GetInfoPanelText_SplitCentre());
    ValuesRight->SetText(PlayerStats::GetInfoPanelText_SplitRight());
}
