#include "game/screens/mission/UIScreen_PauseMenu.h"

#include "engine/data/Fields.h"
#include "game/mission/scripting/PauseObjectives.h"
#include "game/shell/Global.h"

void UIScreen_PauseMenu::Describe(Fields<UIScreen_PauseMenu>& f) {
    f.Base<MissionMenu>();
    FIELD(m_objectives);
}

void UIScreen_PauseMenu::Process(float) {
    if (CanProcessInput() && Global::BackButtonPressed()) ResumeButtonPressed();
}

void UIScreen_PauseMenu::Fill() {
    if (m_objectives) m_objectives->Refresh();
}
