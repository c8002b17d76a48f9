#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

// Switches the button on its object between two colours.
class UIButtonColorSwapper final : public Component {
public:
    static void Describe(Fields<UIButtonColorSwapper>& f);

    void Swap(bool useSwappedCol);

private:
    Color m_normalCol = Color::White();
    Color m_swappedCol = {1, 0, 0, 1};
};
