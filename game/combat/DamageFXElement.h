#pragma once

#include "engine/scene/Component.h"

// Marks smoke or sparks on a model that show how damaged it is.
class DamageFXElement final : public Component {
public:
    static void Describe(Fields<DamageFXElement>& f);
};
