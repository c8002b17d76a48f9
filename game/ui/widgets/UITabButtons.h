#pragma once

#include <memory>
#include <vector>

#include "engine/data/Event.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Sprite;
class ZRUIScreenButton;

// A row of tabs, one of them selected, and their pages. Each tab's click is bound to SelectTab with its number.
class UITabButtons : public Component {
public:
    using SelectEvent = Event<int>;

    static void Describe(Fields<UITabButtons>& f);

    void InitIfNeeded();
    void SelectTab(int tab) { SelectTab(tab, true); }
    void SelectTab(int tab, bool invokeEvent);  // nothing for the one that is selected
    void RefreshSelectedTab();
    void ShowPage(int page);  // without changing the selection
    void SetButtonInteractable(int tab, bool enabled);
    int GetSelectedTabIndex() const { return m_selectedTab; }

    void OnCreated() override { InitIfNeeded(); }

    SelectEvent m_OnSelectionChanged;

private:
    void RefreshTab(int tab);

    std::vector<Ref<ZRUIScreenButton>> m_tabs;
    std::vector<Ref<SceneObject>> m_tabContents;
    Color m_unselectedText = Color::White();
    Color m_unselectedImage = Color::White();
    Color m_selectedText = Color::White();
    Color m_selectedImage = Color::White();
    std::shared_ptr<Sprite> m_deselectedButtonSprite;
    std::shared_ptr<Sprite> m_selectedButtonSprite;

    int m_selectedTab = 0;
    int m_prevTab = 0;
    bool m_initialised = false;
};
