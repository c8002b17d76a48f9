#pragma once

#include "engine/data/Event.h"
#include "engine/scene/Component.h"

// The walker of the sample scene. Its clips carry it; this only steers it clockwise round a point, halts it now and
// then, and passes on what its feet and its cannon do.
class SampleWalker final : public Component {
public:
    static void Describe(Fields<SampleWalker>& f);

    void Fire();
    void Footstep(int foot);  // from the walk clip: 0 is the left

    void OnFrame(float dt) override;

private:
    Ref<SceneObject> m_center;
    float m_radius = 30;     // metres
    float m_turnRate = 12;   // degrees per second, at most
    float m_marchTime = 22;  // seconds between halts
    float m_haltTime = 5;
    Event<> m_onLeftStep, m_onRightStep, m_onFire;
    Event<> m_onStomp, m_onRecoil;  // the same moments, for whatever films it

    float m_age = 0;
};
