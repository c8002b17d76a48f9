#pragma once

#include "engine/scene/Component.h"

// The shoulder launcher of an enemy.
class NPCMissileLauncher : public Component {
public:
    virtual void BeginTargetLocking() = 0;
};
