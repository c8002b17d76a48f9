#pragma once

#include "engine/scene/Component.h"

// Moves a panel that is taller than its container up and down by itself, resting at each end.
class ZRUIAutoScrollRect : public Component {
public:
    enum class EScrollState { ScrollingDown, ScrollingUp, PausedDown, PausedUp };  // a pause names where it goes next

    static void Describe(Fields<ZRUIAutoScrollRect>& f);
    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    void Enter(EScrollState state);
    float Move(float distance);

    float m_timeToWaitWhenReachingEnd = 3;  // seconds
    float m_containerSize = 800;            // canvas units
    float m_scrollSpeed = 5;                // canvas units per second

    EScrollState m_state = EScrollState::ScrollingDown;
    float m_fTimerWaitingAtEnd = 0;
    float m_maxLimit = 0;
};
