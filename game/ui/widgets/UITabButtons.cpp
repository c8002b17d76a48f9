#include "game/ui/widgets/UITabButtons.h"

#include <utility>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void UITabButtons::Describe(Fields<UITabButtons>& f) {
    f.Base<Component>();
    FIELD(m_tabs);
    FIELD(m_tabContents);
    FIELD(m_unselectedText);
    FIELD(m_unselectedImage);
    FIELD(m_selectedText);
    FIELD(m_selectedImage);
    FIELD(m_deselectedButtonSprite);
    FIELD(m_selectedButtonSprite);
    FIELD(m_OnSelectionChanged);
    f.Operation<int>("SelectTab", static_cast<void (UITabButtons::*)(int)>(&UITabButtons::SelectTab));
    OPERATION(ShowPage);
}

void UITabButtons::InitIfNeeded() {
    if (!std::exchange(m_initialised, true)) RefreshSelectedTab();
}

void UITabButtons::SelectTab(int tab, bool invokeEvent) {
    InitIfNeeded();
    if (tab == m_selectedTab) return;
    m_prevTab = std::exchange(m_selectedTab, tab);
    RefreshSelectedTab();
    if (invokeEvent) m_OnSelectionChanged.Emit(tab);
}

void UITabButtons::RefreshSelectedTab() {
    ShowPage(m_selectedTab);
    for (int i = 0; i < std::ssize(m_tabs); ++i) RefreshTab(i);
}

void UITabButtons::RefreshTab(int tab) {
    if (!m_tabs[tab]) return;
    const bool selected = tab == m_selectedTab;
    if (TextLabel* label = m_tabs[tab]->m_textLabel) label->SetColor(selected ? m_selectedText : m_unselectedText);
    if (auto* image = m_tabs[tab]->Object().Get<Image>()) {
        image->SetColor(selected ? m_selectedImage : m_unselectedImage);
        image->SetSprite(selected ? m_selectedButtonSprite : m_deselectedButtonSprite);
    }
}

void UITabButtons::ShowPage(int page) { SceneUtil::ShowOnly(m_tabContents, page); }

void UITabButtons::SetButtonInteractable(int tab, bool enabled) {
    if (tab < 0 || tab >= std::ssize(m_tabs) || !m_tabs[tab]) return;
    m_tabs[tab]->SetInteractable(enabled);
    if (enabled) RefreshTab(tab);  // whose caption has just taken the colour of any button
}
