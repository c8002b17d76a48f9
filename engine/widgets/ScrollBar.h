#pragma once

#include "engine/core/Signal.h"
#include "engine/widgets/Track.h"

// Shows which part of a ScrollArea's content is in view, and moves it. Upright, its direction is BottomToTop.
class ScrollBar : public Track {
public:
    static void Describe(Fields<ScrollBar>& f);

    void Show(float value, float shareInView);

    Signal<float> moved;  // by the player

private:
    float HandleShare() const override { return m_value * (1 - m_length) + m_length / 2; }
    void DragHandleTo(float share) override;
    void Nudge(int steps) override;
    void MoveTo(float value);

    float m_value = 0;
    float m_length = 1;
};
