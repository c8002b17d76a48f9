/*
 * Registers the data fields of the map's drop-site labels and their manager: a label requires its
 * title text, the manager its list.
 */
#include "game/screens/knight/loot/UISupplyRunLocator.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"

void UISupplyRunLocator::Describe(Fields<UISupplyRunLocator>& f) {
    f.Base<Component>();
    FIELD(m_ID);
    FIELD(m_titleText).Required();
}

void UISupplyRunLocatorManager::Describe(Fields<UISupplyRunLocatorManager>& f) {
    f.Base<Component>();
    FIELD(m_locators).Required();
}
