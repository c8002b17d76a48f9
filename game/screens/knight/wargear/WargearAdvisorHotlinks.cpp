#include "game/screens/knight/wargear/WargearAdvisorHotlinks.h"

#include <fmt/core.h>

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/widgets/ScrollArea.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/widgets/ZRUIObjectListHelper.h"

void WargearAdvisorHotlinks::Describe(Fields<WargearAdvisorHotlinks>& f) {
    f.Base<Component>();
    FIELD(m_actionsScrollArea).Required();
    FIELD(m_actionsList);
    FIELD(m_actionTemplate);
}

void WargearAdvisorHotlinks::OnCreated() { m_scrollAreaX = m_actionsScrollArea->Object().LocalPosition().x; }

void WargearAdvisorHotlinks::Refresh() {
    ShowActions();
    SceneObject& area = m_actionsScrollArea->Object();
    area.SetLocalPosition({m_scrollAreaX, area.LocalPosition().y, 0});
}

void WargearAdvisorHotlinks::ShowActions() {
    if (!FrontEnd::GetInstance() || !m_actionsList || !m_actionTemplate) return;
    const int count = FrontEnd::GetInstance()->GetWargearAdvisor().GetNumActions();
    ZRUIObjectListHelper::RepopulateObjectList(count, *m_actionTemplate, *m_actionsList);
}
