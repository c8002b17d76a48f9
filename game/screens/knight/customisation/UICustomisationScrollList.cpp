/*
 * Keeps the entries of a paint shop list and the one that is selected. Filling reuses the entries
 * already made, copies the template when there are too few and hides those left over. A tap
 * arrives as an index, moves or clears the selection, and is passed on to the customisation screen
 * before the focus and the caption are brought up to date.
 */
#include "game/screens/knight/customisation/UICustomisationScrollList.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/screens/knight/customisation/UIScreen_Customisation.h"
#include "game/ui/widgets/UIScrollRectFocus.h"

void UICustomisationListBase::Describe(Fields<UICustomisationListBase>& f) {
    f.Base<Component>();
    FIELD(m_template).Required();
    FIELD(m_scrollRectFocus).Required();
    FIELD(m_selectionName);
    FIELD(m_noSelectionNameString);
    FIELD(m_allowDeselect);
}

// Entries are only ever added: filling with 12 items and then with 5 leaves 7 hidden, and 15 after
// that makes 3 copies. The selection is matched by pointer, not by id, and stays null if it is not
// among the items.
void UICustomisationListBase::Fill(const std::vector<CustomisationItem>& items, const CustomisationItem& selected) {
    m_template->Object().SetActive(false);
    m_selected = nullptr;
    for (size_t i = m_entries.size(); i-- > 0;) m_entries[i]->Object().SetActive(false);
    for (size_t i = 0; i < items.size(); ++i) {
        if (i == m_entries.size()) m_entries.push_back(&CopyOf(*m_template, {.parent = m_template->Object().Parent()}));
        const bool isSelected = items[i] == selected;
        if (isSelected) m_selected = m_entries[i];
        m_entries[i]->Init(items[i], static_cast<int>(i), isSelected);
        // The item's id names the object, so the items must not be null.
        m_entries[i]->Object().SetName(std::visit([](const auto* item) { return item->m_id; }, items[i]));
        m_entries[i]->Object().SetActive(true);
    }
    // The first entry takes the focus when nothing is selected; otherwise the next line replaces
    // it.
    m_scrollRectFocus->SetSelectedItem(items.empty() ? nullptr : &m_entries[0]->Object(), true);
    if (m_selected) m_scrollRectFocus->SetSelectedItem(&m_selected->Object(), true);
    UpdateSelectionNameAndUnlockCriteria();
}

void UICustomisationListBase::OnItemSelected(int index) {
    // at throws for an index outside the entries, including the -1 of an entry that was never
    // initialised.
    UICustomisationListEntry* tapped = m_entries.at(index);
    const bool deselects = m_allowDeselect && tapped == m_selected;
    const bool changed = !deselects && tapped != m_selected;
    // The selection is settled before the screen hears of the tap, so GetSelection already gives
    // the new one. A tap on the selected entry reports no change, whether it deselects or not.
    m_selected = deselects ? nullptr : tapped;
    for (UICustomisationListEntry* entry : m_entries) entry->SetSelected(entry == m_selected);

    if (UIScreen_Customisation* screen = UIScreen_Customisation::GetInstance()) screen->OnSelectionTapped(changed);
    if (m_selected) m_selected->Refresh();  // it is no longer new
    m_scrollRectFocus->SetSelectedItem(m_selected ? &m_selected->Object() : nullptr, false);
    UpdateSelectionNameAndUnlockCriteria();
}

void UICustomisationListBase::UpdateSelectionNameAndUnlockCriteria() {
    if (!m_selectionName) return;
    if (!m_selected) return m_selectionName->SetText(GameText::Get(m_noSelectionNameString));
    const std::optional<std::string> unlock = m_selected->GetUnlockString();
    m_selectionName->SetText(m_selected->GetName() + (unlock ? "\n" + *unlock : ""));
}

void UIPaintColorList::Describe(Fields<UIPaintColorList>& f) { f.Base<UICustomisationListBase>(); }

void UICustomisationLiveryList::Describe(Fields<UICustomisationLiveryList>& f) { f.Base<UICustomisationListBase>(); }

int UICustomisationLiveryList::GeLivEntryIndexByID(std::string_view liveryID) const {
    for (int i = 0; i < Count(); ++i) {
        // The variant is returned by value and needs a name here, because get_if hands back a
        // pointer into it.
        const CustomisationItem item = m_entries[i]->GetData();
        const WargearLiveryData* const* livery = std::get_if<const WargearLiveryData*>(&item);
        if (livery && *livery && (*livery)->m_id == liveryID) return i;
    }
    return -1;
}

void UICustomisationTextureList::Describe(Fields<UICustomisationTextureList>& f) { f.Base<UICustomisationListBase>(); }

void UICustomizationTextureList::Describe(Fields<UICustomizationTextureList>& f) {
    f.Base<UICustomisationTextureList>();
}
