/*
 * Launches rigid pieces when the object leaves its pool, then ages them, dissolves them and steers
 * their trails frame by frame. Each allocation records where every piece sits before throwing it,
 * and the return to the pool puts it back there, so the next explosion starts from the same
 * arrangement. IsActive tells the owner when the last piece and the last trail particle are gone.
 */
#include "game/combat/effects/ExplosionDebris.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Renderer.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/presentation/rendering/PerformanceManager.h"

namespace explosion_debris {
namespace {

constexpr float kImpulse = 8;                // newton seconds
constexpr float kTorque = 10;                // newton metre seconds
constexpr float kShortestDirection = 0.01f;  // metres
constexpr float kDissolveTime = 1.25f;       // seconds
// Below the 0 at which dissolving begins; set at each throw to undo the dissolve of the previous
// use.
constexpr float kSolid = -0.5f;
constexpr int kFirstTrailFrame = 3;  // by then the piece has left the blast

float GiveOrTakeAQuarter() { return SharedRandom::Range(0.75f, 1.25f); }

void SetDissolved(Renderer* renderer, float amount) {
    if (renderer) renderer->values.SetFloat("_DissolveAmount", amount);
}

}  // namespace
}  // namespace explosion_debris

void ExplosionDebrisElement::Describe(Fields<ExplosionDebrisElement>& f) {
    FIELD(m_object);
    FIELD(m_forceScale);
    FIELD(m_spinScale);
    FIELD(m_extraLift);
    FIELD(m_lifeTime);
}

void ExplosionDebris::Describe(Fields<ExplosionDebris>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_Debris);
}

void ExplosionDebris::OnAllocFromPool() {
    m_DebrisState.clear();
    for (const ExplosionDebrisElement& element : m_Debris) {
        SceneObject* object = element.m_object;
        if (!object) continue;
        // The pose is recorded before the throw, as OnReturnToPool restores it. The trail is
        // sought among hidden objects too, because StepTrail is what switches it on.
        m_DebrisState.push_back({element, object->Get<Renderer>(), object->GetBelow<ParticleEmitter>(Hidden::Include),
                                 object->Get<RigidBody>(), 0, object->LocalPosition(), object->LocalRotation(),
                                 object->LocalScale()});
        object->SetLayer(LayerHelper::GetCorpseLayer());
        // A piece without a rigid body stays put with a time to live of 0, so the first frame
        // shows it fully dissolved.
        if (m_DebrisState.back().m_rigidBody) Throw(m_DebrisState.back());
    }
    m_frameCount = 0;
    // Set here already, so that an owner asking before the first OnFrame does not take the debris
    // for finished.
    m_activeElements = true;
}

void ExplosionDebris::Throw(ExplosionDebrisElementState& piece) const {
    using namespace explosion_debris;
    Vec3 direction = piece.m_object->DirectionToWorld(piece.m_initialPos);
    // A piece at the very centre has no usable direction; normalising a near-zero vector would
    // give a wild or invalid one. It then goes mainly where lift and added velocity send it.
    if (glm::length(direction) >= kShortestDirection) direction = glm::normalize(direction);
    // Added after normalising, so lift also strengthens the throw: a level direction with a lift
    // of 0.5 has a length of about 1.12.
    direction += Math::kUp * piece.m_extraLift + m_customAdditionalDebrisVelocity;
    const Vec3 twist{SharedRandom::Range(-1.f, 1.f), SharedRandom::Range(-1.f, 1.f), SharedRandom::Range(-1.f, 1.f)};

    RigidBody& body = *piece.m_rigidBody;
    body.SetInterpolated(PerformanceManager::GetPhysicsInterpolationMode());
    // A kinematic body does not respond to impulses, so this comes before them. Clearing both
    // velocities drops what is left of the last flight.
    body.SetKinematic(false);
    body.SetVelocity({});
    body.SetAngularVelocity({});
    body.AddImpulse(direction * kImpulse * piece.m_forceScale * GiveOrTakeAQuarter());
    body.AddTorqueImpulse(twist * kTorque * piece.m_spinScale);
    piece.m_timeToLive = piece.m_lifeTime * GiveOrTakeAQuarter();
    SetDissolved(piece.m_renderer, kSolid);
}

void ExplosionDebris::OnFrame(float dt) {
    using namespace explosion_debris;
    m_activeElements = false;
    ++m_frameCount;
    for (ExplosionDebrisElementState& piece : m_DebrisState) {
        piece.m_timeToLive = std::max(0.f, piece.m_timeToLive - dt);
        const bool dissolving = piece.m_timeToLive < kDissolveTime;
        // Rises from 0 to 1 over the last 1.25 seconds: with 0.5 left it is 1 - 0.5 / 1.25 = 0.6.
        if (dissolving) SetDissolved(piece.m_renderer, 1 - piece.m_timeToLive / kDissolveTime);
        if (piece.m_particles) StepTrail(*piece.m_particles, dissolving);
        // A trail's particles may outlive the piece, and they keep the whole explosion active
        // until they fade.
        m_activeElements |= piece.m_timeToLive > 0 || (piece.m_particles && piece.m_particles->ParticleCount() > 0);
    }
}

void ExplosionDebris::StepTrail(ParticleEmitter& trail, bool dissolving) const {
    // The count is raised before this call, so the first frame is 1. The trail plays from then on
    // but emits nothing until frame 3, and stops emitting once its piece dissolves.
    if (m_frameCount == 1) {
        trail.Object().SetActive(true);
        trail.Play();
    }
    trail.emitting = m_frameCount >= explosion_debris::kFirstTrailFrame && !dissolving;
}

void ExplosionDebris::OnReturnToPool() {
    for (const ExplosionDebrisElementState& piece : m_DebrisState) {
        if (!piece.m_object) continue;
        // Kinematic first, so that physics no longer moves the piece after it is put back.
        if (piece.m_rigidBody) piece.m_rigidBody->SetKinematic(true);
        piece.m_object->SetLocalPosition(piece.m_initialPos);
        piece.m_object->SetLocalRotation(piece.m_initialRot);
        piece.m_object->SetLocalScale(piece.m_initialScale);
        if (!piece.m_particles) continue;
        piece.m_particles->Stop();
        piece.m_particles->Clear();
    }
    // Holds for one use only; the next explosion starts without it unless it is set again.
    m_customAdditionalDebrisVelocity = {};
}
