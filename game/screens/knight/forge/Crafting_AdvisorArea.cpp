/*
 * Lists the requirements that the selected mission still leaves open, and beside them the
 * suggestions for the chosen one. The advisor holds the shared state: SelectRequirement tells it
 * which requirement is current, and the action rows are then built from what it offers. A pressed
 * requirement row passes its index back to SelectRequirement, which redraws both lists.
 */
#include "game/screens/knight/forge/Crafting_AdvisorArea.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/text/GameText.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/screens/knight/forge/Crafting_AdvisorAction.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/widgets/ZRUIObjectListHelper.h"

void Crafting_AdvisorRequirement::Describe(Fields<Crafting_AdvisorRequirement>& f) {
    f.Base<WargearRequirements>();
    FIELD(m_button).Required();
    FIELD(m_advisorArea).Required();
    OPERATION(Pressed);
}

void Crafting_AdvisorRequirement::Refresh(const ItemPtr& item, int index, bool selected) {
    // The base class draws first, so the slot name set below is the text that remains.
    WargearRequirements::Refresh(item);
    m_button->SetSelected(selected);
    m_requirementIndex = index;
    // The label may be none, but the item must exist, as its slot is read without a test.
    if (m_requiresText) m_requiresText->SetText(InventoryItem::GetSlotName(item->GetSlot()));
}

void Crafting_AdvisorRequirement::Pressed() { m_advisorArea->SelectRequirement(m_requirementIndex); }

void Crafting_AdvisorArea::Describe(Fields<Crafting_AdvisorArea>& f) {
    f.Base<Component>();
    FIELD(m_noRequirementsText).Required();
    FIELD(m_requirementsScrollArea).Required();
    FIELD(m_requirementsList).Required();
    FIELD(m_requirementTemplate).Required();
    FIELD(m_actionsScrollArea).Required();
    FIELD(m_actionsList).Required();
    FIELD(m_actionsTemplate).Required();
}

void Crafting_AdvisorArea::Refresh() {
    const bool anyRequirements = forge::Advisor().GetNumRequirementsRemaining() > 0;
    m_requirementsScrollArea->Object().SetActive(anyRequirements);
    m_noRequirementsText->Object().SetActive(!anyRequirements);
    const bool deploying = UIActions::GetWargearScreenMode() == WargearScreenMode::Deploy;
    m_noRequirementsText->SetText(
        GameText::Get(deploying ? "STR_ADVISOR_REQUIREMENTS_DONE" : "STR_ADVISOR_NO_REQUIREMENTS"));
    if (anyRequirements) RefreshRequirements();
    // SelectRequirement has not run when there are no requirements, so the suggestions must be
    // drawn from here.
    RefreshActions();
}

void Crafting_AdvisorArea::RefreshRequirements() {
    const int count = forge::Advisor().GetNumRequirementsRemaining();
    ZRUIObjectListHelper::RepopulateObjectList(count, *m_requirementTemplate, *m_requirementsList);
    // This also fills in the rows just made, and makes the first requirement current in the
    // advisor.
    SelectRequirement(0);
    m_requirementsScrollArea->SetVerticalPosition(1);
}

void Crafting_AdvisorArea::SelectRequirement(int index) {
    WargearAdvisor& advisor = forge::Advisor();
    // Each row is redrawn, not just the chosen one, so that the old selection is cleared: with
    // index 2 of four, rows 0, 1 and 3 become unselected.
    for (int i = 0; i < advisor.GetNumRequirementsRemaining(); ++i)
        if (auto* row = m_requirementsList->Child(i).Get<Crafting_AdvisorRequirement>())
            row->Refresh(advisor.GetRequirementItem(i), i, i == index);
    // The advisor has to evaluate the new requirement before RefreshActions, which would otherwise
    // list the suggestions for the previous one.
    advisor.ChangeCurrentRequirement(index, /*evaluateActions*/ true);
    RefreshActions();
    m_actionsScrollArea->SetVerticalPosition(1);
}

void Crafting_AdvisorArea::RefreshActions() {
    Crafting_AdvisorAction::ShowSuggestions(forge::Advisor(), *m_actionsTemplate, *m_actionsList);
}
