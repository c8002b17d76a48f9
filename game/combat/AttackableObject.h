#pragma once

#include "engine/scene/Component.h"

// A unit that can be shot at: a side, a size and hit points.
class AttackableObject : public Component {
public:
    static void Describe(Fields<AttackableObject>& f);

    bool IsLookedAt() const { return LookedAt; }
    float GetHP() const { return m_fCurrentHP; }
    float GetInitialHP() const { return m_fInitialHP; }  // at least 1
    virtual bool IsSmallInfantry() const { return false; }
    virtual bool IsProjectile() const { return false; }
    virtual bool IsDestructibleBodyPart() const { return false; }

    void OnEnabled() override;
    void OnDisabled() override;

    bool Friendly = false;
    bool LookedAt = false;   // it counts as seen by the player
    float ApproxHeight = 2;  // metres above its position
    float ApproxRadius = 1;

    float m_fInitialHP = 1;
    float m_fCurrentHP = 1;
};
