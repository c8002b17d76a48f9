#include "game/shell/dev/FrameRateDisplay.h"

#include <fmt/format.h>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"

void FrameRateDisplay::Describe(Fields<FrameRateDisplay>& f) {
    f.Base<Component>();
    FIELD(m_label).Required();
}

void FrameRateDisplay::OnFrame(float) {
    constexpr float kInterval = 0.5f;  // seconds
    ++m_frames;
    m_seconds += Time::UnscaledDelta();
    m_longest = std::max(m_longest, Time::UnscaledDelta());
    if (m_seconds < kInterval) return;

    m_label->SetText(fmt::format("{:.0f} fps, longest {:.0f} ms", m_frames / m_seconds, m_longest * 1000));
    m_frames = 0;
    m_seconds = m_longest = 0;
}
