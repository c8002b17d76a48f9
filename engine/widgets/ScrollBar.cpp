#include "engine/widgets/ScrollBar.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"

namespace {

constexpr float kShortestBarHandle = 0.08f;  // of the line; a finger must still find it
constexpr float kBarKeyStep = 0.1f;

}  // namespace

void ScrollBar::Describe(Fields<ScrollBar>& f) { f.Base<Track>(); }

void ScrollBar::Show(float value, float shareInView) {
    m_value = Math::Clamp01(value);
    m_length = Math::Clamp(shareInView, kShortestBarHandle, 1.f);
    Span(m_handle, HandleShare() - m_length / 2, HandleShare() + m_length / 2);
}

void ScrollBar::DragHandleTo(float share) {
    if (m_length < 1) MoveTo((share - m_length / 2) / (1 - m_length));
}

void ScrollBar::Nudge(int steps) { MoveTo(m_value + steps * kBarKeyStep); }

void ScrollBar::MoveTo(float value) {
    Show(value, m_length);
    moved.Emit(m_value);
}
