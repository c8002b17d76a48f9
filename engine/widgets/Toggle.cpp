#include "engine/widgets/Toggle.h"

#include <utility>

#include "engine/canvas/Graphic.h"
#include "engine/data/Fields.h"

void ToggleGroup::Describe(Fields<ToggleGroup>& f) { f.Base<Component>(); }

void Toggle::Describe(Fields<Toggle>& f) {
    f.Base<Selectable>();
    f.Base<IPointerClickHandler>();
    f.Base<ISubmitHandler>();
    f.Field("isOn", &Toggle::m_isOn);
    f.Field("mark", &Toggle::m_mark);
    f.Field("group", &Toggle::m_group);
    FIELD(onValueChanged);
    OPERATION(SetOn);
}

void Toggle::SetOn(bool on) {
    if (on == m_isOn) return;
    SetOnSilently(on);
    onValueChanged.Emit(on);
}

void Toggle::SetOnSilently(bool on) {
    m_isOn = on;
    ShowMark(Colors().fadeDuration);
    TellGroup();
}

void Toggle::TellGroup() {
    if (!m_group) return;
    Ref<Toggle>& chosen = m_group->m_chosen;
    if (!m_isOn) {
        if (chosen == this) chosen = nullptr;
        return;
    }
    Toggle* before = std::exchange(chosen, this);
    if (before && before != this) before->SetOn(false);
}

void Toggle::ShowMark(float fadeSeconds) {
    if (m_mark) m_mark->FadeRendererAlpha(m_isOn ? 1 : 0, fadeSeconds);
}

void Toggle::Flip() {
    if (CanAct() && !(m_isOn && m_group)) SetOn(!m_isOn);
}

void Toggle::OnEnabled() {
    Selectable::OnEnabled();
    ShowMark(0);
    TellGroup();
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (event.IsPrimary()) Flip();
}

void Toggle::OnSubmit() { Flip(); }
