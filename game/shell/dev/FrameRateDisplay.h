#pragma once

#include "engine/scene/Component.h"

class TextLabel;

// Writes the frame rate and the longest frame, twice a second.
class FrameRateDisplay final : public Component {
public:
    static void Describe(Fields<FrameRateDisplay>& f);

    void OnFrame(float dt) override;

private:
    Ref<TextLabel> m_label;

    int m_frames = 0;
    float m_seconds = 0;
    float m_longest = 0;  // seconds
};
