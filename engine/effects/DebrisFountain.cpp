#include "engine/effects/DebrisFountain.h"

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/RigidBody.h"

void DebrisFountain::Describe(Fields<DebrisFountain>& f) {
    f.Base<Component>();
    f.Field("interval", &DebrisFountain::m_interval);
    f.Field("speed", &DebrisFountain::m_speed);
    f.Field("spread", &DebrisFountain::m_spread);
    f.Field("puff", &DebrisFountain::m_puff);
}

void DebrisFountain::OnFrame(float dt) {
    if (Object().Children().empty()) return;
    m_next %= Object().ChildCount();
    SceneObject& piece = Object().Child(m_next);
    m_untilThrow -= dt;
    piece.SetLocalScale(Vec3(Math::SmoothStep(0, 1, Math::InverseLerp(0, m_interval, m_untilThrow))));
    if (m_untilThrow > 0) return;

    Throw(piece);
    m_untilThrow = m_interval;
    ++m_next;
}

void DebrisFountain::Throw(SceneObject& piece) {
    constexpr float kTumble = 360;  // degrees a second
    piece.SetLocalScale(Vec3(1));
    piece.SetPlace(Object().Position(), SharedRandom::Rotation());
    piece.SetActive(true);
    if (m_puff) m_puff->Play();

    RigidBody* body = piece.Get<RigidBody>();
    if (!body) return;
    const Vec2 aside = Math::Normalized(SharedRandom::InsideCircle()) * m_spread;
    body->SetVelocity(Object().DirectionToWorld({aside.x, 1, aside.y}) * SharedRandom::Range(m_speed.x, m_speed.y));
    body->SetAngularVelocity(SharedRandom::OnSphere() * kTumble);
}
