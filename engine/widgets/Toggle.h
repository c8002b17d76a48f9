#pragma once

#include "engine/data/Event.h"
#include "engine/widgets/Selectable.h"

class Toggle;

// Lets at most one of the toggles that name it be on. A click on that one leaves it on.
class ToggleGroup final : public Component {
public:
    static void Describe(Fields<ToggleGroup>& f);

    Toggle* Chosen() const { return m_chosen; }

private:
    friend class Toggle;

    Ref<Toggle> m_chosen;
};

// A switch that a click turns on and off: <Toggle mark="Box/Tick" isOn="true" group=".."/>.
class Toggle : public Selectable, public IPointerClickHandler, public ISubmitHandler {
public:
    static void Describe(Fields<Toggle>& f);

    void SetOn(bool on);
    void SetOnSilently(bool on);  // no event of its own

    void OnEnabled() override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

    Event<bool> onValueChanged;

private:
    void Flip();
    void TellGroup();
    void ShowMark(float fadeSeconds);

    bool m_isOn = false;
    Ref<Graphic> m_mark;  // seen while it is on
    Ref<ToggleGroup> m_group;
};
