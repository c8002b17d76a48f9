#include "engine/widgets/Slider.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"

namespace {

constexpr float kSliderKeyStep = 0.1f;

}  // namespace

void Slider::Describe(Fields<Slider>& f) {
    f.Base<Track>();
    f.Field("fill", &Slider::m_fill);
    f.Field("value", &Slider::m_value);
    FIELD(onValueChanged);
    OPERATION(SetValue);
}

void Slider::SetValue(float value) {
    const float before = m_value;
    SetValueSilently(value);
    if (m_value != before) onValueChanged.Emit(m_value);
}

void Slider::SetValueSilently(float value) {
    m_value = std::isnan(value) ? 0 : Math::Clamp01(value);  // the progress of 0 out of 0 is no number
    Span(m_handle, m_value, m_value);
    Image* image = m_fill ? m_fill->Object().Get<Image>() : nullptr;
    if (image && image->GetType() == Image::Type::Filled) {
        image->SetFillAmount(m_value);
    } else {
        Span(m_fill, 0, m_value);
    }
}

void Slider::Nudge(int steps) { SetValue(m_value + steps * kSliderKeyStep); }

UIRect* Slider::Line() const { return m_fill && !m_handle ? m_fill->ParentRect() : Track::Line(); }

void Slider::OnEnabled() {
    Track::OnEnabled();
    SetValueSilently(m_value);
}
