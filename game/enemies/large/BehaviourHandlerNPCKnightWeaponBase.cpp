/*
 * Plays the effects of a knight's weapon and turns the upper body toward what it shoots at. Setup
 * stores the effects and listens to the weapon's signals, which later set off glow, recoil and
 * shell ejection. OnFrame works out yaw and pitch, gives part of the yaw to the animator and keeps
 * the rest as a rotation. OnLateFrame lays that rotation over the current pose, so it relies on
 * OnFrame having run first. Only a handler with m_drivingBodyOrientation set turns the body, and
 * it can borrow a second handler's target.
 */
#include "game/enemies/large/BehaviourHandlerNPCKnightWeaponBase.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackableObject.h"
#include "game/enemies/NPCWeapon.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/WaypointCommand.h"
#include "game/player/effects/GunBarrelHeatGlow.h"
#include "game/player/effects/GunBarrelRecoil.h"
#include "game/player/effects/ShellEjector.h"

namespace knight_weapon {

// Multiplied by dt and applied to the angle still left, so the turn slows near its goal: with
// frames of 0.02 s, 3 closes 6% of the gap each time.
constexpr float kTrackingRate = 3;      // share of the turn, per second
constexpr float kCentringRate = 2.25f;  // share of the turn, per second

}  // namespace knight_weapon

void BehaviourHandlerNPCKnightWeaponBase::Describe(Fields<BehaviourHandlerNPCKnightWeaponBase>& f) {
    f.Base<BehaviourHandlerAttack>();
    FIELD(m_drivingBodyOrientation);
    FIELD(m_UpperBody);
    FIELD(m_otherTargettingBH);
    FIELD(m_cancelShootingOnEnteringMelee);
}

void BehaviourHandlerNPCKnightWeaponBase::UnInit() {
    BehaviourHandlerAttack::UnInit();
    // Assigning through this base clears just the run-time aiming state; the described fields and
    // the listeners stay as they are.
    static_cast<KnightWeaponLife&>(*this) = {};
}

void BehaviourHandlerNPCKnightWeaponBase::SetupBase(GunBarrelHeatGlow* heatGlow) {
    m_HeatGlow = heatGlow;
    // The weapon must be assigned before this, or nothing is listened to. The lambdas call virtual
    // methods, so a cannon or gun answers with its own override.
    if (!Weapon) return;
    m_shot = Weapon->OnShoot.Listen([this] { OnShotFired(); });
    m_burst = Weapon->OnBurstFired.Listen([this] { OnBurstFinished(); });
}

void BehaviourHandlerNPCKnightWeaponBase::OnShotFired() {
    if (m_HeatGlow) m_HeatGlow->Trigger();
}

void BehaviourHandlerNPCKnightWeaponBase::OnEnteredMelee() {
    // Goes through the same command handling as a path command for this weapon type.
    if (m_cancelShootingOnEnteringMelee) ProcessCommand({GetEWPCommandForWeaponType(WeaponType), 0});
}

bool BehaviourHandlerNPCKnightWeaponBase::IsLookingAtTarget(AttackableRef& target) const {
    const bool looking = m_bWeaponActive || (Weapon && !Weapon->IsReady());
    // Overwritten in both cases, and it can be empty although the result is true.
    target = looking ? m_TargetObjRef : nullptr;
    return looking;
}

void BehaviourHandlerNPCKnightWeaponBase::OnFrame(float dt) {
    BehaviourHandlerAttack::OnFrame(dt);
    m_updatedThisFrame = Game::GetInstance() && Game::GetInstance()->IsInActiveState();
    if (m_drivingBodyOrientation) AimUpperBody(dt);
}

void BehaviourHandlerNPCKnightWeaponBase::AimUpperBody(float dt) {
    using namespace knight_weapon;
    AttackableRef own, other;
    const bool looksItself = IsLookingAtTarget(own);
    const bool otherLooks = m_otherTargettingBH && m_otherTargettingBH->IsLookingAtTarget(other);

    // When neither handler is looking, these zeros bring the body back to centre at the full
    // centring rate.
    float yaw = 0, pitch = 0, rate = kCentringRate;
    if (looksItself || otherLooks) {
        Vec3 aim = Object().Forward();
        // Its own target wins; the other handler's is used when there is none.
        if (const AttackableObject* target = UnitOf(own ? own : other)) {
            aim = target->GetPosition() - Object().Position() - Math::kUp * c_fHeadHeight;
            // Grows by 1 per second with a target, up to 1, and keeps its value until UnInit.
            // After 0.4 s of aiming, a lost target is centred at 2.25 * 0.4 = 0.9.
            m_fAutoCenterBodyRate = std::min(1.f, m_fAutoCenterBodyRate + dt);
            rate = kTrackingRate;
        } else {
            rate *= m_fAutoCenterBodyRate;
        }
        yaw = Math::Clamp(ZRMath::XZAngleBetweenVectors(aim, Object().Forward()), -c_fUpperBodyYRotLimit,
                          c_fUpperBodyYRotLimit);
        pitch = Math::Clamp(-std::atan(Math::Normalized(aim).y) * Math::kDegreesPerRadian, -c_fUpperBodyXRotLimit,
                            c_fUpperBodyXRotLimit);
    }
    m_fUpperBodyLocalYRot = Math::Lerp(m_fUpperBodyLocalYRot, yaw, rate * dt);
    m_fUpperBodyLocalXRot = Math::Lerp(m_fUpperBodyLocalXRot, pitch, rate * dt);

    // The yaw is shared out: at 60 degrees look is 0.5, which is 45 degrees for the animation and
    // 0.5 * (120 - 90) = 15 for the code.
    const float look = m_fUpperBodyLocalYRot / c_fUpperBodyYRotLimit;
    if (m_Animator) m_Animator->SetFloat("LookDirection", look);
    m_CodeDrivenUpperBodyRotation =
        Math::FromEuler({m_fUpperBodyLocalXRot, look * (c_fUpperBodyYRotLimit - c_fUpperBodyYRotFromAnims), 0});
}

void BehaviourHandlerNPCKnightWeaponBase::OnLateFrame(float) {
    if (!m_drivingBodyOrientation || !m_UpperBody) return;
    // While the mission is not active the stored result is written again, because multiplying a
    // pose that already holds the turn would add it twice.
    if (m_updatedThisFrame) m_prevUpperBodyRotation = m_UpperBody->LocalRotation() * m_CodeDrivenUpperBodyRotation;
    m_UpperBody->SetLocalRotation(m_prevUpperBodyRotation);
}

void BehaviourHandlerNPCKnightCannon::Describe(Fields<BehaviourHandlerNPCKnightCannon>& f) {
    f.Base<BehaviourHandlerNPCKnightWeaponBase>();
}

void BehaviourHandlerNPCKnightCannon::Setup(CannonSubType type, const KnightWeaponEffects& effects) {
    SetupBase(effects.heatGlow);
    CannonType = type;
    m_Recoil = effects.recoil;
    m_ShellEjector = effects.shellEjector;
}

void BehaviourHandlerNPCKnightCannon::UnInit() {
    BehaviourHandlerNPCKnightWeaponBase::UnInit();
    // Ejection runs until told to stop, so a burst cut short here must not leave it on.
    if (m_ShellEjector) m_ShellEjector->SetContinuousEjection(false);
}

void BehaviourHandlerNPCKnightCannon::OnShotFired() {
    BehaviourHandlerNPCKnightWeaponBase::OnShotFired();
    if (m_Recoil) m_Recoil->Trigger();
    if (m_ShellEjector) m_ShellEjector->SetContinuousEjection(true);
}

void BehaviourHandlerNPCKnightCannon::OnBurstFinished() {
    // Named with its class to get the glow alone; the virtual call would also trigger the recoil
    // and switch ejection back on.
    BehaviourHandlerNPCKnightWeaponBase::OnShotFired();
    if (m_ShellEjector) m_ShellEjector->SetContinuousEjection(false);
}

void BehaviourHandlerNPCKnightGun::Describe(Fields<BehaviourHandlerNPCKnightGun>& f) {
    f.Base<BehaviourHandlerNPCKnightWeaponBase>();
}

void BehaviourHandlerNPCKnightGun::Setup(GunSubType type, const KnightWeaponEffects& effects) {
    SetupBase(effects.heatGlow);
    GunType = type;
    m_impactTemplate = effects.impactTemplate;
}
