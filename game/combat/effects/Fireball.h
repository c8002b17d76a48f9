#pragma once

#include <string>
#include <vector>

#include "game/foundation/runtime/ZRPoolable.h"

class ParticleEmitter;
class ZRPointLight;

// The flash of a large explosion: a swelling sphere, a light, a shake of the camera and a mark on the ground. It takes
// its whole object back to the pool when its particles are over, unless an ExplosionPooled is beside it: that one
// waits for the debris too.
class Fireball final : public ZRPoolable {
public:
    static void Describe(Fields<Fireball>& f);

    void OnAllocFromPool() override;
    void OnFrame(float dt) override;

    std::vector<Ref<ParticleEmitter>> m_Particles;
    Ref<ZRPointLight> m_Light;
    Ref<SceneObject> m_Sphere;
    float Scale0 = 8;  // of the sphere, at first and at last
    float Scale1 = 12;
    float Duration = 0.5f;  // seconds, of sphere and light
    bool m_shakesCamera = true;
    std::string m_DeathDecal;
    std::string ZRAudioID;

private:
    float ShareLeft() const;
    void UpdateSphere() const;
    void DoDecal();

    float m_fTimer = 0;  // seconds left
    bool m_bDecalDone = false;
};
