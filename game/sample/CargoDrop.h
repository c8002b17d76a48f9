#pragma once

#include "engine/scene/Component.h"

// A rigid body that is thrown from a place again and again, and clanks where it hits.
class CargoDrop final : public Component {
public:
    static void Describe(Fields<CargoDrop>& f);

    void OnFrame(float dt) override;
    void OnContact(const Contact& contact) override;

private:
    Ref<SceneObject> m_from;
    float m_delay = 0;      // seconds before the first throw
    float m_interval = 20;  // seconds
    float m_spread = 3;     // metres per second

    float m_age = 0;
    int m_throws = 0;
};
