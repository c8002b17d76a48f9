#pragma once

#include "engine/scene/Component.h"

// Beside a rigid body: explodes at its first contact, and is destroyed.
class RigidbodyBomb final : public Component {
public:
    static void Describe(Fields<RigidbodyBomb>& f);

    void OnContact(const Contact& contact) override;

    Ref<SceneObject> m_ExplosionTemplate;  // with none it does nothing
    bool m_AOEExplosionOnKilled = false;   // the explosion's blast hurts
    int m_iLevel = 1;                      // of that blast
};
