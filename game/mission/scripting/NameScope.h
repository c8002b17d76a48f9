#pragma once

#include "engine/scene/Component.h"

// Puts its object's name in place of the "$" in any text of the components on and below it, so that a template with
// unit IDs and listeners can stand in one mission several times.
class NameScope final : public Component {
public:
    static void Describe(Fields<NameScope>& f);

    void OnLoaded() override;
};
