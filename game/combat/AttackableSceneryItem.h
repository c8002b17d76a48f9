#pragma once

#include "engine/scene/Component.h"

struct AttackInfo;

// A prop that can be destroyed.
class AttackableSceneryItem : public Component {
public:
    virtual void Trigger(const AttackInfo* attack) = 0;  // breaks it, also without an attack
};
