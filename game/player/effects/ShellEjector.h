#pragma once

#include <string>

#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"

class ParticleEmitter;

// Throws spent casings out to its right: single ones that bounce, or a stream of particles.
class ShellEjector final : public Component {
public:
    static void Describe(Fields<ShellEjector>& f);

    void Trigger();                            // one casing, m_delay after the one before it is out
    void SetContinuousEjection(bool enabled);  // not on slow devices

    void OnFrame(float dt) override;

private:
    void Eject();

    Ref<SceneObject> m_shellTemplate;
    Ref<ParticleEmitter> m_particles;
    float m_speed = 1;     // metres per second
    float m_delay = 0.2f;  // seconds

    int m_queued = 0;
    float m_timeToNext = 0;  // seconds
    bool m_continuousEjection = false;
};

// A casing, which rings when it first lands.
class ShellEjectorShell final : public ZRPoolable {
public:
    static void Describe(Fields<ShellEjectorShell>& f);

    void Init(Vec3 velocity);

    void OnAllocFromPool() override;
    void OnFrame(float dt) override;
    void OnContact(const Contact& contact) override;

private:
    float m_lifeTime = 3;  // seconds
    std::string m_collisionAudioID;

    int m_colCount = 0;
    float m_ttl = 0;
};
