#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Curve.h"
#include "game/combat/AttackableObjectReference.h"
#include "game/combat/shots/Projectile.h"

class ParticleEmitter;
class SoundClip;
class SoundSource;
class TubeTrail;

// A shot that leaves in one direction and then turns towards a unit.
struct GuidedShot {
    Vec3 vFrom;
    Vec3 vDir;
    FactionType sourceFaction = FactionType::Ulvek;
    int iNPCAttackID = 0;
};

// The base of the projectiles that steer. Their speed-up and their last turns are by the frame.
class MissileBase : public Projectile {
public:
    enum class EPathType { Curved, Straight, CurvedChaotic };  // only a homing missile weaves
    friend ENUM_NAMES(EPathType, Curved, Straight, CurvedChaotic);

    static void Describe(Fields<MissileBase>& f);

    using Projectile::Launch;
    // Without a valid target it goes straight back to its pool.
    virtual void Launch(AttackableObject& parent, const AttackableRef& target, const GuidedShot& shot);
    void SetVisible(bool enable);

    void OnReturnToPool() override;

    float BaseSpeed = 10;    // metres per second, at launch
    float Acceleration = 0;  // added to that in every frame
    EPathType PathType = EPathType::Curved;
    Ref<ParticleEmitter> SmokeParticles;
    Ref<Renderer> MainRenderer;
    std::string ZRAudioID;                                  // at launch
    std::vector<std::shared_ptr<SoundClip>> m_TrailSounds;  // one plays on the SoundSource beside it

protected:
    void OnDeath() override { SetVisible(false); }
    void TakeOff(Vec3 vFrom, Vec3 vDir);
    Vec3 Turned(Vec3 wanted, float dt) const;  // the direction after that time
    void TurnTowards(Vec3 wanted, float dt);
    Vec3 Advance(float dt);  // where it will be
    const std::shared_ptr<SoundClip>& RandomTrailSound() const;

    struct Course {
        AttackableRef target;
        Vec3 localTargetPoint;
        Vec3 targetPos;
        float speed = 0;
        float spin = 0;  // degrees
        Vec3 weaveSide;
    } m_course;
    Ref<SoundSource> m_AudioSrc;
};

// Curves towards the point where its target was at launch, rolling as it goes, and never turns back.
class ProjectileMissile : public MissileBase {
public:
    static constexpr float k_fFlightTimeBeforeDespawn = 3;  // seconds, both
    static constexpr float k_fTimeBeforeDespawn = 0.2f;

    static void Describe(Fields<ProjectileMissile>& f);

    using MissileBase::Launch;
    void Launch(AttackableObject& parent, const Shot& shot) override;

    void OnFrame(float dt) override;

    float SpinRate = 700;  // degrees per second

protected:
    virtual void UpdateDeathState(float dt) { WaitToReturn(dt, k_fTimeBeforeDespawn); }

private:
    HitRules GetHitRules() const override { return {.buzzesForPlayer = true}; }
    void Fly(float dt);
};

// Follows its target while that lives, through scenery, and may weave at first. It is always launched at a target.
class ProjectileHomingMissile : public MissileBase {
public:
    static constexpr float k_fFlightTimeBeforeDespawn = 5;  // seconds, both
    static constexpr float k_fTimeBeforeDespawn = 2;
    static constexpr float k_maxTurnLerpAtCloseProximity = 0.5f;

    static void Describe(Fields<ProjectileHomingMissile>& f);

    using MissileBase::Launch;
    void Launch(AttackableObject& parent, const AttackableRef& target, const GuidedShot& shot) override;

    void OnFrame(float dt) override;

    Curve m_ChaoticCurve;  // how far it weaves, read from 1 at launch down to 0

private:
    HitRules GetHitRules() const override {
        return {.buzzesForPlayer = true, .buzzesWhenBlocked = false, .passesParent = true, .passesScenery = true};
    }
    void Fly(float dt);
    void Steer(const AttackableObject& target, float dt);
};

// The two missiles with a tube of smoke. Their own object stays where they were launched, and the child that files
// name as m_tubeFrontTransform flies.
class TubeProjectile final : public ProjectileMissile {
public:
    static void Describe(Fields<TubeProjectile>& f);

    void Launch(AttackableObject& parent, const Shot& shot) override;
    void Launch(AttackableObject& parent, const AttackableRef& target, const GuidedShot& shot) override;

    Ref<TubeTrail> m_tubeTrail;
    float m_timeBeforeDespawn = 1.2f;  // seconds for which it is still seen after its death

private:
    void UpdateDeathState(float dt) override { WaitToReturn(dt, m_timeBeforeDespawn); }
    void OnDeath() override {}
};

class TubeHomingMissile final : public ProjectileHomingMissile {
public:
    static void Describe(Fields<TubeHomingMissile>& f);

    using ProjectileHomingMissile::Launch;
    void Launch(AttackableObject& parent, const AttackableRef& target, const GuidedShot& shot) override;

    Ref<TubeTrail> m_tubeTrail;
};
