#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Keeps its object at a place beside a target, looking at it, swinging slowly to and fro; and shakes when told to.
class FollowCamera final : public Component {
public:
    static void Describe(Fields<FollowCamera>& f);

    void Shake(float metres);

    void OnLateFrame(float dt) override;

private:
    Ref<SceneObject> m_target;
    Vec3 m_offset{0, 5, -20};  // this and the next in the target's space
    Vec3 m_lookAt;
    float m_swing = 0;         // degrees to either side
    float m_swingPeriod = 40;  // seconds

    float m_age = 0;
    float m_shake = 0;
    float m_sinceShake = 0;
};
