#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Slides a barrel out and back when it fires.
class GunBarrelRecoil final : public Component {
public:
    static void Describe(Fields<GunBarrelRecoil>& f);

    void Trigger();  // a barrel on its way back turns round where it is

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    Ref<SceneObject> m_barrel;
    float m_distance = 1;     // metres along its z: below 0 for a barrel that points forwards
    float m_duration = 0.5f;  // seconds

    float m_timer = 0;  // from 1 down to 0
    Vec3 m_initialPos;
};
