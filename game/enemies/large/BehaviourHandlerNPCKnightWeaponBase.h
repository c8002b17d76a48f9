#pragma once

#include "engine/core/Signal.h"
#include "game/combat/AttackableObjectReference.h"
#include "game/enemies/BehaviourHandlerAttack.h"

class GunBarrelHeatGlow;
class GunBarrelRecoil;
class ShellEjector;

enum class CannonSubType { BattleCannon, ThermalCannon, GatlingCannon, LightningCannon };
enum class GunSubType { Brennet, Scorva, Rovededu };

// What is seen of a knight's weapon when it fires. Any may be missing.
struct KnightWeaponEffects {
    GunBarrelRecoil* recoil = nullptr;
    GunBarrelHeatGlow* heatGlow = nullptr;
    ShellEjector* shellEjector = nullptr;
    SceneObject* impactTemplate = nullptr;
};

struct KnightWeaponLife {
    bool m_updatedThisFrame = false;  // while the mission was active
    Quat m_prevUpperBodyRotation;
    Quat m_CodeDrivenUpperBodyRotation;
    float m_fAutoCenterBodyRate = 0;
    float m_fUpperBodyLocalYRot = 0;  // degrees
    float m_fUpperBodyLocalXRot = 0;  // degrees
};

// Fires one weapon of an enemy knight, and stops when a duel begins. One handler of each knight also turns the upper
// body to the target.
class BehaviourHandlerNPCKnightWeaponBase : public BehaviourHandlerAttack, public KnightWeaponLife {
public:
    static constexpr float c_fHeadHeight = 8;               // metres
    static constexpr float c_fUpperBodyYRotLimit = 120;     // degrees
    static constexpr float c_fUpperBodyXRotLimit = 45;      // degrees
    static constexpr float c_fUpperBodyYRotFromAnims = 90;  // degrees of it that "LookDirection" turns

    static void Describe(Fields<BehaviourHandlerNPCKnightWeaponBase>& f);

    void OnEnteredMelee();
    void OnExitedMelee() {}
    bool IsLookingAtTarget(AttackableRef& target) const;  // while it attacks, or its weapon is not ready

    void UnInit() override;
    void OnFrame(float dt) override;
    void OnLateFrame(float dt) override;

protected:
    void SetupBase(GunBarrelHeatGlow* heatGlow);  // after it has been given its weapon
    virtual void OnShotFired();
    virtual void OnBurstFinished() {}

private:
    void AimUpperBody(float dt);

    bool m_drivingBodyOrientation = false;
    Ref<SceneObject> m_UpperBody;
    Ref<BehaviourHandlerNPCKnightWeaponBase> m_otherTargettingBH;  // whose target the body also follows
    bool m_cancelShootingOnEnteringMelee = true;

    Ref<GunBarrelHeatGlow> m_HeatGlow;
    Subscription m_shot, m_burst;
};

class BehaviourHandlerNPCKnightCannon final : public BehaviourHandlerNPCKnightWeaponBase {
public:
    static void Describe(Fields<BehaviourHandlerNPCKnightCannon>& f);

    void Setup(CannonSubType type, const KnightWeaponEffects& effects);
    void UnInit() override;

    CannonSubType CannonType = CannonSubType::BattleCannon;

private:
    void OnShotFired() override;
    void OnBurstFinished() override;

    Ref<GunBarrelRecoil> m_Recoil;
    Ref<ShellEjector> m_ShellEjector;
};

class BehaviourHandlerNPCKnightGun final : public BehaviourHandlerNPCKnightWeaponBase {
public:
    static void Describe(Fields<BehaviourHandlerNPCKnightGun>& f);

    void Setup(GunSubType type, const KnightWeaponEffects& effects);

    GunSubType GunType = GunSubType::Brennet;

private:
    void OnBurstFinished() override { OnShotFired(); }

    Ref<SceneObject> m_impactTemplate;  // only kept
};
