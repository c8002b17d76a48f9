#pragma once

#include <string>
#include <vector>

#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"

class ParticleEmitter;

// A short-lived bolt between two points. Take it from its pool and call Init.
class LightningArc final : public ZRPoolable {
public:
    static void Describe(Fields<LightningArc>& f);

    void Init(Vec3 vFrom, Vec3 vAt);

    void OnReturnToPool() override;
    void OnFrame(float dt) override;

    Ref<SceneObject> MeshObject;  // stretched along its z
    float Duration = 0.25f;       // seconds
    std::vector<Ref<ParticleEmitter>> ImpactEffects;
    Ref<SceneObject> ImpactEffectRoot;  // put at the far end
    std::string ZRAudioID;

private:
    float m_length = 0;      // metres
    float m_timeToLive = 0;  // seconds
    float m_animTimer = 0;
};
