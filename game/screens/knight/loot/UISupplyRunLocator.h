#pragma once

#include <vector>

#include "engine/scene/Component.h"

class TextLabel;

// The label of a drop site on the supply run's map.
class UISupplyRunLocator final : public Component {
public:
    static void Describe(Fields<UISupplyRunLocator>& f);

    int GetID() const { return m_ID; }
    TextLabel* GetTitleText() const { return m_titleText; }

private:
    int m_ID = 0;  // that of its SupplyRunDropsite
    Ref<TextLabel> m_titleText;
};

// All of them.
class UISupplyRunLocatorManager final : public Component {
public:
    static void Describe(Fields<UISupplyRunLocatorManager>& f);

    const std::vector<Ref<UISupplyRunLocator>>& GetLocators() const { return m_locators; }

private:
    std::vector<Ref<UISupplyRunLocator>> m_locators;
};
