#include "game/combat/shots/Missiles.h"

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Renderer.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/shots/TubeTrail.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"

namespace missiles {
namespace {

// Turn rates: the share of the way to the wanted direction, per second.
constexpr float kTightTurn = 20;
constexpr float kWideTurn = 4;
constexpr float kWideTurnRange = 20;         // metres over the ground from which a curved path turns widely
constexpr float kFarAhead = 1000;            // metres
constexpr float kTimeToTurnBack = 1 / 30.f;  // seconds in which one that has passed its point would swing round to it
constexpr float kCloseRange = 5;             // metres within which a homing missile swings round by the frame
constexpr float kWeaveTime = 1.07f;          // seconds
constexpr float kTrailSoundRange = 200;      // metres

}  // namespace
}  // namespace missiles

void MissileBase::Describe(Fields<MissileBase>& f) {
    f.Base<Projectile>();
    FIELD(BaseSpeed);
    FIELD(Acceleration);
    FIELD(PathType);
    FIELD(SmokeParticles);
    FIELD(MainRenderer);
    FIELD(ZRAudioID);
    FIELD(m_TrailSounds);
}

void MissileBase::Launch(AttackableObject& parent, const AttackableRef& target, const GuidedShot& shot) {
    const AttackableObject* unit = UnitOf(target);
    if (!unit) return ZRPoolManager::ReturnToPool(Object());
    Projectile::Launch(parent, {.sourceFaction = shot.sourceFaction, .iNPCAttackID = shot.iNPCAttackID});
    TakeOff(shot.vFrom, shot.vDir);
    m_course.target = target;
    m_course.localTargetPoint = unit->GetLocalTargetPoint();
    m_course.targetPos = unit->Object().PointToWorld(m_course.localTargetPoint);

    ZRAudio::Play(ZRAudioID, shot.vFrom);
    m_AudioSrc = Object().Get<SoundSource>();
    if (!m_AudioSrc || m_TrailSounds.empty()) return;
    m_AudioSrc->SetClip(RandomTrailSound());
    m_AudioSrc->Play();
}

void MissileBase::TakeOff(Vec3 vFrom, Vec3 vDir) {
    Begin(vFrom, vDir);
    m_course = {.speed = BaseSpeed};
    SetVisible(true);
}

const std::shared_ptr<SoundClip>& MissileBase::RandomTrailSound() const {
    return m_TrailSounds[SharedRandom::Range(0, static_cast<int>(m_TrailSounds.size()))];
}

Vec3 MissileBase::Turned(Vec3 wanted, float dt) const {
    using namespace missiles;
    const Vec3 way = m_course.targetPos - MovingPart().Position();
    const float far = PathType == EPathType::Straight ? 0 : glm::length(Vec2(way.x, way.z)) / kWideTurnRange;
    return Math::Normalized(Math::Lerp(m_flight.direction, wanted, dt * Math::Lerp(kTightTurn, kWideTurn, far)));
}

void MissileBase::TurnTowards(Vec3 wanted, float dt) { m_flight.direction = Turned(wanted, dt); }

Vec3 MissileBase::Advance(float dt) {
    m_course.speed += Acceleration;
    return MovingPart().Position() + m_flight.direction * (m_course.speed * dt);
}

void MissileBase::SetVisible(bool enable) {
    Effects::SetPlaying({&SmokeParticles, 1}, enable);
    if (MainRenderer) MainRenderer->SetEnabled(enable);
}

void MissileBase::OnReturnToPool() {
    Projectile::OnReturnToPool();
    Effects::StopAndClear({&SmokeParticles, 1});
    m_course = {};
}

void ProjectileMissile::Describe(Fields<ProjectileMissile>& f) {
    f.Base<MissileBase>();
    FIELD(SpinRate);
}

void ProjectileMissile::Launch(AttackableObject& parent, const Shot& shot) {
    Projectile::Launch(parent, shot);
    TakeOff(shot.vFrom, Math::Normalized(shot.vAt - shot.vFrom));
    m_course.targetPos = shot.vAt;
    if (m_AudioSrc && !m_TrailSounds.empty())
        ZRAudio::Play(RandomTrailSound(), shot.vFrom, 1, missiles::kTrailSoundRange, /*bBypassEffects=*/false);
}

void ProjectileMissile::OnFrame(float dt) {
    if (dt == 0) return;  // or it would gather speed while the game stands still
    switch (m_flight.state) {
    case EState::Active: return Fly(dt);
    case EState::Dead: return UpdateDeathState(dt);
    }
}

void ProjectileMissile::Fly(float dt) {
    const Vec3 toPoint = Math::Normalized(m_course.targetPos - MovingPart().Position());
    const Vec3 soon = Turned(toPoint, std::max(dt, missiles::kTimeToTurnBack));
    if (glm::dot(m_flight.direction, soon) > 0)
        TurnTowards(toPoint, dt);
    else  // it has passed its point
        m_course.targetPos += Math::Normalized(m_flight.direction) * missiles::kFarAhead;

    const Vec3 next = Advance(dt);
    if (CheckStep(next)) return;
    const Quat roll = Math::AngleAxis(m_course.spin, Math::kForward);
    MovingPart().SetPlace(next, Math::LookRotation(m_flight.direction) * roll);
    m_course.spin += dt * SpinRate;
    Age(dt, MainRenderer, k_fFlightTimeBeforeDespawn);
}

void ProjectileHomingMissile::Describe(Fields<ProjectileHomingMissile>& f) {
    f.Base<MissileBase>();
    FIELD(m_ChaoticCurve);
}

void ProjectileHomingMissile::Launch(AttackableObject& parent, const AttackableRef& target, const GuidedShot& shot) {
    MissileBase::Launch(parent, target, shot);
    if (m_flight.state != EState::Active) return;
    const Vec3 way = m_course.targetPos - shot.vFrom;
    m_course.weaveSide = Math::Normalized(Vec3(way.z, 0, -way.x)) * SharedRandom::Range(-1.f, 1.f);
}

void ProjectileHomingMissile::OnFrame(float dt) {
    if (!UnitOf(m_course.target)) m_course.target = nullptr;  // for good: the unit may come back as another
    if (dt == 0) return;                                      // or it would gather speed while the game stands still
    switch (m_flight.state) {
    case EState::Active: return Fly(dt);
    case EState::Dead: return WaitToReturn(dt, k_fTimeBeforeDespawn);
    }
}

void ProjectileHomingMissile::Fly(float dt) {
    if (const AttackableObject* target = UnitOf(m_course.target)) {
        Steer(*target, dt);
    } else {
        m_flight.direction = Math::Normalized(m_flight.direction);  // it may never have steered
    }
    const Vec3 next = Advance(dt);
    if (CheckStep(next)) return;
    MovingPart().SetPlace(next, Math::LookRotation(m_flight.direction));
    Age(dt, MainRenderer, k_fFlightTimeBeforeDespawn);
}

void ProjectileHomingMissile::Steer(const AttackableObject& target, float dt) {
    using namespace missiles;
    m_course.targetPos = target.Object().PointToWorld(m_course.localTargetPoint);
    const Vec3 way = m_course.targetPos - MovingPart().Position();
    const Vec3 toTarget = Math::Normalized(way);
    if (const float distance = glm::length(way); distance < kCloseRange) {
        const float share = std::min(distance / kCloseRange, k_maxTurnLerpAtCloseProximity);
        m_flight.direction = Math::Slerp(m_flight.direction, toTarget, share);
        return;
    }

    const float timeAlive = m_flight.despawnTimer + dt;
    const bool weaves = PathType == EPathType::CurvedChaotic && timeAlive < kWeaveTime;
    const float weave = weaves ? m_ChaoticCurve.Evaluate(Math::Clamp01(kWeaveTime - timeAlive / kWeaveTime)) : 0;
    TurnTowards(toTarget + (Math::kUp + m_course.weaveSide) * weave, dt);
}

void TubeProjectile::Describe(Fields<TubeProjectile>& f) {
    f.Base<ProjectileMissile>();
    FIELD(m_tubeTrail);
    f.Field("m_tubeFrontTransform", &TubeProjectile::m_projectileTransform);
    FIELD(m_timeBeforeDespawn);
}

void TubeProjectile::Launch(AttackableObject& parent, const Shot& shot) {
    Object().SetPosition(shot.vFrom);
    ProjectileMissile::Launch(parent, shot);
    if (m_tubeTrail) m_tubeTrail->ClearMesh();
}

void TubeProjectile::Launch(AttackableObject& parent, const AttackableRef& target, const GuidedShot& shot) {
    Object().SetPosition(shot.vFrom);
    ProjectileMissile::Launch(parent, target, shot);
    if (m_tubeTrail) m_tubeTrail->ClearMesh();
}

void TubeHomingMissile::Describe(Fields<TubeHomingMissile>& f) {
    f.Base<ProjectileHomingMissile>();
    FIELD(m_tubeTrail);
    f.Field("m_tubeFrontTransform", &TubeHomingMissile::m_projectileTransform);
}

void TubeHomingMissile::Launch(AttackableObject& parent, const AttackableRef& target, const GuidedShot& shot) {
    Object().SetPosition(shot.vFrom);
    ProjectileHomingMissile::Launch(parent, target, shot);
    if (m_tubeTrail) m_tubeTrail->ClearMesh();
}
