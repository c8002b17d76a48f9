/*
 * Trigger queues casings, and OnFrame lets them out one by one from the pool, each thrown along
 * the ejector's right. A casing counts its own contacts and lifetime, and returns itself to the
 * pool. Continuous ejection goes round the queue and switches the particle stream instead.
 */
#include "game/player/effects/ShellEjector.h"

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/rendering/PerformanceManager.h"

void ShellEjector::Describe(Fields<ShellEjector>& f) {
    f.Base<Component>();
    FIELD(m_shellTemplate);
    FIELD(m_particles);
    FIELD(m_speed);
    FIELD(m_delay);
}

void ShellEjector::Trigger() {
    // Only the first in an empty queue starts the wait. At the default delay, three triggers in
    // one frame give casings after about 0.2, 0.4 and 0.6 seconds.
    if (m_queued++ == 0) m_timeToNext = m_delay;
}

void ShellEjector::OnFrame(float dt) {
    if (m_queued == 0) return;
    m_timeToNext -= dt;
    if (m_timeToNext > 0) return;
    --m_queued;
    m_timeToNext = m_delay;
    Eject();
}

void ShellEjector::Eject() {
    if (m_shellTemplate) {
        SceneObject& casing = ZRPoolManager::AllocFromPool(*m_shellTemplate, ZRPoolManager::EObjectType::FX,
                                                           Object().Position(), Object().Rotation());
        if (auto* shell = casing.Get<ShellEjectorShell>()) shell->Init(Object().Right() * m_speed);
    }
    if (m_particles) m_particles->Play();
}

void ShellEjector::SetContinuousEjection(bool enabled) {
    if (!m_particles || PerformanceManager::GetPerformanceLevel() <= EPerformanceLevel::Medium) return;
    // The particles are started only on the change from off to on, so repeated calls do not
    // restart the stream.
    if (enabled && !m_continuousEjection) m_particles->Play();
    m_continuousEjection = enabled;
    m_particles->Object().SetActive(true);
    m_particles->emitting = enabled;
}

void ShellEjectorShell::Describe(Fields<ShellEjectorShell>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_lifeTime);
    FIELD(m_collisionAudioID);
}

void ShellEjectorShell::OnAllocFromPool() {
    // A casing from the pool still has the count of its last life, and would stay silent without
    // this.
    m_colCount = 0;
    m_ttl = m_lifeTime;
}

void ShellEjectorShell::Init(Vec3 velocity) {
    RigidBody* body = Object().Get<RigidBody>();
    if (!body) return;
    body->SetVelocity(velocity);
    body->SetAngularVelocity({-90, SharedRandom::Range(150.f, 400.f), 0});
}

void ShellEjectorShell::OnFrame(float dt) {
    m_ttl -= dt;
    if (m_ttl <= 0) ZRPoolManager::ReturnToPool(Object());
}

void ShellEjectorShell::OnContact(const Contact&) {
    // The count goes up at each contact, so later bounces make no sound.
    if (m_colCount++ > 0 || m_collisionAudioID.empty() || !Object().Get<BoxCollider>()) return;
    ZRAudio::Play(m_collisionAudioID, Object().Position(), 1, false, &Object());
}
