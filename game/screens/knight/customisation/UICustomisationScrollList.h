#pragma once

#include <string_view>
#include <vector>

#include "game/screens/knight/customisation/UICustomisationListEntry.h"

class UIScrollRectFocus;

// A scrolling list of choices in the paint shop.
class UICustomisationListBase : public Component {
public:
    static void Describe(Fields<UICustomisationListBase>& f);

    void OnItemSelected(int index);  // a tap on an entry
    void UpdateSelectionNameAndUnlockCriteria();
    int Count() const { return static_cast<int>(m_entries.size()); }  // hidden ones too

protected:
    void Fill(const std::vector<CustomisationItem>& items, const CustomisationItem& selected);

    Ref<UICustomisationListEntry> m_template;  // hidden
    Ref<UIScrollRectFocus> m_scrollRectFocus;
    Ref<TextLabel> m_selectionName;  // may be none
    std::string m_noSelectionNameString;
    bool m_allowDeselect = false;  // by a second tap

    std::vector<Ref<UICustomisationListEntry>> m_entries;  // each shows the item of its number
    Ref<UICustomisationListEntry> m_selected;
};

template <class T>
class UICustomisationScrollList : public UICustomisationListBase {
public:
    void PopulateList(const std::vector<const T*>& items, const T* selected) {
        Fill(std::vector<CustomisationItem>(items.begin(), items.end()), selected);
    }
    const T* GetSelection() const {  // none when nothing is selected
        const CustomisationItem item = m_selected ? m_selected->GetData() : CustomisationItem();
        const T* const* data = std::get_if<const T*>(&item);
        return data ? *data : nullptr;
    }
};

class UIPaintColorList final : public UICustomisationScrollList<WargearColor> {
public:
    static void Describe(Fields<UIPaintColorList>& f);
};

class UICustomisationLiveryList final : public UICustomisationScrollList<WargearLiveryData> {
public:
    static void Describe(Fields<UICustomisationLiveryList>& f);

    int GeLivEntryIndexByID(std::string_view liveryID) const;  // -1 for none
};

class UICustomisationTextureList : public UICustomisationScrollList<WargearTextureListEntry> {
public:
    static void Describe(Fields<UICustomisationTextureList>& f);
};

class UICustomizationTextureList final : public UICustomisationTextureList {  // the same
public:
    static void Describe(Fields<UICustomizationTextureList>& f);
};
