#include "game/ui/widgets/ZRUIKeepOnScreen.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"

void ZRUIKeepOnScreen::Describe(Fields<ZRUIKeepOnScreen>& f) {
    f.Base<Component>();
    FIELD(m_UiElement);
    FIELD(m_parentFullScreenPanel);
    FIELD(m_FixPositionOnEnable);
    OPERATION(MoveObjectInsideScreen);
}

void ZRUIKeepOnScreen::OnEnabled() {
    if (m_FixPositionOnEnable) MoveObjectInsideScreen();
}

void ZRUIKeepOnScreen::MoveObjectInsideScreen() { StartRoutine(FixObjectPos()); }

Routine ZRUIKeepOnScreen::FixObjectPos() {
    co_await Wait::Frames(3);
    if (m_UiElement) CheckAndFixPositionObj(m_UiElement->AnchoredPosition().x, m_UiElement->AnchoredPosition().y);
}

void ZRUIKeepOnScreen::CheckAndFixPositionObj(float x, float y) {
    if (!m_UiElement || !m_parentFullScreenPanel) return;
    const Vec2 min(x - m_UiElement->Width() * m_UiElement->Pivot().x, y);
    const Vec2 beyond = glm::max(min + m_UiElement->Size() - m_parentFullScreenPanel->Size(), Vec2());
    m_UiElement->SetAnchoredPosition(Vec2(x, y) - beyond + glm::max(-min, Vec2()));
}
