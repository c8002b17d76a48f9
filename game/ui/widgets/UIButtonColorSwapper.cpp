/*
 * Gives the screen button on the same object one of two colours as its normal colour, and does
 * nothing when there is no such button.
 */
#include "game/ui/widgets/UIButtonColorSwapper.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void UIButtonColorSwapper::Describe(Fields<UIButtonColorSwapper>& f) {
    f.Base<Component>();
    FIELD(m_normalCol);
    FIELD(m_swappedCol);
    OPERATION(Swap);
}

void UIButtonColorSwapper::Swap(bool useSwappedCol) {
    if (auto* button = Object().Get<ZRUIScreenButton>())
        button->SetNormalColor(useSwappedCol ? m_swappedCol : m_normalCol);
}
