#pragma once

#include "engine/scene/Component.h"

// Puts a patrol together from its seed.
class PatrolManager final : public Component {
public:
    static PatrolManager* GetInstance() { return s_instance; }  // none outside patrols and events

private:
    static inline Ref<PatrolManager> s_instance;
};
