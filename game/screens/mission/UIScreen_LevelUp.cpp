#include "game/screens/mission/UIScreen_LevelUp.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/shell/widgets/UICurrencyBar.h"

void UIScreen_LevelUp::Describe(Fields<UIScreen_LevelUp>& f) {
    f.Base<MissionMenu>();
    FIELD(m_level);
    OPERATION(ContinueButtonPressed);
}

void UIScreen_LevelUp::Fill() {
    const int level = GameData::GetInstance().GetPlayerData().GetCurrentLevel();
    if (m_level) m_level->SetText(GameText::Format("STR_FORMAT_INT", level));
    // The results come next, and show the new level from the start; only the pay is still on its way.
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->LockDisplay(true, true, false);
}
