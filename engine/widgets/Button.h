#pragma once

#include "engine/data/Event.h"
#include "engine/widgets/Selectable.h"

// Does something when it is clicked or submitted: <Button><onClick><call do="Close"/></onClick></Button>.
class Button : public Selectable, public IPointerClickHandler, public ISubmitHandler {
public:
    static void Describe(Fields<Button>& f);

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

    Event<> onClick;
};
