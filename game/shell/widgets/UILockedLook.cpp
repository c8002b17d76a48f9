/*
 * Reads a button's interactable flag late in each frame and sets the sign and the padlock by it.
 */
#include "game/shell/widgets/UILockedLook.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void UILockedLook::Describe(Fields<UILockedLook>& f) {
    f.Base<Component>();
    FIELD(m_button).Required();
    FIELD(m_sign).Required();
    FIELD(m_padlock).Required();
}

void UILockedLook::OnLateFrame(float) {
    constexpr float kFaded = 0.3f;  // alpha
    // The references are used without a check because Describe marks them as required.
    const bool locked = !m_button->InteractableFlag();
    m_sign->SetAlpha(locked ? kFaded : 1);
    m_padlock->SetEnabled(locked);
}
