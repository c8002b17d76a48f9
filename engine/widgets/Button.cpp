#include "engine/widgets/Button.h"

#include "engine/data/Fields.h"

void Button::Describe(Fields<Button>& f) {
    f.Base<Selectable>();
    f.Base<IPointerClickHandler>();
    f.Base<ISubmitHandler>();
    FIELD(onClick);
}

void Button::OnPointerClick(PointerEvent& event) {
    if (event.IsPrimary() && CanAct()) onClick.Emit();
}

void Button::OnSubmit() {
    if (!CanAct()) return;
    FlashPressed();
    onClick.Emit();
}
