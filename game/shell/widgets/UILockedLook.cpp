#include "game/shell/widgets/UILockedLook.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void UILockedLook::Describe(Fields<UILockedLook>& f) {
    f.Base<Component>();
    FIELD(m_button);
    FIELD(m_sign);
    FIELD(m_padlock);
}

void UILockedLook::OnLateFrame(float) {
    constexpr float kFaded = 0.3f;  // alpha
    if (!m_button || !m_sign || !m_padlock) return;
    const bool locked = !m_button->InteractableFlag();
    m_sign->SetAlpha(locked ? kFaded : 1);
    m_padlock->SetEnabled(locked);
}
