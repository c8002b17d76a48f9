#include "engine/widgets/Slider.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"

namespace {

constexpr float kSliderKeyStep = 0.1f;  // of the range

}  // namespace

void Slider::Describe(Fields<Slider>& f) {
    f.Base<Track>();
    f.Field("fill", &Slider::m_fill);
    f.Field("minValue", &Slider::m_minValue);
    f.Field("maxValue", &Slider::m_maxValue);
    f.Field("value", &Slider::m_value);
    f.Field("wholeNumbers", &Slider::m_wholeNumbers);
    FIELD(onValueChanged);
    OPERATION(SetValue);
}

void Slider::SetValue(float value) {
    const float before = m_value;
    SetValueSilently(value);
    if (m_value != before) onValueChanged.Emit(m_value);
}

void Slider::SetValueSilently(float value) {
    if (std::isnan(value)) value = m_minValue;  // the progress of 0 out of 0
    m_value = Math::Clamp(m_wholeNumbers ? Math::Round(value) : value, m_minValue, m_maxValue);

    const float share = NormalizedValue();
    Span(m_handle, share, share);
    Image* image = m_fill ? m_fill->Object().Get<Image>() : nullptr;
    if (image && image->GetType() == Image::Type::Filled) {
        image->SetFillAmount(share);
    } else {
        Span(m_fill, 0, share);
    }
}

void Slider::Nudge(int steps) {
    SetValue(m_value + steps * (m_wholeNumbers ? 1 : (m_maxValue - m_minValue) * kSliderKeyStep));
}

UIRect* Slider::Line() const { return m_fill && !m_handle ? m_fill->ParentRect() : Track::Line(); }

void Slider::OnEnabled() {
    Track::OnEnabled();
    SetValueSilently(m_value);
}
