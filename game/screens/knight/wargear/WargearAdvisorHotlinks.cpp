#include "game/screens/knight/wargear/WargearAdvisorHotlinks.h"

#include <fmt/format.h>

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/widgets/ScrollArea.h"
#include "game/screens/knight/forge/Crafting_AdvisorAction.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/screens/UINavButton.h"

void WargearAdvisorHotlinks::Describe(Fields<WargearAdvisorHotlinks>& f) {
    f.Base<Component>();
    FIELD(m_actionsScrollArea).Required();
    FIELD(m_actionsList);
    FIELD(m_actionTemplate);
}

void WargearAdvisorHotlinks::OnCreated() { m_startPosition = m_actionsScrollArea->NormalizedPosition(); }

void WargearAdvisorHotlinks::Refresh() {
    ShowActions();
    m_actionsScrollArea->SetNormalizedPosition(m_startPosition);
}

void WargearAdvisorHotlinks::SteerToFirstRow() {
    if (auto* first = m_actionsList->GetBelow<UINavButton>()) first->Select();
}

void WargearAdvisorHotlinks::ShowActions() {
    if (!FrontEnd::GetInstance() || !m_actionsList || !m_actionTemplate) return;
    const WargearAdvisor& advisor = FrontEnd::GetInstance()->GetWargearAdvisor();
    Crafting_AdvisorAction::ShowSuggestions(advisor, *m_actionTemplate, *m_actionsList);
    using Type = WargearAdvisorActionType;
    Crafting_AdvisorAction *quickest = nullptr, *hurry = nullptr, *craft = nullptr;  // the last of each kind
    for (int i = 0; i < advisor.GetNumActions(); ++i) {
        const Type type = advisor.GetAction(i).m_actionType;
        SceneObject& row = m_actionsList->Child(i);
        row.SetName(fmt::format("WargearAdvisorHotlink_{}", EnumName(type)));
        auto* action = row.Get<Crafting_AdvisorAction>();
        if (!action) continue;
        action->HighlightButton(false);
        if (type == Type::UpgradeItem || type == Type::CollectItem) quickest = action;
        if (type == Type::HurryPipeline) hurry = action;
        if (type == Type::CraftNewItem) craft = action;
    }
    for (Crafting_AdvisorAction* action : {quickest ? quickest : hurry, craft})
        if (action) action->HighlightButton(true);
}
