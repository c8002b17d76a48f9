/*
 * Loads one scene when the screen is entered and another when it is left, first passing on the
 * name of the next screen, if there is one, to the front end.
 */
#include "game/shell/dev/UIScreen_Excursion.h"

#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void UIScreen_Excursion::Describe(Fields<UIScreen_Excursion>& f) {
    f.Base<UIScreen>();
    FIELD(m_scene);
    FIELD(m_returnScene);
}

void UIScreen_Excursion::Enter() { Scenes::Load(m_scene); }

void UIScreen_Excursion::Exit() {
    if (const ZRUIScreen* next = ZRUIScreenManager::GetInstance().GetNextScreen())
        FrontEnd::SetReturnToFEScreen(next->GetName());
    Scenes::Load(m_returnScene);
}
