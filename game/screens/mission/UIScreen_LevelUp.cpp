#include "game/screens/mission/UIScreen_LevelUp.h"

#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"

void UIScreen_LevelUp::Describe(Fields<UIScreen_LevelUp>& f) {
    f.Base<MissionMenu>();
    OPERATION(ContinueButtonPressed);
}

void UIScreen_LevelUp::Fill() {
    AddFigure("STR_FIGURE_LEVEL", GameData::GetInstance().GetPlayerData().GetCurrentLevel());
}
