#include "game/shell/dev/UIDebugEventFlash.h"

#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void UIDebugEventFlash::Describe(Fields<UIDebugEventFlash>& f) {
    f.Base<Component>();
    FIELD(m_image);
    FIELD(m_flashDuration);
    FIELD(m_mainColor);
}

void UIDebugEventFlash::OnCreated() { Object().Destroy(); }

void UIDebugEventFlash::TriggerNow_() {
    if (!m_image) return;
    m_visible = m_isWhite = true;
    m_timeStarted = Time::UnscaledNow();
    m_image->SetColor({1, 1, 1, 1});
    m_image->SetEnabled(true);
}

void UIDebugEventFlash::OnFrame(float) {
    constexpr float kWhiteFor = 0.15f;  // real seconds
    if (!m_visible || !m_image) return;
    const float shownFor = Time::UnscaledNow() - m_timeStarted;
    if (m_isWhite && shownFor > kWhiteFor) {
        m_isWhite = false;
        m_image->SetColor(m_mainColor);
    }
    m_visible = shownFor <= m_flashDuration;
    m_image->SetEnabled(m_visible);
}
