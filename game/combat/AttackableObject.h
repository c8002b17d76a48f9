#pragma once

#include "engine/scene/Component.h"

// A unit that can be shot at. So far it only has a side and a size.
class AttackableObject : public Component {
public:
    static void Describe(Fields<AttackableObject>& f);

    bool IsLookedAt() const { return LookedAt; }

    void OnEnabled() override;
    void OnDisabled() override;

    bool Friendly = false;
    bool LookedAt = false;   // it counts as seen by the player
    float ApproxHeight = 2;  // metres above its position
    float ApproxRadius = 1;
};
