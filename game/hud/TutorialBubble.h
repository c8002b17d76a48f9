#pragma once

#include "engine/scene/Component.h"

// Words about the place at which its parent stands. They keep above that place, or below it where the screen ends,
// and never leave the screen at its sides.
class TutorialBubble final : public Component {
public:
    static void Describe(Fields<TutorialBubble>& f);

    void OnLateFrame(float dt) override;

private:
    float m_gapAbove = 170;  // canvas units between the place and the bubble
    float m_gapBelow = 340;  // leaves room for a hand
    float m_headroom = 0;    // canvas units at the top of the screen that it leaves to others
};
