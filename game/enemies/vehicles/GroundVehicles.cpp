/*
 * Adds their own behaviour to three ground vehicles. The mortar tank notes each shot of its main
 * weapon and plays the recoil over the following frames; the motorbike feeds its Animator and
 * passes its fork to and fro between steering and gunner; the war buggy throws off its front
 * wheels when killed. The shared work of spawning, exploding and pooling stays in the base class,
 * which each override calls as well.
 */
#include "game/enemies/vehicles/GroundVehicles.h"

#include "engine/animation/Animator.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/RigidBody.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/effects/Effects.h"
#include "game/enemies/BehaviourHandlerTurretAttack.h"
#include "game/enemies/BehaviourHandlerWaypointTiltMovement.h"
#include "game/enemies/NPCWeapon.h"

namespace ground_vehicles {

constexpr int kWheeliePercent = 34;
constexpr float kPullingAwayFrom = 0.6f;  // of its speed
constexpr float kPullingAwayBelow = 10;   // metres per second
constexpr float kForkReturn = 1;          // degrees per frame
constexpr float kNearlyStraight = 2;      // degrees

}  // namespace ground_vehicles

void AttackableMortarTank::Describe(Fields<AttackableMortarTank>& f) {
    f.Base<AttackableGroundVehicle>();
    FIELD(m_mainNPCWeapon);
    FIELD(m_canonTransform);
    FIELD(m_shotMoveAnimCurve);
    FIELD(m_canonShotMoveAnimCurve);
    FIELD(m_ShotMoveAnimDuration);
}

void AttackableMortarTank::Init(bool forceReinitMaterials) {
    AttackableGroundVehicle::Init(forceReinitMaterials);
    // The event only records where the recoil starts. OnFrame does the moving.
    if (m_mainNPCWeapon) m_shot = m_mainNPCWeapon->OnShoot.Listen([this] { OnShotFired(); });
    EndRecoil();
    LowerCannon();
}

void AttackableMortarTank::OnReturnToPool() {
    // A tank taken back in the middle of a recoil has its movement switched off; this switches it
    // on again.
    EndRecoil();
    LowerCannon();
    AttackableGroundVehicle::OnReturnToPool();
}

void AttackableMortarTank::OnShotFired() {
    // Both places are in the world and stay fixed for the whole recoil, since OnFrame reckons each
    // offset from them and not from the frame before.
    m_recoil =
        Recoil{.hullStart = GetPosition(), .cannonStart = m_canonTransform ? m_canonTransform->Position() : Vec3()};
}

void AttackableMortarTank::OnFrame(float dt) {
    AttackableGroundVehicle::OnFrame(dt);
    if (IsDead() || !m_recoil) return;

    m_recoil->timer += dt;
    // Otherwise the path would pull the hull away while the recoil holds it to hullStart.
    EnableMovement(false);
    // 0.2 seconds into a recoil of 0.5 the share is 0.4. A duration of 0 gives 1 at once, without
    // dividing.
    const float share = m_recoil->timer < m_ShotMoveAnimDuration ? m_recoil->timer / m_ShotMoveAnimDuration : 1;
    Object().SetPosition(m_recoil->hullStart - Object().Forward() * m_shotMoveAnimCurve.Evaluate(share));
    if (m_canonTransform)
        m_canonTransform->SetPosition(m_recoil->cannonStart -
                                      m_canonTransform->Forward() * m_canonShotMoveAnimCurve.Evaluate(share));
    if (share >= 1) EndRecoil();
}

void AttackableMortarTank::EndRecoil() {
    m_recoil.reset();
    EnableMovement(true);
}

void AttackableMortarTank::LowerCannon() const {
    if (!m_canonTransform) return;
    m_canonTransform->SetLocalPosition({});
    // Levels the mount that holds the cannon. When the cannon sits directly on the tank there is
    // no mount, and the tank's own rotation must stay.
    if (m_canonTransform->Parent() != &Object()) m_canonTransform->Parent()->SetLocalRotation({});
}

void AttackableMotorbike::Describe(Fields<AttackableMotorbike>& f) {
    f.Base<AttackableGroundVehicle>();
    FIELD(m_tiltMovementBehaviour);
    FIELD(m_turretAttackBehaviour);
    FIELD(m_ForceWheelie);
}

void AttackableMotorbike::Init(bool forceReinitMaterials) {
    AttackableGroundVehicle::Init(forceReinitMaterials);
    m_animator = Object().Get<Animator>();
}

void AttackableMotorbike::OnFrame(float dt) {
    AttackableGroundVehicle::OnFrame(dt);
    if (!IsOnTheField() || !m_tiltMovementBehaviour) return;
    if (m_animator) Animate(*m_tiltMovementBehaviour);
    if (m_turretAttackBehaviour) ShareFork(*m_tiltMovementBehaviour);
}

void AttackableMotorbike::Animate(const BehaviourHandlerWaypointTiltMovement& ride) {
    m_animator->SetFloat("Speed", ride.Speed());
    m_animator->SetBool("SpeedingUp", ride.IsSpeedingUp());
    m_animator->SetFloat("Direction", -ride.TurnDirection());
    if (ride.CurrentSpeedMultiplier() != 0) return;
    // Drawn at the first stop and kept, so a bike that does it once does it after every stop.
    // m_ForceWheelie overrides the draw.
    if (!m_wheelie) m_wheelie = SharedRandom::Range(0, 100) < ground_vehicles::kWheeliePercent || m_ForceWheelie;
    m_animator->SetBool("Wheelie", *m_wheelie);  // at every stop, since an Animator forgets it in the pool
}

void AttackableMotorbike::ShareFork(BehaviourHandlerWaypointTiltMovement& ride) const {
    using namespace ground_vehicles;
    BehaviourHandlerTurretAttack& gunner = *m_turretAttackBehaviour;
    // A reference, so the angle that UpdateForkLocalAngle stores is the one that runs out at the
    // end of this method.
    Vec3& extra = ride.AdditionalForkRotation;
    const float pace = ride.CurrentSpeedMultiplier();

    // The gunner takes the fork only at a standstill, with a weapon active and the last extra
    // angle used up. ForkRotationEnabled tells whose it is, so each change of hands happens once.
    if (pace == 0 && extra.y == 0 && gunner.WeaponActive() && ride.ForkRotationEnabled()) {
        UpdateForkLocalAngle(ride);
        gunner.SetTrackingRate(1);
        ride.SetForkRotationEnabled(false);
    }
    // Steering takes it back while the bike is still slow but gathering pace, for instance at a
    // multiplier of 0.7 and 6 metres per second.
    if (pace >= kPullingAwayFrom && ride.Speed() < kPullingAwayBelow && !ride.ForkRotationEnabled()) {
        gunner.SetTrackingRate(0);
        ride.SetForkRotationEnabled(true);
        // Starts from where the gunner left the mount, so the fork turns back gradually and does
        // not jump.
        UpdateForkLocalAngle(ride);
    }

    // An angle of 30 degrees needs 28 frames to come down to 2, and the next one clears all three
    // axes.
    if (std::abs(extra.y) > kNearlyStraight) {
        extra.y = Math::MoveTowards(extra.y, 0, kForkReturn);
    } else {
        extra = {};
    }
}

void AttackableMotorbike::UpdateForkLocalAngle(BehaviourHandlerWaypointTiltMovement& ride) const {
    const SceneObject* mount = m_turretAttackBehaviour->YRotNode;
    if (!mount) return;
    ride.AdditionalForkRotation = mount->LocalEuler();
    // Makes the angle signed, so that 350 degrees becomes -10 and runs out the short way.
    ride.AdditionalForkRotation.y = Math::DeltaAngle(0, ride.AdditionalForkRotation.y);
}

void AttackableWarBuggy::Describe(Fields<AttackableWarBuggy>& f) {
    f.Base<AttackableGroundVehicle>();
    FIELD(m_wheelTemplate);
    FIELD(m_frontWheelLeft);
    FIELD(m_frontWheelRight);
    FIELD(m_ExplosionForceMultiplier);
    FIELD(m_explosionRandomMinFactor);
    FIELD(m_explosionRandomMaxFactor);
}

void AttackableWarBuggy::Init(bool forceReinitMaterials) {
    // First, so that their renderers are among those that the unit finds.
    for (SceneObject* wheel : {m_frontWheelLeft.Get(), m_frontWheelRight.Get()})
        if (wheel) wheel->SetActive(true);
    AttackableGroundVehicle::Init(forceReinitMaterials);
}

void AttackableWarBuggy::OnKilled(const AttackInfo* attack) {
    const float damage = attack ? attack->Damage : 0;  // the blast may change the attack
    AttackableGroundVehicle::OnKilled(attack);
    const float luck = SharedRandom::Range(m_explosionRandomMinFactor, m_explosionRandomMaxFactor);
    // One draw serves both wheels, so they fly apart equally hard. With luck 1, a multiplier of 2
    // and 50 damage each gets 100; without an attack they come off but are not pushed.
    const Vec3 force = Object().Right() * (luck * m_ExplosionForceMultiplier * damage);
    ThrowWheel(m_frontWheelLeft, -force);
    ThrowWheel(m_frontWheelRight, force);
}

void AttackableWarBuggy::ThrowWheel(SceneObject* wheel, Vec3 force) const {
    if (!wheel) return;
    // The wheel itself is only hidden, and a loose copy takes its place, so Init can show it again
    // for the next life.
    const SceneObject* loose = Effects::Spawn(m_wheelTemplate, wheel->Position(), wheel->Rotation());
    wheel->SetActive(false);
    if (auto* body = loose ? loose->Get<RigidBody>() : nullptr) body->AddForce(force);
}
