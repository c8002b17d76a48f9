#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

class AttackableObject;
class AttackableObjectReference;
class BulletDef;
class HUDThreatIndicator;
class MuzzleFlash;
class Projectile;
class ProjectileLaser;
enum class FactionType;

// A muzzle.
struct ShotLaunchData {
    static void Describe(Fields<ShotLaunchData>& f);

    Ref<SceneObject> LaunchTransform;
    Ref<::MuzzleFlash> MuzzleFlash;  // may be missing
};

// The gun of every unit but the player's walker. Its owner asks CanFire and then calls Fire; it warns the player if the
// burst can be blocked, fires it from its muzzles in turn, and cools down.
class NPCWeapon final : public Component {
public:
    enum class EState { Ready, Cooldown, ThreatIndicator, Firing };

    static constexpr float k_snapToGroundDist = 0.5f;  // metres above the ground

    static void Describe(Fields<NPCWeapon>& f);
    static int TakeAttackID();  // by which the shield knows the shots of one burst; never 0
    static Vec3 GetTargetPointOnPlayer();

    void Init(AttackableObject* owner);
    bool CanFire(const std::shared_ptr<AttackableObjectReference>& target, Vec3 localAimPoint);
    void Fire();  // nothing if the last CanFire refused
    void ResetCooldown() { m_life.cooldownTimer = 0; }
    void StopFiringContinuousBeam();

    bool IsReady() const { return m_life.state == EState::Ready; }
    bool IsActive() const { return IsThreatIndicatorActive() || m_life.state == EState::Firing; }
    bool IsThreatIndicatorActive() const { return m_life.state == EState::ThreatIndicator; }
    float WarningSeconds() const { return ThreatIndicatorSpeed > 0 ? 1 / ThreatIndicatorSpeed : 0; }
    float GetThreatIndicatorDuration() const { return m_life.threatDuration; }  // 0 if this attack has no warning
    HUDThreatIndicator* GetThreatIndicator() const { return m_life.indicator; }
    int GetNPCAttackID() const { return m_life.attackID; }

    void OnCreated() override;
    void OnDisabled() override;
    void OnFrame(float dt) override;

    Signal<> OnShoot;
    Signal<> OnBurstFired;
    Signal<Projectile&> OnProjectileShot;

    std::shared_ptr<BulletDef> BulletDefinition;  // holds over the projectile
    Ref<SceneObject> ProjectileTemplate;
    std::vector<ShotLaunchData> ShotLaunchDataList;  // without one it fires from its own place
    bool DualLinked = false;                         // its muzzles fire parallel
    int ShotsPerBurst = 0;
    float DelayBetweenShots = 0;  // seconds
    float CooldownMin = 0;        // seconds
    float CooldownMax = 0;        // seconds
    float CooldownScaleBeforeFirstShot = 0;
    float InaccuracyConeAngle = 0;  // degrees across
    bool CheckLOSFirst = false;     // it holds its fire while scenery is in the way
    bool m_bSnapToGround = false;   // the shots skim the ground
    LayerMask m_snapToGroundRaycastLayerMask;
    bool UseThreatIndicator = false;
    float ThreatIndicatorSpeed = 1;  // the warning lasts 1 / this seconds
    std::string ThreatAudioID;
    std::string ShotAudioID;
    bool OneSoundPerBurst = false;

private:
    struct Life {
        EState state = EState::Ready;
        float cooldownTimer = 0;  // seconds, as are the other timers
        float shotTimer = 0;
        float threatTimer = 0;
        float threatDuration = 0;
        int shotsFired = 0;  // of this burst
        size_t launchIndex = 0;
        int attackID = 0;
        bool canFire = false;
        bool hasShot = false;  // until then a ready weapon takes no steps
        std::shared_ptr<AttackableObjectReference> target;
        Vec3 localAimPoint;
        Vec3 aimPoint;  // in the world; kept when the target is gone
        Quat inaccuracy;
        Ref<ProjectileLaser> beam;
        Ref<HUDThreatIndicator> indicator;
    };
    struct Trajectory {
        Vec3 from, at;
        float heightAboveGround = 0;
    };

    void BeginWarning();
    void BeginFiring();
    void UpdateWarning(float dt);
    void UpdateFiring(float dt);
    void EndBurst();
    void UpdateIndicator();
    void ReleaseIndicator();
    void FireShot();
    Trajectory AimShot(Vec3 from);
    void LaunchProjectile(Trajectory& shot, SceneObject& muzzle, bool applyDamageModifier);
    void RefreshAimPoint();
    AttackableObject* Target() const;
    bool CanOwnerAttack() const;
    SceneObject& Muzzle(size_t index) const;
    Vec3 MiddleOfMuzzles() const;
    float GroundHeightUnder(Vec3 point) const;

    Ref<AttackableObject> m_ParentAttackable;
    FactionType m_sourceFaction{};
    Life m_life;
};
