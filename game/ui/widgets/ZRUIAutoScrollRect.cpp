#include "game/ui/widgets/ZRUIAutoScrollRect.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"

void ZRUIAutoScrollRect::Describe(Fields<ZRUIAutoScrollRect>& f) {
    f.Base<Component>();
    FIELD(m_timeToWaitWhenReachingEnd);
    FIELD(m_containerSize);
    FIELD(m_scrollSpeed);
}

void ZRUIAutoScrollRect::OnFirstFrame() { m_maxLimit = UIRect::Of(Object()).SizeDelta().y - m_containerSize; }

void ZRUIAutoScrollRect::Enter(EScrollState state) {
    m_state = state;
    m_fTimerWaitingAtEnd = m_timeToWaitWhenReachingEnd;
}

float ZRUIAutoScrollRect::Move(float distance) {
    UIRect& rect = UIRect::Of(Object());
    rect.SetAnchoredPosition(rect.AnchoredPosition() + Vec2(0, distance));
    return rect.AnchoredPosition().y;
}

void ZRUIAutoScrollRect::OnFrame(float dt) {
    m_fTimerWaitingAtEnd -= dt;
    switch (m_state) {
    case EScrollState::ScrollingDown:
        if (Move(-m_scrollSpeed * dt) < 0) Enter(EScrollState::PausedUp);
        break;
    case EScrollState::ScrollingUp:
        if (Move(m_scrollSpeed * dt) > m_maxLimit) Enter(EScrollState::PausedDown);
        break;
    case EScrollState::PausedUp:
        if (m_fTimerWaitingAtEnd <= 0) Enter(EScrollState::ScrollingUp);
        break;
    case EScrollState::PausedDown:
        if (m_fTimerWaitingAtEnd <= 0) Enter(EScrollState::ScrollingDown);
        break;
    }
}
