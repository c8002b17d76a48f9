#pragma once

#include "engine/data/Event.h"
#include "engine/scene/Component.h"

// The walker of the sample scene. Its clips carry it; this only steers it clockwise round a point, and passes on what
// its feet and its cannon do.
class SampleWalker final : public Component {
public:
    static void Describe(Fields<SampleWalker>& f);

    void Fire();
    void Footstep(int foot);  // from the walk clip: 0 is the left

    void OnFrame(float dt) override;

private:
    Ref<SceneObject> m_center;
    float m_radius = 30;    // metres
    float m_turnRate = 12;  // degrees a second, at most
    Event<> m_onLeftStep, m_onRightStep, m_onFire;
};
