/*
 * Throws its rigid body from a marker at set times, with a random turn, velocity and spin, and
 * plays a clank on contact. Both halves find their parts on the object at each call and do nothing
 * without them.
 */
#include "game/sample/CargoDrop.h"

#include "engine/audio/SoundSource.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"

namespace {

constexpr float kTumble = 200;     // degrees per second
constexpr float kQuietestHit = 2;  // metres per second
constexpr float kLoudestHit = 15;

}  // namespace

void CargoDrop::Describe(Fields<CargoDrop>& f) {
    f.Base<Component>();
    FIELD(m_from);
    FIELD(m_delay);
    FIELD(m_interval);
    FIELD(m_spread);
}

void CargoDrop::OnFrame(float dt) {
    m_age += dt;
    RigidBody* body = Object().Get<RigidBody>();
    // Throws follow a timetable counted from the start, so a late frame doesn't shift later ones:
    // delay 5 and interval 20 give 5, 25, 45.
    if (!body || !m_from || m_age < m_delay + m_interval * static_cast<float>(m_throws)) return;
    ++m_throws;
    Object().SetPlace(m_from->Position(), SharedRandom::Rotation());
    body->SetVelocity(SharedRandom::InsideSphere() * m_spread);
    body->SetAngularVelocity(SharedRandom::OnSphere() * kTumble);
}

void CargoDrop::OnContact(const Contact& contact) {
    SoundSource* clank = Object().Get<SoundSource>();
    // A hit at 8.5 metres per second plays at half volume; at 2 or less it is silent.
    const float loudness = Math::InverseLerp(kQuietestHit, kLoudestHit, contact.RelativeSpeed());
    if (!clank || loudness <= 0) return;
    clank->volume = loudness;
    clank->Play();
}
