/*
 * Stretches a mesh between two points, dims it over its duration and lets the impact sparks finish
 * before the object returns to the pool. Init places everything and restarts the clock, so it has
 * to be called after each allocation. One timer serves both phases: above zero the bolt shows,
 * below it only the sparks play on.
 */
#include "game/combat/effects/LightningArc.h"

#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Renderer.h"
#include "game/combat/effects/Effects.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"

namespace lightning_arc {
namespace {

constexpr float kAfterglow = 0.5f;  // seconds for which its sparks play on
constexpr float kRepeatsPerMetre = 0.02f;
constexpr float kLatestStart = 100;  // seconds into the shader's flicker

}  // namespace
}  // namespace lightning_arc

void LightningArc::Describe(Fields<LightningArc>& f) {
    f.Base<ZRPoolable>();
    FIELD(MeshObject);
    FIELD(Duration);
    FIELD(ImpactEffects);
    FIELD(ImpactEffectRoot);
    FIELD(ZRAudioID);
}

void LightningArc::Init(Vec3 vFrom, Vec3 vAt) {
    m_length = glm::distance(vFrom, vAt);
    // Turns z towards the target, so the length can serve as the mesh's z scale and as the z of
    // the impact point.
    Object().SetPlace(vFrom, Math::LookRotation(vAt - vFrom));
    if (MeshObject) {
        MeshObject->SetActive(true);
        MeshObject->SetLocalScale({Vec2(Object().LocalScale()), m_length});
    }
    if (ImpactEffectRoot) ImpactEffectRoot->SetLocalPosition({0, 0, m_length});
    ZRAudio::Play(ZRAudioID, vFrom);
    Effects::StopAndClear(ImpactEffects);
    Effects::Play(ImpactEffects);
    m_timeToLive = Duration;
    // A random start keeps bolts fired together from flickering alike.
    m_animTimer = SharedRandom::Range(0.f, lightning_arc::kLatestStart);
    // Sets the shader values at once, so that the bolt is not drawn with those of its last use.
    OnFrame(Time::Delta());
}

void LightningArc::OnFrame(float dt) {
    using namespace lightning_arc;
    if (m_timeToLive <= 0) {
        if (MeshObject) MeshObject->SetActive(false);
        // The timer keeps falling below zero, and at -0.5 the sparks have had their time.
        if (m_timeToLive < -kAfterglow) return ZRPoolManager::ReturnToPool(Object());
    } else if (Renderer* renderer = MeshObject ? MeshObject->Get<Renderer>() : nullptr) {
        // Reached only with time left, so a Duration of 0 never divides.
        const float brightness = ZRMath::EaseIn(m_timeToLive / Duration);
        renderer->values.SetFloat("_AnimTime", m_animTimer += dt);
        // A bolt of 10 metres gets 0.2 repeats and 20 for both middle values.
        renderer->values.SetVector("_Control", {m_length * kRepeatsPerMetre, 2 * m_length, 2 * m_length, brightness});
    }
    m_timeToLive -= dt;
}

void LightningArc::OnReturnToPool() {
    Effects::StopAndClear(ImpactEffects);
    m_timeToLive = 0;
}
