#include "game/ui/widgets/ZRUICreditsScroll.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/widgets/ScrollArea.h"

void ZRUICreditsScroll::Describe(Fields<ZRUICreditsScroll>& f) {
    f.Base<Component>();
    FIELD(m_scrollArea);
    FIELD(m_threshold);
    FIELD(m_scrollSpeed);
    OPERATION(Reset);
}

void ZRUICreditsScroll::OnCreated() {
    m_scrollRect = Object().Get<ScrollArea>();
    if (m_scrollRect) m_scrollRect->SetVerticalPosition(1);
}

void ZRUICreditsScroll::Reset() {
    if (m_scrollRect) m_scrollRect->SetVerticalPosition(1);
    if (m_scrollArea && m_scrollArea->Height() > 0) m_maxLimit = m_threshold / m_scrollArea->Height();
}

void ZRUICreditsScroll::OnLateFrame(float dt) {
    if (!m_scrollArea || !m_scrollRect) return;
    m_scrollArea->SetAnchoredPosition(m_scrollArea->AnchoredPosition() + Vec2(0, m_scrollSpeed * dt));
    if (m_scrollRect->NormalizedPosition().y < m_maxLimit) m_scrollRect->SetVerticalPosition(1);
}
