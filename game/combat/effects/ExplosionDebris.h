#pragma once

#include <vector>

#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"

class ParticleEmitter;
class Renderer;
class RigidBody;

// One piece of debris: an object with a rigid body. It flies off in the direction in which it lies from the centre.
struct ExplosionDebrisElement {
    static void Describe(Fields<ExplosionDebrisElement>& f);

    Ref<SceneObject> m_object;
    float m_forceScale = 1;  // 1 is an impulse of 8 newton seconds
    float m_spinScale = 1;
    float m_extraLift = 0;  // added to the height of its direction
    float m_lifeTime = 3;   // seconds, give or take a quarter
};

// Throws the pieces of an explosion when it is taken from its pool, and dissolves each at the end of its life.
class ExplosionDebris final : public ZRPoolable {
public:
    static void Describe(Fields<ExplosionDebris>& f);

    // Added to every piece's direction. Set it before they are thrown, as the pool's own call for that does.
    void SetCustomAdditionalVelocity(Vec3 velocity) { m_customAdditionalDebrisVelocity = velocity; }
    bool IsActive() const { return m_activeElements; }

    void OnCreated() override { m_DebrisState.reserve(m_Debris.size()); }
    void OnAllocFromPool() override;
    void OnReturnToPool() override;
    void OnFrame(float dt) override;

    std::vector<ExplosionDebrisElement> m_Debris;

private:
    struct ExplosionDebrisElementState : ExplosionDebrisElement {
        Ref<Renderer> m_renderer;
        Ref<ParticleEmitter> m_particles;
        Ref<RigidBody> m_rigidBody;
        float m_timeToLive = 0;  // seconds
        Vec3 m_initialPos;
        Quat m_initialRot;
        Vec3 m_initialScale;
    };

    void Throw(ExplosionDebrisElementState& piece) const;
    void StepTrail(ParticleEmitter& trail, bool dissolving) const;

    std::vector<ExplosionDebrisElementState> m_DebrisState;
    bool m_activeElements = false;
    int m_frameCount = 0;
    Vec3 m_customAdditionalDebrisVelocity;
};
