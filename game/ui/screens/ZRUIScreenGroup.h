#pragma once

#include "engine/scene/Component.h"

// The root of a set of screens. It holds none yet.
class ZRUIScreenGroup : public Component {
public:
    static void Describe(Fields<ZRUIScreenGroup>& f);
};
