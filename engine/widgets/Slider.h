#pragma once

#include "engine/data/Event.h"
#include "engine/widgets/Track.h"

// A number from 0 to 1, shown by a fill and a handle that each move within their parent; either may be left out:
// <Slider fill="Bar/Fill" handle="Bar/Handle" value="0.5"/>. A progress bar is one with
// interactable="false" transition="None".
class Slider : public Track {
public:
    static void Describe(Fields<Slider>& f);

    float Value() const { return m_value; }
    void SetValue(float value);          // clamped
    void SetValueSilently(float value);  // no event

    void OnEnabled() override;
    void OnFieldsWritten() override { SetValueSilently(m_value); }

    Event<float> onValueChanged;

private:
    float HandleShare() const override { return m_value; }
    void DragHandleTo(float share) override { SetValue(share); }
    void Nudge(int steps) override;
    UIRect* Line() const override;

    Ref<UIRect> m_fill;  // with a filled Image on it, that is filled instead
    float m_value = 0;
};
